/*
 * Interface of the service that turns chat messages and conversations into banners: each ToToast
 * overload yields either a filled EventNotification or nothing, and listeners of
 * OnNewEventNotification receive the notifications.
 */
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "Core/Event.h"
#include "Lark/Base/Services.h"
#include "Lark/Chat/Model/Conversation.h"

namespace Lark::Api {

class ISession;
struct SessionData;

}

namespace Lark::ServerEvents {

class EventService;

}

namespace Lark::Chat {

class ConversationManager;

// What a banner says. The texts are rich text.
struct EventNotification {
    int64_t SenderId = 0; // 0 for nobody.
    std::string Title;
    std::string Subtitle;
    std::string Message;
    // An empty std::function throws when it is called, so test it before use.
    std::function<void()> OnOpen;
};

// Decides which events of the golfer's conversations deserve a banner.
class EventNotifierService final : public IAppService {
public:
    EventNotifierService(Api::ISession& session, ServerEvents::EventService& events, ConversationManager& manager);

    Event<EventNotification const&> OnNewEventNotification;

private:
    void OnAuthenticated(Api::SessionData const& session);
    std::optional<EventNotification> ToToast(MessagePtr const& message) const;
    std::optional<EventNotification> ToToast(ConversationPtr const& conversation) const;

    // This and the manager are plain references, so both objects have to outlive the notifier.
    ServerEvents::EventService& _events;
    ConversationManager& _manager;
    int64_t _userId = 0;
    Subscriptions _stream;
    Subscriptions _subscriptions;
};

}
