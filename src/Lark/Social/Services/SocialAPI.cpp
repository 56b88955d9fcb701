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
#include "Lark/Api/Connection.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Media/Services/MediaUploader.h"
#include "Lark/Shell/AssetAPI.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Social/Services/Feed.h"
#include "Lark/Storage/AppData.h"
#include "Lark/Storage/Cache.h"

namespace Lark::Social::SocialAPI {

using Api::APIRequest;
using Media::MediaUploader;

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

// A post whose photo or video the server doesn't have yet. The file is copied to a place that outlives a restart.
struct UnfinishedUpload {
    int Source = 0; // PostSource and MediaType.
    int Type = 0;
    std::string FeedId;
    PostPtr Post;

    static MemberTable const& Members();
};

MemberTable const& UnfinishedUpload::Members()
{
    static auto const table = MemberTable::Of<UnfinishedUpload>({
        Field<&UnfinishedUpload::Source>(),
        Field<&UnfinishedUpload::Type>(),
        Field<&UnfinishedUpload::FeedId>(),
        Field<&UnfinishedUpload::Post>(),
    });
    return table;
}

using Uploads = std::vector<UnfinishedUpload>;

struct Events {
    Event<PostPtr const&> Posted;
    Event<PostPtr const&> ReactedTo;
    Event<PostPtr const&> Removed;
};

Events s_events;
Latest s_uploads;
PerUser<Storage::Cache<PostPtr>> s_posts{[] { s_uploads.Cancel(); }};
PerUser<std::set<std::string>> s_postsUploading;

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
        return "user/" + segment + (use == Use::Posting ? "/feed" : "/socialfeed");
    case PostSource::UserFeed:
        return "user/" + segment + "/feed";
    case PostSource::Post:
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

void Announce(Event<PostPtr const&> const& event, char const* category, PostPtr const& post)
{
    event(post);
    auto const route = Shell::Router::GetRouteInfo(Shell::Router::History().GetLatestEntry());
    Analytics::Log(category, {{"source", route.Template}, {"content", post ? post->Type : ""}});
}

Task<Result<PostPtr>> Send(PostSource source, std::string id, NewPost post)
{
    if (!IsSignedIn())
        co_return Error::InvalidSession();
    auto const endpoint = GetEndpoint(source, id, Use::Posting);
    if (endpoint.empty())
        co_return Error::InvalidParameters();
    if (post.Action && !post.Action->IsValid())
        post.Action.reset();
    co_return co_await APIRequest::Post(endpoint, Version).SetBodyJSON(post, /*logBody=*/true).Do<PostPtr>();
}

std::string UploadsKey()
{
    return Storage::AppData::OwnedKey(
        Services::Need<Api::ISession>().Data().UserId, EnumText(APIRequest::GetServer()) + "/UnfinishedUploads");
}

Uploads LoadUploads()
{
    auto uploads = Services::Need<Storage::AppData>().Get<Uploads>(UploadsKey());
    std::erase_if(uploads, [](auto const& upload) { return !upload.Post; });
    return uploads;
}

std::string CopyFor(std::string const& postId)
{
    return Services::Need<AppConfig>().CachingSettings.DataPath("upload_" + QueryUtils::UrlEncode(postId));
}

void ForgetUpload(std::string const& postId)
{
    auto uploads = LoadUploads();
    std::erase_if(uploads, [&](auto const& upload) { return upload.Post->Id == postId; });
    Services::Need<Storage::AppData>().Set(UploadsKey(), std::move(uploads));
    IOUtils::FileDelete(CopyFor(postId));
}

Task<Result<std::shared_ptr<MediaUploader>>> CreateUploader(
    std::string const& postId, Media::MediaData mediaData, std::string path)
{
    auto const file = PostPath(postId) + "/file";
    return MediaUploader::Create(
        postId, std::move(mediaData), [file] { return APIRequest::Get(file, Version).Do<Media::MediaFile>(); },
        [file] { return Shell::AssetAPI::ConfirmUpload(file + "/confirmupload"); }, std::move(path));
}

Task<> DeleteEmptyPost(PostPtr post)
{
    if (auto const error = co_await PostDelete(post)) {
        Analytics::LogError(error);
        error->DebugLog("SocialAPI::OnUploadCancelled: ");
    }
}

// Lasts until the file is confirmed, the upload is cancelled or the user goes: after a failure the feed's row may retry.
Task<> RunUpload(PostSource source, std::string id, PostPtr post, std::shared_ptr<MediaUploader> uploader)
{
    // The feed may be showing another round or golfer by then.
    auto const inject = [&](std::shared_ptr<MediaUploader> const& running) {
        auto const feed = Feed::GetInstance(source);
        if (feed->TargetId() == 0 || std::to_string(feed->TargetId()) == id)
            feed->InjectOrReplacePost(post, running);
    };
    TaskSource<> const end;
    auto const confirmed = uploader->OnUploadConfirmed.Add([end](auto const&) { end.SetCompleted(); });
    auto const cancelled = uploader->OnCancelled.Add([end] { end.SetCompleted(); });
    inject(uploader);
    auto const error = co_await s_uploads.Also(uploader->Upload());
    Analytics::LogError(error);
    co_await s_uploads.Also(end.GetTask());
    co_await s_uploads.Also(MainLoop::NextFrame()); // The uploader must outlive the call that has raised its event.

    ForgetUpload(post->Id);
    if (uploader->File()) {
        post->File = *uploader->File();
        inject(nullptr);
    } else {
        Feed::GetInstance(source)->RemovePost(post->Id);
        co_await DeleteEmptyPost(post);
    }
}

}

void ResetAll()
{
    s_uploads.Cancel();
    s_events = {};
}

Event<PostPtr const&>& OnPosted() { return s_events.Posted; }
Event<PostPtr const&>& OnPostReactedTo() { return s_events.ReactedTo; }
Event<PostPtr const&>& OnPostRemoved() { return s_events.Removed; }

PostPagerPtr CreateFeedPagerByIdAndSource(PostSource source, int64_t id)
{
    auto const endpoint = GetEndpoint(source, std::to_string(id), Use::Reading);
    if (endpoint.empty())
        return nullptr;
    return std::make_shared<PostPager>(
        endpoint, source == PostSource::RoundFeed ? RoundFeedPageSize : PageSize, Version);
}

Task<Result<PostPtr>> GetLatestPost(int64_t userId)
{
    return APIRequest::Get("user/" + std::to_string(userId) + "/socialfeed/latest", Version).Do<PostPtr>();
}

namespace {

Task<Result<PostPtr>> Fetch(std::string postId)
{
    auto const state = s_posts.Hold();
    auto const post = co_await APIRequest::Get(PostPath(postId), Version).Do<PostPtr>();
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
    return s_posts->Get(path, [&] { return Fetch(postId); }, /*forceRefresh=*/hasAnswer);
}

PostPtr PostGetNoFetch(std::string const& postId) { return s_posts->GetNoFetch(PostPath(postId)); }

Task<Result<PostPage>> PostLoadComments(std::string postId)
{
    if (Text::IsBlank(postId))
        co_return Error::InvalidParameters();
    auto const page = co_await APIRequest::Get(PostPath(postId) + "/comments", Version).DoPage<std::vector<PostPtr>>();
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
    post->SetReaction(reactionType, isAdd, &user);
    auto const error = co_await APIRequest::Post(PostPath(post->Id) + "/reactions", Version)
                           .SetBodyJSON(post->Viewer.Reactions)
                           .DoError();
    if (error)
        post->SetReaction(reactionType, !isAdd, &user);
    if (!state.IsCurrent())
        co_return error;
    if (error)
        RemoveIfGone(error, post->Id);
    else
        Announce(s_events.ReactedTo, "Like", post);
    co_return error;
}

Task<Result<PostPtr>> PostCreate(PostSource source, std::string id, std::string body, std::optional<PostAction> action)
{
    auto const state = s_posts.Hold();
    NewPost const text{.Body = std::move(body), .Action = std::move(action)};
    auto const created = co_await Send(source, id, text);
    if (!state.IsCurrent())
        co_return created;
    if (!created.HasError())
        Announce(s_events.Posted, "Comment", created.Value());
    else if (source == PostSource::Post)
        RemoveIfGone(created.Error(), id);
    co_return created;
}

Task<Result<PostPtr>> PostCreateWithMedia(
    PostSource source, std::string id, std::string body, std::optional<PostAction> action, Media::MediaData mediaData)
{
    auto const state = s_posts.Hold();
    NewPost const medium{
        std::move(body), mediaData.Type == Media::MediaType::Video ? "Video" : "Image", std::move(action)};
    auto const created = co_await Send(source, id, medium);
    if (created.HasError())
        co_return created;
    auto const post = created.Value();
    if (!post || Text::IsBlank(post->Id))
        co_return Error::UnknownError();

    auto const path = Services::Need<AppConfig>().CachingSettings.GetTempFile();
    auto const type = mediaData.Type;
    s_postsUploading->insert(post->Id);
    auto const uploader = co_await CreateUploader(post->Id, std::move(mediaData), path);
    if (!state.IsCurrent())
        co_return Error::InvalidSession();
    if (uploader.HasError()) {
        co_await DeleteEmptyPost(post);
        co_return uploader.Error();
    }
    bool const isCopied = co_await MainLoop::RunInBackground(
        [path, copy = CopyFor(post->Id)] { return IOUtils::FileCopy(path, copy, /*overwrite=*/true); });
    if (!state.IsCurrent())
        co_return Error::InvalidSession();
    if (isCopied) {
        auto uploads = LoadUploads();
        uploads.push_back({.Source = int(source), .Type = int(type), .FeedId = id, .Post = post});
        Services::Need<Storage::AppData>().Set(UploadsKey(), std::move(uploads));
    }
    TaskUtils::Forget(RunUpload(source, id, post, uploader.Value()));
    Announce(s_events.Posted, "Comment", post);
    co_return created;
}

Task<> ResumeUploads()
{
    if (!IsSignedIn())
        co_return;
    auto const state = s_posts.Hold();
    for (auto const& upload : LoadUploads()) {
        auto const& post = upload.Post;
        if (!s_postsUploading->insert(post->Id).second)
            continue;
        auto const uploader =
            co_await CreateUploader(post->Id, {.Type = Media::MediaType(upload.Type), .MediaPath = CopyFor(post->Id)},
                Services::Need<AppConfig>().CachingSettings.GetTempFile());
        if (!state.IsCurrent())
            co_return;
        if (uploader.HasError())
            ForgetUpload(post->Id);
        else
            TaskUtils::Forget(RunUpload(PostSource(upload.Source), upload.FeedId, post, uploader.Value()));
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
    if (error && !Api::Connection::IsMissing(*error)) // Gone since an earlier try.
        co_return error;
    if (state.IsCurrent())
        s_events.Removed(post);
    co_return nullptr;
}

}
