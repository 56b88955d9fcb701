#pragma once

#include <string>

#include "Device/Camera.h"
#include "Lark/Controls/AnswerOverlay.h"

namespace Lark::Stage {

class RawImage;

}

namespace Lark::Media {

// What the camera sees, with a button to keep it.
class CameraOverlay final : public Controls::AnswerOverlay<std::string> {
public:
    // The file of the photo, which belongs to the caller. Empty when none was taken.
    static Task<std::string> TakePhoto(Device::CameraSide preferred);

    void OnClick_TakePhoto();
    void OnClick_Switch();
    void OnClick_Close() { Answer({}); }

    static MemberTable const& Members();

protected:
    void OnUpdate() override;
    void OnDisable() override;

private:
    Task<> Keep(Device::CameraFrame photo);

    Handle<Stage::RawImage> _picture;
    Device::CameraSide _side = Device::CameraSide::Default;
    bool _isTaken = false;
};

}
