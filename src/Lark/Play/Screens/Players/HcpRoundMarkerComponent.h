#pragma once

#include "Core/Event.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"

#include <string>

namespace Lark::Controls {
class InputFieldWrapper;
}

namespace Lark::Stage {
class Button;
}

namespace Lark::Play {

// Asks who attests the scores of a handicap round: one of the group, or somebody whose name is typed. The template is
// UI/Play/Players/Marker.
class HcpRoundMarkerComponent final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::GameEvent const& game, Game::RoundGroupPtr const& group, int minimumNameLength);
    void Clear();

    Event<std::string const&, std::string const&> Accepted; // The first and the last name.
    Event<> Declined;

private:
    void OnCreate() override;
    void SelectPlayer(Game::PlayerPtr const& player);
    void OnMarkerNameChanged(std::string value);
    void UpdateUI();
    void OnClick_Accept();
    void OnClick_Decline() { Declined(); }

    Handle<Controls::InputFieldWrapper> _firstName;
    Handle<Controls::InputFieldWrapper> _lastName;
    Handle<Stage::Button> _accept;
    Handle<Stage::Node> _divider;
    Handle<Stage::Node> _playerHolder;
    Handle<Stage::Node> _playerElement;
    Game::PlayerPtr _selectedPlayer;
    int _minimumNameLength = 1;
};

}
