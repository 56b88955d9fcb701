/*
 * Checks the permissions, opens the camera overlay and wraps the resulting file as MediaData.
 * Photos and videos share TryOpenCamera and differ in the permissions they need and the overlay
 * call they make.
 */
#include "Lark/Media/Screens/MediaService.h"

#include "Device/SystemInfo.h"
#include "Lark/Controls/Overlays/DevicePermissionMissingOverlay.h"
#include "Lark/Media/Screens/CameraOverlay.h"
#include "Lark/Shell/DeviceManager.h"

namespace Lark::Media {

using Device::Permission;

Task<MediaData> MediaService::TryOpenCamera(MediaType type, CameraSide preferred)
{
    // A second request while the camera is open ends with the type None.
    if (Device::Camera::Get().IsOpen())
        co_return {};
    if (!co_await TryHandlePermissions(type == MediaType::Video ? GetVideoPermissionMediaType() : type)) {
        // Asking for the camera alone tells which permission to name: if it is granted, the
        // microphone was the one missing.
        bool const hasCamera = co_await TryHandlePermissions(MediaType::Image);
        co_await Controls::DevicePermissionMissingOverlay::Open(
            hasCamera ? Permission::Microphone : Permission::Camera);
        co_return {};
    }
    auto const path = co_await (type == MediaType::Video ? CameraOverlay::RecordVideo(preferred, MaxVideoLength)
                                                         : CameraOverlay::TakePhoto(preferred));
    if (path.empty())
        co_return {};
    // The texture stays null, so callers decode the path themselves. Copies of the result share
    // the TemporaryFile.
    co_return {type, path, nullptr, std::make_shared<TemporaryFile const>(path)};
}

MediaType MediaService::GetVideoPermissionMediaType() const
{
    return Device::SystemInfo::Get().AndroidSdkLevel() >= 0 ? MediaType::Image : MediaType::Video;
}

Task<bool> MediaService::TryHandlePermissions(MediaType types)
{
    std::vector<Permission> permissions{Permission::Camera};
    // Video gives Microphone, Camera in that order, and Image gives just Camera.
    if (HasFlag(types, MediaType::Video))
        permissions.insert(permissions.begin(), Permission::Microphone);
    co_return co_await Services::Need<Shell::DeviceManager>().HasPermissions(permissions);
}

Task<bool> MediaService::HasAudioPermissions()
{
    co_return co_await Services::Need<Shell::DeviceManager>().HasPermissions({Permission::Microphone});
}

}
