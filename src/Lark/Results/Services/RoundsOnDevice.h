#pragma once

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Results/Services/UserGameAPI.h"

namespace Lark::Results {

// For lists of ongoing rounds. The server's answer lacks the rounds that it refuses, so these are added. Without an
// answer it is the known rounds with all that are on the phone.
UserGameAPI::Rounds CompleteRounds(
    Result<UserGameAPI::Rounds> const& answer, UserGameAPI::Rounds const& known, int64_t userId);
UserGameAPI::Rounds AddRoundsOnDevice(UserGameAPI::Rounds known, int64_t userId);

// A game's round as the server lists it. Null without the round.
LegacyRoundPtr ListRound(Game::GameEvent const& game, Game::EventRoundPtr const& round, int64_t userId);

}
