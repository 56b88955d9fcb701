#pragma once

#include <string>

namespace Lark::Game {

class GameEvent;

}

// For the developer menu.
namespace Lark::Ads::MockAdGenerator {

// Fills every place that a game has for sponsors with this square picture.
void AddMockSponsorAds(Game::GameEvent& game, std::string const& pictureUrl);

}
