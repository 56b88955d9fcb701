#pragma once

#include "Core/Handle.h"
#include "Core/Task.h"
#include "Device/Camera.h"
#include "Lark/Media/MediaData.h"
#include "Lark/Shell/Services.h"

namespace Lark::Media {

using Device::CameraSide;

// Takes photos, after asking for what that needs.
class MediaService final : public IAppService, public Trackable {
public:
    // The file belongs to the caller. The type None when none was taken; who has refused the camera is told of it.
    Task<MediaData> TryOpenCameraForPhoto(CameraSide preferred);

    // The camera, and for videos the microphone before it.
    Task<bool> TryHandlePermissions(MediaType types);
    Task<bool> HasAudioPermissions();
};

}
