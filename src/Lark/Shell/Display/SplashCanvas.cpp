/*
 * Takes a sample of the frame rate at each update and fades the splash out once ten are there and
 * either their average is high enough or the time is up. Fading first disables the component, so
 * that it is started only once, and finally deactivates the node.
 */
#include "Lark/Shell/Display/SplashCanvas.h"

#include <numeric>

#include <fmt/format.h>

#include "Core/EnumNames.h"
#include "Core/Log.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Shell {

using namespace Stage;

void SplashCanvas::OnUpdate()
{
    // A delta of 0 can't be divided by and gives no sample. Adding 0.5 rounds to the nearest:
    // 0.0167 seconds are 59.88 frames, stored as 60.
    if (auto const seconds = GetScene().RealDelta(); seconds > 0)
        _fpsBuffer.Add(int(1 / seconds + 0.5f));
    if (_fpsBuffer.Count() < 10) {
        Report(fmt::format("Waiting for FPS buffer to fill... {} < 10", _fpsBuffer.Count()));
    } else if (!IsSmooth() && GetScene().RealTime() < _maxWaitTime) {
        Report(fmt::format("Low FPS detected, waiting {} FPS...", _minTargetFps));
    } else {
        Report("Fade out!");
        FadeOut();
    }
}

void SplashCanvas::Report(std::string const& progress) const
{
    if (_debugMode)
        Log::Info("SplashCanvas: " + progress);
}

bool SplashCanvas::IsSmooth() const
{
    // Relies on a full buffer, as it compares the sum of ten samples. With a target of 30 the sum
    // has to exceed 290, so an average of 29 is too low and 29.1 is enough.
    return std::accumulate(_fpsBuffer.begin(), _fpsBuffer.end(), 0) > 10 * (_minTargetFps - 1);
}

void SplashCanvas::FadeOut()
{
    SetEnabled(false);
    auto const group = GetNode()->GetOrAddComponent<CanvasGroup>();
    // Touches pass through at once, even during the delay before the fade.
    group->BlocksPointers = false;
    Tweens::Fade(group, 0, _animDuration)->SetDelay(_animDelay)->SetEase(_ease)->OnComplete([this] {
        GetNode()->SetActive(false);
    });
}

MemberTable const& SplashCanvas::Members()
{
    static auto const table = MemberTable::Of<SplashCanvas>({
        Field<&SplashCanvas::_maxWaitTime>(),
        Field<&SplashCanvas::_minTargetFps>(),
        Field<&SplashCanvas::_animDuration>(),
        Field<&SplashCanvas::_animDelay>(),
        Field<&SplashCanvas::_ease>(),
        Field<&SplashCanvas::_debugMode>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<SplashCanvas>("SplashCanvas");

}
