#pragma once

#include "Core/Error.h"
#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"

// The questions before the current round is ended or left.
namespace Lark::GameSession::GamePopups {

// Asks about missing scores, an undecided match and a handicap round, then opens the card to be signed or sent.
Task<> TryEndGame();
Task<> EndConfirmed(); // Its last step, for a screen that has asked by itself.
Task<> TryLeaveGame(); // The round stays open.
void HideResultsInfo();

// Switches the user's handicap round on if the game's competition demands it.
Task<ErrorPtr> TryCheckCompetitionHcp(Game::GameEventPtr game);

}
