/*
 * Holds the rear camera open between Play and Stop and turns its frames into textures.
 */
#include "Lark/Media/Services/Qr/ISource.h"

#include "Device/Camera.h"

namespace Lark::Media::Qr {

bool PhoneCameraSource::Play()
{
    _isRunning = _isRunning || Device::Camera::Get().Open(Device::CameraSide::Rear);
    return _isRunning;
}

void PhoneCameraSource::Stop()
{
    if (std::exchange(_isRunning, false))
        Device::Camera::Get().Close();
    _texture = nullptr;
}

bool PhoneCameraSource::Update()
{
    auto const frame = _isRunning ? Device::Camera::Get().NextFrame() : nullptr;
    // A new texture for each frame, since a worker may still be reading the last one.
    if (frame)
        _texture = std::make_shared<Stage::Texture>(frame->Width, frame->Height, frame->Pixels, /*isReadable=*/true);
    return frame != nullptr;
}

}
