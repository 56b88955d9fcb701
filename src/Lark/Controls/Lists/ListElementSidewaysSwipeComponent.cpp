/*
 * Slides a list row sideways to uncover its actions, and out of its list once a deletion is
 * confirmed. The end of a drag decides whether the row opens or closes, and a tween then moves it
 * there. SlideToDelete hands out two functions, one that slides the row off and one that closes it
 * again. Rows are used again, so position, height and disabled inputs have to be put back before
 * the next item shows.
 */
#include "Lark/Controls/Lists/ListElementSidewaysSwipeComponent.h"

#include <cmath>

#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Controls/Motion/DragComponents.h"
#include "Stage/ComponentExtensions.h"
#include "Stage/Controls/Control.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

// ---- ListElementSidewaysSwipeComponent

void ListElementSidewaysSwipeComponent::OnCreate() { _originalHeight = GetNode()->Height(); }

void ListElementSidewaysSwipeComponent::Reset()
{
    // First of all, or a tween still running would move the row again after it was put back.
    _tween.Kill();
    GetNode()->SetAnchoredX(0);
    // SlideOffElement leaves the row 1 high. An original height of 0, as before OnCreate, is not
    // applied.
    if (_controlElementSize && _originalHeight > 0)
        GetNode()->SetHeight(_originalHeight);
    for (auto const& input : _inputsToDisable)
        if (input)
            input->SetInteractable(true);
}

void ListElementSidewaysSwipeComponent::ToggleSideContent(bool show, bool skipAnimation)
{
    for (auto const& input : _inputsToDisable)
        if (input)
            input->SetInteractable(!show);
    // With a menu 300 wide that opens to the left, the row goes to -300 to open and to 0 to close.
    auto const target = show ? GetWidth() : 0;
    _tween.Kill();
    if (skipAnimation)
        GetNode()->SetAnchoredX(target);
    else
        _tween = Tweens::AnchoredX(GetNode(), target, _animationDuration);
}

float ListElementSidewaysSwipeComponent::GetWidth() const
{
    // The sign comes from the direction alone, so a width of 300 or -300 gives the same result.
    return _openToLeft ? -std::fabs(_menuWidth) : std::fabs(_menuWidth);
}

void ListElementSidewaysSwipeComponent::OnEndDrag(PointerEvent& event)
{
    // A finger that rests before it is lifted is judged by its whole way.
    auto const movement = event.Delta == Vec2() ? event.Position - event.PressPosition : event.Delta;
    if (std::fabs(movement.X) < std::fabs(movement.Y))
        return; // That one moved the list.
    // The direction is judged by the last movement, but the distance by the whole way since the
    // press. On a screen 1080 wide, a row that opens to the left opens at -120, closes at 120 and
    // stays as it is at 50.
    auto const threshold = float(GetScene().Screen().Width / 10);
    auto const distance = event.Position.X - event.PressPosition.X;
    if (distance < -threshold)
        ToggleSideContent(_openToLeft);
    else if (distance > threshold)
        ToggleSideContent(!_openToLeft);
}

void ListElementSidewaysSwipeComponent::SlideOffElement(ListScrollRect* scrollRect, std::function<void()> onComplete)
{
    // Far enough that the uncovered menu leaves with the row.
    auto const distance = GetNode()->Width() + std::fabs(_menuWidth);
    auto const sequence = Tweens::NewSequence();
    sequence->Append(
        Tweens::AnchoredX(GetNode(), _openToLeft ? -distance : distance, _animationDuration)->SetEase(Ease::OutCubic));
    if (_controlElementSize) {
        // A handle, tested at each step, because the list may go away while the row shrinks.
        auto const list = Handle<ListScrollRect>(scrollRect);
        sequence->Append(Tweens::To([this] { return GetNode()->Height(); },
            [this, list](float height) {
                GetNode()->SetHeight(height);
                if (list)
                    list->Refit(/*forceRebuild=*/true);
            },
            1, _animationDuration)
                ->SetEase(Ease::OutExpo));
    }
    _tween = sequence->SetOwner(this)->OnComplete(std::move(onComplete));
}

MemberTable const& ListElementSidewaysSwipeComponent::Members()
{
    using Swipe = ListElementSidewaysSwipeComponent;
    static auto const table = MemberTable::Of<Swipe>({
        Field<&Swipe::_openToLeft>(),
        Field<&Swipe::_menuWidth>(),
        Field<&Swipe::_animationDuration>(),
        Field<&Swipe::_inputsToDisable>(),
        Field<&Swipe::_controlElementSize>(),
    });
    return table;
}

// ---- SlideToDelete

void SlideToDelete::Setup(Handlers handlers, ListScrollRect* scrollRect)
{
    if (scrollRect)
        _dragEventSender->AddListener(scrollRect->GetNode());
    _dragEventSender->SetEnabled(true);
    _slider->SetEnabled(true);
    // A reused row may still be open from its former item.
    _slider->Init();
    // The button may call these much later, so they hold handles and do nothing once the slider
    // has gone.
    auto const confirmed = [slider = _slider, list = Handle<ListScrollRect>(scrollRect), handlers] {
        if (slider)
            slider->SlideOffElement(list.Get(), handlers.OnDelete);
    };
    auto const cancelled = [slider = _slider] {
        if (slider)
            slider->ToggleSideContent(false);
    };
    if (handlers.InitButton)
        handlers.InitButton(confirmed, cancelled);
}

void SlideToDelete::Disable()
{
    _dragEventSender->SetEnabled(false);
    _slider->Init();
    _slider->SetEnabled(false);
}

MemberTable const& SlideToDelete::Members()
{
    static auto const table = MemberTable::Of<SlideToDelete>({
        Field<&SlideToDelete::_slider>(),
        Field<&SlideToDelete::_dragEventSender>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<ListElementSidewaysSwipeComponent>("ListElementSidewaysSwipeComponent"),
    ComponentType::Add<SlideToDelete>("SlideToDelete"),
};

}
