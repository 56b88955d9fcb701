#pragma once

#include "Core/Error.h"
#include "Lark/Game/Model/EventBase.h"

namespace Lark::GameSession {

// Tells that the server has refused an edit of the event, and names the golfer who can't be added if that is why.
void TellOfRefusedEdit(Game::EventBase const& event, ErrorPtr const& error);

}
