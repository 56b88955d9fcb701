#pragma once

#include "Core/CircularBuffer.h"
#include "Stage/Component.h"
#include "Stage/Tween.h"

namespace Lark::Shell {

// The splash screen. It stays until the frame rate is smooth, to hide the stutter of the first frames.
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
    float _maxWaitTime = 5; // Seconds after start-up at which it is removed regardless.
    int _minTargetFps = 30;
    float _animDuration = 1;
    float _animDelay = 0.5f;
    Stage::Ease _ease = Stage::Ease::OutCubic;
    bool _debugMode = false; // Logs what it waits for.
};

}
