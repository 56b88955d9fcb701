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

// The pictures and videos that are kept on this device:
//
//     Services::Get<MediaStoreService>()->Images.Get(url)
class MediaStoreService final : public IAppService, public Trackable {
public:
    // Its folders stand in the given one. Phones with little memory load less at once and give back more of it.
    MediaStoreService(std::string const& folder, bool isLowMemoryDevice, Shell::FocusManager* focus = nullptr,
        bool logsEnabled = false);

    ImageStore Images;
    VideoStore Videos;

    // For a list that is about to be shown. What fails is loaded when it is asked for.
    Task<> PreloadFiles(std::vector<MediaFile> files, bool skipVideos);

    // The file of what was loaded before, under its address or the key. Empty when there is none.
    std::string GetFilePath(MediaFile const* file, std::string_view cacheKey = {}) const;
    // The file of a video, after a download if needed. Empty when that fails.
    Task<std::string> GetVideoPath(MediaFile file);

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
