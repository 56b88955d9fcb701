#pragma once

#include "Stage/Component.h"

#include <cstdint>

namespace Lark::Game {
class EventRound;
class GameEvent;
}

namespace Lark::Stage {
class Graphic;
class Label;
}

namespace Lark::Handicaps {

// Marks a player who is in the weekly competition, or else plays a handicap round: UI/Handicaps/PlayerBadge.
class PlayerBadge final : public Stage::Component {
public:
    static MemberTable const& Members();

    // Returns whether it shows.
    bool Setup(Game::GameEvent const& game, Game::EventRound const& round, int64_t userId);

private:
    Handle<Stage::Label> _text;
    Handle<Stage::Graphic> _image;
};

}
