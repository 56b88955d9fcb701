#pragma once

#include "Lark/Game/Model/Player.h"
#include "Stage/Component.h"

#include <functional>

namespace Lark::Media {
class UserAvatar;
}

namespace Lark::Stage {
class CanvasGroup;
}

namespace Lark::Play {

// A player who can be the marker of a handicap round.
class HCPMarkerElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::PlayerPtr const& player, std::function<void()> onSelect);
    void ShowChoice(Game::PlayerPtr const& chosen); // Marked if it is this player, dimmed if it is another.

private:
    void OnClick_Select() { _onSelect(); }

    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Node> _selection;
    Handle<Stage::CanvasGroup> _fade;
    Game::PlayerPtr _player;
    std::function<void()> _onSelect;
};

}
