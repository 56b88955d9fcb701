/*
 * Builds the rows of a country list from the search text: popular countries or the selected one
 * first, then the rest under a header for each letter. Setup stores the handler and the selection
 * and fills the list, and GenerateContentList fills it again for a new search. A tap goes through
 * OnSelectCountry, which marks the row, waits briefly, clears the search and then calls the
 * handler.
 */
#include "Lark/Account/Screens/Choosing/CountriesContentFiller.h"

#include <algorithm>

#include "Core/Collation.h"
#include "Core/Folding.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Account/Screens/Choosing/CountryListElement.h"
#include "Lark/Controls/Labels/TextElement.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Courses/Services/CountryAPI.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/Languages.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Account {

using namespace Stage;
using Courses::CountryObject;
using Texts::ScriptLocalization::Get;

namespace {

// As people write it, whatever it is made of.
std::string FirstLetter(std::string const& name) { return std::string(Text::Left(name, 1)); }

// The translated name is used for searching, sorting and letter headers alike, so all three agree
// with what the user reads.
std::string ShownName(CountryObject const& country)
{
    return Texts::Globalization::ToLocalizedCountry(country.CountryCode, country.CountryName);
}

std::vector<CountryObject> FindCountries(std::string const& search)
{
    auto countries = Services::Need<Courses::CountryAPI>().CountryList();
    // Drops countries that do not fit the search, and those with an underscore in their
    // untranslated name whatever the search is.
    std::erase_if(countries, [&](CountryObject const& country) {
        return country.CountryName.find('_') != std::string::npos || !Text::IsFoundBy(ShownName(country), search);
    });
    // Letter by letter, so that each has one header.
    Collation const order(Texts::Languages::Current().c_str());
    std::ranges::stable_sort(
        countries,
        [&](std::string const& left, std::string const& right) {
            // Whole names count only when the first letters tie: Albania and Austria tie on A and
            // are then compared in full, while Austria and Belgium are settled by the letter.
            auto const byLetter = order.Compare(FirstLetter(left), FirstLetter(right));
            return byLetter != 0 ? byLetter < 0 : order(left, right);
        },
        ShownName);
    return countries;
}

}

void CountriesContentFiller::Setup(SelectHandler onSelectCountry, std::optional<CountryObject> selectedCountry)
{
    _onSelectCountry = std::move(onSelectCountry);
    _selectedCountry = std::move(selectedCountry);
    // Comes last, because the rows depend on the selection stored above.
    GenerateContentList();
}

void CountriesContentFiller::GenerateContentList()
{
    ShowCountries();
    // An empty search leaves the scroll position alone.
    if (!_searchInput->Text().empty())
        _list->ScrollToStart();
}

void CountriesContentFiller::ShowCountries()
{
    Controls::RowList rows;
    auto countries = FindCountries(_searchInput->Text());
    std::vector<CountryObject> first;
    if (_showPopularCountries) {
        // Follows the order of the codes, not of the names. Codes that the search has filtered out
        // are skipped.
        for (auto const& code : _popularCountries) {
            if (auto const found = std::ranges::find(countries, code, &CountryObject::CountryCode);
                found != countries.end()) {
                first.push_back(*found);
                // Taken out, so that a popular country is not listed a second time under its
                // letter. This invalidates the iterator, so the copy comes first.
                countries.erase(found);
            }
        }
        if (!first.empty())
            rows.AddHeader(Get("PopularCountries"));
    } else if (_selectedCountry && !countries.empty()) {
        // Here the selected country stays under its letter as well. It heads the list even if it
        // does not fit the search itself, as long as some country does.
        first.push_back(*_selectedCountry);
    }
    AddCountries(rows, first);

    if (_showPopularCountries && !countries.empty())
        rows.AddHeader(Get("AllCountries"));
    // Each turn handles one run of equal first letters. Albania, Austria, Belgium give header A
    // with two rows, then header B with one. This relies on the sorting in FindCountries.
    for (auto start = countries.begin(); start != countries.end();) {
        auto const letter = FirstLetter(ShownName(*start));
        auto const end = std::find_if(
            start, countries.end(), [&](auto const& country) { return FirstLetter(ShownName(country)) != letter; });
        rows.Add(_subHeaderElement, letter);
        AddCountries(rows, {start, end});
        start = end;
    }
    _list->Show(std::move(rows));
}

void CountriesContentFiller::AddCountries(Controls::RowList& rows, std::vector<CountryObject> const& countries)
{
    std::optional<CountryObject> above;
    for (auto const& country : countries) {
        // The country and the one above are captured by value, as the row may be filled after this
        // loop has ended. The selection is looked up only then, so the marks follow the current
        // one.
        rows.AddWith(_countryElement, [this, country, above](CountryListElement& row) {
            auto const select = [this](auto const& chosen) { TaskUtils::Forget(OnSelectCountry(chosen)); };
            row.Setup(country, select, IsSelected(country));
            // The first row of a group has no line, nor has the row right below the selected one.
            row.ShowLine(above && !IsSelected(*above));
        });
        above = country;
    }
}

bool CountriesContentFiller::IsSelected(CountryObject const& country) const
{
    return _selectedCountry && _selectedCountry->CountryId == country.CountryId;
}

void CountriesContentFiller::OnClick_ClearSearch() { _searchInput->SetText(""); }

// Takes the country by value, because the coroutine goes on after the caller's reference may be
// gone.
Task<> CountriesContentFiller::OnSelectCountry(CountryObject country)
{
    _selectedCountry = country;
    // Shows the new mark before the delay, which exists to let it be seen.
    _list->UpdateRows();
    co_await _selection.Only(TaskUtils::SafeDelay(_selectionPostDelay));
    OnClick_ClearSearch();
    if (_onSelectCountry)
        _onSelectCountry(country);
}

MemberTable const& CountriesContentFiller::Members()
{
    static auto const table = MemberTable::Of<CountriesContentFiller>({
        Field<&CountriesContentFiller::_list>(),
        Field<&CountriesContentFiller::_countryElement>(),
        Field<&CountriesContentFiller::_subHeaderElement>(),
        Field<&CountriesContentFiller::_searchInput>(),
        Field<&CountriesContentFiller::_showPopularCountries>(),
        Field<&CountriesContentFiller::_popularCountries>(),
        Field<&CountriesContentFiller::_selectionPostDelay>(),
        Handler<&CountriesContentFiller::GenerateContentList>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<CountriesContentFiller>("CountriesContentFiller");

}
