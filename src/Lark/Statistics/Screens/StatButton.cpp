/*
 * Shows a count and slides from the old number to the new one with two labels that move together.
 * Show sets the texts and keys and picks the direction; Slide places both labels for a share of
 * the way between 0 and 1. The keys only raise events, so the number stays as it is until Show is
 * called again.
 */
#include "Lark/Statistics/Screens/StatButton.h"

#include <string>
#include <utility>

#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Statistics {

using namespace Stage;

namespace {

constexpr float SlideDistance = 100;
constexpr float SlideSeconds = 0.3f;

void SetUsable(Button& button, bool isUsable)
{
    button.SetInteractable(isUsable);
    button.GetComponent<CanvasGroup>()->SetAlpha(isUsable ? 1 : 0.4f);
}

}

void StatButton::Show(int value, bool canIncrease)
{
    SetUsable(*_increaseButton, canIncrease);
    SetUsable(*_decreaseButton, value > 0);
    _valueText->SetText(std::to_string(value));
    auto const former = std::exchange(_value, value);
    // Off the screen a running slide is stopped and the labels go straight to their end: share 1
    // centres the value and hides the former one.
    if (!IsActiveAndEnabled()) {
        _slide.Kill();
        Slide(0, 1);
    } else if (value != former) {
        // From 3 to 4 the offset is 100: the 4 comes in from x = 100 while the 3 leaves for -100.
        // From 4 to 3 the signs are swapped.
        auto const offset = value > former ? SlideDistance : -SlideDistance;
        _formerValueText->SetText(std::to_string(former));
        Slide(offset, 0);
        _slide = Tweens::Value(0, 1, SlideSeconds, [this, offset](float share) { Slide(offset, share); })
                     ->SetEase(Ease::OutCubic)
                     ->SetOwner(this);
    }
}

void StatButton::Slide(float offset, float share)
{
    _valueText->GetNode()->SetAnchoredX(offset * (1 - share));
    _valueText->SetAlpha(share);
    _formerValueText->GetNode()->SetAnchoredX(-offset * share);
    _formerValueText->SetAlpha(1 - share);
    _formerValueText->GetNode()->SetActive(share < 1);
}

MemberTable const& StatButton::Members()
{
    static auto const table = MemberTable::Of<StatButton>({
        Field<&StatButton::_valueText>(),
        Field<&StatButton::_formerValueText>(),
        Field<&StatButton::_increaseButton>(),
        Field<&StatButton::_decreaseButton>(),
        Handler<&StatButton::IncreaseValue>(),
        Handler<&StatButton::DecreaseValue>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatButton>("StatButton");

}
