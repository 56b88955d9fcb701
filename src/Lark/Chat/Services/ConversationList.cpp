#include "Lark/Chat/Services/ConversationList.h"

#include <algorithm>

namespace Lark::Chat {

namespace {

// The answer may be older than what has been said and read meanwhile.
void KeepNewer(Conversation& fetched, Conversation const& known)
{
    auto const& former = known.LastMessage;
    auto& latest = fetched.LastMessage;
    if (former && latest && std::pair(former->Seq, former->CreatedAt) > std::pair(latest->Seq, latest->CreatedAt))
        latest = former;
    fetched.Viewer.LastSeenSeq = std::max(fetched.Viewer.LastSeenSeq, known.Viewer.LastSeenSeq);
}

}

ConversationPtr ConversationList::Find(std::string const& id) const
{
    auto const found = std::ranges::find(*_items, id, &Conversation::Id);
    return found == _items->end() ? nullptr : *found;
}

int64_t ConversationList::TotalUnreadCount() const
{
    int64_t count = 0;
    for (auto const& conversation : *_items)
        count += conversation->Viewer.IsConversationMuted ? 0 : conversation->UnreadCount();
    return count;
}

void ConversationList::Set(Items items)
{
    for (auto const& item : items) {
        if (auto const known = Find(item->Id))
            KeepNewer(*item, *known);
    }
    *_items = std::move(items);
    OnUpdated(*_items);
}

void ConversationList::AddOrModify(ConversationPtr const& conversation)
{
    if (!conversation)
        return;
    auto const listed = std::ranges::find(*_items, conversation->Id, &Conversation::Id);
    if (conversation->IsDeleted) {
        if (listed == _items->end())
            return;
        _items->erase(listed);
        Guard.OnChanged();
    } else if (conversation->Viewer.Id != ViewerId) {
        return; // Meant for somebody who was signed in before.
    } else if (listed != _items->end()) {
        KeepNewer(*conversation, **listed);
        *listed = conversation;
    } else {
        auto const& members = conversation->MemberRefs;
        if (!members.empty() && std::ranges::find(members, ViewerId, &ConversationMemberRef::Id) == members.end())
            return;
        _items->push_back(conversation);
        Guard.OnChanged();
    }
    OnUpdated(*_items);
}

}
