/*
 * Declares the list row of one team, which Setup fills and may fill again, and which hands a tap
 * on its delete button to the callback it was given.
 */
#pragma once

#include <functional>
#include <vector>

#include "Lark/Controls/Lists/ListElementSidewaysSwipeComponent.h"
#include "Lark/Tournaments/Screens/Pool/PlayerPlace.h"
#include "Lark/Tournaments/Screens/Teams/TeamHeader.h"

namespace Lark::Tournaments {

// A team with its places: UI/Tournaments/Teams/Team. A swipe reveals the button that deletes it.
class MultiroundTeamManagementTeamElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    // Typing is only reported, and the name only editable, when the placement is being edited.
    void Setup(Game::GameEventPtr const& game, Game::TeamPtr const& team, Placement const& placement, int teamSize,
        std::function<void(bool)> onTyping, std::function<void()> onDelete);

private:
    void OnClick_Delete();

    Handle<TeamHeader> _header;
    std::vector<Handle<PlayerPlace>> _playerElements;
    Handle<Controls::ListElementSidewaysSwipeComponent> _swipe;

    // Replaced by each Setup, so it belongs to the team shown now.
    std::function<void()> _onDelete;
};

}
