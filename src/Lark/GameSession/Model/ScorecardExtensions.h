#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Lark/Game/Model/Engine/EngineResults.h"
#include "Lark/Game/Model/GameEvent.h"

namespace Lark::GameSession {

// Picks cards and matches from the engine's leaderboard.
namespace LeaderboardWrapperExtensions {

// The user's own, or else those of the user's team.
Game::ScorecardsData GetScorecards(
    Game::LeaderboardWrapper const& lb, Game::GameEvent const& game, int64_t roundId, int64_t userId);
// Of all players of the group, each card and match once.
Game::ScorecardsData GetScorecards(
    Game::LeaderboardWrapper const& lb, Game::GameEvent const& game, Game::RoundGroup const& group);

// Null if there is none.
Game::ScorecardPtr GetWithPlayerId(std::vector<Game::ScorecardPtr> const& cards, int64_t playerId);
Game::MatchplayDataPtr GetWithPlayerId(std::vector<Game::MatchplayDataPtr> const& cards, int64_t playerId);

}

// The totals of a card. A gross total is "-" as soon as one of its holes has no result.
namespace ScorecardExtensions {

int TotalPar(Game::Scorecard const& card);
bool HasValidResult(Game::Scorecard const& card);
std::string OutScoreString(Game::Scorecard const& card);
std::string InScoreString(Game::Scorecard const& card);
std::string TotalScore(Game::Scorecard const& card);
std::string OutNetScoreString(Game::Scorecard const& card);
std::string InNetScoreString(Game::Scorecard const& card);
std::string TotalNetScore(Game::Scorecard const& card);
std::string TotalScoreWithNet(Game::Scorecard const& card); // "84/71"
std::optional<Game::ScorecardHole> GetHole(Game::Scorecard const& card, int holeNumber);

}

}
