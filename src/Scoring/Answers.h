#pragma once

#include "Scoring/Board.h"
#include "Scoring/ge.h"

namespace Lark::Scoring {

// Copies results into the structures that the callers of the library read and give back.
LeaderboardStruct* MakeLeaderboard(Game const& game, size_t slot, Board const& board);
ExtraGameLeaderboardStruct* MakeExtraGameLeaderboard(Board const& primary, Board const& side);
InternalPluginStatusStruct* MakeStatus(bool isConfigured, int eventId, std::string const& error);
char const* MakeText(std::string const& text);

}
