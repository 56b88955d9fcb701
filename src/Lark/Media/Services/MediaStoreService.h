#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Base/Services.h"
#include "Lark/Media/Model/MediaFile.h"
#include "Lark/Media/Services/ImageStore.h"
#include "Lark/Media/Services/VideoStore.h"

namespace Lark::Shell {

class FocusManager;

}

namespace Lark::Media {

// The device's cache of images and videos:
//
//     Services::Need<MediaStoreService>().Images.Get(url)
class MediaStoreService final : public IAppService, public Trackable {
public:
    // Creates its folders inside the given one. On phones with little memory it loads less at once and frees more.
    MediaStoreService(std::string const& folder, bool isLowMemoryDevice, Shell::FocusManager* focus = nullptr,
        bool logsEnabled = false);

    ImageStore Images;
    VideoStore Videos;

    // Prefetches for a list that is about to be shown. What fails is loaded again on demand.
    Task<> PreloadFiles(std::vector<MediaFile> files, bool skipVideos);

    // The file of what was loaded before, under its address or the key. Empty when there is none.
    std::string GetFilePath(MediaFile const* file, std::string_view cacheKey = {}) const;
    // The file of a video, after a download if needed. Empty when that fails.
    Task<Result<std::string>> GetVideoPath(MediaFile file);

    void ClearStores();
    void FreeMemory(float ratio) { Images.FreeMemory(ratio); }

private:
    Task<> HandlePatch(std::vector<MediaFile> patch, bool skipVideos);
    void OnFocus(bool focus);
    void OnLowMemory();

    int _patchSize;
    float _autoFreeMemoryRate;
    Subscriptions _subscriptions;
};

}
