#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Base/Services.h"
#include "Lark/ServerEvents/EventServerConnection.h"

namespace Lark::Shell {
class FocusManager;
}

namespace Lark::ServerEvents {

// Subscribes to server-sent events. All listeners of an endpoint share one stream. A lost stream is opened again until
// that succeeds, so this also tells when the network is back (see Api::Connection).
//
//     _listener = events.AddEventListener("sse/user/7", "conversation", [this](Message const& message) {
//         if (auto const conversation = message.TryGetData<Conversation>())
class EventService final : public IAppService, public Trackable {
public:
    EventService(Api::ISession& session, Shell::FocusManager& focusManager, bool debug);

    // The stream closes when the last of these subscriptions ends.
    Subscription AddEventListener(
        std::string const& endpointWithQueryParameters, std::string eventType, MessageReceived onMessage);
    // Lasts as long as somebody listens to the events of that endpoint.
    Subscription AddConnectionOpenedListener(std::string const& endpoint, ConnectionOpen onOpen);

private:
    void OnFocusChanged(bool hasFocus);
    Task<> CheckStreams();
    EventServerConnection& GetConnection(std::string const& endpointWithQueryParameters, bool updateParams);
    void Log(std::string const& text) const;

    Api::ISession& _session;
    bool _debug;
    std::vector<std::shared_ptr<EventServerConnection>> _connections;
    std::optional<double> _focusLostAt; // These two are in device uptime.
    std::optional<double> _checkedAt;
    bool _isCheckPlanned = false;
    Subscriptions _subscriptions;
};

}
