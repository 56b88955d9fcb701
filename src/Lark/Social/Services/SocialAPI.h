#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "Core/Event.h"
#include "Lark/Api/Pager.h"
#include "Lark/Media/Model/MediaData.h"
#include "Lark/Social/Model/Post.h"
#include "Lark/Social/Model/PostSource.h"

namespace Lark::Social {

using PostPager = Api::Pager<PostPtr>;
using PostPagerPtr = std::shared_ptr<PostPager>;

// The server's calls about posts. Screens read lists of them through Feed. The `id` that goes with a source is that of
// the round, the user or, for comments, the post.
namespace SocialAPI {

void ResetAll();

// What the signed-in user has done, once the server has accepted it.
Event<PostPtr const&>& OnPosted();
Event<PostPtr const&>& OnPostReactedTo();
Event<PostPtr const&>& OnPostRemoved();

PostPagerPtr CreateFeedPagerByIdAndSource(PostSource source, int64_t id); // Null for a source without a feed.
Task<Result<PostPtr>> GetLatestPost(int64_t userId); // Of the social feed; null if it is empty.
Task<Result<PostPtr>> PostGet(std::string postId); // Always asks the server.
PostPtr PostGetNoFetch(std::string const& postId); // What PostGet has brought, or null.
Task<Result<PostPage>> PostLoadComments(std::string postId);
Task<Result<PostReactions>> ReactionsLoad(std::string postId);

// Changes the post at once, and undoes that if the server refuses. The user is the signed-in one.
Task<ErrorPtr> SetReaction(PostPtr post, std::string reactionType, bool isAdd, Api::User user);

// The post is a draft at that place (Storage/Drafts.h) until the server has taken it.
Task<Result<PostPtr>> PostCreate(
    PostSource source, std::string id, std::string body, std::optional<PostAction> action = {}, std::string draft = {});
// Sends the file that the draft has, or gives it that of the medium. Ends as soon as the post exists. The upload goes on:
// the source's feed has the post and its uploader meanwhile. Cancelling the uploader deletes the post.
Task<Result<PostPtr>> PostCreateWithMedia(PostSource source, std::string id, std::string body,
    std::optional<PostAction> action, Media::MediaData mediaData, std::string draft);
// Goes on with the uploads that a restart has interrupted. The feed has their posts, as before.
Task<> ResumeUploads();
Task<ErrorPtr> PostDelete(PostPtr post);

}

}
