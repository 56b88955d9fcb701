#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Core/Task.h"
#include "Lark/Courses/Model/CountryObject.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Controls {

class ItemList;
class RowList;
class TextElement;

}

namespace Lark::Stage {

class InputField;

}

namespace Lark::Account {

class CountryListElement;

// Fills a list with the countries that fit a search, by letter, and with the popular ones before them.
class CountriesContentFiller : public Stage::Component {
public:
    using SelectHandler = std::function<void(Courses::CountryObject const&)>;

    void Setup(SelectHandler onSelectCountry, std::optional<Courses::CountryObject> selectedCountry);

    void OnClick_ClearSearch();
    void GenerateContentList(); // After every change of the search.

    static MemberTable const& Members();

private:
    void ShowCountries();
    void AddCountries(Controls::RowList& rows, std::vector<Courses::CountryObject> const& countries);
    Task<> OnSelectCountry(Courses::CountryObject country);
    bool IsSelected(Courses::CountryObject const& country) const;

    Handle<Controls::ItemList> _list;
    Handle<CountryListElement> _countryElement;
    Handle<Controls::TextElement> _subHeaderElement;
    Handle<Stage::InputField> _searchInput;
    bool _showPopularCountries = false;
    std::vector<std::string> _popularCountries; // Codes, in the order to show.
    int _selectionPostDelay = 150; // Milliseconds for which the choice is seen.
    Stage::LatestLoad _selection{this};

    SelectHandler _onSelectCountry;
    std::optional<Courses::CountryObject> _selectedCountry;
};

}
