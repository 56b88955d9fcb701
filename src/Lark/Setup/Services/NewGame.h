#pragma once

#include "Lark/Game/Model/GameEvent.h"

namespace Lark::Api {

class UserObject;

}

namespace Lark::Setup {

// A single round that starts now, with the user's usual formats and the user in its only group. Null if that fails.
Game::GameEventPtr CreateNewGame(Api::UserObject& user, Courses::Course const& course);

}
