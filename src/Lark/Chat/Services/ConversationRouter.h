#pragma once

#include <string>

namespace Lark::Chat {

// Opens the screens of conversations. Clearing the history keeps single conversations from piling up behind the list.
class ConversationRouter {
public:
    void Conversations(bool clearHistory = false, bool gameBottomBar = false) const;
    void Conversation(std::string const& id, bool clearHistory = false) const;
    void ConversationSettings(std::string const& id) const;
    // Without an id, these two are about the group that is being made.
    void ConversationMembers(std::string const& id) const;
    void ConversationAddMember(std::string const& id) const;
    void ConversationMedia(std::string const& id) const;
    void ConversationGroupSettings() const;

    // True when the list of conversations is the newest entry now.
    bool ClearConversationHistory() const;
};

}
