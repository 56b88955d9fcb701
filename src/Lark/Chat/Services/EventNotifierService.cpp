/*
 * Turns new messages and additions to groups into notifications that open the conversation. Each
 * sign-in replaces the listeners in _stream; an event's record then goes to the ToToast overload
 * for its type, where nullopt means that nothing is shown. What passes is handed to
 * OnNewEventNotification. Both overloads compare with _userId, so it has to match the user whose
 * events are heard.
 */
#include "Lark/Chat/Services/EventNotifierService.h"

#include "Core/Log.h"
#include "Lark/Api/Session.h"
#include "Lark/Chat/Model/MessageFormatter.h"
#include "Lark/Chat/Services/ConversationManager.h"
#include "Lark/Chat/Services/ConversationMemberUtils.h"
#include "Lark/ServerEvents/EventService.h"
#include "Lark/ServerEvents/Message.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Chat {

using Texts::Outside;
using Texts::ScriptLocalization::Get;

namespace {

constexpr char SystemTitle[] = "Lark";

}

EventNotifierService::EventNotifierService(
    Api::ISession& session, ServerEvents::EventService& events, ConversationManager& manager)
    : _events(events), _manager(manager)
{
    OnAuthenticated(session.Data());
    _subscriptions += session.OnAuthenticated.Add([this](Api::SessionData const& data) { OnAuthenticated(data); });
    _subscriptions += session.AddLogOutRequested([this] {
        _stream.Clear();
        return Task<>::Completed();
    });
}

void EventNotifierService::OnAuthenticated(Api::SessionData const& session)
{
    // Comes before the validity check, so an invalid session also ends the previous user's
    // notifications.
    _stream.Clear();
    _userId = session.UserId;
    if (!session.IsValid())
        return;

    // The record's type picks the overload, so one lambda serves both events. Null means
    // unreadable data and is logged, whereas a record that deserves no toast passes silently.
    auto const announce = [this](auto const& record) {
        if (!record)
            Log::Error("EventNotifierService::HandleEvenServiceMessage: FAILED");
        else if (auto const notification = ToToast(record))
            OnNewEventNotification(*notification);
    };
    auto const endpoint = "sse/user/" + std::to_string(_userId);
    _stream += _events.AddEventListener(endpoint, "conversationMemberAdded",
        [announce](ServerEvents::Message const& event) { announce(event.TryGetData<Conversation>()); });
    _stream += _events.AddEventListener(endpoint, "conversationMessage",
        [announce](ServerEvents::Message const& event) { announce(event.TryGetData<Message>()); });
}

std::optional<EventNotification> EventNotifierService::ToToast(MessagePtr const& message) const
{
    auto const& id = message->ConversationId;
    // These tests come first and so hold for member additions too: a muted or open conversation
    // announces neither.
    if (message->IsDeleted || message->IsEdited || message->Sender.Id == _userId || _manager.IsActiveConversation(id)
        || _manager.IsMuted(id))
        return std::nullopt;

    auto const conversation = _manager.Find(id);
    // The capture copies the id, though it is a reference here, because the toast may be tapped
    // long after the message is gone.
    auto const open = [&manager = _manager, id] { manager.OpenConversation(id, /*clearRouteHistory=*/false); };
    // Handled ahead of the tests for the user's setting, system messages and blocked senders, so
    // none of them silences an addition.
    if (message->Type == MessageTypes::SystemMemberAdd) {
        auto const& added = message->TargetMember;
        if (added.Id == _userId)
            return std::nullopt; // The conversation itself has told them.
        auto text = Get("ConversationToastAddedToGroup", "{0} added to the group", Outside(added.FullName()));
        // The list may not have the conversation yet; then the text does without the group's name,
        // as in: Ann Lee added to the group.
        if (conversation)
            text += " \"" + Outside(conversation->Title) + "\"";
        return EventNotification{.SenderId = added.Id, .Title = SystemTitle, .Message = text, .OnOpen = open};
    }
    auto const user = Shell::SignedInUser();
    // Without a signed-in user there is no setting to ask, and the message isn't held back for it.
    bool const wantsNone = user && user->NotificationSettings.ConversationMessageReceived == 0;
    if (wantsNone || message->IsSystemMessage() || ConversationMemberUtils::IsBlocked(message->Sender.Id))
        return std::nullopt;

    // A conversation missing from the list counts as no group, which leaves the subtitle empty.
    bool const isGroup = conversation && conversation->Type == ConversationTypes::Group;
    return EventNotification{.SenderId = message->Sender.Id,
        .Title = Outside(message->Sender.FullName()),
        .Subtitle = isGroup ? Outside(conversation->Title) : "",
        .Message = MessageFormatter::Format(message.get(), {.IncludeType = true}),
        .OnOpen = open};
}

std::optional<EventNotification> EventNotifierService::ToToast(ConversationPtr const& conversation) const
{
    // Only a group seen through this user's own viewer record counts, so a new private
    // conversation stays silent until its first message.
    if (conversation->Id.empty() || conversation->Viewer.Id != _userId || conversation->IsDeleted
        || conversation->Type != ConversationTypes::Group)
        return std::nullopt;
    // Has no sender, unlike the toasts for messages, as the event names nobody who did the adding.
    return EventNotification{.Title = SystemTitle,
        .Message = Get("ConversationToastAddedToNewGroup", "You have been added to the group \"{0}\"",
            Outside(conversation->Title)),
        .OnOpen = [&manager = _manager, conversation] {
            manager.OpenConversation(conversation, /*clearRouteHistory=*/false);
        }};
}

}
