/*
 * Fills one row of a list of rounds and reports when it is chosen. The row knows neither the round
 * nor the game: Setup stores the callback from the choice, and a click just runs it.
 */
#include "Lark/Tournaments/Screens/RoundPages/SelectMultiroundRoundElement.h"

#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

void SelectMultiroundRoundElement::Setup(Choice const& choice)
{
    // Copied, so the row does not depend on the choice it was set up from.
    _callback = choice.OnSelected;
    _roundName->SetText(choice.RoundName);
    // Set in both directions, so a row that is set up again with a name shows its label once more.
    _roundName->GetNode()->SetActive(!choice.RoundName.empty());
    _gameName->SetText(Texts::Outside(choice.GameName));
    _courseName->SetText(EventScreens::CourseAndClub(choice.CourseName, choice.ClubName));
    _date->SetText(Texts::Globalization::ToLocalizedDate(choice.StartTime, "d"));
}

// Setup must have supplied a callback by now, since calling an empty std::function throws.
void SelectMultiroundRoundElement::OnClick_OpenRound() { _callback(); }

MemberTable const& SelectMultiroundRoundElement::Members()
{
    static auto const table = MemberTable::Of<SelectMultiroundRoundElement>({
        Field<&SelectMultiroundRoundElement::_roundName>(),
        Field<&SelectMultiroundRoundElement::_gameName>(),
        Field<&SelectMultiroundRoundElement::_courseName>(),
        Field<&SelectMultiroundRoundElement::_date>(),
        Handler<&SelectMultiroundRoundElement::OnClick_OpenRound>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<SelectMultiroundRoundElement>("SelectMultiroundRoundElement");

}
