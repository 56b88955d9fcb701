#pragma once

#include <optional>

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Setup/Model/GroupLayout.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

// One place of a group: UI/Setup/Groups/Slot. It publishes its taps on the hub as a GroupPlacementData, and follows the
// selection that is published there.
class GroupManagementPlayerElement final : public Stage::Component {
public:
    enum class State { Empty = 0, Populated = 1, ReadyForSwap = 2, ReadyForMove = 3, SelectPlayerInfo = 4 };

    static MemberTable const& Members();

    // `useHcpIndex` shows the handicap index in place of the playing handicap.
    void Setup(Game::GameEvent const& game, Game::TeamPtr const& team, Game::RoundGroup const& group,
        GroupLayout::Slot const& slot, Game::GroupPlacementData const& selection, bool useHcpIndex);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void SetPlayerData(
        Game::GameEvent const& game, Game::RoundGroup const& group, Game::PlayerRef const& entry, bool useHcpIndex);
    State GetState(Game::GroupPlacementData const& selection) const;
    void SetState(Game::GroupPlacementData const& selection);
    void OnClick_SelectPlayer();

    Handle<Stage::Box> _background;
    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Label> _name;
    Handle<Stage::Label> _pHcp;
    Handle<Stage::Label> _teeboxName;
    Handle<Stage::Box> _matchPlayTeamIndicator;
    Handle<Stage::Node> _swapIcon;
    Handle<Stage::Node> _playerDataElement;
    Handle<Stage::Node> _freeElement;
    Handle<Stage::Label> _freeIcon;
    Handle<Stage::Label> _freeText;

    Game::GroupPlacementData _place;
    GroupLayout::GroupKey _group;
    State _state = State::Empty;
    bool _selected = false;
    bool _required = false;
    std::optional<Stage::Color> _matchPlayColor;
};

}
