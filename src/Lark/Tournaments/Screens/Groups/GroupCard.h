#pragma once

#include <functional>

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Tournaments/Screens/Pool/Placement.h"
#include "Stage/Component.h"

namespace Lark::Controls {
class ListElementSidewaysSwipeComponent;
}

namespace Lark::Setup {
class GroupSettingsComponent;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Tournaments {

// Base class of the cards of a group: its name, where and when it starts, and its places (UI/Tournaments/Groups/Card).
// It sets its own height. While editing, a swipe reveals the button that deletes the group.
class GroupCard : public Stage::Component {
public:
    struct Options {
        Placement Places; // By default the card is only looked at.
        std::function<void()> OnDelete;
        std::function<void(bool)> OnTyping; // A team's name.
    };

    static MemberTable const& Members();

    void Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group);
    void Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group,
        Options const& options);

protected:
    // Returns the height that they take.
    virtual float ShowPlaces(Game::GameEventPtr const& game, Game::EventRoundPtr const& round,
        Game::RoundGroupPtr const& group, Options const& options) = 0;

private:
    void OnClick_Delete();

    Handle<Stage::Label> _groupName;
    Handle<Lark::Setup::GroupSettingsComponent> _groupSettings;
    Handle<Controls::ListElementSidewaysSwipeComponent> _swipe;
    Handle<Stage::Node> _deleteButton;

    std::function<void()> _onDelete;
};

}
