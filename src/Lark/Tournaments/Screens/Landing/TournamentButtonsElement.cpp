/*
 * Shows the buttons that lead from a game to its tournament's page and website. Setup must come
 * first: it keeps the game and decides for each button whether it shows, with a null game hiding
 * both. A tap on the view button then picks its route by the type of the kept game.
 */
#include "Lark/Tournaments/Screens/Landing/TournamentButtonsElement.h"

#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Shell/Navigation/URL.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

using Game::GameEventType;

namespace {

// The type must fit and the user must belong to the game. A creator who doesn't play passes too.
bool MayViewTournament(Game::GameEvent const& game)
{
    auto const type = game.GetGameEventType();
    auto const userId = Shell::SignedInUserId();
    return (type == GameEventType::UserTournament || type == GameEventType::RedsVsBlue)
        && (game.GetPlayer(userId) || game.IsCreator(userId));
}

}

void TournamentButtonsElement::Setup(Game::GameEventPtr const& game)
{
    _game = game;
    _tournamentSiteLinkButton->SetActive(game && game->Links.HasSite());
    // Hiding the button for a null game matters beyond looks, as its handler dereferences the kept
    // game unchecked.
    _viewTournamentButton->SetActive(game && MayViewTournament(*game));
}

void TournamentButtonsElement::OnClick_ViewTournament()
{
    auto& routing = Services::Need<GameSession::GameService>().Routing;
    // A red versus blue game is routed by its parent's id. MayViewTournament leaves just user
    // tournaments for the other branch, which passes no id.
    if (_game->GetGameEventType() == GameEventType::RedsVsBlue)
        routing.RouteToRvBLandingPage(_game->Parent.Id);
    else
        routing.RouteToMultiroundLandingPage();
}

void TournamentButtonsElement::OnClick_OpenTournamentSite()
{
    Shell::URL::Open(GameSession::GameManager::Current()->Links.Site);
}

MemberTable const& TournamentButtonsElement::Members()
{
    static auto const table = MemberTable::Of<TournamentButtonsElement>({
        Field<&TournamentButtonsElement::_tournamentSiteLinkButton>(),
        Field<&TournamentButtonsElement::_viewTournamentButton>(),
        Handler<&TournamentButtonsElement::OnClick_ViewTournament>(),
        Handler<&TournamentButtonsElement::OnClick_OpenTournamentSite>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<TournamentButtonsElement>("TournamentButtonsElement");

}
