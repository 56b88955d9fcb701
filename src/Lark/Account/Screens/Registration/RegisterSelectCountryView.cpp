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

void RegisterSelectCountryView::Close()
{
    _selectionHandlingActive = false;
    SubView::Close();
}

void RegisterSelectCountryView::OnPrevious(MainViewController* host)
{
    host->SwitchView<RegisterView>(/*previous=*/true);
}

Task<> RegisterSelectCountryView::SelectCountry(Courses::CountryObject country)
{
    if (_selectionHandlingActive || !IsOpen())
        co_return;
    _selectionHandlingActive = true;
    auto& progress = Parent()->RegistrationProgress;
    bool const isOther = !progress.SelectedCountry || progress.SelectedCountry->CountryId != country.CountryId;
    progress.SelectedCountry = country;
    if (isOther) {
        progress.SelectedState.reset();
        progress.SelectedClub.reset();
    }
    co_await TaskUtils::SafeDelay(_selectionPostDelay);
    if (_selectionHandlingActive) // Else somebody has left meanwhile.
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
