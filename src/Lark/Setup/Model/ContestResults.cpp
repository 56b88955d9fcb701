/*
 * Keeps a list of contest results in step with the server by means of two flags, IsDirty for what
 * is still to be sent and IsDeleted for a withdrawal. Local edits go through AddOrIgnoreDuplicate
 * and RemoveResult, which set IsDirty. GetDirty collects what to send, and Merge then clears the
 * flag where it may and takes over the server's values.
 */
#include "Lark/Setup/Model/ContestResults.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "Lark/Game/Model/Operations/HoleLookups.h"

namespace Lark::Setup::ContestResultExtensions {

namespace {

// Null if there is no match. The pointer leads into the vector, so it must not be used after an
// insertion or removal.
Game::ContestResult* FindSame(ContestResults& results, Game::ContestResult const& result)
{
    int const index = Game::HoleResultExtensions::FindIndexForResult(results, result);
    return index < 0 ? nullptr : &results[size_t(index)];
}

}

// Values less than 0.001 apart are the same, so 12.0004 equals 12. Change isn't compared either.
bool HasSameValues(Game::ContestResult const& left, Game::ContestResult const& right)
{
    return left.RoundId == right.RoundId && left.HoleNumber == right.HoleNumber && left.PlayerId == right.PlayerId
        && left.Type == right.Type && std::abs(left.Value - right.Value) < 0.001 && left.IsDeleted == right.IsDeleted;
}

bool AddOrIgnoreDuplicate(ContestResults& results, Game::ContestResult newResult, bool isMerge)
{
    auto* const stored = FindSame(results, newResult);
    // A local edit keeps the Change of the stored result, or starts at 0. A merged one brings its
    // own.
    if (!isMerge)
        newResult.Change = stored ? stored->Change : 0;
    if (stored && HasSameValues(*stored, newResult)) {
        // Equal values still confirm the local result, so it counts as sent and takes the server's
        // Change. A local duplicate leaves IsDirty as it was.
        if (isMerge) {
            stored->IsDirty = false;
            stored->Change = newResult.Change;
        }
        return false;
    }
    newResult.IsDirty = !isMerge;
    newResult.Position.clear(); // It may be a copy from the standings.
    if (stored)
        *stored = std::move(newResult);
    else
        results.push_back(std::move(newResult));
    return true;
}

bool RemoveResult(ContestResults& results, Game::ContestResult const& resultToRemove)
{
    auto* const stored = FindSame(results, resultToRemove);
    if (!stored)
        return false;
    // The entry has to stay in the list, or GetDirty couldn't pass on the withdrawal.
    stored->IsDeleted = true;
    stored->IsDirty = true;
    return true;
}

ContestResults GetResults(ContestResults const& results, int64_t roundId, int holeNumber)
{
    ContestResults found;
    std::ranges::copy_if(results, std::back_inserter(found), [=](Game::ContestResult const& result) {
        return result.RoundId == roundId && result.HoleNumber == holeNumber;
    });
    return found;
}

Game::ContestResult GetResult(ContestResults const& results, int64_t roundId, int64_t playerId, int holeNumber)
{
    return Game::HoleResultExtensions::FindResult(results, roundId, playerId, holeNumber);
}

ContestResults GetDirty(ContestResults const& results)
{
    ContestResults dirty;
    std::ranges::copy_if(results, std::back_inserter(dirty), &Game::ContestResult::IsDirty);
    return dirty;
}

bool Merge(ContestResults& results, ContestResults const& newResults, ContestResults const& dirtyHoles)
{
    // If 120 was sent and the player has 118 by now, the values differ. The result stays dirty,
    // and the loop below doesn't overwrite it with the server's 120.
    for (auto const& sent : dirtyHoles) {
        if (auto* const local = FindSame(results, sent); local && HasSameValues(*local, sent))
            local->IsDirty = false;
    }
    bool hasChanged = false;
    for (auto const& newResult : newResults) {
        auto const* const local = FindSame(results, newResult);
        if (!local || !local->IsDirty || HasSameValues(*local, newResult))
            hasChanged |= AddOrIgnoreDuplicate(results, newResult, /*isMerge=*/true);
    }
    // Comes last, because both loops above can clear IsDirty on a withdrawn result.
    std::erase_if(results, [](Game::ContestResult const& result) { return result.IsDeleted && !result.IsDirty; });
    return hasChanged;
}

}
