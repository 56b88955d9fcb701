#pragma once

#include <functional>

#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/GameSession/Screens/GameViewTopBar.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Setup/Screens/Groups/GroupHighlight.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

// A group to choose. The chosen one shows its players in full.
class SelectGroupElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::GameEventPtr const& game, Game::RoundGroupPtr const& group, bool isSelected,
        std::function<void(Game::RoundGroupPtr const&)> onClick, bool allowGroupEdit);

private:
    void OnClick_Element() { _onClick(_group); }
    void OnClick_EditPlayersButton();

    Handle<Stage::Box> _backgroundImage;
    Handle<GroupHighlight> _highlight;
    Handle<Stage::Label> _groupName;
    Handle<Stage::Label> _groupPlayers;
    Handle<Stage::Node> _bottomHolder;
    std::vector<Handle<Media::UserAvatar>> _avatars;
    Handle<Stage::Node> _editPlayersButton;

    Game::RoundGroupPtr _group;
    std::function<void(Game::RoundGroupPtr const&)> _onClick;
};

// Lists the groups of a round that have players: UI/Setup/Groups/Picker. A tap makes one the current group; the screen
// says what its button then does.
class SelectGroupBase final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Initialize(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group,
        std::function<void(Game::RoundGroupPtr const&)> onClickDone, bool allowGroupEdit);
    void UpdateView(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group);
    void Cleanup() { _list->ShowLoading(); }

private:
    void OnLateUpdate() override;
    void OnJoinButtonClicked();

    Handle<GameSession::GameViewTopBar> _gameViewTopBar;
    Handle<Controls::ItemList> _list;
    Handle<Stage::Node> _description;
    Handle<SelectGroupElement> _groupElementTemplate;
    Handle<Stage::Button> _joinButton;
    Handle<Stage::Node> _bottomShadow; // There is more to scroll to.

    std::function<void(Game::RoundGroupPtr const&)> _onClickDone;
    bool _allowGroupEdit = false;
};

}
