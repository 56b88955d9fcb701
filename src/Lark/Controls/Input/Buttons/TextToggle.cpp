/*
 * Keeps an on/off state or an index into a list and writes the matching text to the Label on the
 * same node. A tap or submit changes the state, refreshes the label and then raises the event, in
 * that order. OnStart shows the initial state without raising it. On a node with no Label the
 * state and the events still work.
 */
#include "Lark/Controls/Input/Buttons/TextToggle.h"

#include <algorithm>

#include "Core/StringExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

void TextToggle::ToggleToState(bool state)
{
    if (state != isOn)
        InternalToggle();
}

// State and label are up to date before the listeners run, so a listener that calls IsOn() gets
// the new value.
void TextToggle::InternalToggle()
{
    isOn = !isOn;
    ShowText();
    OnValueChanged(isOn);
}

void TextToggle::ShowText()
{
    if (auto const label = GetComponent<Label>())
        label->SetTerm(isOn ? trueText : falseText);
}

// Leaves selectedIndex as it was. If that lies outside the new list, ShowText doesn't touch the
// label.
void MultiTextToggle::SetValues(std::vector<std::string> texts)
{
    values = std::move(texts);
    ShowText();
}

void MultiTextToggle::SetValue(std::string const& value)
{
    auto const found = std::ranges::find(values, value);
    if (found == values.end())
        return;
    selectedIndex = int(found - values.begin());
    ShowText();
}

// Wraps at the end: with three texts, 1 goes to 2 and 2 goes to 0. With an empty list the index
// becomes 0 and the event is still raised.
void MultiTextToggle::SelectNext()
{
    selectedIndex = selectedIndex + 1 < int(values.size()) ? selectedIndex + 1 : 0;
    ShowText();
    onValueChanged(selectedIndex);
}

void MultiTextToggle::ShowText()
{
    auto const label = GetComponent<Label>();
    if (!label || selectedIndex < 0 || selectedIndex >= int(values.size()))
        return;
    auto const& value = values[std::size_t(selectedIndex)];
    label->SetText(uppercaseFirst ? StringExtensions::UppercaseFirst(value) : value);
}

MemberTable const& TextToggle::Members()
{
    static auto const table = MemberTable::Of<TextToggle, Control>({
        Field<&TextToggle::isOn>(),
        Field<&TextToggle::trueText>(),
        Field<&TextToggle::falseText>(),
        Field<&TextToggle::OnValueChanged>(),
    });
    return table;
}

MemberTable const& MultiTextToggle::Members()
{
    static auto const table = MemberTable::Of<MultiTextToggle, Control>({
        Field<&MultiTextToggle::selectedIndex>(),
        Field<&MultiTextToggle::values>(),
        Field<&MultiTextToggle::uppercaseFirst>(),
        Field<&MultiTextToggle::onValueChanged>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<TextToggle>("TextToggle"),
    ComponentType::Add<MultiTextToggle>("MultiTextToggle"),
};

}
