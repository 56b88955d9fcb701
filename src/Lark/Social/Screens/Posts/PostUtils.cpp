/*
 * Holds what the post screens share: wording for authors, actions and ages, the routes to posts,
 * profiles and games, and the like toggle. Most functions keep no state and take what they need
 * from the post. The exceptions go through shared stores: starting a comment leaves its action in
 * the memory cache for the route that follows, and a successful like is copied into the feeds.
 */
#include "Lark/Social/Screens/Posts/PostUtils.h"

#include <algorithm>
#include <utility>

#include "Core/EnumNames.h"
#include "Core/Format.h"
#include "Core/QueryUtils.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Device/Haptics.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/UserExtensions.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/GameSession/Screens/GamePopups.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Model/PostSource.h"
#include "Lark/Social/Model/Reactions.h"
#include "Lark/Social/Screens/Reactions/BottomMenuReactionsOverlay.h"
#include "Lark/Social/Services/Feed.h"
#include "Lark/Social/Services/SocialAPI.h"
#include "Lark/Storage/MemoryCache.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Social {

using Shell::PopupManager;
using Shell::Router;
using Shell::SignedInUserId;
using Texts::Outside;
using Texts::ScriptLocalization::Get;
namespace GameManager = GameSession::GameManager;
namespace MemoryCache = Storage::MemoryCache;

namespace PostUtils {

namespace {

std::string TargetName(PostAction const& action)
{
    // A custom name wins, then the team's, then the user's. A team id whose team has no name ends
    // as "-", even if a user is given too.
    auto name = action.CustomTarget;
    if (name.empty() && Game::TeamUtils::IsTeamId(action.Target))
        name = GetTeamName(action.Target);
    else if (name.empty() && action.TargetUser)
        name = action.TargetUser->FullName();
    return Text::IsBlank(name) ? "-" : Outside(name);
}

std::string PostRoute(std::string const& postId) { return "/feedpost/" + QueryUtils::UrlEncode(postId); }

void StartCommenting(int64_t target, std::string customTarget = {})
{
    // The route carries only the source of the post, so the action must be in the cache before the
    // navigation starts.
    MemoryCache::Set(PostActionKey,
        PostAction{
            .Target = target, .Type = PostActionTypes::CommentToUserRound, .CustomTarget = std::move(customTarget)});
    Router::Next("/writepost/" + EnumText(PostSource::RoundFeed));
}

}

std::string GetActionText(std::optional<PostAction> const& action, Gender gender)
{
    using namespace PostActionTypes;
    if (!action || !action->IsValid())
        return {};
    auto const& type = action->Type;
    if (type == CommentToUserRound)
        return Get(
            "commentToUserRound", "commented on <color=#1AA85DFF><b>{0}</b></color>'s game", TargetName(*action));
    // The term is put together from the type and the gender; every gender other than female takes
    // the "Male" term.
    if (type == UpdateAvatar || type == UpdateCover)
        return Get(type + (gender == Gender::female ? "Female" : "Male"));
    // These types serve as their own text terms. A type that is not listed gives an empty text.
    for (auto const term : {UploadImage, UploadVideo, PostLink, CommentToImage, CommentToVideo, ReceiveHighlight}) {
        if (type == term)
            return Get(term);
    }
    return {};
}

std::string AuthorLink(Api::User const& author)
{
    auto const name = "<b>" + Outside(author.FullName()) + "</b>";
    // An inactive author keeps the colour and the bold name but gets no link to tap.
    return "<color=#1AA85DFF>"
        + (author.IsInactive ? name : Format::Text("<link=\"user:{0}\">{1}</link>", author.Id, name)) + "</color>";
}

std::string TimeSinceLocalized(TimeSpan age)
{
    // Only the largest unit that is above zero is shown, rounded down: 1 day and 5 hours give "1d"
    // with the default text. If the device clock runs behind, the age is negative, passes every
    // test and ends as 0 seconds.
    if (age.Days() > 0)
        return std::to_string(age.Days()) + Get("DaysShorthand", "d");
    if (age.Hours() > 0)
        return std::to_string(age.Hours()) + Get("HoursShorthand", "h");
    if (age.Minutes() > 0)
        return std::to_string(age.Minutes()) + Get("MinutesShorthand", "min");
    return std::to_string(std::max(0, age.Seconds())) + Get("SecondsShorthand", "sec");
}

std::string GetTeamName(int64_t teamId)
{
    auto const team = GameManager::Current()->GetTeamById(teamId);
    // An unknown team gives an empty name, which TargetName turns into "-".
    return team ? Game::GameLocalizationExtensions::GetLocalizedName(team.get()) : "";
}

void OpenAuthor(Post const& post)
{
    // A tap on one's own name does nothing, nor does one on a post without an author.
    if (!post.Creator || post.Creator->Id == SignedInUserId())
        return;
    if (post.Creator->IsInactive)
        TaskUtils::Forget(PopupManager::Ok(Get("Popup_DeletedUser_Title"), Get("Popup_DeletedUser_Content")));
    else
        Router::Next("/profile/" + std::to_string(post.Creator->Id));
}

void OpenPost(std::string const& postId) { Router::Next(PostRoute(postId), /*ignoreIfAlreadyOpen=*/true); }
void OpenPostToComment(std::string const& postId) { Router::Next(PostRoute(postId) + "/true"); }

void OpenLikes(Post const& post)
{
    if (post.LikeCount() > 0)
        BottomMenuReactionsOverlay::Open(post.Id, {.Count = post.LikeCount(), .HidesReactions = true});
}

bool CanViewGame(Post const& post)
{
    // The game is not offered for the round that is current, nor from a page that is itself a game
    // view.
    return post.Round.IsValid() && post.Round.Id != GameManager::CurrentRoundId()
        && !Router::History().GetLatestEntry().IsGameView;
}

void ViewGame(Post const& post)
{
    // Tested here again because FeedLikeElement calls this without asking CanViewGame at that
    // moment.
    if (!post.Round.IsValid())
        return;
    TaskUtils::Forget(GameSession::GamePopups::WatchRound(
        post.Round.Id, post.Creator ? std::optional(post.Creator->Id) : std::nullopt));
}

void CommentUser(int64_t userId) { StartCommenting(userId); }
// The name is stored along with the id, so the text can be made later without looking the team up
// in the current game.
void CommentTeam(int64_t teamId) { StartCommenting(teamId, GetTeamName(teamId)); }
void CommentMatch() { StartCommenting(0); }

Task<ErrorPtr> ToggleLike(PostPtr post)
{
    auto const user = Shell::SignedInUser();
    // Without a session the error is returned with no popup, and nothing is sent.
    if (!user)
        co_return Error::InvalidSession();
    Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
    // Asks for the opposite of the present state, so one call both likes and unlikes.
    auto const error = co_await SocialAPI::SetReaction(
        post, ReactionTypes::Like, !post->IsLiked(), Api::UserExtensions::ConvertToUser(*user));
    if (error) {
        Analytics::LogError(error);
        PopupManager::Error(error);
    } else {
        CopyCountsToFeeds(*post);
    }
    co_return error;
}

void CopyCountsToFeeds(Post const& post)
{
    for (auto const source : {PostSource::RoundFeed, PostSource::SocialFeed, PostSource::UserFeed}) {
        // A feed may hold another object for the same post, which would go on showing the old
        // counts. The post itself is skipped, as it is up to date already.
        if (auto const same = Feed::GetInstance(source)->GetPost(post.Id); same && same.get() != &post) {
            same->Reactions = post.Reactions;
            same->Viewer = post.Viewer;
            // Only the total is copied; the comments that the feed's post has loaded stay as they
            // are.
            same->Comments.TotalCount = post.CommentCount();
        }
    }
}

}

}
