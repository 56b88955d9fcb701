#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Core/Debouncer.h"
#include "Core/Task.h"
#include "Lark/Account/Screens/SignIn/MainViewController.h"
#include "Stage/LatestLoad.h"

namespace Lark::Controls {

class CountryFlagImage;
class ItemList;

}

namespace Lark::Stage {

class CanvasGroup;
class Graphic;
class InputField;

}

namespace Lark::Account {

class ClubListElement;
class CountriesContentFiller;
class RegistrationProgressOverlay;

// The step of a registration that asks for the home club. The clubs are those of the own country, until somebody chooses
// another one in the filter.
class RegisterSelectHomeClubView final : public MainViewController::SubView {
public:
    void Open(MainViewController* parent, bool previous) override;
    void Close() override;
    void OnPrevious(MainViewController* host) override;

    void FilterList(std::string filter);
    void OnClick_OpenCountryList();
    void OnClick_TutorialOK();
    void OnClick_CloseCountryList();

    static MemberTable const& Members();

private:
    Task<> Search(std::string searchText);
    void SearchAgain();
    void ShowClubs(std::vector<Courses::ClubObjectPtr> const& clubs);
    Task<> SelectHomeClub(Courses::ClubObjectPtr club);
    void SelectCountry(Courses::CountryObject const& country);
    void DisplayCountryList();
    // The back button and the bar above the registration go behind what covers this page.
    void PutRegisterOverlayBehindDimmers();
    void UnputRegistrationOverlayBehindDimmers();
    void ShowCountry();

    Handle<Stage::InputField> SearchBox;
    Handle<Controls::ItemList> _list;
    Handle<ClubListElement> clubListObject;
    int _selectionPostDelay = 150;
    Handle<Controls::SlideAnimationComponent> _filterSlider; // The list of countries.
    Handle<CountriesContentFiller> _countriesContentFiller;
    Handle<Controls::CountryFlagImage> _filterIndicator; // Flag of the country whose clubs are listed.
    Handle<Stage::CanvasGroup> _tutorialCanvasGroup; // Explains the filter, once.
    Handle<Stage::Graphic> _tutorialDimmer;

    Handle<RegistrationProgressOverlay> _overlay;
    Debouncer _searchDebouncer{250};
    std::optional<Courses::CountryObject> _country; // Whose clubs are listed.
    int64_t _lastUserCountry = 0;
    Stage::LatestLoad _search{this};
    Stage::LatestLoad _selection{this};
    bool _tutorialShown = false;
};

}
