#pragma once

#include <cstdint>

#include "Lark/Game/Model/Engine/EngineResults.h"
#include "Lark/Handicaps/Model/WHSRecords.h"

namespace Lark::Handicaps {

// A federation's round as a card of Lark. Holes that have no place on the card are logged and left out.
Game::Scorecard ToScorecard(WHSRound const& round, int64_t userId, bool usePoints);

}
