#include "Lark/Social/Services/Feed.h"

#include <map>

#include "Core/EnumNames.h"
#include "Core/TaskUtils.h"
#include "Device/Clock.h"
#include "Lark/Base/Happenings.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Media/Services/MediaStoreService.h"
#include "Lark/Media/Services/MediaUploader.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Social/Services/SuggestionAPI.h"
#include "Lark/Storage/AppData.h"

namespace Lark::Social {

namespace {

constexpr int RetrySeconds = 3;
constexpr int LongestRetrySeconds = 300; // Of an empty feed, whose waits double.
constexpr int LatestPostMinutes = 2;
constexpr int PreloadCount = 10;
constexpr char LastSeenKey[] = "LastSeenPost_SocialFeed";

std::map<PostSource, FeedPtr> s_instances;
PerUser<> s_user{Feed::Clear};

// Whether that moment of the device's uptime is longer ago. What never happened is.
bool IsOlder(std::optional<double> moment, TimeSpan age)
{
    return !moment || Device::Clock::Get().Uptime() - *moment > age.TotalSeconds();
}

auto HasId(std::string const& postId)
{
    return [&postId](PostPtr const& post) { return post && post->Id == postId; };
}

bool ShowsStars()
{
    auto& suggestions = Services::Need<SuggestionAPI>();
    return suggestions.StarsUpdated() && suggestions.ShowStarsSuggestion();
}

}

FeedPtr Feed::GetInstance(PostSource source)
{
    if (auto const found = s_instances.find(source); found != s_instances.end())
        return found->second;
    auto const feed = s_instances[source] = std::make_shared<Feed>(source);
    OnInstanceChanged()(source, feed);
    return feed;
}

void Feed::DeleteInstance(PostSource source)
{
    if (auto const dropped = s_instances.extract(source))
        dropped.mapped()->Stop();
    OnInstanceChanged()(source, nullptr);
}

void Feed::Clear()
{
    for (auto const& [source, feed] : std::exchange(s_instances, {})) {
        feed->Stop();
        OnInstanceChanged()(source, nullptr);
    }
}

Feed::Feed(PostSource source) : _source(source)
{
    _changes += SocialAPI::OnPostRemoved().Add([this](PostPtr const& removed) { RemovePost(removed->Id); });
    if (_source != PostSource::RoundFeed) // That one is asked for each minute.
        _changes += Happenings::Listen({Happening::Round}, [this] { _lastSync.reset(); }); // Posts tell the results.
    _changes += Happenings::Listen({Happening::Relationship}, [this] {
        _lastSync.reset(); // The next opening asks for the posts of new friends.
        auto const& blocked = CommunityAPI::GetBlockedUsersCached();
        RemoveAll([&](PostPtr const& post) {
            return post && post->Creator
                && std::ranges::find(blocked, post->Creator->Id, &BlockedUser::TargetUserId) != blocked.end();
        });
    });
}

Event<PostSource, FeedPtr const&>& Feed::OnInstanceChanged()
{
    static Event<PostSource, FeedPtr const&> event;
    return event;
}

void Feed::Stop()
{
    _isDropped = true;
    StopRetry();
    _dataUpdated.End();
    _poll.Cancel();
    _latestPostRequest.Cancel();
    _uploads.clear();
}

void Feed::TryLoadOrRefreshFeed(int64_t targetId, TimeSpan lastSyncLimit)
{
    if (targetId > 0 && lastSyncLimit > TimeSpan() && (targetId != _targetId || IsOlder(_lastSync, lastSyncLimit)))
        LoadWithRetry(targetId);
}

void Feed::LoadWithRetry(int64_t targetId)
{
    StopRetry();
    TaskUtils::Forget(StartRetryRoutine(targetId, _retry.GetToken()));
}

void Feed::StopRetry() { std::exchange(_retry, {}).Cancel(); }

Task<> Feed::StartRetryRoutine(int64_t targetId, CancellationToken token)
{
    int emptySeconds = RetrySeconds;
    while (!token.IsCancelled() && !_isDropped) {
        co_await Load(targetId, /*forceRefresh=*/true, token);
        if (token.IsCancelled() || !HasPagerErrorState())
            co_return;
        int const seconds = _pager->HasError()
            ? RetrySeconds
            : std::exchange(emptySeconds, std::min(2 * emptySeconds, LongestRetrySeconds));
        co_await TaskUtils::SafeDelay(TimeSpan::FromSeconds(seconds), token);
    }
}

Task<> Feed::Load(int64_t targetId, bool forceRefresh, CancellationToken token)
{
    if (_isDropped)
        co_return;
    if (_targetId != 0 && targetId != _targetId)
        _uploads.clear();
    if (targetId != _targetId || forceRefresh || HasPagerErrorState()) {
        _dataUpdated.End();
        _targetId = targetId;
        _pager = targetId == 0 ? nullptr : SocialAPI::CreateFeedPagerByIdAndSource(_source, targetId);
        if (_pager && _source == PostSource::SocialFeed)
            _dataUpdated = _pager->OnDataUpdated.Add([this](auto const& posts) { OnFeedDataLoaded(posts); });
    }
    auto const pager = _pager;
    if (!pager)
        co_return;
    _lastSync = Device::Clock::Get().Uptime();
    if (!pager->HasNext() || pager->IsFetching())
        co_return;

    co_await pager->Next();
    if (token.IsCancelled() || _isDropped || pager != _pager)
        co_return;
    if (!pager->HasError())
        AddUploadingPosts();
    if (HasPagerErrorState()) {
        OnLoadFailed();
        co_return;
    }
    auto const stars = InjectableElements::GetStarsSuggestionPost();
    if (_source == PostSource::SocialFeed && ShowsStars() && !GetPost(stars->Id)) // Once, however many pages come.
        InjectPostWithIndex(stars, InjectIndexForStarsSuggestion);
    OnPostsChanged();
}

void Feed::LoadMoreIfNearEndOfPage() { TaskUtils::Forget(Load(_targetId, /*forceRefresh=*/false)); }

bool Feed::HasPagerErrorState() const
{
    return _pager && (_pager->HasError() || (_source == PostSource::SocialFeed && IsAllLoaded() && PostCount() == 0));
}

PostPtr Feed::GetPost(int index)
{
    if (index < 0 || !_pager)
        return nullptr;
    std::vector<Media::MediaFile> files;
    for (int next = index; next < PostCount() && next - index < PreloadCount; ++next) {
        if (auto const post = _pager->GetItemByIndex(next); post && post->File.IsValid())
            files.push_back(post->File);
    }
    if (!files.empty())
        TaskUtils::Forget(
            Services::Need<Media::MediaStoreService>().PreloadFiles(std::move(files), /*skipVideos=*/true));
    return _pager->GetItemByIndex(index, [this] { LoadMoreIfNearEndOfPage(); });
}

PostPtr Feed::GetPost(std::string const& postId) const
{
    if (!_pager)
        return nullptr;
    auto const found = std::ranges::find_if(_pager->Data(), HasId(postId));
    return found == _pager->Data().end() ? nullptr : *found;
}

std::shared_ptr<Media::MediaUploader> Feed::GetUploader(std::string const& postId) const
{
    auto const found =
        std::ranges::find(_uploads, postId, [](Upload const& upload) { return upload.Uploader->TargetId; });
    return found == _uploads.end() ? nullptr : found->Uploader;
}

void Feed::InjectPostWithIndex(PostPtr post, int index)
{
    if (_pager)
        _pager->InsertAtIndex(std::move(post), index);
}

void Feed::InjectOrReplacePost(PostPtr const& post, std::shared_ptr<Media::MediaUploader> uploader)
{
    bool const hadUpload = RemoveUploads(post->Id);
    if (uploader) {
        _uploads.push_back(
            {post, uploader, uploader->OnCancelled.Add([this, postId = post->Id] { RemoveUploads(postId); })});
        if (_pager)
            _pager->RemoveAll(HasId(post->Id));
    }
    if (_pager)
        _pager->AddOrReplaceItem(post, HasId(post->Id));
    if (_pager || uploader || hadUpload)
        OnPostsChanged();
}

// The server lists a post only once it has its file. Without its row a failed upload could never be tried again.
void Feed::AddUploadingPosts()
{
    for (auto const& upload : _uploads) {
        if (!GetPost(upload.Post->Id))
            _pager->AddItem(upload.Post);
    }
}

bool Feed::RemoveUploads(std::string const& postId)
{
    return std::erase_if(_uploads, [&](Upload const& upload) { return upload.Uploader->TargetId == postId; }) > 0;
}

void Feed::RemovePost(std::string const& postId) { RemoveAll(HasId(postId)); }

void Feed::RemoveAll(std::function<bool(PostPtr const&)> const& isGone)
{
    if (_pager && _pager->RemoveAll(isGone) > 0)
        OnPostsChanged();
}

std::string Feed::LastSeenPost() const { return Services::Need<Storage::AppData>().Get<std::string>(LastSeenKey); }

bool Feed::HasNewPosts() const { return _latestPost && *_latestPost != LastSeenPost(); }

// A loaded feed counts as seen.
void Feed::OnFeedDataLoaded(std::vector<PostPtr> const& posts)
{
    auto const newest = std::ranges::find_if(posts, [](PostPtr const& post) {
        return post && !post->IsAdOrPromotion() && post->Type != PostTypes::StarsSuggestion;
    });
    _latestPost = newest == posts.end() ? "" : (*newest)->Id;
    if (HasNewPosts())
        Services::Need<Storage::AppData>().Set(LastSeenKey, *_latestPost);
    _latestPostRequest.Cancel();
    _poll.Cancel();
    TaskUtils::Forget(RefreshLatestPostRoutine());
}

Task<> Feed::RefreshLatestPostRoutine()
{
    while (!LastSeenPost().empty() && !HasNewPosts()) {
        co_await _poll.Only(TaskUtils::SafeDelay(TimeSpan::FromMinutes(LatestPostMinutes)));
        co_await _poll.Only(SyncLatestPost());
    }
}

Task<> Feed::SyncLatestPost()
{
    if (_isDropped || _source != PostSource::SocialFeed
        || !IsOlder(_latestPostSync, TimeSpan::FromMinutes(LatestPostMinutes)))
        co_return;
    _latestPostSync = Device::Clock::Get().Uptime();
    auto const userId = Shell::SignedInUserId();
    if (userId == 0)
        co_return;
    auto const latest = co_await _latestPostRequest.Only(SocialAPI::GetLatestPost(userId));
    if (latest.HasError()) {
        latest.Error()->DebugLog("Feed::SyncLatestPost: ");
    } else if (latest.Value()) {
        _latestPost = latest.Value()->Id;
        OnPostsChanged();
    }
}

PostPtr InjectableElements::GetStarsSuggestionPost()
{
    auto post = std::make_shared<Post>();
    post->Id = "stars_suggestion_post";
    post->Type = PostTypes::StarsSuggestion;
    return post;
}

}
