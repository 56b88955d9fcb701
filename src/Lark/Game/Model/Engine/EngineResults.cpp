/*
 * Finds holes and matches by linear search, where the first hit counts. A hole is returned as a
 * copy, a match as a pointer to the shared object.
 */
#include "Lark/Game/Model/Engine/EngineResults.h"

#include <algorithm>

namespace Lark::Game {

std::optional<MatchplayHole> MatchplayScorecard::GetHole(int holeNumber) const
{
    auto const hole = std::ranges::find(Holes, holeNumber, &MatchplayHole::HoleNumber);
    return hole == Holes.end() ? std::nullopt : std::optional(*hole);
}

MatchplayDataPtr LeaderboardWrapper::GetMatchUp(int64_t playerId) const
{
    auto const match = std::ranges::find_if(
        MatchUps, [playerId](MatchplayDataPtr const& match) { return match->HasPlayer(playerId); });
    return match == MatchUps.end() ? nullptr : *match;
}

}
