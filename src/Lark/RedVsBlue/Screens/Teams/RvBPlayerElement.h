#pragma once

#include <functional>

#include "Lark/Game/Model/Player.h"
#include "Stage/Component.h"
#include "Stage/Drawing/Box.h"
#include "Stage/TweenSlot.h"

namespace Lark::Controls {
class ListScrollRect;
}

namespace Lark::Stage {
class Button;
class Canvas;
}

namespace Lark::Tournaments {
class PlayerLine;
}

namespace Lark::RedVsBlue {

// A player in the list of a side: UI/RedVsBlue/Teams/Player. Tapped, it floats above the page until it is deselected.
class RvBPlayerElement final : public Stage::Component {
public:
    using OnSelect = std::function<void(RvBPlayerElement&)>;

    static MemberTable const& Members();

    // Without `onSelect` it can't be tapped.
    void Setup(Game::PlayerPtr player, Stage::Color color, Controls::ListScrollRect* scrollRect, OnSelect onSelect);
    Game::PlayerPtr const& Player() const { return _player; }

    void OpenElement(); // It grows into its list.
    void CloseElement(std::function<void()> onComplete); // Calls back also if the row is taken away first.
    void Deselect() { SetFloating(false); }

private:
    void OnDisable() override { ResetElement(); }
    void ResetElement();
    void SetFloating(bool isFloating);
    void SetOpenness(float share);
    Stage::TweenPtr Animate(float from, float to);
    void OnClick_OpenPlayerCard();

    Handle<Tournaments::PlayerLine> _line;
    Handle<Stage::Box> _teamBorder;
    Handle<Stage::Canvas> _canvas;
    Handle<Stage::Button> _playerButton;
    float _animationDuration = 0.3f;

    Game::PlayerPtr _player;
    Handle<Controls::ListScrollRect> _scrollRect;
    OnSelect _onSelect;
    std::function<void()> _onClosed;
    Stage::TweenSlot _tween;
};

}
