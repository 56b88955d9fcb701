#pragma once

#include "Scoring/Game.h"

namespace Lark::Scoring {

// Sees from the scores who has stopped playing or come late, so that nobody waits for them.
void MarkAbsences(Game& game);

}
