#include "Lark/Home/Screens/PlayGolfButton.h"

#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Session.h"
#include "Lark/Controls/Overlays/LoadingIndicator.h"
#include "Lark/Handicaps/Model/Handicap.h"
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

    auto const rounds = Services::Get<IOpenRounds>();
    bool hasOpenRounds = false;
    if (rounds) {
        rounds->LeaveGame();
        auto const userId = Services::Need<Api::ISession>().Data().UserId;
        if (auto const known = rounds->HasOpenRoundsNoFetch(userId)) {
            hasOpenRounds = *known;
        } else {
            LoadingIndicator::Scope const loading;
            hasOpenRounds = co_await _load.Only(rounds->HasOpenRounds(userId));
        }
    }
    Router::History().Clear(/*keepLatest=*/false);
    Router::Next(hasOpenRounds ? "/openrounds" : "/playgolfmenu");
}

MemberTable const& PlayGolfButton::Members()
{
    static auto const table = MemberTable::Of<PlayGolfButton>({});
    return table;
}

static ComponentType const Registered = ComponentType::Add<PlayGolfButton>("PlayGolfButton");

}
