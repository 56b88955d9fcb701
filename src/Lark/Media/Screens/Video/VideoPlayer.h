#pragma once

#include <optional>
#include <string>

#include "Core/Error.h"
#include "Core/Event.h"
#include "Core/Task.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Video {

struct Frame;

}

namespace Lark::Media {

class FittedTextureImage;

// Plays a video file with its sound (template Controls/Video). It stops when its node is switched off.
class VideoPlayer final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Play(std::string path, double from = 0);
    void Pause(); // The picture stays, and Time says where to go on.
    void Stop(); // The picture goes.

    bool IsPlaying() const { return _isPlaying; }
    double Time() const; // Seconds.
    double Duration() const { return _duration; } // 0 until the first picture.

    Event<> OnFrame; // A new picture shows.
    Event<ErrorPtr const&> OnEnded; // By itself, on its last picture. With an error if the file is broken.

protected:
    void OnDisable() override { Stop(); }

private:
    Task<> Run(std::string path);
    void Show(Video::Frame frame);
    Task<> WaitFor(double time);

    Handle<FittedTextureImage> _screen;

    bool _isPlaying = false;
    bool _hasSound = false;
    double _duration = 0;
    double _time = 0; // While the clock stands.
    std::optional<double> _start; // When the video would have begun, on the main loop's clock, while that runs.
    Stage::LatestLoad _playing{this, Stage::LatestLoad::Until::Released};
};

}
