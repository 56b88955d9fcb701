#pragma once

#include <functional>
#include <vector>

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

// A place of the strip: a player with a button that removes them, or the place's number.
class GroupPlayerElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::PlayerPtr const& player, std::function<void()> onRemove); // Without it the player must stay.
    void SetupEmpty(int order, Stage::Color const& frameColor);

private:
    void Show(Game::PlayerPtr const& player, std::function<void()> onRemove);
    void OnClick_RemovePlayer();

    Handle<Stage::Label> _playerName;
    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Box> _emptySlotIndicator;
    Handle<Stage::Node> _favoriteIndicator;
    Handle<Stage::Node> _removeButton;
    std::function<void()> _onRemove;
};

// The places of a group side by side, above the list of people who can fill them.
class GroupPlayersContainer final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::GameEventPtr const& game, Game::EventRound const& round, Game::RoundGroup const& group);

private:
    std::vector<Handle<GroupPlayerElement>> _playerElements;
};

}
