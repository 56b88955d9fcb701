/*
 * Keeps edits to the contest results of one hole apart from the game until Save writes them. The
 * constructor takes the current results; SetResult and RemoveResult change them and note the
 * player, while a claim is held separately and mixed in by Standings.
 */
#include "Lark/Setup/Model/ContestDraft.h"

#include <algorithm>

#include "Lark/Setup/Model/ContestLeaderboard.h"
#include "Lark/Setup/Model/GameContestUtils.h"

namespace Lark::Setup {

namespace Extensions = ContestResultExtensions;

ContestDraft::ContestDraft(Game::GameEvent const& game, Game::EventRound const& round, int hole)
    : _config(round.PlayedContests()),
      _roundId(round.Id()),
      _hole(hole),
      _results(ContestLeaderboard(game, round).GetByHole(hole))
{
}

ContestResults ContestDraft::Standings() const
{
    // A copy, so that a claim can still be withdrawn without a trace in _results.
    auto results = _results;
    if (HasClaim())
        Extensions::AddOrIgnoreDuplicate(results, _claim, /*isMerge=*/false);
    return ContestLeaderboard(_config, results, _roundId).GetByHole(_hole);
}

void ContestDraft::SetResult(int64_t playerId, double value)
{
    Extensions::AddOrIgnoreDuplicate(_results, MakeResult(playerId, value), /*isMerge=*/false);
    _editedPlayers.insert(playerId);
}

void ContestDraft::RemoveResult(int64_t playerId)
{
    // A player is noted only if there was something to remove, so an empty removal gives Save
    // nothing to write.
    if (Extensions::RemoveResult(_results, MakeResult(playerId, 0)))
        _editedPlayers.insert(playerId);
}

void ContestDraft::ToggleClaim(int64_t playerId, DateTime now)
{
    // A new claim must rank first. With a leader at 1000 and this phone at 990 it gets max(990,
    // 1001) = 1001. If the leader claims again, an unsaved claim is dropped, or else the stored
    // result is removed.
    auto const standings = Standings();
    if (standings.empty())
        _claim = MakeResult(playerId, now.UnixSeconds());
    else if (standings.front().PlayerId != playerId) // The leader's phone may have had a later time.
        _claim = MakeResult(playerId, std::max(now.UnixSeconds(), standings.front().Value + 1));
    else if (HasClaim())
        _claim = {};
    else
        RemoveResult(playerId);
}

void ContestDraft::Save(Game::GameEventPtr const& game)
{
    // Comes before the loop because SetResult adds the claiming player to _editedPlayers.
    if (HasClaim())
        SetResult(_claim.PlayerId, _claim.Value);
    for (auto const playerId : _editedPlayers) {
        auto const result = Extensions::GetResult(_results, _roundId, playerId, _hole);
        if (result.IsDeleted)
            GameContestUtils::RemoveContestResult(game, _roundId, playerId, _hole);
        else
            GameContestUtils::AddContestResult(game, result);
    }
}

Game::ContestResult ContestDraft::MakeResult(int64_t playerId, double value) const
{
    return {.RoundId = _roundId,
        .HoleNumber = _hole,
        .PlayerId = playerId,
        .Type = _config.GetByHole(_hole).Type,
        .Value = value};
}

}
