#pragma once

#include "Core/Task.h"
#include "Stage/Color.h"
#include "Stage/ControlEvent.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/Input/Pointer.h"

#include <vector>

namespace Lark::Stage {

// Base class of what can be tapped: it shows its state as a tint of a graphic.
class Control : public Component, public PointerDownHandler, public PointerUpHandler {
public:
    static MemberTable const& Members();

    // True if both its own flag and the CanvasGroups above allow it. A control that isn't interactable still blocks
    // touches.
    bool IsInteractable() const;
    bool IsSelfInteractable() const { return _isInteractable; }
    void SetInteractable(bool isInteractable);

    Handle<Graphic> TargetGraphic; // Defaults to the first one on the node.
    Color NormalTint{1, 1, 1, 1};
    Color PressedTint{0.8f, 0.8f, 0.8f, 1};
    Color DisabledTint{1, 1, 1, 0.7f};

    // A press on it leaves the selected text field selected, for a send button beside it.
    bool KeepsSelection = false;

    bool IsPressed() const { return _isPressed; }

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

protected:
    void OnEnable() override;
    void OnDisable() override;
    virtual void ShowState(); // Called after every state change.
    void SetLooksDisabled(bool looksDisabled); // Even though it is interactable.

private:
    bool _isInteractable = true;
    bool _looksDisabled = false;
    bool _isPressed = false;
};

class Button : public Control, public PointerClickHandler, public SubmitHandler {
public:
    static MemberTable const& Members();

    ControlEvent<> OnClick;

    void Click(); // As if it was tapped.

    // Ignores clicks and looks busy (see BusyLook) until the work has ended, in whatever way, or the button is
    // deactivated. A template's handler that returns a Task<> needs no such call.
    void BusyUntil(Task<> work);
    bool IsBusy() const;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit() override { Click(); }

protected:
    void OnDisable() override;

private:
    Routine FollowWork();
    void ShowBusy(bool isBusy);

    std::vector<Task<>> _work;
    RoutineHandle _following;
};

class ToggleGroup;

class Toggle : public Control, public PointerClickHandler, public SubmitHandler {
public:
    static MemberTable const& Members();

    ControlEvent<bool> OnValueChanged;
    Handle<Graphic> Mark; // Shown while it is on.
    Handle<Graphic> OffMark; // Shown while it is off.

    bool IsOn() const { return _isOn; }
    // Raises the event if the value changes. In a group, the toggle that was on is switched off first.
    void SetIsOn(bool isOn) { Set(isOn, true); }
    void SetIsOnWithoutNotify(bool isOn) { Set(isOn, false); }

    ToggleGroup* Group() const { return _group.Get(); }
    void SetGroup(Handle<ToggleGroup> group);
    Handle<ToggleGroup> const& GroupHandle() const { return _group; }

    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit() override;

protected:
    void OnEnable() override;
    virtual void ShowValue(); // Called after every change of the value. Updates the node's SelectionLook components.

private:
    void Set(bool isOn, bool notifies);

    bool _isOn = false;
    Handle<ToggleGroup> _group;
};

// At most one of its toggles is on.
class ToggleGroup : public Component {
public:
    static MemberTable const& Members();

    bool AllowsNone = false; // Whether the one that is on can be tapped off.
    ControlEvent<int> OnChosen; // Which of them was switched on, from 0.
    Handle<Node> Mark; // Slides under the one that is on and takes its width.

    std::vector<Toggle*> Toggles() const;
    Toggle* Active() const;
    void SetAllOff(bool notifies = true);

protected:
    void OnEnable() override;
    void OnDisable() override { _beforeDraw.End(); }

private:
    friend class Toggle;
    void FollowActive();

    std::vector<Handle<Toggle>> _toggles;
    Subscription _beforeDraw;
    Handle<Toggle> _marked;
    Rect _markedPlace;
};

class Slider : public Control, public PotentialDragHandler, public DragHandler {
public:
    static MemberTable const& Members();

    ControlEvent<float> OnValueChanged;
    Handle<Node> Fill; // Its right anchor follows the value.
    Handle<Node> Knob; // Both its horizontal anchors follow the value.

    float Value() const { return _value; }
    float MinValue() const { return _min; }
    float MaxValue() const { return _max; }
    // Clamped to the range. Raises the event if the value changes.
    void SetValue(float value) { Set(value, true); }
    void SetValueWithoutNotify(float value) { Set(value, false); }
    void SetMinValue(float min);
    void SetMaxValue(float max);
    bool HasWholeNumbers = false;

    void OnPointerDown(PointerEvent& event) override;
    void OnPotentialDrag(PointerEvent& event) override { event.UsesDragThreshold = false; }
    void OnDrag(PointerEvent& event) override;

protected:
    void OnEnable() override;

private:
    void Set(float value, bool notifies);
    void ShowValue();
    void Follow(PointerEvent const& event);

    float _value = 0;
    float _min = 0;
    float _max = 1;
};

}
