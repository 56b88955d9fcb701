/*
 * Shows a popup by growing its body to full size while the whole popup fades in, after an optional
 * delay. Fading out changes the alpha alone and leaves the scale, the node and its release to the
 * caller.
 */
#include "Lark/Controls/Overlays/FadeInPopup.h"

#include "Core/MemberTable.h"
#include "Core/TaskUtils.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

Task<> FadeInPopup::FadeIn(std::function<void()> onComplete)
{
    // A fade still running from an earlier call would go on overwriting the alpha set next.
    _fade.Kill();
    _dimmer->SetAlpha(0.1f);
    if (_startDelay > 0) {
        // During the delay the body stays hidden, so it can't be seen at its old scale.
        _rect->SetActive(false);
        co_await TaskUtils::SafeDelay(_startDelay);
    }
    _rect->SetActive(true);
    _rect->SetLocalScale(_openingScale);
    _growth = Tweens::Scale(_rect.Get(), 1, _animTime)->SetEase(Ease::OutCubic);
    FadeTo(1, std::move(onComplete));
}

void FadeInPopup::FadeOut(std::function<void()> onComplete) { FadeTo(0, std::move(onComplete)); }

void FadeInPopup::FadeTo(float alpha, std::function<void()> onComplete)
{
    _fade = Tweens::Fade(_dimmer.Get(), alpha, _animTime)->SetEase(Ease::OutCubic)->OnComplete(std::move(onComplete));
}

MemberTable const& FadeInPopup::Members()
{
    static auto const table = MemberTable::Of<FadeInPopup>({
        Field<&FadeInPopup::_rect>(),
        Field<&FadeInPopup::_dimmer>(),
        Field<&FadeInPopup::_openingScale>(),
        Field<&FadeInPopup::_startDelay>(),
        Field<&FadeInPopup::_animTime>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<FadeInPopup>("FadeInPopup");

}
