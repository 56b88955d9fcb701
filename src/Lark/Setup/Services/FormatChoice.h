#pragma once

#include <cstdint>
#include <vector>

#include "Lark/Game/Model/GameEvent.h"

// Replacing the primary or the side format of a round.
namespace Lark::Setup::FormatChoice {

std::vector<int64_t> GetPossible(
    Game::EventRound const& round, bool isPrimary, Game::EventType event); // In a list's order.
// Of those. While somebody plays for their handicap, the round has to keep a format that counts for it.
std::vector<int64_t> GetOffered(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, bool isPrimary,
    Game::EventType event = Game::EventType::None);

Game::PlayersMode GetSection(int64_t formatId); // Of a list.

bool AllowsSide(int64_t primary, int64_t side); // True without a side game.

// A side game that doesn't go with a new primary format, or would be the same game again, ends.
void Apply(Game::GameEvent& game, Game::EventRound const& round, bool isPrimary, Game::GameFormatConfig const& config);

}
