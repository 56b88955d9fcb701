#pragma once

#include <cstdint>
#include <set>
#include <utility>
#include <vector>

#include "Lark/Game/Model/Engine/EngineResults.h"
#include "Lark/Game/Model/GameEvent.h"

namespace Lark::GameSession {

using Matches = std::vector<Game::MatchplayDataPtr>;

// A hole that lacks a score.
struct OpenHole {
    int Number = 0;
    bool IsAwaited = false; // False if only those lack it who had not come yet or had gone home.
};

// How far a group has come, worked out from its game and the board of the scoring engine. An id is a player's, or a
// team's where a team shares one ball.
struct GroupRound {
    Game::GameEventPtr Event;
    Game::EventRoundPtr Round;
    Game::RoundGroupPtr Group;
    Matches Board; // All matches of the round.
    int64_t UserId = 0; // On whose phone it is asked.

    bool IsValid() const { return Event && Round && Group; } // All below needs it.

    bool IsClosed() const; // The game, the round or the group has finished.
    // Who lacks scores, and on how many holes. Those who can't be scored, such as withdrawn players, don't count.
    std::vector<std::pair<int64_t, size_t>> CountMissing() const;
    bool IsComplete() const { return CountMissing().empty(); } // Every hole has its scores.
    // The awaited ones come first, each kind in the group's order of play.
    std::vector<OpenHole> OpenHoles(std::vector<int64_t> const& scoredElsewhere = {}) const;

    bool AwaitsLastScores() const; // Else all have played the last hole, or gone home.

    Matches GroupMatches() const;
    bool IsOver() const; // Every hole has its scores, or the group's matches are decided.
    std::vector<int64_t> UnitsOf(Game::MatchplayData const& match) const; // Those who enter scores for it.
    // Those that the group had still to play when the match was decided.
    std::set<int> UnneededHoles(Game::MatchplayData const& match) const;
};

// Won on the holes, with some left to play.
bool HasEndedEarly(Game::MatchplayData const& match);
bool IsConceded(Game::MatchplayData const& match);
bool HasNeededAllHoles(Game::MatchplayData const& match);

}
