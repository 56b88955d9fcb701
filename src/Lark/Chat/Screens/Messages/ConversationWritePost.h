#pragma once

#include <string>
#include <vector>

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Chat/Model/Conversation.h"
#include "Lark/Controls/Input/UnsentText.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Stage {

class InputField;
class Label;
enum class EndEditReason;

}

namespace Lark::Chat {

enum class MessageAction { NewPost = 0, EditPost = 1, ReplyPost = 2 };

// The bar in which the golfer writes, answers or changes a message of the active conversation.
class ConversationWritePost final : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetAction(MessageAction action, MessagePtr const& selectedMessage); // Brings up the keyboard.
    // For the conversation that has been opened. What wasn't sent there is back in the line, or in the preview.
    void Reset(std::string const& conversationId);
    void KeepText();
    void DropArrived(std::vector<MessagePtr> const& messages); // Of what is in the line because its answer got lost.

    Event<> OnSent; // A new message, not an edit.

protected:
    void OnCreate() override;

private:
    void WriteNew();
    void SetTarget(MessageAction action, MessagePtr const& selectedMessage);
    Task<> BringBackMedia();
    MessagePtr CreateMessage(std::string const& text) const;
    Task<> Send(std::string text);
    Task<> LockSubmitButton(); // So that a double tap sends one message.
    void AnimateSubmitButton();
    void ToggleButtons();

    void HandleOnEndEdit(std::string text, Stage::EndEditReason reason);
    void OnClick_SendMessage();
    void OnClick_RemoveTarget();
    Task<> OnClick_OpenMediaUploadView();

    Handle<Stage::InputField> _inputField;
    Handle<Stage::Node> _mediaButton;
    Handle<Stage::Node> _submitButton;
    Handle<Stage::Label> _targetText;
    int _submitButtonLockDurationInMs = 250;

    std::string _conversationId;
    Controls::UnsentText _unsent; // Closed during an edit, whose text isn't new.
    MessageAction _action = MessageAction::NewPost;
    MessagePtr _selectedMessage; // Null for a new post.
    Stage::LatestLoad _sending{this, Stage::LatestLoad::Until::Released}; // Also while the settings are open, say.
    Stage::LatestLoad _lock{this};
    Stage::LatestLoad _mediaLoad{this};
};

}
