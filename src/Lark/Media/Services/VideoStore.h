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

// Keeps videos as files, so that they can be played and shared. Of an address the query doesn't count.
class VideoStore : public Trackable {
public:
    // Gets the key, the share that has arrived, and in the end the file; without one the download has failed.
    using VideoLoadingProgress =
        std::function<void(std::string const& key, float progress, std::string const& filePath)>;

    VideoStore(std::string const& folder, bool logsEnabled = false);

    // Where the file is, after a download if needed. While one runs for another listener it answers MediaNotReady at
    // once; the listener is told all the same.
    Task<Result<std::string>> Get(std::string url, std::string cacheKey = {}, VideoLoadingProgress onProgress = {});

    bool TryGetCached(std::string_view cacheKey, std::string& filePath) const;
    VideoState GetState(std::string const& cacheKey) const;
    std::string GetPath(MediaFile const* file, std::string_view cacheKey = {}) const; // Empty when there is no file.
    static std::string GetCacheHashForKey(std::string_view cacheKey);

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
