#pragma once

#include <functional>

#include "Lark/Game/Model/Player.h"
#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Controls {
class ListScrollRect;
}

namespace Lark::Tournaments {
class PlayerLine;
}

namespace Lark::RedVsBlue {

// A player without a side, between a button for each: UI/RedVsBlue/Pool/SideRow. The row leaves towards the chosen one.
class RvBPoolPlayerElement final : public Stage::Component {
public:
    using OnMoveBegin = std::function<void(Game::PlayerPtr const&, int team)>; // 0 is red, 1 is blue.
    using OnMoveEnd = std::function<void(Game::PlayerPtr const&)>;

    static MemberTable const& Members();

    void Setup(Game::PlayerPtr player, Controls::ListScrollRect* scrollRect, OnMoveBegin onPlayerMoveBegin,
        OnMoveEnd onPlayerMoveEnd);

private:
    void OnDisable() override { EndMove(); }
    void OnClick_MovePlayer(int team);
    void EndMove();

    Handle<Tournaments::PlayerLine> _line;
    Handle<Stage::Node> _playerRect;
    float _animDuration = 0.2f; // Of the slide, and again of the collapse.

    Game::PlayerPtr _player;
    Handle<Controls::ListScrollRect> _scrollRect;
    OnMoveBegin _onPlayerMoveBegin;
    OnMoveEnd _onPlayerMoveEnd;
    bool _isMoving = false;
    Stage::TweenSlot _tween;
};

}
