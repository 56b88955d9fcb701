/*
 * Joins the image store and the video store under one folder and decides when images leave memory
 * and how many files are fetched at once. Losing focus and a warning of low memory both lead to
 * FreeMemory, which trims images only. PreloadFiles works through its list patch by patch in
 * HandlePatch, while GetVideoPath waits for a single video.
 */
#include "Lark/Media/Services/MediaStoreService.h"

#include "Core/CollectionExtensions.h"
#include "Core/Log.h"
#include "Core/TaskUtils.h"
#include "Device/Lifecycle.h"
#include "Lark/Media/Model/ContentTypes.h"
#include "Lark/Shell/FocusManager.h"

namespace Lark::Media {

MediaStoreService::MediaStoreService(
    std::string const& folder, bool isLowMemoryDevice, Shell::FocusManager* focus, bool logsEnabled)
    : Images(folder + "/images", logsEnabled),
      Videos(folder + "/videos", logsEnabled),
      _patchSize(isLowMemoryDevice ? 5 : 10),
      _autoFreeMemoryRate(isLowMemoryDevice ? 0.15f : 0.05f)
{
    if (focus)
        _subscriptions += focus->OnFocus.Add([this](bool hasFocus) { OnFocus(hasFocus); });
    _subscriptions += Device::Lifecycle::Get().OnLowMemory.Add([this] { OnLowMemory(); });
}

void MediaStoreService::OnFocus(bool focus)
{
    if (!focus)
        FreeMemory(_autoFreeMemoryRate);
}

void MediaStoreService::OnLowMemory()
{
    Log::Info("MediaStoreService::OnLowMemory: Freeing memory");
    FreeMemory(_autoFreeMemoryRate);
}

Task<> MediaStoreService::PreloadFiles(std::vector<MediaFile> files, bool skipVideos)
{
    // The next patch starts only when the one before it is done, which bounds the loads at one
    // time. With a patch size of 5, 23 files make four patches of 5 and one of 3.
    for (auto& patch : CollectionExtensions::Split(std::move(files), std::size_t(_patchSize)))
        co_await HandlePatch(std::move(patch), skipVideos);
}

Task<> MediaStoreService::HandlePatch(std::vector<MediaFile> patch, bool skipVideos)
{
    std::vector<Task<Result<TextureItem>>> images;
    std::vector<Task<Result<std::string>>> videos;
    for (auto const& file : patch) {
        if (file.Url.empty() || file.ContentType.empty())
            continue;
        // Only a video in the state NeedToLoad is asked for; one in another state is left as it
        // is.
        if (ContentTypes::IsVideo(file.ContentType) && !skipVideos
            && Videos.GetState(file.Url) == VideoState::NeedToLoad)
            videos.push_back(Videos.Get(file.Url));
        // Asked for a video as well, and even when videos are skipped, so that its image can be
        // there before it plays.
        if (auto const image = file.GetImage(); !Images.IsInMemory(image))
            images.push_back(Images.Get(image));
    }
    // Everything in the patch is requested before the first wait, so the loads can overlap. The
    // results are dropped: one failure neither stops the others nor reaches the caller.
    for (auto const& image : images)
        (void)co_await image;
    for (auto const& video : videos)
        (void)co_await video;
}

std::string MediaStoreService::GetFilePath(MediaFile const* file, std::string_view cacheKey) const
{
    if (!file || file->Url.empty())
        return {};
    return ContentTypes::IsVideo(file->ContentType) ? Videos.GetPath(file, cacheKey) : Images.GetPath(file, cacheKey);
}

Task<Result<std::string>> MediaStoreService::GetVideoPath(MediaFile file)
{
    if (file.Url.empty())
        co_return Error::MediaUrlInvalid();
    auto path = co_await Videos.Get(file.Url);
    // Asks again after each pause of 100 milliseconds until there is a path or a different error.
    // If the other fetch fails, the next Get may start one of its own.
    while (path.HasError() && path.Error() == Error::MediaNotReady()) { // Somebody else is fetching it.
        co_await TaskUtils::SafeDelay(100);
        path = co_await Videos.Get(file.Url);
    }
    co_return path;
}

void MediaStoreService::ClearStores()
{
    Images.Clear();
    Videos.Clear();
}

}
