#pragma once

#include "Lark/Game/Model/EventBase.h"

namespace Lark::Game {

// The server gives a guest who was made on this phone another id. This writes it into the former record, too, for whoever
// still holds that: an open card, or a question.
void PassOnGuestIds(EventBase const& former, EventBase const& latest);

}
