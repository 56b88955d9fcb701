/*
 * Turns a tap on the Button beside it into a move to the open rounds or to the play menu. The tap
 * handler is attached only while the component is enabled. A tap clears the game state, combines
 * the rounds known on the device with a time-limited fetch, and then starts a new navigation
 * history with the chosen route.
 */
#include "Lark/Home/Screens/PlayGolfButton.h"

#include "Core/WaitAtMost.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Results/Services/RoundsOnDevice.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Home {

using namespace Stage;
using Shell::LoadingIndicator;
using Shell::Router;

void PlayGolfButton::OnEnable()
{
    if (auto const button = GetComponent<Button>())
        button->OnClick.Add(this, &PlayGolfButton::OnClick);
}

void PlayGolfButton::OnDisable()
{
    if (auto const button = GetComponent<Button>())
        button->OnClick.Remove(this, &PlayGolfButton::OnClick);
}

void PlayGolfButton::OnClick() { GetComponent<Button>()->BusyUntil(OnClick_PlayGolf()); }

Task<> PlayGolfButton::OnClick_PlayGolf()
{
    auto const user = Shell::SignedInUser();
    // Without a signed-in user the default handicap is used, so the event still gets a class.
    auto const hcp = user ? user->Hcp : Handicaps::HCPConstants::DefaultHandicap;
    Analytics::Log("PlayGolf", {{"hcp_class", Handicaps::HCPUtils::GroupByHcp(hcp)}});

    GameSession::GameManager::Clear();
    auto& games = Services::Need<Results::UserRoundsService>().GamesAPI;
    auto const userId = Shell::SignedInUserId();
    auto const known = games.OngoingRoundsNoFetch(userId);
    auto const fetching = games.OngoingRounds(userId); // Somebody may have added the golfer to a round.
    if (!fetching.IsCompleted()) {
        LoadingIndicator::Scope const loading;
        // Even an empty list counts as known and gets the short wait; the long one is for when
        // there is nothing to fall back on.
        constexpr int Patience = 1500, LongPatience = 30'000; // Milliseconds.
        co_await _load.Only(WaitAtMost(known ? Patience : LongPatience, fetching));
    }
    // A fetch that is still running goes in as a timeout error, with the known rounds beside it,
    // or an empty list if there are none.
    auto const rounds = Results::CompleteRounds(fetching.IsCompleted() ? fetching.Value() : Error::RequestTimedOut(),
        known.value_or(Results::UserGameAPI::Rounds()), userId);
    Router::History().Clear(/*keepLatest=*/false);
    Router::Next(rounds.empty() ? "/playgolfmenu" : "/openrounds");
}

MemberTable const& PlayGolfButton::Members()
{
    static auto const table = MemberTable::Of<PlayGolfButton>({});
    return table;
}

static ComponentType const Registered = ComponentType::Add<PlayGolfButton>("PlayGolfButton");

}
