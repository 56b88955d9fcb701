/*
 * Puts the people chosen in the picker into the current event's player pool. Opening the view, or
 * a change of the current event, hands that event to the picker, unless its id is 0, in which case
 * an error is shown and the view is left. Done adds the picks to the event, marks it as edited and
 * then takes the same way out as Cancel.
 */
#include <ranges>

#include "Lark/RedVsBlue/Screens/RvBGameView.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Tournaments/Screens/Pool/PlayerPicker.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::RedVsBlue {

using Game::SuperGameEventPtr;
using Shell::Router;

// Adds people to a Red-vs-Blue event's pool. The event is sent when the view closes.
class RvBAddPlayersView final : public RvBGameView {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<RvBAddPlayersView, RvBGameView>({
            Field<&RvBAddPlayersView::_picker>(),
            Handler<&RvBAddPlayersView::OnClick_Done>(),
            Handler<&RvBAddPlayersView::OnClick_Cancel>(),
        });
        return table;
    }

private:
    static bool LeaveWithoutEvent(SuperGameEventPtr const& superGame)
    {
        // Id 0 stands for no event. True tells the caller that navigation has begun and that the
        // picker must not be filled.
        if (superGame->Id() != 0)
            return false;
        Shell::PopupManager::Error(Error::InvalidGame(), /*devOnly=*/true);
        Router::Default();
        return true;
    }

    void OnEventOpen(Shell::ViewContext const&, bool, SuperGameEventPtr const& superGame) override
    {
        if (!LeaveWithoutEvent(superGame))
            _picker->Open(superGame, BeginsAnew());
    }

    void OnCurrentSuperGameChanged(SuperGameEventPtr const& superGame) override
    {
        if (!LeaveWithoutEvent(superGame))
            _picker->Show(superGame);
    }

    void OnClose() override { _picker->Close(); }

    void OnClick_Done()
    {
        auto const players = _picker->TakeNewPlayers();
        // Walks backwards: picks A, B, C are added as C, B, A.
        for (auto const& player : players | std::views::reverse)
            CurrentSuperGame()->AddPlayer(player, /*superTeam=*/nullptr, /*ignoreEvent=*/true);
        // Done without picks leaves the event unmarked.
        if (!players.empty())
            MarkEdited();
        // The picks are in the event by now, so clearing them in the picker loses nothing.
        OnClick_Cancel();
    }

    void OnClick_Cancel()
    {
        _picker->ClearPicks();
        Router::PreviousOrDefault();
    }

    Handle<Tournaments::PlayerPicker> _picker;
};

static auto const Registered = Stage::ComponentType::Add<RvBAddPlayersView>("RvBAddPlayersView");

}
