#pragma once

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Results/Model/PostGameEditRights.h"

#include <string>

// The menu behind the edit button of a closed round: scores, settings, deletion. What isn't allowed explains why.
namespace Lark::Results::RoundSummaryPostGameEditMenu {

void Open(Game::GameEventPtr const& game, Game::EventRoundPtr const& round);

// What its rows do, once they are allowed. Both ask first if a handicap round would change.
void OpenScoresAndStats(Game::GameEventPtr const& game, Game::EventRoundPtr const& round);
void OpenSettings(Game::GameEvent const& game, Game::EventRound const& round, std::string route);

std::string Explain(PostGameEditRights::Reason reason, Game::GameEvent const& game);

}
