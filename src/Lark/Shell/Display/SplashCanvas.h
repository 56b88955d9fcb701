#pragma once

#include "Core/CircularBuffer.h"
#include "Stage/Component.h"
#include "Stage/Tween.h"

namespace Lark::Shell {

// The picture that covers the start. It goes once the frames come smoothly, so that nobody sees the first ones stutter.
class SplashCanvas : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnUpdate() override;

private:
    bool IsSmooth() const;
    void Report(std::string const& progress) const;
    void FadeOut();

    CircularBuffer<int> _fpsBuffer{10};
    float _maxWaitTime = 5; // Seconds since the start, then it goes all the same.
    int _minTargetFps = 30;
    float _animDuration = 1;
    float _animDelay = 0.5f;
    Stage::Ease _ease = Stage::Ease::OutCubic;
    bool _debugMode = false; // Logs what it waits for.
};

}
