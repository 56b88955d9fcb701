#pragma once

#include <optional>
#include <string>

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/GameSession/Model/LocalGame.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

// The editable name of a team or match, above its places: UI/Setup/Groups/TeamHeader.
class GroupManagementGroupTeamHeader final : public Stage::Component {
public:
    static MemberTable const& Members();

    // The team may be null.
    void Setup(Game::GameEventPtr const& game, Game::TeamPtr const& team, bool showTeamHandicap, bool isMatchPlay);

    Stage::ControlEvent<> OnEditStarted;

private:
    void ShowName(Game::TeamPtr const& team);
    void OnClick_Modify() { _name->Select(); }
    void OnBeginEdit() { OnEditStarted(); }
    void OnNameChanged(std::string value);
    std::string DefaultName() const;

    Handle<Stage::InputField> _name;
    Handle<Stage::Label> _hcp;
    Handle<Stage::Node> _modifyIcon;

    Game::GameEventPtr _game;
    std::optional<GameSession::FormerIds> _ids; // As of the setup.
    Game::TeamPtr _team;
    bool _isMatchPlay = false;
};

}
