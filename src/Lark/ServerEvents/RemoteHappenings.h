#pragma once

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Lark/Base/Happenings.h"
#include "Lark/Base/Services.h"

namespace Lark::Api {
class ISession;
struct SessionData;
}

namespace Lark::ServerEvents {

class EventService;

// Reports what concerns the signed-in user and has happened on another phone: a partner has corrected a score, somebody
// has accepted a request. After a time without a connection all of it may have happened.
class RemoteHappenings final : public IAppService, public Trackable {
public:
    RemoteHappenings(Api::ISession& session, EventService& events);

    Event<Happening> OnReceived; // Before it is reported to all.

private:
    void Listen(Api::SessionData const& session);
    void Report(Happening happening);

    EventService& _events;
    Subscriptions _stream;
    Subscriptions _subscriptions;
};

}
