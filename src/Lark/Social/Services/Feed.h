#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Core/Cancellation.h"
#include "Core/DateTime.h"
#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Latest.h"
#include "Lark/Social/Services/SocialAPI.h"

namespace Lark::Media {
class MediaUploader;
}

namespace Lark::Social {

class Feed;
using FeedPtr = std::shared_ptr<Feed>;

// The posts of one round, golfer or comment thread, or the signed-in user's social feed. There is one feed for each
// source, which all screens share. It retries by itself, and fetches more as posts near the end are read. Posts that are
// deleted, and those of golfers who get blocked, leave it.
class Feed final : public Trackable {
public:
    static constexpr int InjectIndexForStarsSuggestion = 2;

    static FeedPtr GetInstance(PostSource source);
    // A dropped feed stops loading. All are dropped when the user goes.
    static void DeleteInstance(PostSource source);
    static void Clear();
    static Event<PostSource, FeedPtr const&>& OnInstanceChanged(); // With null when it was dropped.

    explicit Feed(PostSource source);

    Event<> OnPostsChanged; // Also when HasNewPosts may have changed.
    Event<> OnLoadFailed; // A load has ended in the error state.

    // Loads unless this target has been loaded within the limit.
    void TryLoadOrRefreshFeed(int64_t targetId, TimeSpan lastSyncLimit);
    void LoadWithRetry(int64_t targetId); // From the first page.
    void Refresh() { LoadWithRetry(_targetId); }
    void StopRetry();
    // The next page; the first one if forced, for another target, or after an error.
    Task<> Load(int64_t targetId, bool forceRefresh, CancellationToken token = {});
    void LoadMoreIfNearEndOfPage();

    int64_t TargetId() const { return _targetId; }
    PostPagerPtr const& Pager() const { return _pager; } // Null before the first load.
    int PostCount() const { return _pager ? _pager->FetchedCount() : 0; }
    bool IsAllLoaded() const { return _pager && !_pager->HasNext(); }
    bool HasPagerErrorState() const; // An empty social feed counts.
    PostPtr GetPost(int index); // Also prefetches the pictures of the next posts.
    PostPtr GetPost(std::string const& postId) const;
    std::shared_ptr<Media::MediaUploader> GetUploader(std::string const& postId) const;

    void InjectPostWithIndex(PostPtr post, int index);
    // For the user's own posts. Without an uploader, the post's upload has ended.
    void InjectOrReplacePost(PostPtr const& post, std::shared_ptr<Media::MediaUploader> uploader = {});
    void RemovePost(std::string const& postId);

    // Of the social feed: whether the server has a newer post than the user has seen. It is asked every two minutes at most.
    bool HasNewPosts() const;
    Task<> SyncLatestPost();

private:
    struct Upload {
        PostPtr Post;
        std::shared_ptr<Media::MediaUploader> Uploader;
        Subscription Cancelled;
    };

    void RemoveAll(std::function<bool(PostPtr const&)> const& isGone);
    void Stop();
    Task<> StartRetryRoutine(int64_t targetId, CancellationToken token);
    void AddUploadingPosts();
    bool RemoveUploads(std::string const& postId);
    void OnFeedDataLoaded(std::vector<PostPtr> const& posts);
    Task<> RefreshLatestPostRoutine();
    std::string LastSeenPost() const;

    PostSource _source;
    int64_t _targetId = 0;
    PostPagerPtr _pager;
    Subscription _dataUpdated;
    std::optional<double> _lastSync; // These two are in device uptime.
    CancellationSource _retry;
    std::vector<Upload> _uploads;
    bool _isDropped = false;

    std::optional<std::string> _latestPost; // The newest that is known of.
    std::optional<double> _latestPostSync;
    Latest _poll;
    Latest _latestPostRequest;
    Subscriptions _changes;
};

namespace InjectableElements {

PostPtr GetStarsSuggestionPost(); // Stands for the row of featured players.

}

}
