#pragma once

#include <string>

#include "Stage/Component.h"

namespace Lark::Game {
class EventRound;
class GameEvent;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Tournaments {

// Who is still without a group in a round, and the page on which the organiser changes that.
struct RoundGroupings {
    std::string Route;
    std::string Text; // Empty while there is nobody to be grouped.
    bool IsDone = false;

    static RoundGroupings OfPlayers(std::string route, int unassignedCount);
    static RoundGroupings OfTournament(Game::GameEvent const& game, Game::EventRound const& round);
};

// Leads the organiser to the groups of the current round.
class RoundGroupingsButton final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(RoundGroupings const& groupings);

private:
    void OnClick_Open();

    Handle<Stage::Label> _assignedPlayersText;

    std::string _route;
};

}
