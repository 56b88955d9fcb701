#pragma once

#include <string>
#include <vector>

#include "Lark/Game/Model/SuperGameEvent.h"
#include "Lark/RedVsBlue/Screens/Teams/RvBPlayerElement.h"
#include "Stage/Component.h"

namespace Lark::Stage {
class InputField;
enum class EndEditReason;
}

namespace Lark::RedVsBlue {

class RvBTeamPlayers;

// One side on the page of the sides: its name, which an editor changes in place, over its players.
class RvBSideColumn final : public Stage::Component {
public:
    static MemberTable const& Members();

    // Leaves a name that is being typed.
    void Setup(Game::SuperGameEvent const& event, Game::SuperTeamPtr side, std::string defaultName, bool canEdit,
        RvBPlayerElement::OnSelect onSelect);
    int64_t SideId() const { return _side->Id; }
    RvBTeamPlayers& List() const { return *_list; }

    void Add(Game::PlayerPtr const& player); // At the top.
    void Remove(int64_t userId);
    void EndEditing();

private:
    void OnCreate() override;
    void OnTyping(bool isTyping);
    void OnNameChanged(std::string text, Stage::EndEditReason reason);
    void ShowName();

    Handle<Stage::InputField> _name;
    Handle<Stage::Node> _penIcon;
    Handle<RvBTeamPlayers> _list;

    Game::SuperTeamPtr _side;
    std::string _defaultName;
    std::vector<Game::PlayerPtr> _players;
    RvBPlayerElement::OnSelect _onSelect;
};

}
