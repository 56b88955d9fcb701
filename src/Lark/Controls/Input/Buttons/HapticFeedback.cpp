/*
 * Plays haptics when a toggle changes or a button is clicked, with the strength taken from each
 * component's _hapticType. The three components differ in how long they listen:
 * ToggleHapticFeedback subscribes and unsubscribes as it is enabled and disabled, while
 * HapticToggle and HapticButton subscribe once in OnCreate.
 */
#include "Lark/Controls/Input/Buttons/HapticFeedback.h"

#include "Core/EnumNames.h"
#include "Core/Log.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;
using Device::IHaptic;

void ToggleHapticFeedback::OnEnable()
{
    if (auto const toggle = GetComponent<Toggle>())
        toggle->OnValueChanged.Add(this, &ToggleHapticFeedback::OnToggled);
}

void ToggleHapticFeedback::OnDisable()
{
    // Mirrors OnEnable; without it the toggle would keep playing haptics through a disabled
    // component.
    if (auto const toggle = GetComponent<Toggle>())
        toggle->OnValueChanged.Remove(this, &ToggleHapticFeedback::OnToggled);
}

void ToggleHapticFeedback::OnToggled()
{
    // Choosing None in the template turns the feedback off without removing the component.
    if (_hapticType != Device::HapticType::None)
        IHaptic::Get().SetHaptic(_hapticType);
}

void HapticToggle::OnCreate()
{
    // The new value is ignored, so switching on and switching off feel the same.
    if (auto const toggle = GetComponent<Toggle>())
        toggle->OnValueChanged.Add(this, [this](bool) { IHaptic::Get().SetHaptic(_hapticType); });
}

void HapticButton::OnCreate()
{
    // A missing button is reported with the node's path, so that the faulty template can be found.
    if (auto const button = GetComponent<Button>())
        button->OnClick.Add(this, &HapticButton::OnClick_PlayHaptic);
    else
        Log::Error("HapticButton: there is no button on " + GetNode()->Path());
}

void HapticButton::OnClick_PlayHaptic() { IHaptic::Get().SetHaptic(_hapticType); }

MemberTable const& ToggleHapticFeedback::Members()
{
    static auto const table = MemberTable::Of<ToggleHapticFeedback>({Field<&ToggleHapticFeedback::_hapticType>()});
    return table;
}

MemberTable const& HapticToggle::Members()
{
    static auto const table = MemberTable::Of<HapticToggle>({Field<&HapticToggle::_hapticType>()});
    return table;
}

MemberTable const& HapticButton::Members()
{
    static auto const table = MemberTable::Of<HapticButton>({Field<&HapticButton::_hapticType>()});
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<ToggleHapticFeedback>("ToggleHapticFeedback"),
    ComponentType::Add<HapticToggle>("HapticToggle"),
    ComponentType::Add<HapticButton>("HapticButton"),
};

}
