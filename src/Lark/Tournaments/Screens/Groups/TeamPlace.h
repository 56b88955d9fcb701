#pragma once

#include <vector>

#include "Lark/Tournaments/Screens/Pool/PlaceFrame.h"
#include "Lark/Tournaments/Screens/Pool/PlayerLine.h"

namespace Lark::Stage {
class Button;
}

namespace Lark::Tournaments {

// A place for a team, in a group or in the pool: UI/Tournaments/Groups/TeamPlace. It sets its own size.
class TeamPlace final : public Stage::Component {
public:
    enum class Width { Half, Full };

    static MemberTable const& Members();

    // The team is null for a free place, the group in the pool.
    void Setup(Game::GameEventPtr const& game, Game::EventRound const& round, Game::RoundGroupPtr const& group,
        Game::TeamPtr const& team, Placement const& placement, Width width);

private:
    int ShowPlayers(Game::EventRound const& round); // Returns the team's first order in its group.
    void OnClick_AdjustHandicaps();

    Handle<PlaceFrame> _frame;
    Handle<Stage::Label> _teamName;
    Handle<Stage::Button> _editHandicapsButton;
    Handle<Stage::Label> _teamHandicap;
    Handle<Stage::Node> _editIcon;
    std::vector<Handle<PlayerLine>> _playerElements;

    Game::GameEventPtr _game;
    Game::RoundGroupPtr _group;
    Game::TeamPtr _team;
};

}
