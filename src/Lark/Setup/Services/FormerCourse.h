#pragma once

#include <vector>

#include "Lark/Game/Model/GameEvent.h"

namespace Lark::Setup {

// A round as it is on its course, with the tees, holes and contests that were chosen there. Another course changes them
// all, also one that the golfer only looks at.
class FormerCourse {
public:
    FormerCourse(Game::GameEvent const& game, Game::EventRound const& round);

    int64_t Id() const { return _course.Id; }
    // Needs no network. Other holes that were chosen meanwhile stay.
    ErrorPtr BringBack(Game::GameEvent& game, Game::EventRoundPtr const& round) const;

private:
    struct Group {
        int64_t Id;
        int StartHole;
        std::vector<Game::PlayerRef> Players;
    };

    Courses::GameCourse _course;
    Courses::GenderTeebox _defaultTees;
    Game::HolesType _holes;
    Game::ContestConfig _contests;
    int _startHole;
    std::vector<Group> _groups;
};

}
