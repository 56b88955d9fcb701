/*
 * Shows a hint that fades and grows in, waits, and fades out again. Init starts this chain, the
 * first press cuts it short, and Hide ends it at once; they share one tween slot.
 */
#include "Lark/Maps/Screens/Measure/MeasureShotTip.h"

#include "Stage/Drawing/Canvas.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Maps {

using namespace Stage;

void MeasureShotTip::Init()
{
    _isTouched = false;
    _canvasGroup->SetAlpha(0);
    GetNode()->SetActive(true);
    // The wait subtracts the fade-in: 0.24 + (3 - 0.24) puts the start of the fade-out 3 seconds
    // after Init.
    _fade = Fade(0, 1)->OnComplete([this] { FadeOut(_fadeOutAfterSeconds - _fadeDuration); });
}

void MeasureShotTip::Hide()
{
    _fade.Kill();
    GetNode()->SetActive(false);
}

void MeasureShotTip::OnUpdate()
{
    if (GetScene().GetInput().WasPressed() && !std::exchange(_isTouched, true))
        FadeOut(/*delay=*/0);
}

void MeasureShotTip::FadeOut(float delay)
{
    // Starts from the current alpha, so a touch during the fade-in causes no jump.
    _fade = Fade(_canvasGroup->Alpha(), 0)->SetDelay(delay)->OnComplete([this] { GetNode()->SetActive(false); });
}

TweenPtr MeasureShotTip::Fade(float from, float to)
{
    auto const show = [this](float share) {
        _canvasGroup->SetAlpha(share);
        GetNode()->SetLocalScale(Lerp(_minimumSize, 1, share));
    };
    return Tweens::Value(from, to, _fadeDuration, show)->SetEase(Ease::InOutCubic)->SetOwner(this);
}

MemberTable const& MeasureShotTip::Members()
{
    static auto const table = MemberTable::Of<MeasureShotTip>({Field<&MeasureShotTip::_canvasGroup>()});
    return table;
}

static ComponentType const Registered = ComponentType::Add<MeasureShotTip>("MeasureShotTip");

}
