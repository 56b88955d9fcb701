#pragma once

#include <functional>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "Core/Task.h"
#include "Lark/Controls/Lists/IContentFiller.h"
#include "Lark/Courses/Model/CountryObject.h"
#include "Stage/Component.h"

namespace Lark::Controls {

class ListScrollRect;

}

namespace Lark::Stage {

class InputField;

}

namespace Lark::Account {

// Fills a list with the countries that fit a search, by letter, and with the popular ones before them.
class CountriesContentFiller : public Stage::Component, public Controls::IContentFiller {
public:
    enum class ElementType { Header, SubHeader, Country };
    using SelectHandler = std::function<void(Courses::CountryObject const&)>;

    void Setup(SelectHandler onSelectCountry, std::optional<Courses::CountryObject> selectedCountry);

    Stage::Node* GetListItem(int index, int itemType, Stage::Node* obj) override;
    int GetItemCount() override { return int(_listContent.size()); }
    int GetItemType(int index) override { return int(_listContent[std::size_t(index)].Type); }

    void OnClick_ClearSearch();
    void GenerateContentList(); // After every change of the search.

    static MemberTable const& Members();

private:
    struct Entry {
        ElementType Type{};
        std::string Text;
        Courses::CountryObject Country;
    };

    void AddCountriesByLetter(std::vector<Courses::CountryObject> const& countries);
    Task<> OnSelectCountry(Courses::CountryObject country);
    bool IsSelected(Courses::CountryObject const& country) const;

    Handle<Controls::ListScrollRect> _scrollRect;
    Handle<Stage::Node> _countryElement;
    Handle<Stage::Node> _headerElement;
    Handle<Stage::Node> _subHeaderElement;
    Handle<Stage::InputField> _searchInput;
    Handle<Stage::Node> _noSearchResults;
    bool _showPopularCountries = false;
    std::vector<std::string> _popularCountries; // Codes, in the order to show.
    int _selectionPostDelay = 150; // Milliseconds for which the choice is seen.

    std::vector<Entry> _listContent;
    SelectHandler _onSelectCountry;
    std::optional<Courses::CountryObject> _selectedCountry;
};

}
