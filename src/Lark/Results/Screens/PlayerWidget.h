#pragma once

#include "Lark/Controls/Layout/IWidget.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"

namespace Lark::Media {

class UserAvatar;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Results {

class PlayerAvatarsComponent;

// Whose scores are being edited: a player, whose tee can be changed, or a team. See UI/Results/PlayerWidget.
class PlayerWidget final : public Stage::Component, public Controls::IWidget {
public:
    static MemberTable const& Members();

    // For the current game. `playerId` is that of a team unless `isPlayer`.
    void UpdateWidget(Game::GameEvent const& game, Game::EventRound const& round, Game::RoundGroup const& group,
        int64_t playerId, bool isPlayer);
    void RotateArrow(float degrees, float seconds);
    void Reset() override;
    void OnClick_ChangeTeebox();

private:
    Handle<Stage::Node> _buttonArrow;
    Handle<Stage::Node> _playerMode;
    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Label> _name;
    Handle<Stage::Label> _hcp;
    Handle<Stage::Label> _teebox;
    Handle<Stage::Node> _teamMode;
    Handle<Stage::Label> _teamName;
    Handle<Stage::Label> _teamMembers;
    Handle<PlayerAvatarsComponent> _teamAvatars;
    int64_t _groupId = 0;
    int64_t _playerId = 0;
};

}
