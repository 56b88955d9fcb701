#pragma once

#include "Device/Camera.h"

#include <string>

namespace Lark::App {

// A camera that sees a picture file, and the painted course until it is given one. That is how a QR code is scanned at a
// desk.
class PictureCamera final : public Device::Camera {
public:
    bool Show(std::string const& path); // False when it is no picture.

    bool Open(Device::CameraSide side) override { return _painted->Open(side); }
    void Close() override { _painted->Close(); }
    bool IsOpen() const override { return _painted->IsOpen(); }
    Device::CameraFrame const* NextFrame() override;
    Device::CameraFrame TakePhoto() override { return _picture.Pixels.empty() ? _painted->TakePhoto() : _picture; }

private:
    std::unique_ptr<Camera> _painted = CreatePainted();
    Device::CameraFrame _picture;
};

}
