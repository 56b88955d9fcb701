#pragma once

#include <cstdint>
#include <set>

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Setup/Model/ContestResults.h"

namespace Lark::Setup {

// The results of one hole's contest while a group edits them. The game hears nothing before Save.
class ContestDraft {
public:
    ContestDraft(Game::GameEvent const& game, Game::EventRound const& round, int hole);

    ContestResults Standings() const; // With the claim; the leader first.
    bool HasClaim() const { return _claim.IsValid(); }
    bool IsEdited() const { return HasClaim() || !_editedPlayers.empty(); }

    void SetResult(int64_t playerId, double value);
    void RemoveResult(int64_t playerId);
    // Where nothing is measured, the player takes the lead. For the leader it takes back the claim.
    void ToggleClaim(int64_t playerId, DateTime now);

    // Only what was edited here, so results that have arrived meanwhile stay.
    void Save(Game::GameEventPtr const& game);

private:
    Game::ContestResult MakeResult(int64_t playerId, double value) const;

    Game::ContestConfig _config;
    int64_t _roundId;
    int _hole;
    ContestResults _results;
    std::set<int64_t> _editedPlayers;
    Game::ContestResult _claim; // The latest; those before it don't count.
};

}
