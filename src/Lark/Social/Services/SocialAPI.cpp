/*
 * Loads, creates, reacts to and deletes posts, and runs the uploads of their photos and videos.
 * Changes that succeed are told to screens through the three shared events, and a post found
 * missing on the server is announced as removed. A post with a file is created first; its draft
 * then moves to a place named after the post, from which BeginUpload, or later ResumeUploads,
 * starts RunUpload. Functions hold the user's state across their waits and check IsCurrent
 * afterwards, so that an answer for a user who has gone raises no events.
 */
#include "Lark/Social/Services/SocialAPI.h"

#include <algorithm>
#include <map>
#include <set>

#include "Core/EnumNames.h"
#include "Core/IOUtils.h"
#include "Core/Latest.h"
#include "Core/MainLoop.h"
#include "Core/MemberTable.h"
#include "Core/QueryUtils.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/AssetAPI.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/AnswerGuard.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/SessionErrors.h"
#include "Lark/Media/Services/MediaUploader.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Social/Services/Feed.h"
#include "Lark/Storage/Cache.h"
#include "Lark/Storage/Drafts.h"

namespace Lark::Social::SocialAPI {

using Api::APIRequest;
using Media::MediaUploader;
namespace Drafts = Storage::Drafts;

namespace {

constexpr int Version = 3;
constexpr int PageSize = 50;
constexpr int RoundFeedPageSize = 10000; // All of it.

struct NewPost {
    std::string Body;
    std::string Type;
    std::optional<PostAction> Action;

    static MemberTable const& Members();
};

MemberTable const& NewPost::Members()
{
    static auto const table = MemberTable::Of<NewPost>({
        Field<&NewPost::Body>(),
        Field<&NewPost::Type>(),
        Field<&NewPost::Action>(),
    });
    return table;
}

// Kept together so that ResetAll can drop all listeners with one assignment.
struct Events {
    Event<PostPtr const&> Posted;
    Event<PostPtr const&> ReactedTo;
    Event<PostPtr const&> Removed;
};

Events s_events;
Latest s_uploads;
// The function cancels running uploads when the user goes. It uses s_uploads, which is therefore
// declared first.
PerUser<Storage::Cache<PostPtr>> s_posts{[] { s_uploads.Cancel(); }};
// Ids of posts whose upload has begun. They stay after the upload ends, so BeginUpload starts each
// post at most once for this user.
PerUser<std::set<std::string>> s_postsUploading;
// Shared by the feed pagers and the fetches of posts and comments; reactions and deletions report
// their success to it.
AnswerGuard s_guard;

enum class Use { Reading, Posting };

std::string PostPath(std::string const& postId) { return "social/" + QueryUtils::UrlEncode(postId); }

// Empty for a source without a feed.
std::string GetEndpoint(PostSource source, std::string const& id, Use use)
{
    auto const segment = QueryUtils::UrlEncode(id);
    switch (source) {
    case PostSource::RoundFeed:
        return "round/" + segment + "/feed";
    case PostSource::SocialFeed:
        // Reading and posting differ here: for user 7, posts are read from "user/7/socialfeed" but
        // sent to "user/7/feed".
        return "user/" + segment + (use == Use::Posting ? "/feed" : "/socialfeed");
    case PostSource::UserFeed:
        return "user/" + segment + "/feed";
    case PostSource::Post:
        // PostPath encodes the id itself, so it gets the plain id; the segment would be encoded
        // twice.
        return PostPath(id) + "/comments";
    default:
        return {};
    }
}

// Somebody has deleted it meanwhile, so whatever shows it removes it.
void RemoveIfGone(ErrorPtr const& error, std::string const& postId)
{
    if (!error || !Api::Connection::IsMissing(*error))
        return;
    // Only the id is filled in, so listeners to the removal must not rely on the post's other
    // fields.
    auto const removed = std::make_shared<Post>();
    removed->Id = postId;
    s_events.Removed(removed);
}

bool IsSignedIn() { return Services::Need<Api::ISession>().Data().IsValid(); }

ErrorPtr CheckPost(PostPtr const& post)
{
    if (!IsSignedIn())
        return Error::InvalidSession();
    return !post || Text::IsBlank(post->Id) ? Error::InvalidParameters() : nullptr;
}

// Listeners hear of the post before it is logged. A null post is passed on to them, and logged
// with empty content.
void Announce(Event<PostPtr const&> const& event, char const* category, PostPtr const& post)
{
    event(post);
    auto const route = Shell::Router::GetRouteInfo(Shell::Router::History().GetLatestEntry());
    Analytics::Log(category, {{"source", route.Template}, {"content", post ? post->Type : ""}});
}

Task<Result<PostPtr>> Send(PostSource source, std::string id, NewPost post, std::string key)
{
    if (!IsSignedIn())
        co_return Error::InvalidSession();
    auto const endpoint = GetEndpoint(source, id, Use::Posting);
    if (endpoint.empty())
        co_return Error::InvalidParameters();
    // An invalid action is left out, and the post is sent without it.
    if (post.Action && !post.Action->IsValid())
        post.Action.reset();
    co_return co_await APIRequest::Post(endpoint, Version)
        .SetKey(key)
        .SetBodyJSON(post, /*logBody=*/true)
        .Do<PostPtr>();
}

Task<Result<std::shared_ptr<MediaUploader>>> CreateUploader(std::string const& postId, std::string const& draft)
{
    // The functions below run later, so each keeps its own copy of this path. Post "abc" gives
    // "social/abc/file", confirmed at "social/abc/file/confirmupload".
    auto const file = PostPath(postId) + "/file";
    return MediaUploader::Create(
        postId, Drafts::MediaOf(Drafts::Load(draft)),
        [file] { return APIRequest::Get(file, Version).Do<Media::MediaFile>(); },
        [file] { return Api::AssetAPI::ConfirmUpload(file + "/confirmupload"); }, /*tempFilePath=*/"");
}

// For a post whose file will not come. A failure is only logged, as the caller gets no result.
Task<> DeleteEmptyPost(PostPtr post)
{
    if (auto const error = co_await PostDelete(post)) {
        Analytics::LogError(error);
        error->DebugLog("SocialAPI::OnUploadCancelled: ");
    }
}

// Lasts until the file is confirmed, the upload is cancelled or the user goes: after a failure the feed's row may retry.
Task<> RunUpload(
    PostSource source, std::string id, PostPtr post, std::shared_ptr<MediaUploader> uploader, std::string draft)
{
    // The feed may be showing another round or golfer by then.
    auto const inject = [&](std::shared_ptr<MediaUploader> const& running) {
        auto const feed = Feed::GetInstance(source);
        // A target of 0 means that the feed has loaded nothing yet, so the post may go in.
        // Otherwise the ids must match: a feed on target 42 takes posts for "42" only.
        if (feed->TargetId() == 0 || std::to_string(feed->TargetId()) == id)
            feed->InjectOrReplacePost(post, running);
    };
    TaskSource<> const end;
    bool isCancelled = false; // Perhaps while the server was taking the file.
    auto const confirmed = uploader->OnUploadConfirmed.Add([end](auto const&) { end.SetCompleted(); });
    // The handler writes to a local of this coroutine. The subscription is declared after that
    // local and so ends before it.
    auto const cancelled = uploader->OnCancelled.Add([end, &isCancelled] {
        isCancelled = true;
        end.SetCompleted();
    });
    // Injected before the upload starts, so that the feed's row has the uploader from the
    // beginning.
    inject(uploader);
    // These waits go through s_uploads, which can be cancelled. The draft is emptied only after
    // them, so it is still there for ResumeUploads if the upload was cut short.
    auto const error = co_await s_uploads.Also(uploader->Upload());
    Analytics::LogError(error);
    // An error from Upload does not end the routine. It goes on waiting here for a confirmation,
    // perhaps after a retry, or for a cancellation.
    co_await s_uploads.Also(end.GetTask());
    co_await s_uploads.Also(MainLoop::NextFrame()); // The uploader must outlive the call that has raised its event.

    Drafts::Save(draft, {});
    // A cancellation wins even if the file has arrived: the post leaves the feed and is then
    // deleted on the server.
    if (uploader->File() && !isCancelled) {
        post->File = *uploader->File();
        inject(nullptr);
    } else {
        Feed::GetInstance(source)->RemovePost(post->Id);
        co_await DeleteEmptyPost(post);
    }
}

}

// Stops the uploads and drops every listener to the three events, so those who still want them
// must subscribe again.
void ResetAll()
{
    s_uploads.Cancel();
    s_events = {};
}

Event<PostPtr const&>& OnPosted() { return s_events.Posted; }
Event<PostPtr const&>& OnPostReactedTo() { return s_events.ReactedTo; }
Event<PostPtr const&>& OnPostRemoved() { return s_events.Removed; }

// Null for a source without a feed, so callers must check.
PostPagerPtr CreateFeedPagerByIdAndSource(PostSource source, int64_t id)
{
    auto const endpoint = GetEndpoint(source, std::to_string(id), Use::Reading);
    if (endpoint.empty())
        return nullptr;
    auto const isSame = [](PostPtr const& post, PostPtr const& other) { return post->Id == other->Id; }; // Just posted.
    auto pager = std::make_shared<PostPager>(endpoint, source == PostSource::RoundFeed ? RoundFeedPageSize : PageSize,
        Version, Api::RequestWrapper::Pairs(), isSame);
    // The pager keeps a plain pointer, which is fine because the guard is static.
    pager->Guard = &s_guard;
    return pager;
}

Task<Result<PostPtr>> GetLatestPost(int64_t userId)
{
    return APIRequest::Get("user/" + std::to_string(userId) + "/socialfeed/latest", Version).Do<PostPtr>();
}

namespace {

Task<Result<PostPtr>> Fetch(std::string postId)
{
    auto const state = s_posts.Hold();
    auto const post = co_await s_guard.Fetch([=] { return APIRequest::Get(PostPath(postId), Version).Do<PostPtr>(); });
    // If the user has changed during the wait, the removal is not announced to the next user's
    // screens.
    if (state.IsCurrent())
        RemoveIfGone(post.Error(), postId);
    co_return post;
}

}

Task<Result<PostPtr>> PostGet(std::string postId)
{
    if (Text::IsBlank(postId))
        return Task<Result<PostPtr>>::FromValue(Error::InvalidParameters());
    auto const path = PostPath(postId);
    // Only a fetch that still runs is shared.
    bool const hasAnswer = s_posts->GetNoFetch(path) != nullptr;
    // A stored answer forces a new request, while without one Get can join the fetch that is under
    // way. PostGetNoFetch is the way to read the stored post.
    return s_posts->Get(path, [&] { return Fetch(postId); }, /*forceRefresh=*/hasAnswer);
}

PostPtr PostGetNoFetch(std::string const& postId) { return s_posts->GetNoFetch(PostPath(postId)); }

Task<Result<PostPage>> PostLoadComments(std::string postId)
{
    if (Text::IsBlank(postId))
        co_return Error::InvalidParameters();
    auto const page = co_await s_guard.Fetch(
        [=] { return APIRequest::Get(PostPath(postId) + "/comments", Version).DoPage<std::vector<PostPtr>>(); });
    if (page.HasError())
        co_return page.Error();
    co_return PostPage{page.Value().Data, page.Value().TotalCount};
}

Task<Result<PostReactions>> ReactionsLoad(std::string postId)
{
    if (Text::IsBlank(postId))
        co_return Error::InvalidParameters();
    co_return co_await APIRequest::Get(PostPath(postId) + "/reactions", Version).Do<PostReactions>();
}

Task<ErrorPtr> SetReaction(PostPtr post, std::string reactionType, bool isAdd, Api::User user)
{
    if (auto const error = CheckPost(post))
        co_return error;
    auto const state = s_posts.Hold();
    // The post changes before the request, so that screens can show it at once and because the
    // body is the viewer's resulting reactions, not the single change.
    post->SetReaction(reactionType, isAdd, &user);
    auto const error = co_await APIRequest::Post(PostPath(post->Id) + "/reactions", Version)
                           .SetBodyJSON(post->Viewer.Reactions)
                           .DoError();
    if (error)
        post->SetReaction(reactionType, !isAdd, &user);
    else
        s_guard.OnChanged();
    if (!state.IsCurrent())
        co_return error;
    if (error)
        RemoveIfGone(error, post->Id);
    else
        Announce(s_events.ReactedTo, "Like", post);
    co_return error;
}

Task<Result<PostPtr>> PostCreate(
    PostSource source, std::string id, std::string body, std::optional<PostAction> action, std::string draft)
{
    auto const state = s_posts.Hold();
    // The type stays empty for a post without a file; PostCreateWithMedia sets it.
    NewPost const text{.Body = body, .Action = std::move(action)};
    auto const created =
        co_await Drafts::Send(draft, body, [=](std::string const& key) { return Send(source, id, text, key); });
    if (!state.IsCurrent())
        co_return created;
    if (!created.HasError())
        Announce(s_events.Posted, "Comment", created.Value());
    else if (source == PostSource::Post)
        RemoveIfGone(created.Error(), id);
    co_return created;
}

namespace {

// A post that waits for its photo or video is a draft of its own, as the golfer may write the next one.
std::string UploadsPlace() { return Drafts::PlaceOf("Uploads/"); }

Task<ErrorPtr> BeginUpload(PostSource source, std::string feedId, PostPtr post, std::string draft)
{
    auto const state = s_posts.Hold();
    // A second call for the same post returns without an error and leaves the first upload alone.
    if (!s_postsUploading->insert(post->Id).second)
        co_return nullptr;
    auto const uploader = co_await CreateUploader(post->Id, draft);
    if (!state.IsCurrent())
        co_return SessionErrors::Ended();
    if (uploader.HasError()) { // The file is gone.
        Drafts::Save(draft, {});
        co_await DeleteEmptyPost(post);
        co_return uploader.Error();
    }
    // Not waited for: the caller gets its answer once the upload is under way, not when it ends.
    TaskUtils::Forget(RunUpload(source, feedId, post, uploader.Value(), draft));
    co_return nullptr;
}

Task<Result<PostPtr>> SendWithFile(PostSource source, std::string id, NewPost post, std::string draft, std::string key)
{
    auto const state = s_posts.Hold();
    auto const uploads = UploadsPlace();
    auto const created = co_await Send(source, id, std::move(post), std::move(key));
    if (created.HasError())
        co_return created;
    auto const made = created.Value();
    // Without an id there is neither a path for the file nor a place for its draft.
    if (!made || Text::IsBlank(made->Id))
        co_return Error::UnknownError();
    // This comes before the check for a changed user, so the file is already stored under the
    // post's id and ResumeUploads can find it later.
    Drafts::Move({draft}, uploads + made->Id);
    if (!state.IsCurrent())
        co_return SessionErrors::Ended();
    if (auto const error = co_await BeginUpload(source, id, made, uploads + made->Id))
        co_return error;
    // Reached only once the upload has begun, so a post whose file could not be opened is never
    // announced.
    Announce(s_events.Posted, "Comment", made);
    co_return created;
}

}

Task<Result<PostPtr>> PostCreateWithMedia(PostSource source, std::string id, std::string body,
    std::optional<PostAction> action, Media::MediaData mediaData, std::string draft)
{
    // A draft that already has its file, as on another try, is not given it again.
    if (Drafts::Load(draft).File.empty()) {
        if (auto const error = co_await Media::AttachToDraft(draft, mediaData))
            co_return error;
    }
    NewPost const post{body, mediaData.Type == Media::MediaType::Video ? "Video" : "Image", std::move(action)};
    co_return co_await Drafts::Send(
        draft, body, [=](std::string const& key) { return SendWithFile(source, id, post, draft, key); });
}

Task<> ResumeUploads()
{
    if (!IsSignedIn())
        co_return;
    auto const state = s_posts.Hold();
    auto const uploads = UploadsPlace();
    for (auto const& draft : Drafts::FindPlaces(uploads)) {
        // What follows the prefix is the post's id: if the prefix is "p/Uploads/", ten characters
        // long, "p/Uploads/abc" gives "abc".
        auto const postId = draft.substr(uploads.size());
        if (s_postsUploading->contains(postId))
            continue;
        auto const post = co_await PostGet(postId);
        if (!state.IsCurrent())
            co_return;
        // Only a post that is gone loses its draft. After another error, such as a lost
        // connection, the draft stays for the next call.
        if (post.HasError() && Api::Connection::IsMissing(*post.Error()))
            Drafts::Save(draft, {});
        if (!post.Value())
            continue;
        auto const roundId = post.Value()->Round.Id;
        auto const userId = Services::Need<Api::ISession>().Data().UserId;
        // A post with round 42 goes back to the round feed "42". With round 0 it goes to the
        // social feed of the signed-in user.
        TaskUtils::Forget(BeginUpload(roundId > 0 ? PostSource::RoundFeed : PostSource::SocialFeed,
            std::to_string(roundId > 0 ? roundId : userId), post.Value(), draft));
    }
}

Task<ErrorPtr> PostDelete(PostPtr post)
{
    if (auto const error = CheckPost(post))
        co_return error;
    if (!post->CanDelete())
        co_return Error::NoPermissions();
    auto const state = s_posts.Hold();
    auto const error = co_await APIRequest::Delete(PostPath(post->Id), Version).DoError();
    // A post that is already missing counts as deleted, so the steps below still run and screens
    // drop it.
    if (error && !Api::Connection::IsMissing(*error)) // Gone since an earlier try.
        co_return error;
    Drafts::RenewKeys();
    s_guard.OnChanged();
    if (state.IsCurrent())
        s_events.Removed(post);
    co_return nullptr;
}

}
