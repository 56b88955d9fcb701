/*
 * Moves pictures and videos between the device's gallery and the application. Get goes from the
 * permission through the picker to CreateFromPath, which decodes a preview, while Set goes from
 * the permission to a save under a generated name. File reading, decoding and saving run in the
 * background. No state is kept here between calls.
 */
#include "Lark/Media/Screens/MediaGallery.h"

#include <algorithm>

#include "Core/IOUtils.h"
#include "Core/MainLoop.h"
#include "Core/Text.h"
#include "Device/Gallery.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Controls/Overlays/DevicePermissionMissingOverlay.h"
#include "Lark/Media/Screens/GalleryPicker.h"
#include "Lark/Media/Services/MediaValidator.h"
#include "Lark/Media/Services/TextureExtensions.h"
#include "Lark/Shell/DeviceManager.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Video/Decoder.h"

namespace Lark::Media::MediaGallery {

using Device::Permission;

namespace {

TexturePtr LoadVideoStill(std::string const& path, int longSide)
{
    auto const decoder = Video::Decoder::Open(path, {.LongSide = longSide, .WithSound = false});
    // A file that can't be opened and one without a frame both end as an empty optional, and so as
    // a null texture.
    auto frame = decoder ? decoder->Next() : std::nullopt;
    if (!frame)
        return nullptr;
    return std::make_shared<Stage::Texture>(frame->Width, frame->Height, std::move(frame->Pixels), /*isReadable=*/true);
}

Task<bool> HasPermission(Permission permission, bool showErrorDialog)
{
    auto const device = Services::Get<Shell::DeviceManager>();
    // A missing DeviceManager counts as a denied permission.
    bool const hasPermission = device && co_await device->HasPermissions({permission});
    if (!hasPermission && showErrorDialog)
        co_await Controls::DevicePermissionMissingOverlay::Open(permission);
    co_return hasPermission;
}

}

Task<MediaData> Get(MediaType types)
{
    // The open picker is checked first, so a second call returns the type None without asking for
    // the permission.
    if (GalleryPicker::IsOpen() || !co_await HasPermission(Permission::GalleryRead, /*showErrorDialog=*/true))
        co_return {};
    auto const path = co_await GalleryPicker::Pick(types);
    if (Text::IsBlank(path))
        co_return {};
    auto const type = TypeOf(path);
    // Created after the picker has answered and held until the return, so input is blocked while
    // the file is decoded.
    Shell::LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    auto const texture = co_await CreateFromPath(type, path);
    co_return {type, path, texture};
}

Task<ErrorPtr> Set(MediaData media, bool showErrorDialog)
{
    if (!co_await HasPermission(Permission::GalleryWrite, showErrorDialog))
        co_return Error::NoPermissions();
    // The lambda holds its own copy of the media, so a temporary file it owns outlives the caller.
    // The name has no extension yet, because that depends on the path or the encoding.
    co_return co_await MainLoop::RunInBackground([media, name = GenerateFileName("")]() -> ErrorPtr {
        auto& gallery = Device::Gallery::Get();
        bool isSaved = true;
        if (!Text::IsBlank(media.MediaPath)) {
            isSaved = gallery.SaveFile(Album, name + IOUtils::GetExtension(media.MediaPath), media.MediaPath);
        } else if (media.Type != MediaType::Video) {
            auto const encoded = TextureUtils::TryEncode(media.Texture);
            if (!encoded)
                return Error::MediaInvalid();
            isSaved = gallery.Save(Album, name + encoded->Extension, encoded->Bytes);
        }
        return isSaved ? nullptr : Error::IOError();
    });
}

Task<TexturePtr> CreateFromPath(MediaType type, std::string path, int longSide)
{
    return MainLoop::RunInBackground([type, path = std::move(path), longSide]() -> TexturePtr {
        if (type == MediaType::Video)
            return LoadVideoStill(path, std::min(longSide, MaxVideoPreviewSize));
        // Checked before the read, so that an oversized file is never loaded into memory.
        if (IOUtils::FileSize(path) > MediaValidator::ImageSizeLimit)
            return nullptr;
        return TextureExtensions::Decode(IOUtils::FileRead(path).value_or(""), longSide);
    });
}

std::string GenerateFileName(std::string_view ext)
{
    // At 1700000000 seconds, ".png" gives "Lark_Media_1700000000.png".
    return "Lark_Media_" + std::to_string(int64_t(ServerTime::Time().UnixSeconds())) + std::string(ext);
}

MediaType TypeOf(std::string_view path)
{
    using enum Device::FileKind;
    auto const kind = Device::Gallery::KindOf(path);
    // Whatever is neither video nor audio counts as an image.
    return kind == Video ? MediaType::Video : kind == Audio ? MediaType::Audio : MediaType::Image;
}

}
