/*
 * Lists the players of a tournament and leads to a player's card, to adding players and to the
 * settings. Opening requires the current game to be the one named in the route and then does the
 * same as a change. Each change hands the list the new game, the right to edit, a way to refresh
 * handicaps and the action that opens a card. Closing clears the list.
 */
#include "Core/StringExtensions.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Play/Screens/Players/PlayerCard.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Lark/Tournaments/Screens/MultiroundViewLayer.h"
#include "Lark/Tournaments/Screens/Pool/PlayerPoolList.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

using namespace Game;
using Shell::Router;
namespace GameManager = GameSession::GameManager;

// All players of a tournament.
class MultiroundPlayerPoolView final : public MultiroundViewLayer {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<MultiroundPlayerPoolView, MultiroundViewLayer>({
            Field<&MultiroundPlayerPoolView::_pool>(),
            Field<&MultiroundPlayerPoolView::_settingsButton>(),
            Handler<&MultiroundPlayerPoolView::OnClick_AddPlayers>(),
            Handler<&MultiroundPlayerPoolView::OnClick_Settings>(),
            Handler<&MultiroundPlayerPoolView::OnClick_Close>(),
        });
        return table;
    }

private:
    void OnTournamentOpen(Shell::ViewContext const& context, bool, GameEventPtr const& game, EventRoundPtr const& round,
        RoundGroupPtr const& group) override
    {
        // Here the route must name the event. Id 0 is ruled out separately, because it stands for
        // no game and would otherwise match a parameter that reads as 0.
        if (game->Id() != 0 && game->Id() == StringExtensions::AsLong(context.GetParamOrDefault("eventid"))) {
            OnTournamentChanged(game, round, group);
            return;
        }
        // On a mismatch the list is not filled. The error is reported, shown with devOnly set, and
        // the view is left for the default route.
        EventScreens::Report(Error::InvalidGame(), "MultiroundPlayerPoolView::OnOpen");
        Shell::PopupManager::Error(Error::InvalidGame(), /*devOnly=*/true);
        Router::Default();
    }

    void OnTournamentChanged(GameEventPtr const& game, EventRoundPtr const&, RoundGroupPtr const&) override
    {
        // Set with each change and not just on opening, as the base class works out the right to
        // edit anew each time.
        _settingsButton->SetActive(CanEdit());
        // The action holds its own pointer to the game, since it runs after this call has returned
        // and the parameter is a reference. The next change replaces it with one for the new game.
        _pool->Show(game, CanEdit(), RefreshHandicaps, [game](PlayerPtr const& player) {
            Play::PlayerCard::Open({.Type = Play::PlayerCardType::Multiround,
                .Event = game,
                .Player = player,
                .OnRemove = [](PlayerPtr const&) {}, // With it the card offers to remove. The list follows the game.
                .SetsTournamentHandicap = true});
        });
    }

    // Looks up the current game when the refresh runs, not when the list was filled. Being static,
    // it needs no view and can be passed as a plain function.
    static Task<ErrorPtr> RefreshHandicaps() { return GameManager::RefreshHandicaps(GameManager::Current()); }

    void OnClose() override { _pool->Clear(); }

    void OnClick_AddPlayers() { Router::Next("/multiround/addplayers"); }
    void OnClick_Settings() { Router::Next("/multiround/poolsettings"); }
    void OnClick_Close() { OnClick_Previous(); }

    Handle<PlayerPoolList> _pool;
    Handle<Stage::Node> _settingsButton;
};

static auto const Registered = Stage::ComponentType::Add<MultiroundPlayerPoolView>("MultiroundPlayerPoolView");

}
