/*
 * Moves a node between a resting place and a hidden one beside it, and keeps the nodes, fade
 * groups and dimmer that depend on its state in step. Open and Close set IsOpen first, because the
 * helpers and the running tween read it, then jump to the end or hand over to SlideTo. SlideTo
 * begins at the current position and raises OnOpen or OnClose when it ends. An animated Close
 * leaves the node active, so hiding it is up to a listener of OnClose.
 */
#include "Lark/Controls/Motion/SlideAnimationComponent.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Core/MemberTable.h"
#include "Lark/Shell/Overlays/DimmerImage.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/TweenHelpers.h"

namespace Lark::Controls {

using namespace Stage;

void SlideAnimationComponent::Open(bool skipAnimation, std::optional<Controls::Direction> direction)
{
    _direction = direction.value_or(_direction);
    IsOpen = true;
    auto const rect = RectToTween();
    if (skipAnimation) {
        TweenHelpers::Kill(GetNode());
        UpdateStateSpecificElements(/*skipAnimation=*/true);
        rect->SetAnchoredPosition(
            IsHorizontal() ? Vec2{0, rect->AnchoredPosition().Y} : Vec2{rect->AnchoredPosition().X, 0});
        GetNode()->SetActive(true);
        return;
    }
    // A closing slide is turned round from where it is. Otherwise, and also when the caller names
    // a direction during that slide, the panel first jumps to its hidden place and its groups to
    // alpha 0.
    if (!std::exchange(_isLeaving, false) || direction) {
        SetHiddenPosition();
        FadeStateElementUpdater(0);
    }
    // Place and alpha are set before this, so the panel doesn't appear where it was last. OnEnable
    // reads IsOpen, which must be true by now.
    GetNode()->SetActive(true);
    UpdateStateSpecificElements(/*skipAnimation=*/false);
    SlideTo(_direction == Direction::Up ? YPosition : 0, _openDuration, _easeIn, OnOpen);
    if (_dimmer)
        _dimmer->FadeIn(_openDuration, _tweenDelay, _easeIn);
}

void SlideAnimationComponent::Close(bool skipAnimation)
{
    IsOpen = false;
    if (skipAnimation) {
        TweenHelpers::Kill(GetNode());
        // Deactivation runs OnDisable, which clears _isLeaving, so the next Open starts from the
        // hidden place.
        GetNode()->SetActive(false);
        UpdateStateSpecificElements(/*skipAnimation=*/true);
        SetHiddenPosition();
        return;
    }
    UpdateStateSpecificElements(/*skipAnimation=*/false);
    _isLeaving = true;
    auto const hidden = GetHiddenPosition();
    SlideTo(IsHorizontal() ? hidden.X : hidden.Y, _closeDuration, _easeOut, OnClose);
    if (_dimmer)
        _dimmer->FadeOut(_closeDuration, _tweenDelay, _easeOut);
}

void SlideAnimationComponent::Hide(bool skipMovementAnimation)
{
    if (!skipMovementAnimation) {
        Close(/*skipAnimation=*/false);
        return;
    }
    TweenHelpers::Kill(GetNode());
    IsOpen = _isLeaving = false;
    UpdateStateSpecificElements(/*skipAnimation=*/true);
    SetHiddenPosition();
    // Listeners run at once, when the flags and the position are already final. Only the dimmer
    // still takes _closeDuration to fade.
    OnClose();
    FadeStateElementUpdater(0);
    if (_dimmer)
        _dimmer->FadeOut(_closeDuration, _tweenDelay, _easeOut);
}

// From where the panel is: it may be half-way, or under a finger. What fades with it goes the same way.
void SlideAnimationComponent::SlideTo(float position, float duration, Ease ease, ControlEvent<> const& whenDone)
{
    auto const start = RectToTween()->AnchoredPosition();
    auto const from = IsHorizontal() ? start.X : start.Y;
    // An empty handle gets an entry too, so that the indexes match _fadeWithStateElements in the
    // step below.
    std::vector<float> alphas;
    for (auto const& group : _fadeWithStateElements)
        alphas.push_back(group ? group->Alpha() : 0);
    auto const step = [=, this](float share, bool) {
        auto const value = from + (position - from) * share;
        if (IsHorizontal())
            RectToTween()->SetAnchoredX(value);
        else
            RectToTween()->SetAnchoredY(value);
        // Each group fades from the alpha it had at the start: 0.4 becomes 0.2 halfway through
        // closing. The shorter size is the limit in case the list changes meanwhile, and the clamp
        // catches an ease that overshoots.
        for (std::size_t i = 0; i < std::min(alphas.size(), _fadeWithStateElements.size()); ++i) {
            if (_fadeWithStateElements[i])
                _fadeWithStateElements[i]->SetAlpha(
                    std::clamp(alphas[i] + ((IsOpen ? 1 : 0) - alphas[i]) * share, 0.f, 1.f));
        }
    };
    // The flag falls before the event, so a listener finds the slide finished. whenDone is
    // captured by reference and must outlive the tween; Open and Close pass members of this
    // component.
    TweenHelpers::To(0, 1, duration, _tweenDelay, step, GetNode(), ease, [this, &whenDone] {
        _isLeaving = false;
        whenDone();
    });
}

void SlideAnimationComponent::OnClick_Open()
{
    // Without this test, a click on an open panel would throw it back to its hidden place and
    // slide it in again.
    if (!IsOpen)
        Open(/*skipAnimation=*/false);
}

void SlideAnimationComponent::OnClick_Close()
{
    // IsOpen is already false during the closing slide, so another click doesn't start that slide
    // anew.
    if (IsOpen)
        Close(/*skipAnimation=*/false);
}

void SlideAnimationComponent::OnClick_ToggleElement()
{
    if (IsOpen)
        Close(/*skipAnimation=*/false);
    else
        Open(/*skipAnimation=*/false);
}

void SlideAnimationComponent::OnToggleElement(bool skipAnimation)
{
    // Skipping differs between the two: Hide(true) still raises OnClose, while Open(true) raises
    // no OnOpen.
    if (IsOpen)
        Hide(skipAnimation);
    else
        Open(skipAnimation);
}

Vec2 SlideAnimationComponent::GetHiddenPosition() const
{
    auto const rect = RectToTween();
    auto const place = rect->AnchoredPosition();
    // The direction is that of the opening movement, so the hidden place lies on the opposite
    // side: Up with a height of 600 and an offset of 20 gives Y = -620. The other coordinate stays
    // as it is.
    switch (_direction) {
    case Direction::Up:
        return {place.X, -(rect->Height() + _offsetForHiddenRect)};
    case Direction::Down:
        return {place.X, rect->Height() + _offsetForHiddenRect};
    case Direction::Left:
        return {rect->Width() + _offsetForHiddenRect, place.Y};
    case Direction::Right:
        return {-(rect->Width() + _offsetForHiddenRect), place.Y};
    }
    return place;
}

Vec2 SlideAnimationComponent::GetOpenPosition() const
{
    auto const place = RectToTween()->AnchoredPosition();
    return IsHorizontal() ? Vec2{0, place.Y} : Vec2{place.X, YPosition};
}

void SlideAnimationComponent::SetHiddenPosition() { RectToTween()->SetAnchoredPosition(GetHiddenPosition()); }

void SlideAnimationComponent::FadeStateElementUpdater(float alpha)
{
    for (auto const& group : _fadeWithStateElements) {
        // DraggablePanel may pass a share below 0 or above 1 when a finger pulls too far, hence
        // the clamp.
        if (group)
            group->SetAlpha(std::clamp(alpha, 0.f, 1.f));
    }
}

void SlideAnimationComponent::UpdateStateSpecificElements(bool skipAnimation)
{
    SceneNodeExtensions::SetActiveIfNeeded(_closedStateElements, !IsOpen);
    SceneNodeExtensions::SetActiveIfNeeded(_openedStateElements, IsOpen);
    // With an animation, the alphas are left to SlideTo. OnEnable comes this way too, so
    // activating the node doesn't make them jump.
    if (!skipAnimation || _fadeWithStateElements.empty())
        return;
    FadeStateElementUpdater(IsOpen ? 1 : 0);
    if (_dimmer)
        _dimmer->SetState(IsOpen);
}

EnumNames const& NamesOf(Direction)
{
    using enum Direction;
    static EnumNames const names{{"Up", Up}, {"Down", Down}, {"Left", Left}, {"Right", Right}};
    return names;
}

MemberTable const& SlideAnimationComponent::Members()
{
    static auto const table = MemberTable::Of<SlideAnimationComponent>({
        Field<&SlideAnimationComponent::_targetRect>().Optional(),
        Field<&SlideAnimationComponent::_dimmer>().Optional(),
        Field<&SlideAnimationComponent::_openedStateElements>(),
        Field<&SlideAnimationComponent::_closedStateElements>(),
        Field<&SlideAnimationComponent::_fadeWithStateElements>(),
        Field<&SlideAnimationComponent::_openDuration>(),
        Field<&SlideAnimationComponent::_closeDuration>(),
        Field<&SlideAnimationComponent::_tweenDelay>(),
        Field<&SlideAnimationComponent::_offsetForHiddenRect>(),
        Field<&SlideAnimationComponent::_easeIn>(),
        Field<&SlideAnimationComponent::_easeOut>(),
        Field<&SlideAnimationComponent::_direction>(),
        Field<&SlideAnimationComponent::YPosition>(),
        Field<&SlideAnimationComponent::IsOpen>(),
        Field<&SlideAnimationComponent::OnOpen>(),
        Field<&SlideAnimationComponent::OnClose>(),
        Handler<&SlideAnimationComponent::CloseAndHide>(),
        Handler<&SlideAnimationComponent::Hide>(),
        Handler<&SlideAnimationComponent::OnClick_Open>(),
        Handler<&SlideAnimationComponent::OnClick_ToggleElement>(),
        Handler<&SlideAnimationComponent::OnToggleElement>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<SlideAnimationComponent>("SlideAnimationComponent");

}
