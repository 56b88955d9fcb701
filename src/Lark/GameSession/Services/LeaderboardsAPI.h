#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/GameSession/Model/Leaderboard.h"

// The rankings that don't come from a game. All that is kept goes at sign-out.
namespace Lark::GameSession::LeaderboardsAPI {

// How a user and their friends rank. Always fetched.
Task<Result<LeaderboardListPtr>> ForCommunityByUserId(int64_t userId);
LeaderboardList const& CommunityLeaderboard(); // Of the last fetch that succeeded.

// Cached for 30 seconds; RemoveUser on the answer changes the cached list.
Task<Result<LeaderboardListPtr>> ForChallengeById(std::string const& challengeId, bool force = false);

std::string GetUrlForViewCode(std::string_view viewCode); // The game's public web page. Empty for a blank code.

}
