#pragma once

#include "Lark/Api/Model/User.h"
#include "Lark/Game/Model/Player.h"

namespace Lark::Game {

// Users as players of a game, and back.
PlayerPtr MakePlayer(Api::UserObject const& user);
PlayerPtr MakePlayer(Api::User const& user); // Collects no statistics.
Api::User ConvertToUser(Player const& player);

}
