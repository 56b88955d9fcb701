#include "Lark/Play/Screens/Keyboard/EnterScoreNumpadButton.h"

#include <string>

#include "Stage/Drawing/Box.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

using namespace Stage;

namespace {

// A blank keeps the number in line with its neighbours, in a row that has names.
std::string GetLabel(int number, int par)
{
    constexpr char const* Names[] = {"Albatross", "Eagle", "Birdie", "Par", "Bogey", "Double Bogey"};
    if (int const index = number - par + 3; number != 1 && index >= 0 && index < std::ssize(Names))
        return Names[index];
    bool const isRowWithoutNames = number < 4 ? par > 6 : par < 5 && number > 6;
    return isRowWithoutNames ? "" : " ";
}

}

void EnterScoreNumpadButton::SetValue(int number, int par)
{
    if (number == _number && par == _par)
        return;
    _number = number;
    _par = par;
    auto const style = number == par ? "key-par" : "key";
    Templates::ApplyStyle(*_background, style);
    Templates::ApplyStyle(*_parText, style);
    _numberText->SetText(std::to_string(number) + (number >= HighestNumber ? "+" : ""));
    auto const label = GetLabel(number, par);
    _parText->SetText(label);
    _parText->GetNode()->SetActive(!label.empty());
}

MemberTable const& EnterScoreNumpadButton::Members()
{
    static auto const table = MemberTable::Of<EnterScoreNumpadButton>({
        Field<&EnterScoreNumpadButton::_background>(),
        Field<&EnterScoreNumpadButton::_numberText>(),
        Field<&EnterScoreNumpadButton::_parText>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<EnterScoreNumpadButton>("EnterScoreNumpadButton");

}
