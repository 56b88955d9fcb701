#pragma once

#include "Lark/Game/Model/GameEvent.h"

namespace Lark::Setup {

// Plays other holes of the course. Who was to start on one of them, or has done so, still does; all others begin with the
// first.
void PlayHoles(Game::GameEvent const& game, Game::EventRound& round, Game::HolesType holes);

}
