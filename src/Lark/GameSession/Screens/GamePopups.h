#pragma once

#include <cstdint>
#include <optional>

#include "Core/Error.h"
#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"

// What a golfer is asked and told when a round is opened, ended or left.
namespace Lark::GameSession::GamePopups {

// Opens somebody's round to look at, or tells why that can't be.
Task<> WatchRound(int64_t roundId, std::optional<int64_t> playerId);

// Asks about missing scores, an undecided match and a handicap round, then opens the card to be signed or sent.
Task<> TryEndGame();
Task<> EndConfirmed(); // Once the missing scores and the match are answered.
Task<> SwitchOffHandicap(); // For a round that ends without sending its card, as the user has chosen.
Task<> TryLeaveGame(); // The round stays open.
void HideResultsInfo();

// Switches the user's handicap round on if the game's competition demands it.
Task<ErrorPtr> TryCheckCompetitionHcp(Game::GameEventPtr game);

}
