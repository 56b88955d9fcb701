/*
 * Connects the screens with the camera, gallery, cropper, viewers and post views. The menu
 * functions build on OpenMediaBottomMenuOverlay, which leads to OpenCaptureView or
 * MediaGallery::Get, and then pass the medium on to cropping or to a new post. A medium from the
 * camera arrives with a path but no texture, so the steps after it decode the file when they need
 * a picture.
 */
#include "Lark/Media/Screens/MediaViewBridge.h"

#include "Core/EnumNames.h"
#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"
#include "Lark/Media/Screens/ImageCropper.h"
#include "Lark/Media/Screens/MediaGallery.h"
#include "Lark/Media/Screens/MediaOverlay.h"
#include "Lark/Media/Screens/MediaPostView.h"
#include "Lark/Media/Screens/Video/VideoOverlay.h"
#include "Lark/Media/Services/MediaUploader.h"
#include "Lark/Media/Services/MediaValidator.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Storage/Drafts.h"
#include "Lark/Storage/MemoryCache.h"

namespace Lark::Media::MediaViewBridge {

using Controls::ButtonListType;
using Stage::TexturePtr;
namespace Drafts = Storage::Drafts;

void OpenMediaView(TexturePtr const& texture)
{
    if (auto const overlay = Shell::AppCanvas::Instance()->OpenResourceToView<MediaOverlay>(
            "MediaOverlayView", /*ignoreStatusBarAndSafeArea=*/true))
        overlay->Open(texture);
}

void OpenVideoPlayer(std::string const& mediaPath)
{
    if (auto const overlay = Shell::AppCanvas::Instance()->OpenResourceToView<VideoOverlay>(
            "UI/Media/VideoOverlay", /*ignoreStatusBarAndSafeArea=*/true))
        TaskUtils::Forget(overlay->Open(mediaPath));
}

Task<MediaData> OpenCaptureView(MediaType mediaType, CameraSide preferred)
{
    auto const camera = Services::Get<MediaService>();
    // The type must be exactly one of the two, so the combination of Image and Video is refused as
    // well.
    if (!camera || (mediaType != MediaType::Image && mediaType != MediaType::Video))
        co_return {};
    auto const taken = co_await (mediaType == MediaType::Image ? camera->TryOpenCameraForPhoto(preferred)
                                                               : camera->TryOpenCameraForVideo(preferred));
    // Not awaited, so the caller gets the medium at once. SaveMedia takes it by value and so keeps
    // the temporary file while saving.
    if (taken.Type != MediaType::None)
        TaskUtils::Forget(SaveMedia(taken));
    co_return taken;
}

Task<> SaveMedia(MediaData media)
{
    auto const error = co_await MediaGallery::Set(media, /*showErrorDialog=*/false);
    if (error)
        Analytics::LogError(error->SetSource("MediaViewBridge:SaveMedia"));
}

Task<TexturePtr> OpenAssetCaptureView(AssetType type, CameraSide preferred)
{
    auto const photo = co_await OpenCaptureView(MediaType::Image, preferred);
    if (photo.Type == MediaType::None)
        co_return nullptr;
    // Awaiting here keeps photo alive, and with it the temporary file behind the path, until the
    // cropping is done.
    co_return co_await ShowCropView(photo.MediaPath, type);
}

Task<TexturePtr> ShowCropView(std::string path, AssetType assetType)
{
    auto const picture = co_await MediaGallery::CreateFromPath(MediaType::Image, path);
    // A file that can't be read gives a null picture, which the other overload reports.
    co_return co_await ShowCropView(picture, assetType);
}

Task<TexturePtr> ShowCropView(TexturePtr picture, AssetType assetType)
{
    // Not a coroutine: it returns the cropper's task directly, and needs a finished task for the
    // null case.
    if (!picture) {
        Shell::PopupManager::Error(Error::MediaInvalid());
        return Task<TexturePtr>::FromValue(nullptr);
    }
    bool const isAvatar = assetType == AssetType::Avatar;
    return ImageCropper::Crop(picture, isAvatar ? AvatarAspectRatio : CoverAspectRatio, isAvatar);
}

Task<MediaData> OpenMediaBottomMenuOverlay(MediaType mediaTypes, bool canPickFromGallery, CameraSide preferred)
{
    // The callbacks hold copies that complete the same task, so a tap on a row or the closing of
    // the menu resumes this function.
    TaskSource<std::optional<ButtonListType>> const answer;
    std::vector<Controls::ButtonListButtonConfig> rows;
    auto const add = [&](ButtonListType type) {
        rows.push_back(Controls::ButtonListHelper::Get(type, [answer, type](bool) {
            answer.SetValue(std::optional(type));
        }).value());
    };
    if (HasFlag(mediaTypes, MediaType::Image))
        add(ButtonListType::TakePicture);
    if (HasFlag(mediaTypes, MediaType::Video))
        add(ButtonListType::TakeVideo);
    if (canPickFromGallery)
        add(ButtonListType::ChoosePicFromCameraRoll);
    // With neither type requested and no gallery allowed there is nothing to choose, so no menu
    // opens.
    if (rows.empty())
        co_return {};
    auto const menu = Controls::BottomMenuOverlay::Open("", /*showCloseButton=*/false, rows);
    menu->AddOnCloseCallback([answer] { answer.SetValue(std::nullopt); });
    // Closing the menu gives nullopt, which equals none of the types below and falls through to
    // the empty result.
    auto const chosen = co_await answer.GetTask();
    if (chosen == ButtonListType::TakePicture)
        co_return co_await OpenCaptureView(MediaType::Image, preferred);
    if (chosen == ButtonListType::TakeVideo)
        co_return co_await OpenCaptureView(MediaType::Video, preferred);
    // Both types are offered whatever mediaTypes says, so a caller that wants just photos must
    // handle a video.
    if (chosen == ButtonListType::ChoosePicFromCameraRoll)
        co_return co_await MediaGallery::Get(MediaType::Image | MediaType::Video);
    co_return {};
}

Task<TexturePtr> OpenAssetMenu(AssetType type, CameraSide preferred)
{
    auto const media = co_await OpenMediaBottomMenuOverlay(MediaType::Image, /*canPickFromGallery=*/true, preferred);
    if (media.Type == MediaType::None)
        co_return nullptr;
    // A photo from the camera has no texture yet and goes by its path, as does a gallery image
    // that could not be decoded. A video from the gallery is passed on as null, so that
    // ShowCropView reports it as invalid.
    bool const isTaken = media.Type == MediaType::Image && !media.Texture;
    co_return co_await (isTaken ? ShowCropView(media.MediaPath, type)
                                : ShowCropView(media.Type == MediaType::Image ? media.Texture : nullptr, type));
}

Task<> OpenWritePostViewWithMedia(
    Social::PostSource source, MediaType mediaTypes, bool canPickFromGallery, CameraSide preferred)
{
    auto const media = co_await OpenMediaBottomMenuOverlay(mediaTypes, canPickFromGallery, preferred);
    if (media.Type == MediaType::None)
        co_return;
    // Stored before the navigation, so that the page finds them when it opens. The Owned entry
    // keeps a temporary file alive after this function has returned.
    Storage::MemoryCache::Set(FeedPostMediaPathKey, media.MediaPath);
    Storage::MemoryCache::Set(FeedPostMediaTypeKey, media.Type);
    Storage::MemoryCache::Set(FeedPostMediaOwnedKey, media.Owned);
    Shell::Router::Next("/writepost/" + EnumText(source) + "/True");
}

Task<> OpenPostView(Social::PostSource source, std::string targetId, MediaData media, std::string draft)
{
    // Media from the camera come without a texture, and for a video this gives the first frame.
    if (!media.Texture)
        media.Texture = co_await MediaGallery::CreateFromPath(media.Type, media.MediaPath);
    if (!media.Texture) {
        Shell::PopupManager::Error(MediaValidator::ExplainUnreadable(media));
        co_return;
    }
    // A draft that was passed in is used as it is. A new one gets a random ending, so that several
    // can exist for the same target.
    if (draft.empty()) {
        draft = MediaPostView::DraftsFor(targetId) + StringExtensions::CreateRandomString();
        // No error means the draft has the medium, so the path is switched to the draft's file.
        // Otherwise the original path stays in use.
        if (!co_await AttachToDraft(draft, media)) // Where there is no room for it, it can still be sent.
            media.MediaPath = Drafts::MediaOf(Drafts::Load(draft)).MediaPath;
    }
    // The arguments are moved last, since targetId and media are still needed for the draft above.
    if (auto const view = Shell::AppCanvas::Instance()->OpenResourceToView<MediaPostView>(
            "MediaPostView", /*ignoreStatusBarAndSafeArea=*/true))
        view->Open(source, std::move(targetId), std::move(media), std::move(draft));
}

}
