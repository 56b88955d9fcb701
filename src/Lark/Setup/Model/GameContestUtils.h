#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Setup/Model/ContestResults.h"

// Edits of a game's contests. A changed result raises "ContestResults", which sends it. The game may be null.
namespace Lark::Setup::GameContestUtils {

void AddContestResult(Game::GameEventPtr const& game, Game::ContestResult const& result, bool ignoreEvents = false);
void MergeContestResults(Game::GameEventPtr const& game, ContestResults const& results, bool ignoreEvents = false);
void RemoveContestResult(Game::GameEventPtr const& game, int64_t roundId, int64_t userId, int holeNumber);
void ResetContestsForRound(Game::GameEventPtr const& game, Game::EventRoundPtr const& round); // The results stay.

// Rich text with a line for each contest and its holes. Without contests, the text of that term, if one is given.
std::string BuildContestString(Game::ContestConfig const& config, std::string_view emptyLocKey = {});

}
