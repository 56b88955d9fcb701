#include "Lark/Home/Screens/PlayGolfButton.h"

#include "Lark/Analytics/Analytics.h"
#include "Lark/Controls/Overlays/LoadingIndicator.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Results/Services/RoundsOnDevice.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Home {

using namespace Stage;
using Controls::LoadingIndicator;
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
    auto const hcp = user ? user->Hcp : Handicaps::HCPConstants::DefaultHandicap;
    Analytics::Log("PlayGolf", {{"hcp_class", Handicaps::HCPUtils::GroupByHcp(hcp)}});

    GameSession::GameManager::Clear();
    auto& games = Services::Need<Results::UserRoundsService>().GamesAPI;
    auto rounds = games.OngoingRoundsNoFetch(Shell::SignedInUserId());
    if (!rounds) {
        LoadingIndicator::Scope const loading;
        auto const fetched = co_await _load.Only(games.OngoingRounds(Shell::SignedInUserId()));
        rounds = fetched.HasError() ? Results::AddRoundsOnDevice({}, Shell::SignedInUserId()) : fetched.Value();
    }
    Router::History().Clear(/*keepLatest=*/false);
    Router::Next(rounds && !rounds->empty() ? "/openrounds" : "/playgolfmenu");
}

MemberTable const& PlayGolfButton::Members()
{
    static auto const table = MemberTable::Of<PlayGolfButton>({});
    return table;
}

static ComponentType const Registered = ComponentType::Add<PlayGolfButton>("PlayGolfButton");

}
