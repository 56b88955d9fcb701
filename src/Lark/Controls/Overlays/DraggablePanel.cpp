/*
 * Lets a finger drag a panel away from its resting place and decides on release where it goes.
 * OnGesture filters the gesture, Follow moves the panel while the finger is down, and OnEndDrag
 * picks the next state; SetState then animates towards it and Settle finishes, calling the owner's
 * callback where needed. _overlayPanelState and _originalPosition are shared by all these steps.
 * Setup has to run for each opening, because it renews the callback, the scale and the flags left
 * from the last use.
 */
#include "Lark/Controls/Overlays/DraggablePanel.h"

#include <algorithm>
#include <cmath>

#include "Core/EnumNames.h"
#include "Core/Log.h"
#include "Core/MemberTable.h"
#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Lark/Shell/Overlays/DimmerImage.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Input/Gestures.h"
#include "Stage/Input/Pointer.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/TweenHelpers.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

constexpr float TransitionDurationMultiplier = 0.2f; // Share of the way that takes the full time.
// Turns the gesture's velocity into a distance per frame, the unit in which _speedToCloseView is
// compared.
constexpr float FramesPerSecond = 60;

// Between two places in any order. Beyond them only a share of the movement counts.
float Resist(float place, float a, float b, float movement, float resistance)
{
    // With places 0 and -600 and a resistance of 0.2, a movement of 50 to place 50 gives 10, while
    // place -200 is returned unchanged.
    auto const lower = std::min(a, b);
    auto const upper = std::max(a, b);
    if (place > upper)
        return upper + movement * resistance;
    return place < lower ? lower + movement * resistance : place;
}

}

void DraggablePanel::OnCreate()
{
    if (!_rectTransform)
        _rectTransform = Handle<Node>(GetNode());
    // Holds until the first OnOpen, when ResetOriginalPosition takes the slide's open position
    // instead.
    _originalPosition = _rectTransform->AnchoredPosition();
    if (_slideComponent)
        _slideComponent->OnOpen.Add(this, &DraggablePanel::ResetOriginalPosition);
    _drags =
        GetNode()->GetOrAddComponent<DragGesture>()->OnGesture.Add([this](Gesture& gesture) { OnGesture(gesture); });
}

void DraggablePanel::Setup(std::function<void()> closeView, Shell::DimmerImage* dimmer, bool useTransparentBackground)
{
    _closeView = std::move(closeView);
    auto const canvas = GetNode()->GetComponentInParent<Canvas>();
    // Gestures are measured in pixels, the panel in canvas units; Follow divides by this.
    _screenScale = canvas ? canvas->PixelsPerUnit() : 1;
    _isTransparent = _useTransparentBackground || useTransparentBackground;
    _overlayPanelState = OverlayPanelState::Open;
    if (dimmer)
        _dimmerImage = Handle<Shell::DimmerImage>(dimmer);
    if (_dimmerImage) {
        // The panel comes from a pool: the one before may have been another kind.
        if (!_preset)
            _preset = _dimmerImage->Preset();
        // A transparent use switches the dimmer to Dim0, so the preset remembered from the first
        // use has to be put back for the next ordinary one.
        if (useTransparentBackground || _dimmerImage->Preset() != *_preset)
            _dimmerImage->SetPreset(useTransparentBackground ? Shell::DimmerPreset::Dim0 : *_preset);
        if (!useTransparentBackground)
            _dimmerImage->FadeIn();
    }
    _isRestrictedDrag = false;
    _blockDrag = false;
    // Settle sets this when the panel has closed. Left set, it would cut off every drag of the
    // reopened panel.
    _pressedClose = false;
}

void DraggablePanel::ResetOriginalPosition()
{
    _originalPosition = _slideComponent ? _slideComponent->GetOpenPosition() : Vec2();
}

void DraggablePanel::ToggleOverlayPanelState()
{
    // Changes the state only and doesn't move the panel. From None or Closed nothing changes but
    // the log.
    if (_overlayPanelState == OverlayPanelState::Open)
        _overlayPanelState = OverlayPanelState::Toggled;
    else if (_overlayPanelState == OverlayPanelState::Toggled)
        _overlayPanelState = OverlayPanelState::Open;
    else
        Log::Warning("DraggablePanel is not in Open or Toggled state. Cannot toggle state.");
}

// ---- While the finger is down

void DraggablePanel::OnGesture(Gesture& gesture)
{
    if (gesture.Phase == GesturePhase::Started) {
        auto const handle = _dragHandleRectTransform ? _dragHandleRectTransform.Get() : _rectTransform.Get();
        auto const hit = Pointers::Hit(GetScene(), gesture.Start);
        // Decided once, when the finger goes down, and kept for the rest of the gesture. The start
        // must lie on the handle, and the topmost node there must belong to the panel, so that
        // something lying over it doesn't drag it.
        _blockDrag = !handle->ContainsWorldPoint(gesture.Start) || !hit || !hit->IsChildOf(_rectTransform.Get())
            || IsForContent(gesture, hit);
    }
    // Its owner waits for the end of the slide, which a finger would stop.
    _blockDrag |= _slideComponent && _slideComponent->IsLeaving();
    if (_blockDrag)
        return;
    // The panel has already settled as closed, so a gesture that still runs is ended instead of
    // followed.
    if (_pressedClose) {
        gesture.End();
        OnEndDrag(gesture);
    } else if (gesture.Phase == GesturePhase::Ended) {
        OnEndDrag(gesture);
    } else {
        // Total counts from the start of the gesture: 300 pixels at a scale of 3 are a movement of
        // 100.
        Follow(gesture.Total.Y / _screenScale);
    }
}

// A list in the panel is scrolled. The panel only follows a finger that pulls the list's beginning down.
bool DraggablePanel::IsForContent(Gesture const& gesture, Node const* hit) const
{
    // A parked panel takes the drag itself, even if it starts on a list.
    if (_overlayPanelState != OverlayPanelState::Open)
        return false;
    bool const isSideways = std::fabs(gesture.Total.X) > std::fabs(gesture.Total.Y);
    // Climbs from the touched node to the panel. The first view that scrolls along the finger's
    // main axis decides, so a horizontal list inside a vertical one keeps sideways drags.
    for (; hit && hit != _rectTransform.Get(); hit = hit->Parent()) {
        auto const view = hit->GetComponent<ScrollView>();
        // A vertical position of 1 is the list's beginning, and the margin allows for rounding. At
        // 1, a pull down goes to the panel; at 0.5 it scrolls the list.
        if (view && (isSideways ? view->IsHorizontal : view->IsVertical))
            return isSideways || gesture.Total.Y > 0 || view->VerticalPosition() < 0.999f;
    }
    return false;
}

void DraggablePanel::Follow(float movement)
{
    // The place is worked out anew from the rest or parked place plus the whole movement, not from
    // the current position, so rounding doesn't add up over a gesture.
    auto const rest = AlongAxis(_originalPosition);
    auto const hidden = RectHiddenPosition();
    auto place = 0.f;
    if (_overlayPanelState == OverlayPanelState::Toggled) {
        if (IsHeld())
            return;
        // From the parked place, the panel moves freely up to its rest and is resisted beyond
        // either end.
        auto const parked = AlongAxis(ClosedPosition());
        place = Resist(parked + movement, rest, parked, movement, _resistanceMultiplier);
        UpdateDimmerAlpha(movement, /*isResetting=*/false);
    } else if (movement < 0) {
        // A pull down ends at the hidden place: with rest 0 and hidden -600, a movement of -700
        // gives -600. For a panel hidden above, at 600, the same clamp keeps it at 0.
        place = std::clamp(rest + movement, std::min(rest, rest + hidden), std::max(rest, rest + hidden));
        UpdateDimmerAlpha(movement, /*isResetting=*/false);
    } else {
        if (IsHeld())
            return;
        // Above its rest the panel is fully open, so the dimmer gets 0 instead of the movement.
        UpdateDimmerAlpha(0, /*isResetting=*/false);
        place = Resist(rest + movement, rest, hidden, movement, _resistanceMultiplier);
    }
    TweenHelpers::Kill(GetNode()); // It was still settling.
    _rectTransform->SetAnchoredPosition({0, place});
}

// ---- Released

void DraggablePanel::OnEndDrag(Gesture const& gesture)
{
    // A gesture can end after the panel has closed. The owner is called again, so that the view
    // doesn't stay open.
    if (_overlayPanelState != OverlayPanelState::Open && _overlayPanelState != OverlayPanelState::Toggled) {
        Log::Error("DraggablePanel is not in Open state. Is closing action handled properly?\n" + GetNode()->Path());
        if (_closeView)
            _closeView();
        return;
    }
    auto const current = _rectTransform->AnchoredPosition();
    if (_overlayPanelState == OverlayPanelState::Toggled && IsHeld())
        return;
    // Only an open panel is tested for closing. A parked one goes back to its rest on release,
    // however short the drag was.
    if (_overlayPanelState == OverlayPanelState::Open && ShouldClosePanel(gesture)) {
        auto const target = ClosedPosition();
        SetState(_toggleable ? OverlayPanelState::Toggled : OverlayPanelState::Closed, current, target,
            GetTransitionDuration(current.Y, _toggleable ? target.Y : 0));
        return;
    }
    SetState(
        OverlayPanelState::Open, current, _originalPosition, GetTransitionDuration(current.Y, _originalPosition.Y));
}

bool DraggablePanel::ShouldClosePanel(Gesture const& gesture) const
{
    // The distance counts in both directions, and a limit of 0 switches this test off, leaving
    // only the speed.
    auto const pulled = std::fabs(AlongAxis(_rectTransform->AnchoredPosition() - _originalPosition));
    if (_distanceToCloseView > 0 && pulled > _distanceToCloseView)
        return true;
    // A finger that rests before it is lifted has no speed any more.
    auto const speed = AlongAxis(gesture.Velocity) / FramesPerSecond;
    auto const direction = _slideComponent ? _slideComponent->GetDirection() : Direction::Up;
    bool const isNegative = direction == Direction::Up || direction == Direction::Left;
    // A panel that opens upwards closes with a downward, negative speed: a velocity of -1200 is
    // -20 per frame, which passes a limit of 15.
    return isNegative ? speed <= -_speedToCloseView : speed >= _speedToCloseView;
}

float DraggablePanel::GetTransitionDuration(float current, float end) const
{
    // With the closed place at -600, full is 120: a way of 60 takes half of _maxAnimationDuration,
    // and 120 or more takes all of it. _minAnimationDuration is the lower bound, also when the
    // panel has no size.
    auto const full = std::fabs(AlongAxis(ClosedPosition())) * TransitionDurationMultiplier;
    auto const share = full == 0 ? 0 : std::min(std::fabs(end - current) / full, 1.f);
    return std::max(_minAnimationDuration, share * _maxAnimationDuration);
}

void DraggablePanel::SetState(OverlayPanelState state, Vec2 from, Vec2 to, float duration)
{
    // Has to be worked out before the state is overwritten, as it compares the old state with the
    // new one.
    bool const isResetting = state == _overlayPanelState
        || (_overlayPanelState == OverlayPanelState::Toggled && state == OverlayPanelState::Open);
    _overlayPanelState = state;
    auto const start = AlongAxis(from);
    auto const end = AlongAxis(to);
    auto const longer = std::max(std::fabs(start), std::fabs(end));
    // Shortens the tween when both ends are about equally far from 0: from -150 to -600 the
    // nearness is 0.25, which leaves 75 percent of the duration. If either end is 0, the full
    // duration stays; if both are, there is nothing to move and it becomes 0.
    auto const nearness = longer == 0 ? 1 : std::min(std::fabs(start), std::fabs(end)) / longer;
    bool const isHorizontal = _slideComponent && _slideComponent->IsHorizontal();
    auto const step = [=, this](float value, bool) {
        _rectTransform->SetAnchoredPosition(isHorizontal ? Vec2{value, 0} : Vec2{0, value});
        UpdateDimmerAlpha(value, isResetting);
    };
    // The tween belongs to this node, so the Kill in Follow stops it when a finger takes hold
    // again.
    TweenHelpers::To(
        start, end, duration * (1 - nearness), 0, step, GetNode(), _easeReset, [=, this] { Settle(state); });
}

void DraggablePanel::Settle(OverlayPanelState state)
{
    // A toggleable panel tells its owner of each settled state, also of a return to Open; others
    // tell only of closing.
    bool isToldToOwner = _toggleable;
    if (state == OverlayPanelState::Closed) {
        // Set before the callback, because the owner may open the panel again from there, and
        // Setup must have the last word on this flag.
        _pressedClose = true;
        isToldToOwner = true;
    } else if (state != OverlayPanelState::Toggled) {
        // The tween leaves the other coordinate at 0; this restores both.
        _rectTransform->SetAnchoredPosition(_originalPosition);
        if (!_isTransparent && _dimmerImage)
            _dimmerImage->SetState(true);
    }
    if (isToldToOwner && _closeView)
        _closeView();
}

void DraggablePanel::UpdateDimmerAlpha(float displacement, bool isResetting)
{
    auto const rest = AlongAxis(_originalPosition);
    auto const hidden = RectHiddenPosition();
    bool const isParked = _overlayPanelState == OverlayPanelState::Toggled && !isResetting;
    if (_fadeObjects && _slideComponent) {
        auto const way = hidden + rest;
        // With rest 0 and hidden -600, a displacement of -150 gives 0.75. While parked, the
        // displacement counts from the hidden end instead, so 150 gives 0.25.
        auto const share = way == 0 ? 1 : isParked ? displacement / std::fabs(way) : 1 - displacement / way;
        _slideComponent->FadeStateElementUpdater(share);
    }
    if (_isTransparent || !_dimmerImage)
        return;
    // Falls from 1 at rest to 0 at the hidden place, then scales the preset's own alpha: 0.75 of
    // 0.6 is 0.45. A panel without size gets 0, which avoids a division by zero.
    auto const share = hidden == 0 ? 0 : std::clamp((displacement - rest - hidden) / -hidden, 0.f, 1.f);
    _dimmerImage->SetAlpha(share * _dimmerImage->GetPresetAlpha());
}

// ---- Places

float DraggablePanel::AlongAxis(Vec2 value) const
{
    // Without a slide component the panel counts as vertical.
    return _slideComponent && _slideComponent->IsHorizontal() ? value.X : value.Y;
}

Vec2 DraggablePanel::ClosedPosition() const
{
    // The slide's hidden place includes its extra offset. Without a slide, the panel parks one
    // height below 0.
    return _slideComponent ? _slideComponent->GetHiddenPosition() : Vec2{0, -_rectTransform->Height()};
}

float DraggablePanel::RectHiddenPosition() const
{
    // Only the panel's size with a sign, without the slide's offset, so the dimmer is gone once
    // the panel has moved by its own size.
    auto const size = _rectTransform->Size();
    switch (_slideComponent ? _slideComponent->GetDirection() : Direction::Up) {
    case Direction::Up:
        return -size.Y;
    case Direction::Down:
        return size.Y;
    case Direction::Left:
        return size.X;
    case Direction::Right:
        return -size.X;
    }
    return 0;
}

EnumNames const& NamesOf(OverlayPanelState)
{
    using enum OverlayPanelState;
    static EnumNames const names{{"None", None}, {"Closed", Closed}, {"Open", Open}, {"Toggled", Toggled}};
    return names;
}

MemberTable const& DraggablePanel::Members()
{
    // The optional ones have a fallback: this node for the panel, the panel for the handle, an
    // upward direction for the slide, and no dimming.
    static auto const table = MemberTable::Of<DraggablePanel>({
        Field<&DraggablePanel::_rectTransform>().Optional(),
        Field<&DraggablePanel::_dragHandleRectTransform>().Optional(),
        Field<&DraggablePanel::_slideComponent>().Optional(),
        Field<&DraggablePanel::_dimmerImage>().Optional(),
        Field<&DraggablePanel::_toggleable>(),
        Field<&DraggablePanel::_allowFreeToggle>(),
        Field<&DraggablePanel::_useTransparentBackground>(),
        Field<&DraggablePanel::_fadeObjects>(),
        Field<&DraggablePanel::_resistanceMultiplier>(),
        Field<&DraggablePanel::_speedToCloseView>(),
        Field<&DraggablePanel::_distanceToCloseView>(),
        Field<&DraggablePanel::_minAnimationDuration>(),
        Field<&DraggablePanel::_maxAnimationDuration>(),
        Field<&DraggablePanel::_easeReset>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<DraggablePanel>("DraggablePanel");

}
