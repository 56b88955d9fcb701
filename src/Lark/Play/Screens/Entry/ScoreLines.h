#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Lark/Game/Model/Engine/EngineResults.h"
#include "Lark/Game/Model/GameEvent.h"

namespace Lark::Play {

enum class MatchSide { None, Red, Blue };

// A line of score entry: a player, a team that plays one ball, or an empty place in a match.
struct ScoreLine {
    int64_t Id = 0; // Whose scores it takes; 0 for an empty place.
    bool IsTeam = false;
    std::string Title;
    std::string Subtitle;
    int64_t ResultId = 0; // Whose result against par it shows; 0 for none.
    MatchSide Side = MatchSide::None;
    Game::HoleScores Scores;
};

// Lines that belong together. Match play has blocks of two: a match, or in better ball one side of it.
struct ScoreBlock {
    std::string Header;
    std::vector<ScoreLine> Lines;
    Game::MatchplayDataPtr Match; // Null outside match play, and without an opponent.
    int64_t SideId = 0; // The team, if the block is one side.
};

// What score entry shows of a group, from top to bottom. The engine has to hold the round.
std::vector<ScoreBlock> ArrangeGroup(
    Game::GameEvent const& game, Game::EventRound const& round, Game::RoundGroup const& group);

}
