#pragma once

#include <string>

#include "Lark/Game/Model/Team.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

// The editable name of a team or match, above its places: UI/Setup/Groups/TeamHeader.
class GroupManagementGroupTeamHeader final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::TeamPtr const& team, bool showTeamHandicap, bool isMatchPlay); // The team may be null.

    Stage::ControlEvent<> OnEditStarted;

private:
    void ShowName();
    void OnClick_Modify() { _name->Select(); }
    void OnBeginEdit() { OnEditStarted(); }
    void OnNameChanged(std::string value);
    std::string DefaultName() const;

    Handle<Stage::InputField> _name;
    Handle<Stage::Label> _hcp;
    Handle<Stage::Node> _modifyIcon;

    Game::TeamPtr _team;
    bool _isMatchPlay = false;
};

}
