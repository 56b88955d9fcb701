/*
 * Turns touches, submits and calls from code into the state of tappable controls, and shows that
 * state through tints, marks and anchors. ShowState derives the look from the interactable,
 * looks-disabled and pressed flags, so code that changes a flag calls it afterwards, at once or
 * after a short delay. Button also holds unfinished work, which a routine polls once per frame.
 * Toggle and ToggleGroup share the group's list of handles, through which switching one on
 * switches the others off. Slider rounds and clamps its value in Set, then places fill and knob by
 * it.
 */
#include "Stage/Controls/Control.h"

#include "Stage/ComponentExtensions.h"
#include "Stage/Controls/BusyLook.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Controls/SelectionLook.h"
#include "Stage/Drawing/Redraw.h"
#include "Stage/Scene.h"
#include "Stage/ScreenReader.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"

#include <algorithm>
#include <cmath>

namespace Lark::Stage {

namespace {

constexpr Color PressedText{1, 1, 1, 0.5f};
constexpr double BusyLookDelay = 0.15; // Seconds. A quick answer shows nothing.

bool ScrollsWithPage(Node const* node)
{
    auto const view = node->GetComponentInParent<ScrollView>();
    return view && (view->IsVertical || view->IsHorizontal);
}

}

// ---- Control

bool Control::IsInteractable() const { return _isInteractable && CanvasGroup::IsInteractableAt(GetNode()); }

void Control::SetInteractable(bool isInteractable)
{
    if (isInteractable == _isInteractable)
        return;
    _isInteractable = isInteractable;
    ShowState();
}

void Control::SetLooksDisabled(bool looksDisabled)
{
    if (std::exchange(_looksDisabled, looksDisabled) != looksDisabled)
        ShowState();
}

void Control::OnEnable()
{
    if (!TargetGraphic)
        TargetGraphic = GetComponent<Graphic>();
    ShowState();
}

void Control::OnDisable()
{
    // A press ends with the disabling. A pointer-up that still arrives finds the flag cleared and
    // does nothing.
    if (std::exchange(_isPressed, false))
        ShowState();
}

void Control::OnPointerDown(PointerEvent&)
{
    if (!IsInteractable())
        return;
    _isPressed = true;
    // Outside a page that scrolls, the press shows at once.
    if (!ScrollsWithPage(GetNode())) {
        ShowState();
        return;
    }
    // The finger may be about to scroll: nothing flashes up then.
    ComponentExtensions::RunActionAfter(this, TimeSpan::FromSeconds(0.05), [this] {
        // The finger may have been lifted within the delay, and then the press never shows.
        if (_isPressed)
            ShowState();
    });
}

void Control::OnPointerUp(PointerEvent&)
{
    if (!std::exchange(_isPressed, false))
        return;
    ShowState();
}

void Control::ShowState()
{
    if (!TargetGraphic)
        return;
    bool const looksDisabled = !_isInteractable || _looksDisabled;
    // Disabled wins over pressed, so a control that is disabled under the finger looks disabled.
    auto tint = looksDisabled ? DisabledTint : _isPressed ? PressedTint : NormalTint;
    // Compared with NormalTint, so a control whose PressedTint is the same never counts as looking
    // pressed.
    bool const looksPressed = tint != NormalTint && !looksDisabled;
    // Texts and icons can't get any darker.
    if (looksPressed && dynamic_cast<Label*>(TargetGraphic.Get()))
        tint = PressedText;
    if (tint == TargetGraphic->Tint())
        return;
    TargetGraphic->SetTint(tint);
    auto const plate = TargetGraphic->Color();
    bool const isInvisible = plate.A == 0;
    // Goes on to the children only if the graphic is on this node and either invisible or pale. A
    // white plate has a minimum of 1 and passes; a plate of {0.2, 0.4, 1} has 0.2, so it alone is
    // tinted.
    if (TargetGraphic->GetNode() != GetNode() || (!isInvisible && std::min({plate.R, plate.G, plate.B}) < 0.85f))
        return;
    // What lies on nothing shows the press itself, and on a pale plate it fades with it.
    auto const shown = looksDisabled  ? Color{1, 1, 1, DisabledTint.A}
        : looksPressed && isInvisible ? PressedText
                                      : Color{1, 1, 1, 1};
    for (auto const graphic : GetNode()->GetComponentsInChildren<Graphic>(/*includesInactive=*/true)) {
        // Graphics whose nearest Control is another one, such as a button inside a tappable row,
        // keep the tint that control gave them.
        if (graphic != TargetGraphic.Get() && graphic->GetNode()->GetComponentInParent<Control>() == this)
            graphic->SetTint(shown);
    }
}

// ---- Button

void Button::Click()
{
    if (IsActiveAndEnabled() && IsInteractable() && !IsBusy())
        OnClick();
}

void Button::BusyUntil(Task<> work)
{
    if (work.IsCompleted() || !IsActiveAndEnabled())
        return;
    // Only the first task starts the routine. Later ones join the list it already polls, so the
    // button stays busy until the last of them is completed.
    _work.push_back(std::move(work));
    if (_work.size() == 1)
        _following = StartRoutine(FollowWork());
}

// An empty list counts as all completed, so a button without work isn't busy.
bool Button::IsBusy() const { return !std::ranges::all_of(_work, &Task<>::IsCompleted); }

Routine Button::FollowWork()
{
    // Counted from the first task; one that is added while the routine runs gets no delay of its
    // own.
    auto const lookTime = GetScene().RealTime() + BusyLookDelay;
    while (IsBusy()) {
        // Under a popup it is the user who is being waited for.
        ShowBusy(GetScene().RealTime() >= lookTime
            && !ScreenReader::FindCover(GetScene(), {GetNode(), GetNode()->WorldRect()}));
        co_await NextFrame();
    }
    // Must be emptied here: BusyUntil starts a new routine only when its task is the first in the
    // list.
    _work.clear();
    ShowBusy(false);
}

void Button::ShowBusy(bool isBusy)
{
    if (auto const look = GetComponent<BusyLook>())
        look->Show(isBusy);
    else
        SetLooksDisabled(isBusy);
}

void Button::OnDisable()
{
    Control::OnDisable();
    if (_work.empty())
        return;
    // The routine won't reach its own clean-up any more, so the list and the busy look are reset
    // here.
    StopRoutine(_following);
    _work.clear();
    ShowBusy(false);
}

void Button::OnPointerDown(PointerEvent& event)
{
    if (!IsBusy())
        Control::OnPointerDown(event);
}

void Button::OnPointerClick(PointerEvent&) { Click(); }

// ---- Toggle

void Toggle::OnEnable()
{
    Control::OnEnable();
    ShowValue();
}

void Toggle::ShowValue()
{
    if (Mark)
        Mark->SetEnabled(_isOn);
    if (OffMark)
        OffMark->SetEnabled(!_isOn);
    for (auto const look : GetNode()->GetComponents<SelectionLook>())
        look->ShowSelected(_isOn);
}

void Toggle::SetGroup(Handle<ToggleGroup> group)
{
    // Leaving the old list first also keeps a toggle from being listed twice when it is given the
    // same group again; it then moves to the end.
    if (_group)
        std::erase_if(_group->_toggles, [this](Handle<Toggle> const& toggle) { return toggle == this; });
    _group = group;
    if (group)
        group->_toggles.emplace_back(this);
    // A toggle that arrives switched on wins: the others are switched off, with their events.
    if (_isOn && group) {
        for (auto const other : group->Toggles()) {
            if (other != this && other->IsOn())
                other->SetIsOn(false);
        }
    }
}

void Toggle::Set(bool isOn, bool notifies)
{
    if (isOn == _isOn)
        return;
    // The handlers called below may destroy this toggle, so the handle is checked before its
    // members are touched again.
    Handle<Toggle> const alive(this);
    if (isOn && _group) {
        for (auto const other : _group->Toggles()) {
            if (other != this && other->_isOn) {
                // Set directly, before this toggle turns on. A handler of the other's event
                // therefore sees both off, never both on.
                other->_isOn = false;
                other->ShowValue();
                if (notifies)
                    other->OnValueChanged(false);
            }
        }
        if (!alive)
            return;
    }
    _isOn = isOn;
    ShowValue();
    if (!notifies)
        return;
    OnValueChanged(isOn);
    if (isOn && alive && _group) {
        // The place is looked up after the handlers have run, among the toggles that still exist:
        // the third of three gives 2.
        auto const toggles = _group->Toggles();
        _group->OnChosen(int(std::ranges::find(toggles, this) - toggles.begin()));
    }
}

void Toggle::OnPointerClick(PointerEvent&) { OnSubmit(); }

void Toggle::OnSubmit()
{
    if (!IsActiveAndEnabled() || !IsInteractable())
        return;
    // Tapping the one that is on would leave the group with none.
    if (_isOn && _group && !_group->AllowsNone)
        return;
    SetIsOn(!_isOn);
}

void ToggleGroup::OnEnable()
{
    // With nothing marked yet, the mark jumps to its first place after enabling instead of sliding
    // there.
    _marked = {};
    _markedPlace = {};
    if (Mark)
        _beforeDraw = GetScene().OnBeforeDraw.Add([this] { FollowActive(); });
}

// The layout has been done by now, so the places are right.
void ToggleGroup::FollowActive()
{
    if (!Mark || IsHidden(*GetNode()))
        return;
    auto const active = Active();
    if (!active || !active->GetNode()->IsActiveInHierarchy())
        return;
    auto const corners = active->GetNode()->WorldCorners();
    auto const parent = Mark->Parent();
    auto const place = Rect::FromCorners(parent->ToLocal(corners[0]), parent->ToLocal(corners[2]));
    // While the toggle stays in place nothing is set, so a slide that has begun can run to its
    // end.
    if (place == _markedPlace)
        return;
    auto const rect = parent->LocalRect();
    // Measured from the parent's middle. In a parent from 0 to 300, a toggle from 0 to 100 gives
    // 50 - 150 = -100.
    Vec2 const middle{place.Center().X - rect.Center().X, Mark->AnchoredPosition().Y};
    // The mark slides only to another toggle. If the layout moves the same one, it follows at
    // once.
    bool const isAnother = _marked && !(_marked == active);
    _marked = active;
    _markedPlace = place;
    Mark->SetWidth(place.Width);
    if (isAnother)
        Tweens::AnchoredX(Mark.Get(), middle.X, 0.24f)->SetEase(Ease::OutCubic);
    else
        Mark->SetAnchoredPosition(middle);
}

std::vector<Toggle*> ToggleGroup::Toggles() const
{
    std::vector<Toggle*> result;
    // Handles of destroyed toggles are empty and skipped, so callers get pointers they needn't
    // check.
    for (auto const& toggle : _toggles) {
        if (toggle)
            result.push_back(toggle.Get());
    }
    return result;
}

Toggle* ToggleGroup::Active() const
{
    for (auto const toggle : Toggles()) {
        if (toggle->IsOn())
            return toggle;
    }
    return nullptr;
}

void ToggleGroup::SetAllOff(bool notifies)
{
    for (auto const toggle : Toggles()) {
        if (notifies)
            toggle->SetIsOn(false);
        else
            toggle->SetIsOnWithoutNotify(false);
    }
}

// ---- Slider

void Slider::OnEnable()
{
    Control::OnEnable();
    ShowValue();
}

void Slider::SetMinValue(float min)
{
    _min = min;
    Set(_value, /*notifies=*/true);
    ShowValue();
}

void Slider::SetMaxValue(float max)
{
    _max = max;
    Set(_value, /*notifies=*/true);
    // Needed even if the value stayed: 5 lies at 0.5 of 0 to 10, but at 0.25 of 0 to 20.
    ShowValue();
}

void Slider::Set(float value, bool notifies)
{
    // std::clamp needs its lower bound first, so the bounds are sorted and a range may run
    // backwards. Rounding comes before clamping: in 0 to 2.5, a 2.6 becomes 3 and then 2.5.
    auto const clamped =
        std::clamp(HasWholeNumbers ? std::nearbyint(value) : value, std::min(_min, _max), std::max(_min, _max));
    // NaN passes through the clamp and equals nothing, so it needs a check of its own to be
    // refused.
    if (clamped == _value || std::isnan(value))
        return;
    _value = clamped;
    ShowValue();
    if (notifies)
        OnValueChanged(_value);
}

void Slider::ShowValue()
{
    // Equal bounds would divide by zero; the share is 0 then.
    auto const share = _max == _min ? 0 : (_value - _min) / (_max - _min);
    if (Fill)
        Fill->SetAnchorMax({share, Fill->AnchorMax().Y});
    if (Knob)
        Knob->SetAnchors({share, Knob->AnchorMin().Y}, {share, Knob->AnchorMax().Y});
}

// The knob's middle goes to the finger, along the area in which the knob moves.
void Slider::Follow(PointerEvent const& event)
{
    auto const area = Knob && Knob->Parent() ? Knob->Parent() : GetNode();
    // In an area from -100 to 100, a finger at 50 has a share of 150 / 200 = 0.75, which is 7.5 in
    // a range of 0 to 10. An area without width is skipped, as it would divide by zero.
    auto const rect = area->LocalRect();
    if (rect.Width > 0)
        SetValue(Lerp(_min, _max, std::clamp((area->ToLocal(event.Position).X - rect.X) / rect.Width, 0.f, 1.f)));
}

void Slider::OnPointerDown(PointerEvent& event)
{
    Control::OnPointerDown(event);
    if (IsInteractable())
        Follow(event);
}

void Slider::OnDrag(PointerEvent& event)
{
    if (IsInteractable())
        Follow(event);
}

}
