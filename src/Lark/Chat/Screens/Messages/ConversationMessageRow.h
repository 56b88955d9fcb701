#pragma once

#include <functional>

#include "Core/Event.h"
#include "Lark/Chat/Model/Conversation.h"
#include "Stage/Component.h"

namespace Lark::Media {

class UserAvatar;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Chat {

class ConversationMediaComponent;

// A message. Those of one sender that follow each other closely form a group: the first has the name, the last the
// time and the avatar.
class ConversationMessageRow final : public Stage::Component {
public:
    static constexpr int HideDateIntervalInSeconds = 300;

    static MemberTable const& Members();

    struct Neighbours {
        MessagePtr Older; // Null for none.
        MessagePtr Newer;
    };
    void SetData(Conversation const& conversation, MessagePtr const& message, Neighbours const& neighbours);
    MessagePtr const& GetMessage() const { return _message; }
    void SetSelect(bool isSelected);

    std::function<void(ConversationMessageRow&)> OnLongPress; // Only for a message that something can be done with.

protected:
    void OnCreate() override;

private:
    void SetNote(bool endsGroup);
    void SetQuote(MessagePtr const& quoted);

    Handle<Stage::Label> _body;
    // The row of a system message has none of these, and one's own has no name and no avatar.
    Handle<Stage::Label> _name;
    Handle<Stage::Label> _note;
    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Node> _avatarColumn;
    Handle<ConversationMediaComponent> _media;
    Handle<Stage::Node> _selectIndicator;
    Handle<Stage::Node> _quote;
    Handle<Stage::Label> _quotedName;
    Handle<Stage::Label> _quotedText;
    Handle<ConversationMediaComponent> _quotedMedia;

    MessagePtr _message;
    Subscription _longPresses;
};

}
