/*
 * Fades an overlay in or out by running tweens side by side on its dimmer, its content's scale and
 * its content's alpha. Both directions go through Fade, while a DimmerImage, if there is one, runs
 * its own fade of the same length. FadeOut then waits, calls back and releases the overlay to the
 * PoolingSystem.
 */
#include "Lark/Shell/Overlays/OverlayBase.h"

#include "Core/MemberTable.h"
#include "Core/TaskUtils.h"
#include "Lark/Shell/Overlays/DimmerImage.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Shell {

using namespace Stage;

void OverlayBase::FadeIn()
{
    Fade(/*isIn=*/true);
    if (_dimmerImage)
        _dimmerImage->FadeIn(_fadeDuration, 0, Ease::Linear);
}

Task<> OverlayBase::FadeOut(std::function<void()> callback)
{
    Fade(/*isIn=*/false);
    if (_dimmerImage)
        _dimmerImage->FadeOut(_fadeDuration, 0, Ease::Linear);
    // Waits by time rather than for the tweens, which have the same duration: 0.25 becomes 250.
    co_await TaskUtils::SafeDelay(int(_fadeDuration * 1000));
    // Runs before the release, so the callback still finds the overlay in use.
    if (callback)
        callback();
    PoolingSystem::Release(this);
}

void OverlayBase::Fade(bool isIn)
{
    // Earlier tweens must end first, or two would drive the same value in opposite directions.
    for (auto const& tween : _tweens)
        tween->Kill();
    _tweens.clear();

    auto const from = isIn ? 0.f : 1.f;
    auto const to = 1 - from;
    if (_dimmer) {
        // The start is set outright, even if an earlier fade stopped halfway. With a target of 0.6
        // it goes from 0 to 0.6, or from 0.6 to 0.
        _dimmer->SetAlpha(from * _targetDimmerAlpha);
        _tweens.push_back(Tweens::Fade(_dimmer.Get(), to * _targetDimmerAlpha, _fadeDuration));
    }
    if (_contentRect) {
        // The content goes from _contentScale to its full size of 1, and back again when fading
        // out.
        _contentRect->SetLocalScale(isIn ? _contentScale : 1);
        _tweens.push_back(Tweens::Scale(_contentRect.Get(), isIn ? 1 : _contentScale, _fadeDuration));
    }
    if (_contentCanvas) {
        _contentCanvas->SetAlpha(from);
        _tweens.push_back(Tweens::Fade(_contentCanvas.Get(), to, _fadeDuration));
    }
    for (auto const& tween : _tweens)
        tween->SetEase(_ease);
}

MemberTable const& OverlayBase::Members()
{
    static auto const table = MemberTable::Of<OverlayBase>({
        Field<&OverlayBase::_dimmerImage>().Optional(),
        Field<&OverlayBase::_dimmer>().Optional(),
        Field<&OverlayBase::_contentCanvas>().Optional(),
        Field<&OverlayBase::_contentRect>().Optional(),
        Field<&OverlayBase::_targetDimmerAlpha>(),
        Field<&OverlayBase::_contentScale>(),
        Field<&OverlayBase::_fadeDuration>(),
        Field<&OverlayBase::_ease>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<OverlayBase>("OverlayBase");

}
