/*
 * Shows one golf club as a row with its name, country and checkmark, and hands the club to the
 * given handler when clicked. SetData must come before a click can have any effect, as it stores
 * both the club and the handler.
 */
#include "Lark/Account/Screens/Choosing/ClubListElement.h"

#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Account {

using namespace Stage;

void ClubListElement::SetData(Courses::ClubObjectPtr club, SelectHandler selectClub, bool selected)
{
    // An entry with this id stands for having no home club and gets a translated text instead of
    // its name.
    constexpr char NoClub[] = "-1";
    _club = std::move(club);
    _selectClub = std::move(selectClub);
    _clubName->SetText(
        _club->ClubId == NoClub ? Texts::ScriptLocalization::Get("NoHomeClub") : Texts::Outside(_club->ClubName));
    _countryName->SetText(Texts::Globalization::ToLocalizedCountry(_club->CountryCode, _club->Country));
    // A club without a country hides the label.
    _countryName->GetNode()->SetActive(!_club->Country.empty());
    _checkmark->SetActive(selected);
}

void ClubListElement::OnClick()
{
    if (_selectClub)
        _selectClub(_club);
}

MemberTable const& ClubListElement::Members()
{
    static auto const table = MemberTable::Of<ClubListElement>({
        Field<&ClubListElement::_clubName>(),
        Field<&ClubListElement::_countryName>(),
        Field<&ClubListElement::_checkmark>(),
        Handler<&ClubListElement::OnClick>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<ClubListElement>("ClubListElement");

}
