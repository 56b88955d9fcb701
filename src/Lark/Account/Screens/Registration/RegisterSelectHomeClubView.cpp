/*
 * Lets the user search the clubs of one country and pick a home club. Text and country changes go
 * through the debouncer to Search, whose result ShowClubs turns into rows; a tapped row runs
 * SelectHomeClub, which stores the club and moves on to the handicap step. The listed country,
 * _country, is separate from the registration's SelectedCountry: the filter changes only the
 * former. It must be set before Search or ShowCountry runs, which Open sees to.
 */
#include "Lark/Account/Screens/Registration/RegisterSelectHomeClubView.h"

#include "Core/TaskUtils.h"
#include "Lark/Account/Screens/Choosing/ClubListElement.h"
#include "Lark/Account/Screens/Choosing/CountriesContentFiller.h"
#include "Lark/Account/Screens/Registration/RegisterHCPEntryView.h"
#include "Lark/Account/Screens/Registration/RegisterSelectCountryView.h"
#include "Lark/Account/Screens/Registration/RegisterSelectStateView.h"
#include "Lark/Account/Screens/Registration/RegistrationProgressOverlay.h"
#include "Lark/Controls/Labels/CountryFlagImage.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Courses/Services/ClubAPI.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"
#include "Stage/Tween.h"

namespace Lark::Account {

using namespace Stage;
using Courses::CountryObject;

namespace {

constexpr int MaximumClubs = 200;
constexpr float DimmerAlpha = 0.4f;
constexpr float DimmerFade = 0.2f;

}

void RegisterSelectHomeClubView::Open(MainViewController* parent, bool previous)
{
    auto const& home = parent->RegistrationProgress.SelectedCountry;
    // Without a country there is nothing to search in, so the country step takes over before this
    // view opens or touches its own state.
    if (!home) {
        parent->SwitchView<RegisterSelectCountryView>(true);
        return;
    }
    SubView::Open(parent, previous);
    _tutorialDimmer->GetNode()->SetActive(false);
    _tutorialCanvasGroup->GetNode()->SetActive(false);
    // The filter's country survives leaving and returning, until the user's own country changes.
    // With own country 5 and filter 7, coming back keeps 7; if the own country is 9 by then, the
    // list moves to 9.
    if (!_country || home->CountryId != _lastUserCountry)
        _country = home;
    _lastUserCountry = home->CountryId;
    _overlay = DisplayProgress();
    SearchBox->SetText("");
    // Comes after SetText, so that a search which emptying the box may have queued gives way to
    // the immediate one below.
    _searchDebouncer.Cancel();
    TaskUtils::Forget(Search(""));
    _filterSlider->Close(true);
    ShowCountry();
}

void RegisterSelectHomeClubView::Close()
{
    SubView::Close();
    UnputRegistrationOverlayBehindDimmers();
    _searchDebouncer.Cancel();
}

void RegisterSelectHomeClubView::OnPrevious(MainViewController* host)
{
    // Back closes an open country list first and stays on the step.
    if (_filterSlider->IsOpen)
        OnClick_CloseCountryList();
    else
        host->SwitchView<RegisterSelectStateView>(true);
}

// ---- Clubs

void RegisterSelectHomeClubView::FilterList(std::string filter)
{
    _searchDebouncer.Do([this, filter] { TaskUtils::Forget(Search(filter)); });
}

// Reads _country when it runs, not when it was queued, so a delayed search uses the country chosen
// last.
Task<> RegisterSelectHomeClubView::Search(std::string searchText)
{
    Shell::LoadingIndicator::Scope const loading;
    auto const result =
        co_await _search.Only(Courses::ClubAPI::Search(searchText, std::to_string(_country->CountryId), MaximumClubs));
    if (result.HasError())
        _list->ShowFailed(result.Error());
    else
        ShowClubs(result.Value());
    _list->ScrollToStart();
}

// Skips the debouncer and repeats the search with the current text.
void RegisterSelectHomeClubView::SearchAgain() { TaskUtils::Forget(Search(SearchBox->Text())); }

void RegisterSelectHomeClubView::ShowClubs(std::vector<Courses::ClubObjectPtr> const& clubs)
{
    Controls::RowList rows;
    for (auto const& club : clubs) {
        // The filler captures the club by value because the search result is gone once Search
        // ends. It reads SelectedClub each time it runs and compares ids, as a new search may
        // bring another object for the same club.
        rows.AddWith(clubListObject, [this, club](ClubListElement& row) {
            auto const& selected = Parent()->RegistrationProgress.SelectedClub;
            auto const select = [this](auto const& chosen) { TaskUtils::Forget(SelectHomeClub(chosen)); };
            row.SetData(club, select, selected && selected->ClubId == club->ClubId);
        });
    }
    _list->Show(std::move(rows));
}

Task<> RegisterSelectHomeClubView::SelectHomeClub(Courses::ClubObjectPtr club)
{
    Parent()->RegistrationProgress.SelectedClub = club;
    // The club is stored first, so that the refreshed rows can mark it during the pause.
    _list->UpdateRows();
    co_await _selection.Only(TaskUtils::SafeDelay(_selectionPostDelay));
    TrySwitchView<RegisterHCPEntryView>();
}

// ---- The filter

void RegisterSelectHomeClubView::ShowCountry() { _filterIndicator->Setup(_country->CountryCode); }

void RegisterSelectHomeClubView::PutRegisterOverlayBehindDimmers()
{
    if (!_overlay)
        return;
    _overlay->GetNode()->SetParent(GetNode());
    _overlay->GetNode()->SetAsFirstSibling();
}

void RegisterSelectHomeClubView::UnputRegistrationOverlayBehindDimmers()
{
    // Acts only if the overlay was moved into this page, so Close can call it on every visit.
    if (_overlay && _overlay->GetNode()->Parent() == GetNode())
        Shell::AppCanvas::Instance()->InjectRectToView(_overlay->GetNode(), true);
}

void RegisterSelectHomeClubView::OnClick_OpenCountryList()
{
    PutRegisterOverlayBehindDimmers();
    if (_tutorialShown)
        return DisplayCountryList();
    // Set when the tutorial appears, not when it is confirmed: leaving the page midway still
    // counts as shown.
    _tutorialShown = true;
    _tutorialCanvasGroup->GetNode()->SetActive(true);
    _tutorialCanvasGroup->SetAlpha(1);
    _tutorialDimmer->GetNode()->SetActive(true);
    Tweens::Fade(_tutorialDimmer.Get(), DimmerAlpha, DimmerFade)->SetEase(Ease::Linear);
}

void RegisterSelectHomeClubView::OnClick_TutorialOK()
{
    DisplayCountryList();
    _tutorialCanvasGroup->GetNode()->SetActive(false);
    // The dimmer is deactivated when the fade ends; doing it at once would cut the fade off.
    Tweens::Fade(_tutorialDimmer.Get(), 0, DimmerFade)->SetEase(Ease::Linear)->OnComplete([this] {
        _tutorialDimmer->GetNode()->SetActive(false);
    });
}

void RegisterSelectHomeClubView::DisplayCountryList()
{
    _countriesContentFiller->Setup([this](auto const& country) { SelectCountry(country); }, _country);
    _filterSlider->OnClick_Open();
}

void RegisterSelectHomeClubView::SelectCountry(CountryObject const& country)
{
    // Choosing the listed country again just closes the list, without another search.
    if (country.CountryId != _country->CountryId) {
        _country = country;
        ShowCountry();
        FilterList(SearchBox->Text());
    }
    OnClick_CloseCountryList();
}

void RegisterSelectHomeClubView::OnClick_CloseCountryList() { _filterSlider->OnClick_Close(); }

MemberTable const& RegisterSelectHomeClubView::Members()
{
    using View = RegisterSelectHomeClubView;
    static auto const table = MemberTable::Of<View, SubView>({
        Field<&View::SearchBox>(),
        Field<&View::_list>(),
        Field<&View::clubListObject>(),
        Field<&View::_selectionPostDelay>(),
        Field<&View::_filterSlider>(),
        Field<&View::_countriesContentFiller>(),
        Field<&View::_filterIndicator>(),
        Field<&View::_tutorialCanvasGroup>(),
        Field<&View::_tutorialDimmer>(),
        Handler<&View::FilterList>(),
        Handler<&View::SearchAgain>(),
        Handler<&View::OnClick_OpenCountryList>(),
        Handler<&View::OnClick_TutorialOK>(),
        Handler<&View::OnClick_CloseCountryList>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<RegisterSelectHomeClubView>("RegisterSelectHomeClubView");

}
