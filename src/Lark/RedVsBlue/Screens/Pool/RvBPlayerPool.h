#pragma once

#include <functional>
#include <vector>

#include "Core/Event.h"
#include "Lark/RedVsBlue/Screens/Pool/RvBPoolPlayerElement.h"

namespace Lark::Controls {
class ItemList;
}

namespace Lark::Tournaments {
class PoolPanel;
}

namespace Lark::RedVsBlue {

// The sheet with an event's players who have no side yet: UI/RedVsBlue/Pool/SidePool. The screen moves a player when
// told to; the pool takes the row away by itself.
class RvBPlayerPool final : public Stage::Component {
public:
    static MemberTable const& Members();

    // Without players it closes.
    void Setup(std::vector<Game::PlayerPtr> players, RvBPoolPlayerElement::OnMoveBegin onPlayerMoveBegin,
        std::function<void()> onPlayerPoolEmpty);
    void Open(bool skipAnimation = false);
    void Close(bool skipAnimation = false);
    bool IsOpen() const;

    Event<bool> OnToggled; // By the user. Brings whether it is open now.

private:
    void OnCreate() override;
    void OnPlayerRemoved(Game::PlayerPtr const& player);
    void ShowPlayers();

    Handle<Tournaments::PoolPanel> _panel;
    Handle<Controls::ItemList> _list;
    Handle<RvBPoolPlayerElement> _playerElement;

    std::vector<Game::PlayerPtr> _playerPool;
    RvBPoolPlayerElement::OnMoveBegin _onPlayerMoveBegin;
    std::function<void()> _onPlayerPoolEmpty;
    Subscription _toggles;
};

}
