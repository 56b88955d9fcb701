/*
 * Declares the helper with which both round pages fill their groupings button.
 */
#pragma once

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Tournaments/Screens/RoundPages/RoundGroupingsButton.h"

namespace Lark::RedVsBlue {

Tournaments::RoundGroupings GetMatchGroupings(Game::GameEventPtr const& game, Game::EventRoundPtr const& round);

}
