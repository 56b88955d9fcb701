/*
 * Shows one country as a row with flag, translated name and checkmark, and passes the country to
 * the given handler when clicked. Setup fills the row, while ShowLine is separate because the line
 * depends on the neighbouring row, which only the list knows.
 */
#include "Lark/Account/Screens/Choosing/CountryListElement.h"

#include "Lark/Controls/Labels/CountryFlagImage.h"
#include "Lark/Texts/Globalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/Label.h"

namespace Lark::Account {

using namespace Stage;

void CountryListElement::Setup(Courses::CountryObject country, SelectHandler onSelect, bool selected)
{
    _country = std::move(country);
    _onSelect = std::move(onSelect);
    // From here on _country must be read, since the parameter has been moved from.
    _flag->Setup(_country.CountryCode);
    _name->SetText(Texts::Globalization::ToLocalizedCountry(_country.CountryCode, _country.CountryName));
    // Both cases set a style, so a row that is set up again loses the look of a selected one.
    Templates::ApplyStyle(*_name, selected ? "t3" : "field-text");
    _checkmark->SetActive(selected);
}

void CountryListElement::ShowLine(bool isShown) { _line->SetActive(isShown); }

void CountryListElement::OnClick_SelectCountry()
{
    if (_onSelect)
        _onSelect(_country);
}

MemberTable const& CountryListElement::Members()
{
    static auto const table = MemberTable::Of<CountryListElement>({
        Field<&CountryListElement::_flag>(),
        Field<&CountryListElement::_name>(),
        Field<&CountryListElement::_checkmark>(),
        Field<&CountryListElement::_line>(),
        Handler<&CountryListElement::OnClick_SelectCountry>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<CountryListElement>("CountryListElement");

}
