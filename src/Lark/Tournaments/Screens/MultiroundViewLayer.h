#pragma once

#include "Lark/GameSession/Screens/GameView.h"

namespace Lark::Stage {
class Label;
}

namespace Lark::Tournaments {

// Base class of the views of a user's tournament. It knows whether the user may edit.
class MultiroundViewLayer : public GameSession::GameView {
public:
    static MemberTable const& Members();

    bool CanEdit() const { return _canEdit; }

protected:
    // The game is never null, but may be none (id 0). The round, the group and the game's RoundTemplate may be null. By
    // default, opening is handled like a change.
    virtual void OnTournamentOpen(Shell::ViewContext const& context, bool isPrevious, Game::GameEventPtr const& game,
        Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group);
    // Only after OnTournamentOpen, until the view closes.
    virtual void OnTournamentChanged(Game::GameEventPtr const&, Game::EventRoundPtr const&, Game::RoundGroupPtr const&)
    {
    }

    virtual void OnClick_Previous(); // Leaves the tournament too, unless the view before is a game's.

private:
    using GameView::OnOpen;
    void OnPreClose() final { _isOpened = false; }
    void OnOpen(Shell::ViewContext const& context, bool isPrevious, Game::GameEventPtr const& game,
        Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group) final;
    void OnCurrentGameChanged(
        Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group) final;
    bool ShouldRouteAsSpectator(Game::GameEventPtr const&, Game::EventRoundPtr const&) final { return false; }

    void UpdateRoundOrderSubtitle(Game::GameEvent const& game, Game::EventRoundPtr const& round);

    Handle<Stage::Label> _roundOrderViewSubtitle; // Optional: "Round 2".

    bool _canEdit = false;
    bool _isOpened = false;
};

}
