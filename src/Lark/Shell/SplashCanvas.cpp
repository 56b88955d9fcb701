/*
 * Keeps the splash screen up until frames come smoothly, or until a time limit has passed, and
 * then fades it out. The limit counts only once ten frame rates have been collected.
 */
#include "Lark/Shell/SplashCanvas.h"

#include <numeric>

#include "Core/EnumNames.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Shell {

using namespace Stage;

void SplashCanvas::OnUpdate()
{
    // Skips a delta of 0, which can't be divided by. Adding 0.5 rounds to the nearest: 0.017
    // seconds give 58.8 and so 59.
    if (auto const seconds = GetScene().RealDelta(); seconds > 0)
        _fpsBuffer.Add(int(1 / seconds + 0.5f));
    if (_fpsBuffer.Count() == 10 && (IsSmooth() || GetScene().RealTime() >= _maxWaitTime))
        FadeOut();
}

bool SplashCanvas::IsSmooth() const
{
    // Compares sums to avoid a division: for a target of 50 the ten values must reach 500.
    return std::accumulate(_fpsBuffer.begin(), _fpsBuffer.end(), 0) >= 10 * _minTargetFps;
}

void SplashCanvas::FadeOut()
{
    // Stops the updates, which would otherwise start another fade with each frame.
    SetEnabled(false);
    auto const group = GetNode()->GetOrAddComponent<CanvasGroup>();
    group->BlocksPointers = false;
    Tweens::Fade(group, 0, _animDuration)->SetDelay(_animDelay)->SetEase(_ease)->OnComplete([this] {
        GetNode()->SetActive(false);
    });
}

MemberTable const& SplashCanvas::Members()
{
    static auto const table = MemberTable::Of<SplashCanvas>({
        Field<&SplashCanvas::_maxWaitTime>("_maxWaitTime"),
        Field<&SplashCanvas::_minTargetFps>("_minTargetFps"),
        Field<&SplashCanvas::_animDuration>("_animDuration"),
        Field<&SplashCanvas::_animDelay>("_animDelay"),
        Field<&SplashCanvas::_ease>("_ease"),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<SplashCanvas>("SplashCanvas");

}
