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

enum class BadgeType { NONE = 0, HCP_TOGGLE = 1, HCP_ACTIVE = 2, WEEKLY = 3 };

// Marks a player who is in the weekly competition, or else plays a handicap round: UI/Handicaps/PlayerBadge.
class PlayerBadge final : public Stage::Component {
public:
    static MemberTable const& Members();

    // Returns whether it shows.
    bool Setup(Game::GameEvent const& game, Game::EventRound const& round, int64_t userId);
    void SetBadge(BadgeType type);

private:
    Handle<Stage::Label> _text;
    Handle<Stage::Graphic> _image;
    bool _showGrayElementIfSetToNone = false; // Where the federation takes rounds from Lark.
    bool _abbreviateText = true;
};

}
