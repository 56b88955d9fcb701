/*
 * Fills an arc to a given share, either at once or with a tween from 0. The share is kept when it
 * is set, so the animation can be played later and repeatedly. Set it before playing, as the tween
 * takes its end value when it is made.
 */
#include "Lark/Achievements/Screens/Effects/RadialProgressController.h"

#include "Stage/Drawing/Arc.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Achievements {

using namespace Stage;

void RadialProgressController::SetProgress(float value)
{
    _desiredProgress = value;
    _image->SetFillAmount(value);
}

void RadialProgressController::PlayAnimation(bool reset)
{
    // A tween still under way would overwrite the 0 set next.
    _currentTween.Kill();
    _image->SetFillAmount(0);
    // The kept progress is untouched, so a later call without reset still fills up to it.
    if (reset)
        return;
    _currentTween = Tweens::Value(0, _desiredProgress, _duration, [this](float fill) { _image->SetFillAmount(fill); })
                        ->SetEase(_animationEase)
                        ->SetDelay(_delay)
                        ->SetOwner(this);
}

MemberTable const& RadialProgressController::Members()
{
    static auto const table = MemberTable::Of<RadialProgressController>({
        Field<&RadialProgressController::_image>(),
        Field<&RadialProgressController::_animationEase>(),
        Field<&RadialProgressController::_duration>(),
        Field<&RadialProgressController::_delay>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<RadialProgressController>("RadialProgressController");

}
