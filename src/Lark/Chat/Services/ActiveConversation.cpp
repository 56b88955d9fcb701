#include "Lark/Chat/Services/ActiveConversation.h"

#include <algorithm>

#include "Core/TaskUtils.h"

namespace Lark::Chat {

namespace {

template<typename Id>
auto HasId(Id const& id)
{
    return [&id](auto const& item) { return item && item->Id == id; };
}

// Without a search for a message that is newer than all others, as most are. A photo or video may be known under the
// number that it had before its upload.
MessagePtr FindKnown(MessagePager const& pager, Message const& message)
{
    auto const& messages = pager.Data();
    if (!message.HasMedia() && !messages.empty() && messages.front() && messages.front()->Seq < message.Seq
        && messages.front()->CreatedAt <= message.CreatedAt)
        return nullptr;
    auto const found = std::ranges::find_if(messages, HasId(message.Id));
    return found == messages.end() ? nullptr : *found;
}

// A reply holds a copy of what it answers, which must not outlive an edit or a deletion.
void UpdateQuotes(MessagePager const& pager, MessagePtr const& message)
{
    for (auto const& other : pager.Data()) {
        if (other && other->IsReplyTo && other->IsReplyTo->Id == message->Id)
            other->IsReplyTo = message;
    }
}

// By the time when it was written, newest first. What is older than all that was fetched comes with its own page.
void Place(MessagePager& pager, MessagePtr const& message)
{
    if (auto const known = message->Id.empty() ? nullptr : FindKnown(pager, *message)) {
        if (!message->HasMedia() || message->Seq == known->Seq)
            pager.TryReplaceItem(message, HasId(message->Id));
        if (!message->HasMedia() || message->Seq <= known->Seq)
            return;
        pager.RemoveItem(known); // Others have overtaken it during its upload.
    }
    auto const isOlder = [&message](MessagePtr const& other) {
        return other && std::pair(other->CreatedAt, other->Seq) < std::pair(message->CreatedAt, message->Seq);
    };
    if (message->Id.empty() || message->CreatedAt.IsDefault() || pager.Data().empty())
        pager.AddItem(message);
    else if (!pager.HasNext() || std::ranges::any_of(pager.Data(), isOlder))
        pager.InsertByPredicateOrLast(message, isOlder);
}

}

void ActiveConversation::Set(ConversationPtr conversation, bool forceRefresh)
{
    if (!conversation || conversation->IsDeleted) {
        _conversation = Conversation::Empty();
        ++_timesClosed;
        Messages.Set(nullptr);
        Media.Set(nullptr);
        Members.Set(nullptr);
        OnUpdated(ConversationPtr(_conversation));
        return;
    }
    forceRefresh |= !Is(conversation->Id);
    _conversation = conversation;
    if (forceRefresh || !Messages.Get()) {
        Messages.Set(_api.GetMessagePager(conversation->Id));
        Messages.Get()->Guard = &_guard;
        TaskUtils::Forget(Messages.Get()->Next());
    }
    if (forceRefresh || !Media.Get())
        Media.Set(_api.GetMediaPager(conversation->Id)); // Fetched by who shows them.
    if (forceRefresh || !Members.Get()) {
        Members.Set(_api.GetMembersPager(conversation->Id));
        TaskUtils::Forget(Members.Get()->Next());
    }
    OnUpdated(conversation);
    // The server learns it from the request for the messages.
    if (conversation->Viewer.LastSeenSeq < conversation->LastSeq()) {
        conversation->Viewer.LastSeenSeq = conversation->LastSeq();
        _list.OnUpdated(_list.All());
    }
}

void ActiveConversation::AddOrModify(ConversationPtr const& conversation)
{
    if (Is(conversation->Id))
        Set(conversation, /*forceRefresh=*/false);
    _list.AddOrModify(conversation);
}

void ActiveConversation::Change(std::string const& id, std::function<bool(Conversation&)> const& change)
{
    auto const active = Is(id) ? _conversation : nullptr;
    auto const listed = _list.Find(id);
    bool const isListChanged = listed && change(*listed);
    if (active && (active == listed ? isListChanged : change(*active)))
        OnUpdated(active);
    if (isListChanged)
        _list.OnUpdated(_list.All());
}

void ActiveConversation::SetViewer(std::string const& id, ConversationViewer const& viewer)
{
    Change(id, [&viewer](Conversation& conversation) {
        bool const isOther = !conversation.Viewer.IsSame(viewer);
        if (isOther)
            conversation.Viewer = viewer;
        return isOther;
    });
}

void ActiveConversation::AddOrModifyMessage(MessagePtr const& message)
{
    if (!message || message->ConversationId.empty())
        return;
    Change(message->ConversationId, [&message](Conversation& conversation) {
        auto& last = conversation.LastMessage;
        if (last && (last->Seq > message->Seq || (last->Seq == message->Seq && last->IsSame(*message))))
            return false;
        last = message;
        return true;
    });
    if (!Is(message->ConversationId) || !Messages.Get())
        return;

    auto const conversation = _conversation; // A listener may close it.
    auto const known = FindKnown(*Messages.Get(), *message);
    // The user's own changes come twice: from here and from the server.
    bool const isNews = !known || (message->IsDeleted && !known->IsDeleted);
    bool const isChange = message->IsEdited || message->IsDeleted;
    bool const comesByItself = isChange && !known && Messages.Get()->IsFetching();
    if (comesByItself)
        _guard.OnChanged();
    if (isChange)
        UpdateQuotes(*Messages.Get(), message);
    if (!message->IsDeleted && !comesByItself) {
        Place(*Messages.Get(), message);
    } else if (known) {
        known->IsDeleted = true;
        Messages.Update();
    }
    if (message->HasMedia() && Media.Get()) {
        if (message->IsDeleted)
            Media.Get()->RemoveAll(HasId(message->Id));
        else
            Place(*Media.Get(), message);
        if (isNews)
            conversation->MediaCount = std::max(conversation->MediaCount + (message->IsDeleted ? -1 : 1), 0);
    }
    if (auto viewer = conversation->Viewer; viewer.LastSeenSeq < message->Seq) {
        viewer.LastSeenSeq = message->Seq;
        SetViewer(conversation->Id, viewer);
    }
}

void ActiveConversation::RemoveMessage(std::string const& id)
{
    if (Messages.Get())
        Messages.Get()->RemoveAll(HasId(id));
}

void ActiveConversation::AddOrModifyMember(ConversationPtr const& conversation, ConversationMemberPtr const& member)
{
    if (!member)
        return;
    if (member->IsDeleted && member->Id == _list.ViewerId) {
        conversation->IsDeleted = true;
        AddOrModify(conversation);
        return;
    }
    // They tell who was counted: the user's own changes come twice, from here and from the server.
    auto& references = conversation->MemberRefs;
    bool const isCounted = conversation->Id.empty() || !references.empty();
    auto const reference = std::ranges::find(references, member->Id, &ConversationMemberRef::Id);
    bool const isReferenced = reference != references.end();
    if (member->IsDeleted && (isReferenced || !isCounted)) {
        conversation->MemberCount = std::max(conversation->MemberCount - 1, 0);
        if (isReferenced)
            references.erase(reference);
    } else if (!member->IsDeleted && isCounted && !isReferenced) {
        ++conversation->MemberCount;
        references.push_back({.Id = member->Id});
    }
    if (!Is(conversation->Id))
        return;
    if (!Members.Get())
        Members.Set(std::make_unique<MemberPager>("", 0, 0)); // Of a new group: nothing to fetch.
    if (member->IsDeleted)
        Members.Get()->RemoveAll(HasId(member->Id));
    else if (isReferenced && Members.Get()->HasNext())
        Members.Get()->TryReplaceItem(member, HasId(member->Id)); // Or they come with their own page.
    else
        Members.Get()->AddOrReplaceItem(member, HasId(member->Id));
}

}
