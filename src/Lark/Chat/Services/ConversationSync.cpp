/*
 * Feeds the conversation list and the open conversation from fetches and server events. A valid
 * session sets the viewer's id, then Listen subscribes to that user's events and fetches the list,
 * while TakeMember and TakeMessage apply single changes. A fetch notes the user before it waits
 * and leaves the shared state alone if that user has gone by the time the answer comes. _stream
 * holds one user's listeners and is cleared at log-out; _subscriptions stay for the next sign-in.
 */
#include "Lark/Chat/Services/ConversationSync.h"

#include <algorithm>

#include "Core/TaskUtils.h"
#include "Device/Clock.h"
#include "Lark/Api/Session.h"
#include "Lark/ServerEvents/EventService.h"
#include "Lark/ServerEvents/Message.h"
#include "Lark/Shell/FocusManager.h"

namespace Lark::Chat {

ConversationSync::ConversationSync(Api::ISession& session, ServerEvents::EventService& events,
    Shell::FocusManager& focusManager, ConversationAPI& api, ConversationList& list, ActiveConversation& active)
    : _events(events), _api(api), _list(list), _active(active)
{
    _subscriptions += focusManager.OnFocus.Add([this](bool hasFocus) { OnFocusChanged(hasFocus); });
    _subscriptions += session.OnAuthenticated.Add([this](Api::SessionData const& data) { OnAuthenticated(data); });
    _subscriptions += session.AddLogOutRequested([this] {
        _stream.Clear();
        return Task<>::Completed();
    });
    // The session may have been authenticated before the handler above was added, and then no
    // event tells of it.
    OnAuthenticated(session.Data());
}

void ConversationSync::OnAuthenticated(Api::SessionData const& session)
{
    if (!session.IsValid())
        return;
    // Old listeners go first, or a second sign-in would handle each event twice. ViewerId must be
    // set before Listen, which builds the endpoint from it.
    _stream.Clear();
    _list.ViewerId = session.UserId;
    Listen();
}

void ConversationSync::OnUserGone()
{
    _stream.Clear();
    _list.ViewerId = 0;
    _active.Set(nullptr, /*forceRefresh=*/false);
    _list.OnUpdated(_list.All());
}

void ConversationSync::OnFocusChanged(bool hasFocus)
{
    constexpr double ShortAbsence = 45;
    auto const now = Device::Clock::Get().Uptime();
    if (!hasFocus) {
        _focusLostAt = now;
        return;
    }
    // Both notes are taken out before any return, so nothing from this absence is counted again
    // after the next one.
    auto const lostAt = std::exchange(_focusLostAt, std::nullopt);
    auto const unseen = std::exchange(_comeInBackground, nullptr);
    if (_active.Is(""))
        return;
    // After 60 seconds away the conversation is fetched again; after 20, only a message that came
    // meanwhile is marked as seen. Focus without a recorded loss counts as a long absence.
    if (!lostAt || now - *lostAt > ShortAbsence) // Something may have been missed.
        TaskUtils::Forget(Open(_active.Get()->Id, /*forceRefresh=*/true));
    else if (unseen && _active.Is(unseen->ConversationId))
        TaskUtils::Forget(_api.MarkLastSeen(unseen));
}

// ---- Live events

void ConversationSync::Listen()
{
    auto const endpoint = "sse/user/" + std::to_string(_list.ViewerId);
    // Both types carry a whole conversation, so they share a handler; data that can't be read is
    // dropped.
    for (auto const type : {"conversation", "conversationMemberAdded"}) {
        _stream += _events.AddEventListener(endpoint, type, [this](ServerEvents::Message const& event) {
            if (auto const conversation = event.TryGetData<Conversation>())
                _active.AddOrModify(conversation);
        });
    }
    _stream += _events.AddEventListener(endpoint, "conversationMember",
        [this](ServerEvents::Message const& event) { TakeMember(event.TryGetData<ConversationMember>()); });
    _stream += _events.AddEventListener(endpoint, "conversationMessage",
        [this](ServerEvents::Message const& event) { TakeMessage(event.TryGetData<Message>()); });
    // Started after the listeners are added, and without waiting for the connection. Once that
    // opens, the list is fetched again, for events in between may have reached nobody.
    TaskUtils::Forget(FetchAll());
    _stream += _events.AddConnectionOpenedListener(endpoint, [this](bool isRetry) {
        if (isRetry)
            return;
        _hasGap = true;
        TaskUtils::Forget(FetchAll());
    });
}

void ConversationSync::TakeMessage(MessagePtr const& message)
{
    if (!message)
        return;
    // With LastSeenSeq at 12, a change to message 12 marks nothing, but message 13 does. In the
    // background it is only noted, and a later one replaces it.
    if (_active.Is(message->ConversationId) && message->Seq > _active.Get()->Viewer.LastSeenSeq) {
        if (_focusLostAt)
            _comeInBackground = message;
        else
            TaskUtils::Forget(_api.MarkLastSeen(message));
    }
    _active.AddOrModifyMessage(message);
    if (!_list.Find(message->ConversationId))
        TaskUtils::Forget(Fetch(message->ConversationId));
}

void ConversationSync::TakeMember(ConversationMemberPtr const& member)
{
    if (!member)
        return;
    bool const isViewer = member->Id == _list.ViewerId;
    // Comes before the lookup, so the conversation closes even if the list doesn't have it.
    if (isViewer && member->IsDeleted && _active.Is(member->ConversationId))
        _active.Set(nullptr, /*forceRefresh=*/false);
    auto const conversation = _list.Find(member->ConversationId);
    if (!conversation)
        return;
    _active.AddOrModifyMember(conversation, member);
    if (!isViewer)
        return;
    // Starts from a copy, so what the event doesn't carry, such as LastSeenSeq, is kept.
    auto viewer = conversation->Viewer;
    viewer.ConversationId = member->ConversationId;
    viewer.IsAdmin = member->IsAdmin;
    viewer.IsConversationMuted = member->IsConversationMuted;
    _active.SetViewer(conversation->Id, viewer);
}

// ---- Fetching

Task<Result<ConversationList::Items>> ConversationSync::FetchAll()
{
    auto const user = _user.Hold();
    auto conversations = co_await _list.Guard.Fetch([this] { return _api.GetConversations(); });
    if (conversations.HasError() || !user.IsCurrent())
        co_return conversations;
    auto& items = conversations.Value();
    std::erase(items, nullptr);
    // More may have been said than came here, or something edited or deleted, while there was no network for instance.
    ConversationPtr missed;
    // Reset only past the error check: a failed fetch leaves the gap for the next one.
    bool const hasGap = std::exchange(_hasGap, false);
    auto const active = std::ranges::find(items, _active.Get()->Id, &Conversation::Id);
    if (active != items.end()) {
        auto const messages = _active.Messages.Get();
        // If the server's last number is 40 and ours 38, the open conversation is refreshed below.
        // If both are 38, with no gap and no failed messages, the open object takes the fetched
        // one's place, so that the list and the screen share it.
        if (hasGap || (*active)->LastSeq() > _active.Get()->LastSeq() || (messages && messages->HasError()))
            missed = *active;
        else
            *active = _active.Get();
    }
    _list.Set(items);
    // An open conversation that is no longer listed is closed. One without an id, such as a group
    // being created, is left alone, since the server can't list it yet.
    if (missed)
        _active.Set(missed, /*forceRefresh=*/true);
    else if (!_active.Is("") && !_list.Find(_active.Get()->Id))
        _active.Set(nullptr, /*forceRefresh=*/false);
    co_return conversations;
}

Task<Result<ConversationPtr>> ConversationSync::Fetch(std::string id)
{
    auto const user = _user.Hold();
    auto const conversation = co_await _api.GetConversation(id);
    if (user.IsCurrent())
        _list.AddOrModify(conversation.Value());
    co_return conversation;
}

Task<Result<ConversationPtr>> ConversationSync::Open(std::string id, bool forceRefresh)
{
    auto const user = _user.Hold();
    auto const opening = ++_openings;
    auto const timesClosed = _active.TimesClosed();
    auto const conversation = co_await Fetch(id);
    // If A is opened as 1 and B as 2, a late answer for A finds 2 and doesn't replace B. Nor does
    // an answer reopen what was closed during the wait. Fetch has still put it in the list, and
    // the caller still gets it.
    bool const isWanted = opening == _openings && timesClosed == _active.TimesClosed();
    if (!conversation.HasError() && user.IsCurrent() && isWanted)
        _active.Set(conversation.Value(), forceRefresh);
    co_return conversation;
}

}
