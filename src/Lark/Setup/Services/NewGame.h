#pragma once

#include "Lark/Api/Model/UserObject.h"
#include "Lark/Game/Model/GameEvent.h"

namespace Lark::Setup {

// Those that the user has saved as the default, or everybody's. Both are set.
Api::DefaultGameConfig UsualFormats(Api::UserObject const& user);

// A single round that starts now, with the user's usual formats and the user in its only group. Null if that fails.
Game::GameEventPtr CreateNewGame(Api::UserObject const& user, Courses::Course const& course);

// Returns the new start on the club's clock. The game is named after the day, unless the golfer has chosen a name.
DateTime MoveToDay(Game::GameEvent& game, Game::EventRoundPtr const& round, DateTime day);
void BeginNow(Game::GameEvent& game, Game::EventRoundPtr const& round);
// For a course abroad, where it may be tomorrow already.
void NameAfterDay(Game::GameEvent& game, Game::EventRoundPtr const& round);

}
