#pragma once

#include <memory>

#include "Core/Task.h"
#include "Stage/Component.h"

namespace Lark::Controls {
class BottomSheet;
}

namespace Lark::Game {
class EventBase;
}

namespace Lark::Stage {
class Toggle;
}

namespace Lark::Tournaments {

// The menu of a landing page. An editor makes the event private or deletes it; the other players can leave.
class EventActionMenu final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(std::shared_ptr<Game::EventBase> event, bool canEdit); // Again after every change.
    void Open();
    void ResetState(); // Closes it at once.

private:
    void OnToggle_PrivateGame(bool isOn);
    Task<> OnClick_LeaveTournament();
    Task<> OnClick_DeleteTournament();

    Handle<Controls::BottomSheet> _sheet;
    Handle<Stage::Toggle> _privateGameToggle;
    Handle<Stage::Node> _creatorContent;
    Handle<Stage::Node> _participantContent;

    std::shared_ptr<Game::EventBase> _event;
};

}
