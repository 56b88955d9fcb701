#pragma once

#include <functional>
#include <optional>
#include <string>

#include "Lark/Game/Model/Team.h"
#include "Lark/GameSession/Model/LocalGame.h"
#include "Stage/Component.h"
#include "Stage/Drawing/Box.h"

namespace Lark::Stage {
class Button;
class InputField;
class Label;
}

namespace Lark::Tournaments {

// "TEAM HCP 7", or "TEAM HCP -" without a team.
std::string TeamHandicapText(Game::TeamPtr const& team);

// The name of a team of the current game above its places, and its handicap: UI/Tournaments/Teams/Header.
class TeamHeader final : public Stage::Component {
public:
    struct Options {
        std::string DefaultName; // Without a team, and in place of a blank name.
        Stage::Color Color;
        bool ShowsHandicap = false;
        std::function<void(bool)> OnTyping; // With it the team can be renamed.
        std::function<void()> OnAdjustHandicaps; // With it the handicap can be tapped.
    };

    static MemberTable const& Members();

    void Setup(Game::TeamPtr const& team, Options options);

private:
    void ShowName(Game::TeamPtr const& team);
    void OnClick_Rename();
    void OnNameChanged(std::string value);
    void OnClick_AdjustHandicaps() { _options.OnAdjustHandicaps(); }

    Handle<Stage::Button> _nameButton;
    Handle<Stage::Label> _name;
    Handle<Stage::Label> _editIcon;
    Handle<Stage::InputField> _nameField; // Takes the button's place while the name is typed.
    Handle<Stage::Button> _teamHcpAdjustButton;
    Handle<Stage::Label> _hcp;
    Handle<Stage::Node> _adjustIcon;

    Game::TeamPtr _team;
    std::optional<GameSession::FormerIds> _idsBeforeTyping;
    Options _options;
};

}
