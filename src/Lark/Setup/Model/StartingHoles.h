#pragma once

#include <utility>
#include <vector>

#include "Lark/Setup/Model/GroupLayout.h"

namespace Lark::Setup {

// Where a round and its groups have started, for when their holes are played again.
class FormerStarts {
public:
    FormerStarts(Game::GameEvent const& game, Game::EventRound const& round);

    void BringBack(Game::GameEvent const& game, Game::EventRound& round) const; // As far as they are played.

private:
    int _startHole;
    std::vector<std::pair<GroupLayout::GroupKey, int>> _groups;
};

// Plays other holes of the course. Who has started on one of them does so again, all others begin with the first.
void PlayHoles(Game::GameEvent const& game, Game::EventRound& round, Game::HolesType holes);

}
