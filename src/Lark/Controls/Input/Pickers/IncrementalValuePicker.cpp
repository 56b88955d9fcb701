/*
 * Lets a number be stepped down or up by tapping or holding one of two buttons. Open gives each
 * button a lambda; the button then sends a whole step on the press and small, growing ones in each
 * update while held. The picker adds these to a float, stops at its limits and shows the rounded
 * number, with a light haptic when that changes. Open must come first, since it sets the value and
 * the callbacks.
 */
#include "Lark/Controls/Input/Pickers/IncrementalValuePicker.h"

#include <algorithm>
#include <cmath>

#include "Device/Haptics.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

// ---- HoldDownRepeatButton

void HoldDownRepeatButton::Setup(std::function<void(float)> onHolding)
{
    _isHolding = false;
    _holdTime = 0;
    _onHolding = std::move(onHolding);
}

void HoldDownRepeatButton::OnPointerDown(PointerEvent&)
{
    _isHolding = true;
    if (_onHolding)
        _onHolding(1);
}

void HoldDownRepeatButton::OnPointerUp(PointerEvent&)
{
    _isHolding = false;
    _holdTime = 0;
}

void HoldDownRepeatButton::OnUpdate()
{
    if (!_isHolding)
        return;
    auto const seconds = GetScene().RealDelta();
    _holdTime += seconds;
    // Steps grow with the time held and scale with the frame: after 1 second at the default 30, a
    // frame of 0.02 seconds sends 0.02 * (1 + 30) = 0.62.
    if (_onHolding)
        _onHolding(std::min(seconds * (1 + _holdTime * _minHoldSpeed), _maxHoldSpeed));
}

// ---- IncrementalValuePicker

void IncrementalValuePicker::Open(int startingValue, std::function<void(int)> onValuePicked)
{
    _value = float(startingValue);
    _onValuePicked = std::move(onValuePicked);
    _decreaseButton->Setup([this](float step) { OnHoldingDown(step); });
    _increaseButton->Setup([this](float step) { OnHoldingUp(step); });
    // Passing the number already shown sets the label without a haptic.
    Show(Shown());
    GetNode()->SetActive(true);
}

// Halves go to the even number in the default rounding mode, so 4.5 shows 4 and 5.5 shows 6.
int IncrementalValuePicker::Shown() const { return int(std::nearbyint(_value)); }

void IncrementalValuePicker::Show(int before)
{
    _text->SetText(std::to_string(Shown()));
    if (Shown() != before)
        Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
}

void IncrementalValuePicker::OnHoldingDown(float step)
{
    if (_value <= float(_minValue))
        return;
    auto const before = Shown();
    // After a step up the hidden part is dropped: at 4.6, shown as 5, a step of 0.2 down gives 4.8
    // and still shows 5, where 4.4 would jump to 4 at once.
    auto const start = std::exchange(_increased, false) ? float(before) : _value;
    _value = std::max(start - step, float(_minValue));
    Show(before);
}

void IncrementalValuePicker::OnHoldingUp(float step)
{
    // At the limit nothing changes, so holding on gives no more haptics.
    if (_value >= float(_maxValue))
        return;
    auto const before = Shown();
    auto const start = std::exchange(_increased, true) ? _value : float(before);
    _value = std::min(start + step, float(_maxValue));
    Show(before);
}

void IncrementalValuePicker::OnClick_Done()
{
    if (_onValuePicked)
        _onValuePicked(Shown());
    GetNode()->SetActive(false);
}

void IncrementalValuePicker::OnClick_Cancel()
{
    Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
    GetNode()->SetActive(false);
}

MemberTable const& HoldDownRepeatButton::Members()
{
    static auto const table = MemberTable::Of<HoldDownRepeatButton>({
        Field<&HoldDownRepeatButton::_minHoldSpeed>(),
        Field<&HoldDownRepeatButton::_maxHoldSpeed>(),
    });
    return table;
}

MemberTable const& IncrementalValuePicker::Members()
{
    static auto const table = MemberTable::Of<IncrementalValuePicker>({
        Field<&IncrementalValuePicker::_decreaseButton>(),
        Field<&IncrementalValuePicker::_increaseButton>(),
        Field<&IncrementalValuePicker::_text>(),
        Field<&IncrementalValuePicker::_minValue>(),
        Field<&IncrementalValuePicker::_maxValue>(),
        Handler<&IncrementalValuePicker::OnClick_Done>(),
        Handler<&IncrementalValuePicker::OnClick_Cancel>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<HoldDownRepeatButton>("HoldDownRepeatButton"),
    ComponentType::Add<IncrementalValuePicker>("IncrementalValuePicker"),
};

}
