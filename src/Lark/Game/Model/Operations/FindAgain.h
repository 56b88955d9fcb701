#pragma once

#include "Lark/Game/Model/EventBase.h"

namespace Lark::Game {

// What has become of the player since. The server gives a guest who was made on this phone another id. Null if they have
// gone.
PlayerPtr FindAgain(EventBase const& event, Player const& player);

}
