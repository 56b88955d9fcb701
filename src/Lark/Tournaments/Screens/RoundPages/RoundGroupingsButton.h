#pragma once

#include <string>
#include <memory>

#include "Stage/Component.h"

namespace Lark::Game {
class EventRound;
class GameEvent;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Tournaments {

// Leads the organiser to the groups of the current round, and says who is still without one.
class RoundGroupingsButton final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(std::shared_ptr<Game::GameEvent> const& game, std::shared_ptr<Game::EventRound> const& round);

private:
    void SetUnassignedTeams(Game::GameEvent const& game, Game::EventRound const& round);
    void SetUnassignedPlayers(int count);
    void SetLine(std::string const& text, bool isDone);
    void OnClick_Open();

    Handle<Stage::Label> _assignedPlayersText;

    std::string _route;
};

}
