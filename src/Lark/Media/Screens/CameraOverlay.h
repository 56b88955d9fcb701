#pragma once

#include <string>
#include <vector>

#include "Device/Camera.h"
#include "Lark/Controls/Overlays/AnswerOverlay.h"
#include "Stage/LatestLoad.h"

namespace Lark::Stage {

class Label;
class RawImage;

}

namespace Lark::Media {

// The camera's viewfinder, with a button that takes a photo or records a video without sound.
class CameraOverlay final : public Controls::AnswerOverlay<std::string> {
public:
    // The file, which belongs to the caller. Empty when nothing was taken.
    static Task<std::string> TakePhoto(Device::CameraSide preferred) { return Open(preferred, 0); }
    static Task<std::string> RecordVideo(Device::CameraSide preferred, int maxSeconds)
    {
        return Open(preferred, maxSeconds);
    }

    void OnClick_Shutter();
    void OnClick_Switch();
    void OnClick_Close() { Answer({}); }

    static MemberTable const& Members();

protected:
    void OnUpdate() override;
    void OnDisable() override;

private:
    struct VideoFrame {
        Task<std::string> Picture;
        double Time;
    };

    static Task<std::string> Open(Device::CameraSide preferred, int videoSeconds);
    void StartRecording();
    void Record(Device::CameraFrame const& frame);
    void StopRecording();
    Task<> KeepPhoto();
    Task<> KeepVideo(double end);
    Task<> Keep(std::string content, std::string_view extension);

    Handle<Stage::RawImage> _picture;
    Handle<Stage::Node> _photoButton;
    Handle<Stage::Node> _videoButton;
    Handle<Stage::Node> _stopButton;
    Handle<Stage::Node> _switchButton;
    Handle<Stage::Label> _time;
    Device::CameraSide _side = Device::CameraSide::Default;
    int _videoSeconds = 0; // How long a video may be; 0 takes a photo.
    bool _isTaken = false;
    Stage::LatestLoad _saving{this, Stage::LatestLoad::Until::Released};
    double _start = 0; // Of the recording; 0 while there is none.
    Device::CameraFrame _size; // Of the frames, without pixels.
    std::vector<VideoFrame> _frames;
};

}
