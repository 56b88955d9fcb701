#pragma once

#include <functional>

#include "Core/Handle.h"
#include "Lark/Chat/Model/Conversation.h"

namespace Lark::Controls {
class BottomMenuOverlay;
}

namespace Lark::Chat {

class ConversationWritePost;

// What can be done with a message: reply, copy or share, and with one's own edit and delete.
namespace ConversationMessageEditMenu {

Controls::BottomMenuOverlay* Open(
    MessagePtr const& message, Handle<ConversationWritePost> const& writeBar, std::function<void()> onMenuClosed);

}

}
