#pragma once

#include <functional>
#include <vector>

#include "Core/Task.h"
#include "Lark/Controls/Lists/ListElementSidewaysSwipeComponent.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Setup/Model/GroupLayout.h"
#include "Lark/Setup/Screens/Groups/GroupManagementGroupTeamHeader.h"
#include "Lark/Setup/Screens/Groups/GroupManagementPlayerElement.h"

namespace Lark::Setup {

// The card of a group of the current round, with its teams and places: UI/Setup/Groups/Card. A swipe reveals the button
// that deletes the group.
class GroupManagementGroupElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group,
        Game::GroupPlacementData const& selection, std::function<void()> onGroupNameEditStarted);

private:
    void ShowPlaces(Game::GameEventPtr const& game, Game::EventRound const& round, Game::RoundGroup const& group,
        Game::GroupPlacementData const& selection);
    void OnClick_StartHole();
    void OnClick_Teetime();
    void OnClick_RemoveGroup();

    Handle<Stage::Label> _groupName;
    Handle<Stage::Label> _startHole;
    Handle<Stage::Label> _teeTime;
    Handle<Stage::Node> _teeTimeButton;
    Handle<Stage::Node> _places;
    Handle<Controls::ListElementSidewaysSwipeComponent> _swipe;
    Handle<GroupManagementPlayerElement> _playerTemplate;
    Handle<GroupManagementGroupTeamHeader> _teamHeaderTemplate;

    std::vector<Handle<GroupManagementPlayerElement>> _players; // These stay with the card; spare ones are hidden.
    std::vector<Handle<GroupManagementGroupTeamHeader>> _teamHeaders;
    GroupLayout::GroupKey _group;
    std::function<void()> _onGroupNameEditStarted;
};

}
