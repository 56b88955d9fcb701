#pragma once

#include "Lark/Game/Model/Player.h"

namespace Lark::Setup::GamePolicyUtils {

// False for somebody who only plays with friends and isn't one. A popup then says so, and offers a friend request.
bool IsAllowedToAddPlayerToGame(Game::Player const& player);

}
