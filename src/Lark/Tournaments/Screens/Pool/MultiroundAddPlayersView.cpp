/*
 * Lets the user pick people and adds them to the current tournament's pool. Opening and later
 * changes hand the game to the picker, or go to the default route if there is none. Done first
 * puts the new players into the game on this device and then sends it. Success ends the same way
 * as Cancel, while a failure keeps the view open.
 */
#include "Lark/Api/Connection.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Lark/Tournaments/Screens/MultiroundViewLayer.h"
#include "Lark/Tournaments/Screens/Pool/PlayerPicker.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

using namespace Game;
using Shell::Router;
namespace GameManager = GameSession::GameManager;

// Adds people to a tournament's pool, and sends it.
class MultiroundAddPlayersView final : public MultiroundViewLayer {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<MultiroundAddPlayersView, MultiroundViewLayer>({
            Field<&MultiroundAddPlayersView::_picker>(),
            Handler<&MultiroundAddPlayersView::OnClick_Done>(),
            Handler<&MultiroundAddPlayersView::OnClick_Cancel>(),
        });
        return table;
    }

private:
    void OnTournamentOpen(
        Shell::ViewContext const&, bool, GameEventPtr const& game, EventRoundPtr const&, RoundGroupPtr const&) override
    {
        if (game->Id() == 0)
            Router::Default();
        else
            _picker->Open(game, BeginsAnew());
    }

    // Uses Show and not Open, so a change while the view is up doesn't pass BeginsAnew to the
    // picker again.
    void OnTournamentChanged(GameEventPtr const& game, EventRoundPtr const&, RoundGroupPtr const&) override
    {
        if (game->Id() == 0)
            Router::Default();
        else
            _picker->Show(game);
    }

    void OnClose() override { _picker->Close(); }

    // After a failure the players are in the game on this device, and the picks stay for another try.
    Task<> OnClick_Done()
    {
        // Without picks nothing is sent, and Done just leaves. After a failed try the picks are
        // still there, so another tap sends again.
        if (_picker->HasPicks()) {
            for (auto const& player : _picker->TakeNewPlayers())
                GameManager::Current()->AddPlayerToPool(player, /*ignoreEvent=*/true);
            // The players were added with ignoreEvent set, so it is this one sync that sends them
            // all together.
            auto const error = co_await _sending.Only(GameManager::ForceIndependentSync({.IgnoreLocalEvents = true}));
            if (error) {
                EventScreens::Report(error, "MultiroundAddPlayersView::OnClick_Done");
                if (!Api::Connection::IsForbidden(*error)) // Those who can't be added have been named already.
                    Shell::PopupManager::Error(error);
                // Shows the current game again, which by now holds the added players although the
                // sync failed.
                _picker->Show(GameManager::Current());
                co_return;
            }
        }
        OnClick_Cancel();
    }

    // Also the last step of a successful Done, so sent picks are dropped just like cancelled ones.
    void OnClick_Cancel()
    {
        _picker->ClearPicks();
        Router::PreviousOrDefault();
    }

    Handle<PlayerPicker> _picker;

    Stage::LatestLoad _sending{this};
};

static auto const Registered = Stage::ComponentType::Add<MultiroundAddPlayersView>("MultiroundAddPlayersView");

}
