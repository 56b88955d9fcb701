#pragma once

#include <functional>

#include "Stage/Component.h"
#include "Stage/Input/Pointer.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Controls {

// Repeats, faster and faster, while it is held. The press itself is a whole step.
class HoldDownRepeatButton : public Stage::Component, public Stage::PointerDownHandler, public Stage::PointerUpHandler {
public:
    static MemberTable const& Members();

    void Setup(std::function<void(float step)> onHolding);
    void Reset() { Setup({}); }

    void OnPointerDown(Stage::PointerEvent& event) override;
    void OnPointerUp(Stage::PointerEvent& event) override;

protected:
    void OnUpdate() override;
    void OnDisable() override { _isHolding = false; }

private:
    float _minHoldSpeed = 30;
    float _maxHoldSpeed = 300;
    bool _isHolding = false;
    float _holdTime = 0;
    std::function<void(float)> _onHolding;
};

// Chooses a whole number with a minus and a plus button.
class IncrementalValuePicker : public Stage::Component {
public:
    static MemberTable const& Members();

    void Open(int startingValue, std::function<void(int)> onValuePicked);

    void OnClick_Done();
    void OnClick_Cancel();

private:
    void OnHoldingDown(float step);
    void OnHoldingUp(float step);
    int Shown() const;
    void Show(int before);

    Handle<HoldDownRepeatButton> _decreaseButton;
    Handle<HoldDownRepeatButton> _increaseButton;
    Handle<Stage::Label> _text;
    int _minValue = 1;
    int _maxValue = 99;
    std::function<void(int)> _onValuePicked;
    float _value = 0; // With the part of a step that isn't shown yet.
    bool _increased = false; // The last step went up. A change of direction starts from what is shown.
};

}
