#pragma once

#include <cstdint>
#include <vector>

#include "Lark/Game/Model/Engine/EngineResults.h"
#include "Lark/Game/Model/GameEvent.h"

namespace Lark::GameSession {

// The ids under which a group's scores are stored: its teams' where a team shares one ball, else its players'.
std::vector<int64_t> GetScoringUnits(Game::GameEvent const& game, Game::RoundGroup const& group);

// The one under which a player's scores are stored.
int64_t GetScoringUnit(Game::GameEvent const& game, Game::EventRound const& round, int64_t userId);

// The holes of the round on which a player or a team has no score, in ascending order.
std::vector<int> GetHolesWithoutScore(Game::GameEvent const& game, Game::EventRound const& round, int64_t id);

// Whether a scorer has said who wins the match, or that it stays a tie.
bool IsDecidedByHand(Game::GameEvent const& game, int64_t roundId, Game::MatchplayData const& match);

}
