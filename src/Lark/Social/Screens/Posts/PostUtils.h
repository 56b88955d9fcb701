#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "Core/DateTime.h"
#include "Core/Error.h"
#include "Core/Task.h"
#include "Lark/Api/Model/User.h"
#include "Lark/Base/Gender.h"
#include "Lark/Social/Model/Post.h"

namespace Lark::Social {

// What the screens that show posts have in common.
namespace PostUtils {

constexpr char PostActionKey[] = "PostAction"; // In the MemoryCache, for the page that writes a post.

// ---- Texts, all of them rich

std::string GetActionText(std::optional<PostAction> const& action, Gender gender); // "uploaded a photo."
std::string AuthorLink(Api::User const& author); // The name of a removed account is no link.
std::string TimeSinceLocalized(TimeSpan age); // "3h"
std::string GetTeamName(int64_t teamId); // In the current game. Plain text; empty when there is no such team.

// ---- Where a tap leads

void OpenAuthor(Post const& post);
void OpenPost(std::string const& postId);
void OpenPostToComment(std::string const& postId);
void OpenLikes(Post const& post);
bool CanViewGame(Post const& post); // Not the current round, and not from inside a game.
void ViewGame(Post const& post);

// These open the page that writes to the feed of the current round.
void CommentUser(int64_t userId);
void CommentTeam(int64_t teamId);
void CommentMatch();

// ---- Changes

Task<ErrorPtr> ToggleLike(PostPtr post); // Changes the post at once. A failure undoes that, and is only logged.
// The post screen fetches an object of its own. This gives its likes and its number of comments to those in the feeds.
void CopyCountsToFeeds(Post const& post);

}

}
