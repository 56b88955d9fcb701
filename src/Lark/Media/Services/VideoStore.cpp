/*
 * Downloads videos into a folder-backed store and hands out the paths of the stored files. Get
 * looks in the store first, then at the downloads that have listeners under the same key, and
 * starts a request through StartLoading only when neither helps. The progress callbacks wait in
 * _listeners by key; HandleProgress calls them and removes the entry with the last report. File
 * names come from a hash of the key, so lookup and download have to use the same key to meet at
 * the same file.
 */
#include "Lark/Media/Services/VideoStore.h"

#include <filesystem>

#include "Core/IOUtils.h"
#include "Core/Log.h"
#include "Core/Text.h"
#include "Device/HttpClient.h"
#include "Lark/Api/Uri.h"
#include "Lark/Media/Model/ContentTypes.h"
#include "Lark/Media/Model/MediaFile.h"
#include "Lark/Media/Services/ImageStore.h"

namespace Lark::Media {

VideoStore::VideoStore(std::string const& folder, bool logsEnabled) : _store(folder), _logsEnabled(logsEnabled) {}

void VideoStore::Log(std::string const& text) const
{
    if (_logsEnabled)
        Log::Info(text);
}

std::string VideoStore::GetCacheHashForKey(std::string_view cacheKey)
{
    // An empty hash stays empty instead of becoming a bare extension, which TryGetCached then
    // takes as a miss.
    auto const hash = ImageStore::GenerateHashForKey(cacheKey);
    return hash.empty() ? "" : hash + std::string(MediaExtensions::Mp4);
}

Task<Result<std::string>> VideoStore::Get(std::string url, std::string cacheKey, VideoLoadingProgress onProgress)
{
    // Without a cache key the URL itself is the key, for the file name as well as for the
    // listeners.
    auto const key = cacheKey.empty() ? url : cacheKey;
    // The URL is checked before the store, so an invalid one fails even if the key has a file.
    if (!Api::Uri::Parse(url)) {
        if (onProgress)
            onProgress(key, 1, "");
        co_return Error::MediaUrlInvalid();
    }
    std::string path;
    if (TryGetCached(key, path)) {
        Log("VideoStorage:GetVideo:Stored: " + key + " : " + url);
        if (onProgress)
            onProgress(key, 1, path);
        co_return path;
    }
    // The callback joins the running download, and its last report brings the path. An empty
    // callback is queued too; HandleProgress skips it.
    if (auto const running = _listeners.find(key); running != _listeners.end()) {
        Log("VideoStorage:GetVideo:Loading: " + key + " : " + url);
        running->second.push_back(std::move(onProgress));
        co_return Error::MediaNotReady();
    }
    // Registered before the request starts, because HandleProgress finds its listeners only
    // through this map.
    if (onProgress)
        _listeners[key].push_back(std::move(onProgress));
    co_return co_await StartLoading(url, key);
}

Task<Result<std::string>> VideoStore::StartLoading(std::string url, std::string key)
{
    Handle<VideoStore> const self(this);
    std::string path;
    // Called for the path it fills in; the result doesn't matter here.
    _store.Has(GetCacheHashForKey(key), path);
    IOUtils::DirEnsure(std::filesystem::path(path).parent_path());
    // The body goes to a neighbouring name first, so that a half-loaded video is never found under
    // the final one.
    auto const part = path + ".part";
    Device::HttpRequest request{
        .Url = url,
        .MaxBodyLength = 200 * 1024 * 1024, // No larger one can be uploaded.
        .DownloadPath = part,
        .OnDownloadProgress =
            [self, key](int64_t received, int64_t total) {
                // 50 of 200 bytes give 0.25. An unknown total gives 0 rather than a division by
                // zero.
                if (self)
                    self->HandleProgress(
                        key, total > 0 ? float(double(received) / double(total)) : 0, "", /*isLast=*/false);
            },
    };
    auto const result = co_await Device::HttpClient::Get().Send(std::move(request));
    auto const& response = result.Response;
    bool const isLoaded = response && response->StatusCode >= 200 && response->StatusCode < 300;
    // The move is tried only after a 2xx status. If it fails, the code goes on to the failure path
    // below.
    if (isLoaded && IOUtils::FileMove(part, path)) {
        HandleProgress(key, 1, path, /*isLast=*/true);
        co_return path;
    }
    IOUtils::FileDelete(part);
    Log(response ? "VideoStorage:StartLoading:Request Failed"
                 : "VideoStorage:StartLoading:Exception: " + result.ErrorMessage);
    // Progress 1 with an empty path means failure. As the last report it also clears the key, so
    // that a later Get can try again.
    HandleProgress(key, 1, "", /*isLast=*/true);
    co_return response ? Error::IOError()->Wrap(Error::FromHttpStatus(response->StatusCode))
                       : Error::UnknownError()->Wrap(Error::Network(result.ErrorMessage));
}

void VideoStore::HandleProgress(std::string const& key, float progress, std::string const& filePath, bool isLast)
{
    auto const found = _listeners.find(key);
    if (found == _listeners.end())
        return;
    auto const listeners = found->second; // One of them may ask for the video again.
    // Erased before the calls, so that a listener that calls Get again isn't queued for a download
    // that has ended.
    if (isLast)
        _listeners.erase(found);
    for (auto const& listener : listeners) {
        if (listener)
            listener(key, progress, filePath);
    }
}

bool VideoStore::TryGetCached(std::string_view cacheKey, std::string& filePath) const
{
    auto const name = GetCacheHashForKey(cacheKey);
    if (name.empty())
        return false;
    bool const isStored = _store.Has(name, filePath);
    Log("VideoStorage::GetVideoFromCache:" + std::string(cacheKey) + " => " + (isStored ? filePath : "Not found"));
    return isStored;
}

VideoState VideoStore::GetState(std::string const& cacheKey) const
{
    // A blank key counts as Ready, as there is nothing to load for it. A stored file takes
    // precedence over a running download.
    std::string path;
    if (Text::IsBlank(cacheKey) || TryGetCached(cacheKey, path))
        return VideoState::Ready;
    return _listeners.contains(cacheKey) ? VideoState::Loading : VideoState::NeedToLoad;
}

std::string VideoStore::GetPath(MediaFile const* file, std::string_view cacheKey) const
{
    std::string path;
    // The file's own URL is tried before the key. The path may be filled in on a miss too, so a
    // double miss returns a fresh empty string.
    if ((file && TryGetCached(file->Url, path)) || TryGetCached(cacheKey, path))
        return path;
    return {};
}

void VideoStore::Forget(std::string const& filePath) { IOUtils::FileDelete(filePath); }

void VideoStore::Clear() { _store.Clear(); }

}
