#pragma once

#include <cstdint>
#include <map>
#include <utility>
#include <vector>

#include "Lark/Setup/Model/GroupLayout.h"
#include "Lark/Setup/Services/RoundLosses.h"

namespace Lark::Setup {

// A round as it is on its course, with the tees, holes and contests that were chosen there. Another course changes them
// all, also one that the golfer only looks at.
class FormerCourse {
public:
    FormerCourse(Game::GameEvent const& game, Game::EventRound const& round);

    // Needs no network. Other holes that were chosen meanwhile stay.
    ErrorPtr BringBack(Game::GameEvent& game, Game::EventRoundPtr const& round) const;
    // What the players would lose by staying where the round is now.
    RoundRecord::Losses FindLosses(Game::GameEvent const& game, Game::EventRound const& round) const;

private:
    Courses::GameCourse _course;
    Courses::GenderTeebox _defaultTees;
    Game::HolesType _holes;
    Game::ContestConfig _contests;
    int _startHole;
    std::vector<std::pair<GroupLayout::GroupKey, int>> _starts; // Of the groups.
    std::map<int64_t, Game::PlayerRef> _players;
    RoundRecord _record;
};

}
