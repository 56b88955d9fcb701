/*
 * Sends a post and puts the result where the golfer will look for it. PublishPost picks the target
 * from the source and waits for the server. A post with media then goes to the galleries, in a
 * task that outlives the call because the upload may still be running, while a plain one goes
 * straight into its feed. The ids of user and round are read before the waits, so that a change
 * meanwhile can't send the result elsewhere.
 */
#include "Lark/Social/Screens/Posts/PublishPost.h"

#include "Core/TaskUtils.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Media/Services/MediaUploader.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/Feed.h"
#include "Lark/Social/Services/SocialAPI.h"
#include "Lark/Social/Services/UserMediaAPI.h"
#include "Lark/Storage/Drafts.h"

namespace Lark::Social {

using Shell::LoadingIndicator;
using Shell::PopupManager;
using Shell::SignedInUserId;

namespace {

// The galleries show the post at once, and its file as soon as that is uploaded.
Task<> AddToGalleries(PostPtr post, PostSource source, int64_t roundId)
{
    auto const userId = SignedInUserId();
    bool const isRoundMedia = source == PostSource::RoundFeed;
    UserMediaAPI::InjectPost(userId, post, isRoundMedia, roundId);

    TaskSource<bool> const isUploaded;
    Subscriptions events;
    // Without an uploader there is nothing to wait for, and the post stays as injected above.
    if (auto const uploader = Feed::GetInstance(source)->GetUploader(post->Id)) {
        events += uploader->OnCancelled.Add([isUploaded] { isUploaded.SetValue(false); });
        events += uploader->OnUploadConfirmed.Add([isUploaded, post](Media::MediaFile const& file) {
            post->File = file;
            isUploaded.SetValue(true);
        });
    } else {
        co_return;
    }
    bool const hasFile = co_await isUploaded.GetTask();
    // Takes out the entry without a file. After a cancelled upload that is all, so the post leaves
    // the galleries; otherwise it goes in again with its file.
    UserMediaAPI::RemoveCachedMediaObject(userId, roundId, post->Id);
    if (hasFile)
        UserMediaAPI::InjectPost(userId, post, isRoundMedia, roundId);
}

}

std::string DraftOf(PostSource source, std::optional<PostAction> const& action)
{
    auto place = source == PostSource::RoundFeed
        ? Storage::Drafts::PlaceOfRound(GameSession::GameManager::CurrentRoundId())
        : Storage::Drafts::PlaceOf("Posts");
    // An action of type "Match" with no CustomTarget and Target 42 adds "/Match/42", so each thing
    // commented on keeps a draft of its own.
    if (action)
        place += "/" + action->Type + "/" + action->CustomTarget + std::to_string(action->Target);
    return place;
}

Task<ErrorPtr> PublishPost(
    PostSource source, std::string body, std::optional<PostAction> action, Media::MediaData media, std::string draft)
{
    // Lives until the coroutine returns, so input is freed after a failure as well.
    LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    bool const hasMedia = media.Type != Media::MediaType::None;
    auto const roundId = GameSession::GameManager::CurrentRoundId();
    auto const target = source == PostSource::RoundFeed ? roundId : SignedInUserId();
    auto const id = std::to_string(target);
    auto const sending = hasMedia ? SocialAPI::PostCreateWithMedia(source, id, body, action, media, draft)
                                  : SocialAPI::PostCreate(source, id, body, action, draft);
    auto const post = co_await sending;
    if (post.HasError()) {
        post.Error()->DebugLog("WritePostView::OnClick_Submit: ");
        PopupManager::Error(post.Error());
        Analytics::LogError(post.Error());
    } else if (hasMedia) {
        TaskUtils::Forget(AddToGalleries(post.Value(), source, roundId));
    } else if (auto const feed = Feed::GetInstance(source); post.Value() && feed->TargetId() == target) {
        // Reached only while the feed still has the target that was posted to. The round may have
        // changed during the wait, and its feed must not get a post of the former one.
        feed->InjectOrReplacePost(post.Value());
    }
    co_return post.Error();
}

}
