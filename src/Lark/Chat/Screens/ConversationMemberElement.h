#pragma once

#include <functional>

#include "Lark/Chat/Model/Conversation.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Chat {

class ConversationIcon;

// A conversation to choose, by its picture and title (template UI/Chat/ChoiceRow).
class ConversationMemberElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetData(ConversationPtr conversation, std::function<void(ConversationPtr const&)> action = {});

private:
    void OnClick_Choose();

    Handle<ConversationIcon> _icon;
    Handle<Stage::Label> _name;
    ConversationPtr _conversation;
    std::function<void(ConversationPtr const&)> _action;
};

}
