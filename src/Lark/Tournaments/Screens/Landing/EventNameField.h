#pragma once

#include <memory>
#include <string>

#include "Stage/Component.h"

namespace Lark::Game {
class EventBase;
}

namespace Lark::Stage {
class InputField;
enum class EndEditReason;
}

namespace Lark::Tournaments {

// An event's name as a headline, which an editor changes in place.
class EventNameField final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(std::shared_ptr<Game::EventBase> event, bool canEdit); // Leaves what is being typed.

private:
    void OnEditEnd(std::string text, Stage::EndEditReason reason);
    void OnClick_EditName();
    void OnCreate() override;

    Handle<Stage::InputField> _nameInputField;
    Handle<Stage::Node> _editIcon;

    std::shared_ptr<Game::EventBase> _event;
};

}
