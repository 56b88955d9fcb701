#include "Lark/Tournaments/Screens/MultiroundViewLayer.h"

#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Controls/Lists/FailedPage.h"
#include "Lark/Controls/Overlays/LoadingIndicator.h"
#include "Lark/GameSession/Services/GameManager.h"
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
using StringExtensions::AsLong;

void MultiroundViewLayer::OnOpen(
    Shell::ViewContext const& context, bool isPrevious, GameEventPtr const&, EventRoundPtr const&, RoundGroupPtr const&)
{
    _isOpened = false;
    TaskUtils::Forget(LoadAndOpenTournament(context, isPrevious));
}

Task<> MultiroundViewLayer::LoadAndOpenTournament(Shell::ViewContext context, bool isPrevious)
{
    auto const eventId = context.GetParamOrDefault("eventid");
    if (!eventId.empty() && AsLong(eventId) != GameManager::Current()->Id()) {
        Controls::LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
        auto const loaded = co_await _tournamentLoad.Only(GameManager::LoadById(eventId, GameIdType::Event));
        EventScreens::Report(loaded.Error(), "MultiroundViewLayer::OnOpen");
        if (!ShouldUpdate())
            co_return;
        if (loaded.HasError())
            co_return Controls::FailedPage::Cover(*this, loaded.Error());
    }

    auto const game = GameManager::Current();
    auto round = GameManager::CurrentRound();
    auto group = GameManager::CurrentGroup();
    auto const roundId = context.GetParamOrDefault("roundid");
    if (!roundId.empty() && (!round || round->Id() != AsLong(roundId))) {
        round = game->GetRoundById(AsLong(roundId));
        group = game->GetGroupByUserId(AsLong(roundId), Shell::SignedInUserId());
        GameManager::SetGame(game, round, group, /*invokeEvents=*/false);
    }

    auto const user = Shell::SignedInUser();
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
    if (!_isOpened)
        return;
    _canEdit = GamePermissions::IsAllowedToEditAppTournament(game);
    UpdateRoundOrderSubtitle(*game, round);
    OnTournamentChanged(game, round, group);
}

void MultiroundViewLayer::UpdateRoundOrderSubtitle(Game::GameEvent const& game, EventRoundPtr const& round)
{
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
