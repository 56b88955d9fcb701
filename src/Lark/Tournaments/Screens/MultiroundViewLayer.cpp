/*
 * Gives tournament views their common handling of opening and changes. Both paths first work out
 * the right to edit and refresh the subtitle, then call the hook that a subclass overrides, so
 * CanEdit is up to date inside the hook. Changes are passed on only between OnOpen and OnPreClose.
 */
#include "Lark/Tournaments/Screens/MultiroundViewLayer.h"

#include "Lark/GameSession/Services/GamePermissions.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

using namespace GameSession;
using Game::EventRoundPtr;
using Game::GameEventPtr;
using Game::RoundGroupPtr;

void MultiroundViewLayer::OnOpen(Shell::ViewContext const& context, bool isPrevious, GameEventPtr const& game,
    EventRoundPtr const& round, RoundGroupPtr const& group)
{
    auto const user = Shell::SignedInUser();
    // Without a signed-in user this is false, and the user is not dereferenced.
    _canEdit = user && (user->IsUserTournamentSupport() || game->IsCreator(Shell::SignedInUserId()));
    _isOpened = true;
    UpdateRoundOrderSubtitle(*game, round);
    OnTournamentOpen(context, isPrevious, game, round, group);
}

void MultiroundViewLayer::OnTournamentOpen(
    Shell::ViewContext const&, bool, GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group)
{
    OnTournamentChanged(game, round, group);
}

void MultiroundViewLayer::OnCurrentGameChanged(
    GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group)
{
    // Drops changes that come before opening or after OnPreClose, so a subclass isn't asked to
    // fill a closed view.
    if (!_isOpened)
        return;
    _canEdit = GamePermissions::IsAllowedToEditAppTournament(game);
    UpdateRoundOrderSubtitle(*game, round);
    OnTournamentChanged(game, round, group);
}

void MultiroundViewLayer::UpdateRoundOrderSubtitle(Game::GameEvent const& game, EventRoundPtr const& round)
{
    // Views without this label leave the optional handle empty.
    if (_roundOrderViewSubtitle)
        _roundOrderViewSubtitle->SetText(EventScreens::RoundTitle(game.GetRoundOrder(round)));
}

void MultiroundViewLayer::OnClick_Previous() { EventScreens::GoBack(); }

MemberTable const& MultiroundViewLayer::Members()
{
    static auto const table = MemberTable::Of<MultiroundViewLayer, GameView>({
        Field<&MultiroundViewLayer::_roundOrderViewSubtitle>().Optional(),
        Handler<&MultiroundViewLayer::OnClick_Previous>(),
    });
    return table;
}

}
