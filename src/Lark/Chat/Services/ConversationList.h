#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Core/Event.h"
#include "Lark/Base/AnswerGuard.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Chat/Model/Conversation.h"

namespace Lark::Chat {

// One golfer's conversations in the server's order; those added later go last.
class ConversationList {
public:
    using Items = std::vector<ConversationPtr>;

    Event<Items const&> OnUpdated;

    AnswerGuard Guard; // For who fetches all of them.
    int64_t ViewerId = 0; // Whose they are; 0 while nobody is signed in.

    Items const& All() const { return *_items; }
    ConversationPtr Find(std::string const& id) const;
    int64_t TotalUnreadCount() const;

    void Set(Items items);
    // Removes a deleted conversation, and ignores one that the viewer isn't in.
    void AddOrModify(ConversationPtr const& conversation);

private:
    PerUser<Items> _items;
};

}
