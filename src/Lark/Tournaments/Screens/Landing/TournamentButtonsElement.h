#pragma once

#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"

namespace Lark::Tournaments {

// The ways from a round to its tournament's page and website: UI/Tournaments/Landing/Buttons.
class TournamentButtonsElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::GameEventPtr const& game);

private:
    void OnClick_ViewTournament();
    void OnClick_OpenTournamentSite();

    Handle<Stage::Node> _tournamentSiteLinkButton;
    Handle<Stage::Node> _viewTournamentButton;

    Game::GameEventPtr _game;
};

}
