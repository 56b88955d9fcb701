#pragma once

#include <cstdint>
#include <vector>

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/GameSession/Model/GroupRound.h"

namespace Lark::GameSession {

// How far scoring has come. A group's scores are those of its players, or of its teams where a team shares one ball. A
// picked-up hole counts as entered, a cleared one doesn't. Games, rounds and groups may be null.
namespace GameScoringUtils {

bool IsScoringStarted(Game::GameEventPtr const& game);
bool IsScoringStarted(Game::GameEventPtr const& game, Game::EventRoundPtr const& round);
bool IsAnyScoresEnteredForGroup(Game::GameEventPtr const& game, Game::RoundGroupPtr const& group);
bool IsAnyScoresEnteredForPlayer(Game::GameEventPtr const& game, int64_t playerId, int64_t roundId);

// On every hole of the round. Those who can't be scored, such as withdrawn players, don't count.
bool IsHoleScoresEnteredForGroup(Game::GameEventPtr const& game, int64_t groupId);
bool IsHoleScoresEnteredForPlayer(Game::GameEventPtr const& game, int64_t playerId, int64_t roundId);

// The group has completed this hole, and has no score on any other of its round.
bool IsFirstHoleToBeEnteredForGroup(Game::GameEventPtr const& game, Game::RoundGroupPtr const& group, int holeNumber);

// With the board of the engine, which holds the current game.
GroupRound GetGroupRound(Game::GameEventPtr game, Game::EventRoundPtr round, Game::RoundGroupPtr group);
// Those that lack a score which this device enters.
std::vector<OpenHole> GetOpenHoles(
    Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group);
// The first of them. The start hole if there is none.
int GetFirstHoleWithoutScore(
    Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group);

// The strokes that the player receives on a hole of the current game.
int GetAdvance(Game::EventRoundPtr const& round, int64_t userId, int holeNumber);
// Whether a result of the current round is one of the final ones that other groups don't see.
bool IsHiddenHole(int64_t playerId, int holeNumber);

}

// Playing handicaps in the two formats of the current round.
namespace PlayerExtensions {

int PlayingHcpPrimary(Game::PlayerRef const& player);
int PlayingHcpSecondary(Game::PlayerRef const& player);

}

}
