#pragma once

#include "Core/Handle.h"
#include "Core/Task.h"
#include "Device/Camera.h"
#include "Lark/Base/Services.h"
#include "Lark/Media/Model/MediaData.h"

namespace Lark::Media {

using Device::CameraSide;

// Takes photos and videos, after asking for the permissions.
class MediaService final : public IAppService, public Trackable {
public:
    static constexpr int MaxVideoLength = 10; // Seconds.

    // The result has the type None if no photo was taken. Tells the user if the camera permission is denied.
    Task<MediaData> TryOpenCameraForPhoto(CameraSide preferred) { return TryOpenCamera(MediaType::Image, preferred); }
    Task<MediaData> TryOpenCameraForVideo(CameraSide preferred) { return TryOpenCamera(MediaType::Video, preferred); }

    // The camera, and for videos the microphone before it.
    Task<bool> TryHandlePermissions(MediaType types);
    MediaType GetVideoPermissionMediaType() const; // On some phones the camera is enough for a video.
    Task<bool> HasAudioPermissions();

private:
    Task<MediaData> TryOpenCamera(MediaType type, CameraSide preferred);
};

}
