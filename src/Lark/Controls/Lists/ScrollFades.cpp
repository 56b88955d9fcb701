/*
 * Shows and hides graphics in answer to scrolling, in three independent components. A fader
 * switches a group of graphics between two looks when its caller asks, and separately compares a
 * position with a point for each of its other graphics. A scrollbar appears when its text field
 * changes height or scrolls, and a start time checked on each update hides it again. A bar slides
 * away or back according to the drags it gets. The fader and the bar remember their state, so that
 * repeated calls don't restart a running animation.
 */
#include "Lark/Controls/Lists/ScrollFades.h"

#include <cmath>

#include "Stage/Controls/ScrollView.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/FramePacer.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/EditableText.h"

namespace Lark::Controls {

using namespace Stage;

// ---- OnScrollFader

void OnScrollFader::SetFade(bool fadeIn, std::function<void()> const& onComplete)
{
    // Asking for the look that is already set does nothing, so `onComplete` isn't called either.
    // _isFadedIn starts as false, so a first call with false has no effect; Reset is the way to
    // force that look.
    if (std::exchange(_isFadedIn, fadeIn) == fadeIn)
        return;
    for (auto const& fade : _fades)
        fade->Kill();
    _fades.clear();
    auto const start = [&](TweenPtr const& tween) {
        _fades.push_back(tween->SetEase(Ease::OutCubic)->OnComplete(onComplete));
    };
    for (auto const& image : _imagesToFade) {
        if (image)
            start(Tweens::Fade(image.Get(), fadeIn ? _fadeInAlpha : _fadeOutAlpha, _fadeDuration));
    }
    for (auto const& image : _imagesToColor) {
        if (!image)
            continue;
        auto const& color = fadeIn ? _fadeInColor : _fadeOutColor;
        // With no duration the colour is set at once, and `onComplete` runs before SetFade
        // returns. A caller must be ready for that, and for further calls later when the alpha
        // tweens end.
        if (_colorSwapDuration > 0) {
            start(Tweens::ColorTo(image.Get(), color, _colorSwapDuration));
        } else {
            image->SetColor(color);
            if (onComplete)
                onComplete();
        }
    }
}

void OnScrollFader::SetFadeInstant(bool fadeIn)
{
    if (std::exchange(_isFadedIn, fadeIn) == fadeIn)
        return;
    // A tween left running would overwrite the values set below on its next step.
    for (auto const& fade : _fades)
        fade->Kill();
    for (auto const& image : _imagesToFade) {
        if (image)
            image->SetAlpha(fadeIn ? _fadeInAlpha : _fadeOutAlpha);
    }
    for (auto const& image : _imagesToColor) {
        if (image)
            image->SetColor(fadeIn ? _fadeInColor : _fadeOutColor);
    }
}

void OnScrollFader::Reset()
{
    // Pretends to be faded in, as SetFadeInstant would otherwise return early when the state is
    // false already, leaving colours and alphas as they were.
    _isFadedIn = true;
    SetFadeInstant(false);
    ResetFadeObjects();
}

// Kills each running fade before setting the alpha, and clears FadeIn to match, so that the next
// SetFadersBasedOnPosition fades in again whatever was passed.
void OnScrollFader::ResetFadeObjects()
{
    for (auto& object : _objectsToFade) {
        if (!object.Image)
            continue;
        if (object.Movement)
            object.Movement->Kill();
        object.Image->SetAlpha(_fadeOutAlpha);
        object.FadeIn = false;
    }
}

void OnScrollFader::SetFadersBasedOnPosition(float position)
{
    for (auto& object : _objectsToFade) {
        // The point itself still counts as out: with FadeInPosition 100, a position of 100 gives
        // false and 101 gives true. Only a change of side starts a tween, so this can be called on
        // every scroll step.
        bool const isIn = object.FadeInPosition < position;
        if (!object.Image || std::exchange(object.FadeIn, isIn) == isIn)
            continue;
        if (object.Movement)
            object.Movement->Kill();
        object.Movement =
            Tweens::Fade(object.Image.Get(), isIn ? object.FadeInAlpha : _fadeOutAlpha, object.FadeDuration)
                ->SetEase(Ease::OutCubic);
    }
}

MemberTable const& OnScrollFader::ObjectToFade::Members()
{
    // FadeIn and Movement are left out, as they are run-time state.
    static auto const table = MemberTable::Of<ObjectToFade>({
        Field<&ObjectToFade::Image>(),
        Field<&ObjectToFade::FadeInPosition>(),
        Field<&ObjectToFade::FadeDuration>(),
        Field<&ObjectToFade::FadeInAlpha>(),
    });
    return table;
}

MemberTable const& OnScrollFader::Members()
{
    static auto const table = MemberTable::Of<OnScrollFader>({
        Field<&OnScrollFader::_imagesToFade>(),
        Field<&OnScrollFader::_imagesToColor>(),
        Field<&OnScrollFader::_objectsToFade>(),
        Field<&OnScrollFader::_fadeDuration>(),
        Field<&OnScrollFader::_fadeInAlpha>(),
        Field<&OnScrollFader::_fadeOutAlpha>(),
        Field<&OnScrollFader::_colorSwapDuration>(),
        Field<&OnScrollFader::_fadeInColor>(),
        Field<&OnScrollFader::_fadeOutColor>(),
    });
    return table;
}

// ---- FadingScrollbar

void FadingScrollbar::OnEnable()
{
    _inputField->OnValueChanged.Add(this, &FadingScrollbar::OnTextChanged);
    _inputField->OnScrolled.Add(this, &FadingScrollbar::OnScrollValueChanged);
    // The present height is the baseline, so that text which was there before enabling doesn't
    // count as growth.
    _cachedHeight = _inputField->TextHeight();
    _tweenStartTime = 0;
    _scrollbarBG->SetAlpha(0);
    _scrollbarHandle->SetAlpha(0);
}

void FadingScrollbar::OnDisable()
{
    if (!_inputField)
        return;
    _inputField->OnValueChanged.Remove(this, &FadingScrollbar::OnTextChanged);
    _inputField->OnScrolled.Remove(this, &FadingScrollbar::OnScrollValueChanged);
}

void FadingScrollbar::OnTextChanged()
{
    auto const height = _inputField->TextHeight();
    // The tolerance is relative, to ignore rounding: at a height of 200, a change must exceed
    // 0.0002. The new height is stored in any case.
    if (std::fabs(height - std::exchange(_cachedHeight, height)) > 1e-6f * height)
        ShowForAWhile();
}

void FadingScrollbar::ShowForAWhile()
{
    AnimateScrollbarStateChange(/*isVisible=*/true);
    // Each call moves the start time on, so continued scrolling or typing keeps pushing back the
    // moment of hiding.
    _tweenStartTime = GetScene().RealTime();
}

void FadingScrollbar::OnUpdate()
{
    if (_tweenStartTime == 0)
        return;
    // Started at 12.0 with a delay of 1, an update at 12.25 has 0.75 seconds left and passes them
    // to the frame pacer, so that hiding doesn't depend on other activity to bring the next
    // update.
    if (auto const left = _tweenStartTime + _fadeOutDelay - GetScene().RealTime(); left > 0)
        return FramePacer::WakeWithin(left);
    AnimateScrollbarStateChange(/*isVisible=*/false);
    _tweenStartTime = 0;
}

// Leaves _tweenStartTime alone: showing the bar through this method directly doesn't schedule its
// hiding, unlike ShowForAWhile.
void FadingScrollbar::AnimateScrollbarStateChange(bool isVisible)
{
    _backgroundFade = Tweens::Fade(_scrollbarBG.Get(), isVisible ? 1 : 0, _fadeDuration);
    _handleFade = Tweens::Fade(_scrollbarHandle.Get(), isVisible ? 1 : 0, _fadeDuration);
}

MemberTable const& FadingScrollbar::Members()
{
    static auto const table = MemberTable::Of<FadingScrollbar>({
        Field<&FadingScrollbar::_inputField>(),
        Field<&FadingScrollbar::_scrollbarBG>(),
        Field<&FadingScrollbar::_scrollbarHandle>(),
        Field<&FadingScrollbar::_fadeOutDelay>(),
        Field<&FadingScrollbar::_fadeDuration>(),
    });
    return table;
}

// ---- ScrollToHideElement

void ScrollToHideElement::OnDrag(PointerEvent& event)
{
    // Near the top, from 0.98 on, the bar isn't hidden. At position 0.5 a step of 12 hides it, one
    // of 5 changes nothing, and one of -1 shows it.
    HideWhileScrolling(*this, event, _scrollRect->VerticalPosition(), 0.98f);
}

void ScrollToHideElement::Show() { MoveTo(TweenState::Showing, _showPos, Ease::InSine); }

void ScrollToHideElement::Hide()
{
    // Keeps the present x and moves only in y, to minus the bar's own height.
    MoveTo(TweenState::Hiding, {_rect->AnchoredPosition().X, -_rect->Height()}, Ease::OutSine);
}

void ScrollToHideElement::MoveTo(TweenState state, Vec2 position, Ease ease)
{
    // Drags arrive in a stream, and restarting the tween on each would keep it from getting
    // anywhere. A change of direction passes, as the state differs; so does any call once the move
    // is complete and the state is Idle.
    if (std::exchange(_tweenState, state) == state)
        return;
    _movement = Tweens::AnchoredPosition(_rect.Get(), position, _animDuration)
                    ->SetEase(ease)
                    ->SetOwner(this)
                    ->OnComplete([this] { _tweenState = TweenState::Idle; });
}

MemberTable const& ScrollToHideElement::Members()
{
    static auto const table = MemberTable::Of<ScrollToHideElement>({
        Field<&ScrollToHideElement::_rect>(),
        Field<&ScrollToHideElement::_scrollRect>(),
        Field<&ScrollToHideElement::_animDuration>(),
        Field<&ScrollToHideElement::_showPos>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<OnScrollFader>("OnScrollFader"),
    ComponentType::Add<FadingScrollbar>("FadingScrollbar"),
    ComponentType::Add<ScrollToHideElement>("ScrollToHideElement"),
};

}
