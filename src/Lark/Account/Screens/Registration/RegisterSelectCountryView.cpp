/*
 * Shows the searchable list of countries and stores the chosen one in the parent's
 * RegistrationProgress. Open hands the list a callback and the current choice; a tap runs
 * SelectCountry, which saves at once, waits a moment and switches to the state step. That step
 * decides itself whether there is a state to ask for.
 */
#include "Lark/Account/Screens/Registration/RegisterSelectCountryView.h"

#include "Core/TaskUtils.h"
#include "Lark/Account/Screens/Choosing/CountriesContentFiller.h"
#include "Lark/Account/Screens/Registration/RegisterSelectStateView.h"
#include "Lark/Account/Screens/Registration/RegisterView.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

using namespace Stage;

void RegisterSelectCountryView::Open(MainViewController* parent, bool previous)
{
    SubView::Open(parent, previous);
    DisplayProgress();
    _countriesContentFiller->OnClick_ClearSearch();
    _countriesContentFiller->Setup([this](auto const& country) { TaskUtils::Forget(SelectCountry(country)); },
        parent->RegistrationProgress.SelectedCountry);
}

void RegisterSelectCountryView::OnPrevious(MainViewController* host)
{
    host->SwitchView<RegisterView>(/*previous=*/true);
}

Task<> RegisterSelectCountryView::SelectCountry(Courses::CountryObject country)
{
    // Further taps during the pause are ignored, so the first choice stands and the switch happens
    // once.
    if (_selection.IsWaiting() || !IsOpen())
        co_return;
    auto& progress = Parent()->RegistrationProgress;
    // Compared before the old choice is overwritten. State and club belong to a country: going
    // from country 4 to 7 clears both, tapping 4 again keeps them.
    bool const isOther = !progress.SelectedCountry || progress.SelectedCountry->CountryId != country.CountryId;
    progress.SelectedCountry = country;
    if (isOther) {
        progress.SelectedState.reset();
        progress.SelectedClub.reset();
    }
    co_await _selection.Only(TaskUtils::SafeDelay(_selectionPostDelay));
    TrySwitchView<RegisterSelectStateView>();
}

MemberTable const& RegisterSelectCountryView::Members()
{
    static auto const table = MemberTable::Of<RegisterSelectCountryView, SubView>({
        Field<&RegisterSelectCountryView::_countriesContentFiller>(),
        Field<&RegisterSelectCountryView::_selectionPostDelay>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<RegisterSelectCountryView>("RegisterSelectCountryView");

}
