#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Statistics/Model/HoleStatsEntry.h"

namespace Lark::Play {

// The rules for entering one hole of one group. An id is a player's, or a team's where a team shares one ball. An answer
// of the server replaces the round and the group, so make a new one for each step.
struct HoleEntry {
    Game::GameEventPtr Event;
    Game::EventRoundPtr Round;
    Game::RoundGroupPtr Group;
    int Hole = 0;
    bool IncludesWithdrawn = false; // To correct what they have scored before.

    bool IsValid() const; // Nothing is missing, and the course has the hole. All below needs it.
    bool IsClosed() const; // The game, the round or the group has finished.
    int Par() const;
    bool ScoresTeams() const;

    std::vector<int64_t> Ids() const; // Those who can be scored, in the order in which they are shown.
    bool IsOwn(int64_t id) const; // The signed-in user, or their team.
    bool IsEnteredHere(int64_t id) const; // False if somebody else keeps their scores.
    void SetEnteredHere(int64_t id, bool isEnteredHere) const;
    std::optional<int64_t> NextWithoutScore(int64_t after) const; // Among those whose score is awaited here.

    Game::HoleScore ScoreOf(int64_t id) const; // A copy; not played if there is none.
    int LivesLeft(int64_t id) const;
    std::optional<int> NetParToErase(int64_t id) const; // A life may be spent on more strokes. Nullopt: on none.

    bool HasStats() const; // The formats keep statistics of single players.
    std::optional<Statistics::CollectedStats> StatsToEnter(
        int64_t id) const; // Nullopt if the user isn't asked for any.
    void FillStatsOfHoleInOne(int64_t id, Game::HoleScore& score) const;
};

}
