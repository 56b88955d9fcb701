#pragma once

#include "Lark/Api/Model/User.h"
#include "Lark/Game/Model/Player.h"

namespace Lark::Api {

// Users as players of a game, and back.
Game::PlayerPtr MakePlayer(UserObject const& user);
Game::PlayerPtr MakePlayer(User const& user); // Collects no statistics.
User ConvertToUser(Game::Player const& player);

}
