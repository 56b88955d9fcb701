#pragma once

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Controls/Layout/CollapsableElement.h"
#include "Lark/Courses/Model/CountryObject.h"
#include "Stage/Component.h"
#include "Stage/Controls/Control.h"
#include "Stage/LatestLoad.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"

namespace Lark::Courses {

// The search text and the country that narrow a view's courses. It stands beside the view's component. The field
// is folded away until the golfer taps the magnifier.
class CourseSearch final : public Stage::Component {
public:
    static MemberTable const& Members();

    // A return keeps both, and may bring another country: the view filters afterwards.
    void Open(bool isPrevious);
    void ClearCountry();
    void Focus(); // Unfolds the field.

    std::string const& Text() const { return _searchText->Text(); }
    std::string const& Country() const { return _country.CountryName; } // Empty for all of them.

    Stage::ControlEvent<> OnChanged; // A moment after the last keystroke.
    Stage::ControlEvent<> OnCleared; // By the field's button.

private:
    void OnCreate() override;
    void ShowCountry();
    void OnClick_ToggleSearch();
    void OnClick_ClearSearch() { OnCleared(); }
    Task<> SearchValueChanged(std::string value);
    void OnClick_SelectCountry();

    Handle<Controls::CollapsableElement> _searchBar;
    Handle<Stage::Label> _searchIcon;
    Handle<Stage::InputField> _searchText;
    Handle<Stage::Button> _clearSearchButton;
    Handle<Stage::Label> _countryFilterText;
    CountryObject _country;
    Subscription _barChanges;
    Stage::LatestLoad _typing{this};
};

}
