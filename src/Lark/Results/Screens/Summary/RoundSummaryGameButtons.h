#pragma once

#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"

namespace Lark::Results {

// What can be done with the current game from a round's summary. It depends on who is looking.
class RoundSummaryGameButtons final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::GameEvent const& game, int64_t roundId, bool isParticipant, int64_t playerId);

private:
    void OnClick_OpenEditView();
    void OnClick_OpenLeaderboards();
    void OnClick_OpenUserTournament();
    void OnClick_OpenTournamentSite();

    Handle<Stage::Node> _editGameButton;
    Handle<Stage::Node> _tournamentSiteButton;
    Handle<Stage::Node> _userTournamentButton;
    int64_t _roundId = 0;
    int64_t _playerId = 0;
};

}
