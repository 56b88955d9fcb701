#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Handle.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Storage/FSBLOBStore.h"

namespace Lark::Media {

struct MediaFile;

enum class VideoState { None, NeedToLoad, PrepareLoading, Loading, Ready };

// Caches videos as files, so that they can be played and shared. A URL's query isn't part of the cache key.
class VideoStore : public Trackable {
public:
    // Gets the key, the share that has arrived, and in the end the file; without one the download has failed.
    using VideoLoadingProgress =
        std::function<void(std::string const& key, float progress, std::string const& filePath)>;

    VideoStore(std::string const& folder, bool logsEnabled = false);

    // The file's path, downloading it if needed. If a download is already running for another listener it returns
    // MediaNotReady immediately, but still notifies this listener.
    Task<Result<std::string>> Get(std::string url, std::string cacheKey = {}, VideoLoadingProgress onProgress = {});

    bool TryGetCached(std::string_view cacheKey, std::string& filePath) const;
    VideoState GetState(std::string const& cacheKey) const;
    std::string GetPath(MediaFile const* file, std::string_view cacheKey = {}) const; // Empty when there is no file.
    static std::string GetCacheHashForKey(std::string_view cacheKey);

    void Forget(std::string const& filePath); // What turned out to be no video.
    void Clear();

private:
    Task<Result<std::string>> StartLoading(std::string url, std::string key);
    void HandleProgress(std::string const& key, float progress, std::string const& filePath, bool isLast);
    void Log(std::string const& text) const;

    Storage::FSBLOBStore _store;
    bool _logsEnabled;
    std::map<std::string, std::vector<VideoLoadingProgress>> _listeners; // Of the downloads that run, by key.
};

}
