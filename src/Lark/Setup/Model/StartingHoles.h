#pragma once

#include "Lark/Game/Model/GameEvent.h"

namespace Lark::Setup {

// Plays other holes of the course. Players who were to start on one of them, or have done so, still do; all others
// begin with the first.
void PlayHoles(Game::GameEvent const& game, Game::EventRound& round, Game::HolesType holes);

}
