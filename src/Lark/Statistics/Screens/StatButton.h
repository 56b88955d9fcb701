#pragma once

#include "Stage/ControlEvent.h"
#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class Button;
class Label;

}

namespace Lark::Statistics {

// A count between a minus and a plus key.
class StatButton final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Show(int value, bool canIncrease); // While it is on the screen, a new value slides in.

    Stage::ControlEvent<> OnIncrease;
    Stage::ControlEvent<> OnDecrease;

private:
    void IncreaseValue() { OnIncrease(); }
    void DecreaseValue() { OnDecrease(); }
    void Slide(float offset, float share);

    Handle<Stage::Label> _valueText;
    Handle<Stage::Label> _formerValueText;
    Handle<Stage::Button> _increaseButton;
    Handle<Stage::Button> _decreaseButton;
    int _value = 0;
    Stage::TweenSlot _slide;
};

}
