#include "Lark/Account/Screens/Choosing/CountriesContentFiller.h"

#include <algorithm>

#include "Core/Collation.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Account/Screens/Choosing/CountryListElement.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Courses/Services/CountryAPI.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/Languages.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"

namespace Lark::Account {

using namespace Stage;
using Courses::CountryObject;
using Texts::ScriptLocalization::Get;

namespace {

// As people write it, whatever it is made of.
std::string FirstLetter(std::string const& name) { return std::string(Text::Left(name, 1)); }

std::string ShownName(CountryObject const& country)
{
    return Texts::Globalization::ToLocalizedCountry(country.CountryCode, country.CountryName);
}

std::vector<CountryObject> FindCountries(std::string const& search)
{
    auto const api = Services::Get<Courses::CountryAPI>();
    auto countries = api ? api->CountryList() : std::vector<CountryObject>();
    std::erase_if(countries, [&](CountryObject const& country) {
        return country.CountryName.find('_') != std::string::npos
            || !Text::ContainsIgnoringCase(ShownName(country), search);
    });
    // Letter by letter, so that each has one header.
    Collation const order(Texts::Languages::Current().c_str());
    std::ranges::stable_sort(
        countries,
        [&](std::string const& left, std::string const& right) {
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
    GenerateContentList();
}

void CountriesContentFiller::GenerateContentList()
{
    _listContent.clear();
    auto countries = FindCountries(_searchInput->Text());
    _noSearchResults->SetActive(countries.empty());
    if (!countries.empty()) {
        if (!_showPopularCountries && _selectedCountry)
            _listContent.push_back({ElementType::Country, {}, *_selectedCountry});
        for (auto const& code : _popularCountries) {
            auto const found = std::ranges::find(countries, code, &CountryObject::CountryCode);
            if (!_showPopularCountries || found == countries.end())
                continue;
            if (_listContent.empty())
                _listContent.push_back({ElementType::Header, Get("PopularCountries"), {}});
            _listContent.push_back({ElementType::Country, {}, *found});
            countries.erase(found);
        }
        AddCountriesByLetter(countries);
    }
    if (_searchInput->Text().empty())
        _scrollRect->Rebuild();
    else
        _scrollRect->ResetToStart();
}

void CountriesContentFiller::AddCountriesByLetter(std::vector<CountryObject> const& countries)
{
    if (!countries.empty() && _showPopularCountries)
        _listContent.push_back({ElementType::Header, Get("AllCountries"), {}});
    std::string letter;
    for (auto const& country : countries) {
        if (auto first = FirstLetter(ShownName(country)); first != letter) {
            letter = std::move(first);
            _listContent.push_back({ElementType::SubHeader, letter, {}});
        }
        _listContent.push_back({ElementType::Country, {}, country});
    }
}

bool CountriesContentFiller::IsSelected(CountryObject const& country) const
{
    return _selectedCountry && _selectedCountry->CountryId == country.CountryId;
}

Node* CountriesContentFiller::GetListItem(int index, int itemType, Node* obj)
{
    auto const type = ElementType(itemType);
    if (!obj) {
        bool const isHeader = type == ElementType::Header;
        obj = PoolingSystem::Get(type == ElementType::Country ? _countryElement
                : isHeader                                    ? _headerElement
                                                              : _subHeaderElement);
    }
    auto const& entry = _listContent[std::size_t(index)];
    if (type != ElementType::Country) {
        obj->GetComponentInChildren<Label>(true)->SetText(entry.Text);
        return obj;
    }
    auto const row = obj->GetComponent<CountryListElement>();
    row->Setup(
        entry.Country, [this](auto const& country) { TaskUtils::Forget(OnSelectCountry(country)); },
        IsSelected(entry.Country));
    auto const above = index > 0 ? &_listContent[std::size_t(index) - 1] : nullptr;
    row->ShowLine(above && above->Type == ElementType::Country && !IsSelected(above->Country));
    return obj;
}

void CountriesContentFiller::OnClick_ClearSearch() { _searchInput->SetText(""); }

Task<> CountriesContentFiller::OnSelectCountry(CountryObject country)
{
    _selectedCountry = country;
    _scrollRect->Rebuild();
    co_await TaskUtils::SafeDelay(_selectionPostDelay);
    OnClick_ClearSearch();
    if (_onSelectCountry)
        _onSelectCountry(country);
}

MemberTable const& CountriesContentFiller::Members()
{
    static auto const table = MemberTable::Of<CountriesContentFiller>({
        Field<&CountriesContentFiller::_scrollRect>(),
        Field<&CountriesContentFiller::_countryElement>(),
        Field<&CountriesContentFiller::_headerElement>(),
        Field<&CountriesContentFiller::_subHeaderElement>(),
        Field<&CountriesContentFiller::_searchInput>(),
        Field<&CountriesContentFiller::_noSearchResults>(),
        Field<&CountriesContentFiller::_showPopularCountries>(),
        Field<&CountriesContentFiller::_popularCountries>(),
        Field<&CountriesContentFiller::_selectionPostDelay>(),
        Handler<&CountriesContentFiller::GenerateContentList>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<CountriesContentFiller>("CountriesContentFiller");

}
