#pragma once

#include <optional>
#include <string>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Chat/Services/ActiveConversation.h"

namespace Lark::Api {
class ISession;
struct SessionData;
}

namespace Lark::ServerEvents {
class EventService;
}

namespace Lark::Shell {
class FocusManager;
}

namespace Lark::Chat {

// Keeps the conversations in sync with the server: at sign-in, through server events, and after time in the background.
class ConversationSync final : public Trackable {
public:
    ConversationSync(Api::ISession& session, ServerEvents::EventService& events, Shell::FocusManager& focusManager,
        ConversationAPI& api, ConversationList& list, ActiveConversation& active);

    Task<Result<ConversationList::Items>> FetchAll();
    Task<Result<ConversationPtr>> Fetch(std::string id);
    Task<Result<ConversationPtr>> Open(std::string id, bool forceRefresh);

private:
    void OnAuthenticated(Api::SessionData const& session);
    void OnUserGone();
    void OnFocusChanged(bool hasFocus);
    void Listen();
    void TakeMessage(MessagePtr const& message);
    void TakeMember(ConversationMemberPtr const& member);

    ServerEvents::EventService& _events;
    ConversationAPI& _api;
    ConversationList& _list;
    ActiveConversation& _active;
    int _openings = 0; // Only the latest counts.
    std::optional<double> _focusLostAt; // In device uptime. None while the application is in the foreground.
    MessagePtr _comeInBackground; // The last one of the open conversation that came then.
    bool _hasGap = false; // Events may have been missed since the last fetch.
    PerUser<> _user{[this] { OnUserGone(); }};
    Subscriptions _stream;
    Subscriptions _subscriptions;
};

}
