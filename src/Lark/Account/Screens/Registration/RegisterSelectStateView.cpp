/*
 * Routes past countries without states and shows the states of the others in a separate list view.
 * Open decides the route; DisplaySelectStateListSelect puts the list's options and two callbacks
 * into the memory cache and opens a route that carries their key. The answer comes back through a
 * callback, which updates the registration progress and sets the next view on the host.
 */
#include "Lark/Account/Screens/Registration/RegisterSelectStateView.h"

#include "Lark/Account/Screens/Choosing/ListSelectView.h"
#include "Lark/Account/Screens/Registration/RegisterSelectCountryView.h"
#include "Lark/Account/Screens/Registration/RegisterSelectHomeClubView.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Storage/MemoryCache.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

using namespace Stage;
using Courses::State;

void RegisterSelectStateView::Open(MainViewController* parent, bool previous)
{
    auto const& country = parent->RegistrationProgress.SelectedCountry;
    if (country && !country->States.empty()) {
        SubView::Open(parent, previous);
        DisplaySelectStateListSelect();
    } else if (previous) {
        // A user coming back from the club step has to go on backwards; the forward branch would
        // return them to the clubs they just left.
        parent->SwitchView<RegisterSelectCountryView>(/*previous=*/true);
    } else {
        parent->SwitchView<RegisterSelectHomeClubView>();
    }
}

void RegisterSelectStateView::DisplaySelectStateListSelect()
{
    constexpr char DataKey[] = "registerselectstate";
    auto const host = Handle(Parent());
    auto const& country = *host->RegistrationProgress.SelectedCountry;
    ListSelectView::Options options;
    for (auto const& state : country.States)
        options.Data.push_back({.Name = state.StateName,
            .Icon = Sprites::Load("flags/state_" + country.CountryCode + "_" + state.StateCode),
            .Data = state});
    options.Title = Texts::ScriptLocalization::Get("RegisterPart2_03");
    options.RegistrationProgress = ProgressBarProgressValue();
    options.SlideAnimDir = SlideAnimationDirection;
    options.CallBack = [host](std::any const& data) {
        // The cast needs exactly the type put into Data above, otherwise it throws.
        host->RegistrationProgress.SelectedState = std::any_cast<State>(data);
        host->SetNextView<RegisterSelectHomeClubView>();
    };
    options.CallBackPrevious = [host] {
        // With the country cleared, the next choice in the country step counts as another one and
        // also clears state and club.
        host->RegistrationProgress.SelectedCountry.reset();
        host->SetNextView<RegisterSelectCountryView>();
    };
    // The options must be in the cache before the route opens, since the route passes only the
    // key.
    Storage::MemoryCache::Set(DataKey, std::optional(options));
    SlideAnimationDirection = Controls::Direction::Left;
    host->NoReload = true;
    Shell::Router::Next("/registerlistselect/" + std::string(DataKey));
}

static ComponentType const Registered = ComponentType::Add<RegisterSelectStateView>("RegisterSelectStateView");

}
