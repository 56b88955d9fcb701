#pragma once

#include "Lark/Game/Model/GameEvent.h"

// The menu behind the edit button of a closed round: scores, settings, deletion. What isn't allowed explains why.
namespace Lark::Results::RoundSummaryPostGameEditMenu {

void Open(Game::GameEventPtr const& game, Game::EventRoundPtr const& round);

}
