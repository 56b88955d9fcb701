#pragma once

#include <cstdint>
#include <memory>
#include <set>
#include <utility>
#include <vector>

#include "Core/Record.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Setup/Model/ContestResults.h"

namespace Lark::GameSession {

// A game with its marks: what the server hasn't confirmed yet. Scores and contest results carry their own (IsDirty).
struct LocalGame {
    Game::GameEventPtr Game;
    bool HasUnsyncedData = false; // An edit that only the whole game can carry.
    std::vector<int64_t> GroupsToClose; // In an organiser's game that is a request of its own.
    int64_t RefusedPlayer = 0; // Whom the server doesn't let into the game. The golfer has been told.
    bool IsMissing = false; // The server has no such game any more.
    int64_t Row = 0; // Where GameEventLocalStore keeps it.
    int64_t SaveNumber = 0; // The last saved one has the highest.
    int64_t KnownChange = 0; // The server's results are known up to this one. It isn't stored.

    bool HasMarks() const;
    bool HasUnsentEdits() const { return HasUnsyncedData || Game->HasNegativeIds(); }
    // Whether an unsent score or contest result names a negative id, and so travels with the whole game.
    bool HasResultsWithNegativeIds() const;

    // Copies of the unsent ones that can be sent on their own.
    Game::HoleScores GetScoresToSend() const;
    Setup::ContestResults GetContestResultsToSend() const;

    // Takes the server's game in place of the edits. Unsent results with real ids stay.
    void TakeOver(Game::GameEvent&& answer);

    // Whoever was added here and removed again before the server heard of it has no scores there.
    void DropIgnored(Game::HoleScores const& sent, Game::HoleScores const& answer);

    // A server that goes on from a backup lacks what it had confirmed since. That becomes unsent again, if the golfer's group
    // has played it. The answer has all scores. Returns whether there is such a score.
    bool MarkLost(Game::HoleScores const& answer, int64_t golferId);

    // For what the server has refused: its own values come back, except where a result has changed since it was sent.
    void DropRefused(Game::HoleScores const& sent, Game::GameEvent const& answer);
    void DropRefused(Setup::ContestResults const& sent, Game::GameEvent const& answer);
    // Drops the results of players and teams whom the server's game doesn't know, not even as deleted.
    void DropResultsOfStrangers(Game::GameEvent const& answer);

    static MemberTable const& Members();
};

using LocalGamePtr = std::shared_ptr<LocalGame>;

// The ids in a game before the server's answer, to find the same rounds, groups and teams in it, and who has been moved.
class FormerIds {
public:
    explicit FormerIds(Game::GameEvent const& game);

    std::vector<int64_t> const& Rounds() const { return _rounds; }
    // The same id if the game still has it; 0 if it has none of these at all.
    int64_t FindRound(Game::GameEvent const& game, int64_t roundId) const;
    int64_t FindGroup(Game::GameEvent const& game, int64_t groupId) const;
    bool WasInGroup(int64_t groupId, int64_t userId) const;
    bool HadPlace(int64_t userId) const; // In any group.
    int64_t FindTeam(Game::GameEvent const& game, int64_t teamId) const; // 0 if that can't be told.

private:
    std::vector<int64_t> _rounds; // All without deleted ones.
    std::vector<int64_t> _groups;
    std::vector<int64_t> _teams;
    std::set<std::pair<int64_t, int64_t>> _places; // Of groups and their players.
};

}
