#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Core/DateTime.h"
#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Device/EventStream.h"
#include "Lark/Base/ServerType.h"

namespace Lark::Api {
class ISession;
}

namespace Lark::ServerEvents {

class Message;

using MessageReceived = std::function<void(Message const&)>;
// Events may have been missed, unless this is a retry (an automatic reconnection).
using ConnectionOpen = std::function<void(bool isRetry)>;

struct EventServerConnectionConfig {
    std::string Endpoint; // Without a query.
    ServerType Server = ServerType::Production;
    std::map<std::string, std::string> QueryParams;
    TimeSpan HealthCheckStartDelay = TimeSpan::FromSeconds(0.5);
    TimeSpan HealthCheckInterval = TimeSpan::FromSeconds(2.5);
    bool LogsEnabled = false;

    std::string GenerateUri() const;
};

// One stream of the event server. It is kept open while it has listeners and a user is signed in: a periodic check
// opens, reopens and closes it.
class EventServerConnection final : public ListenerList,
                                    public std::enable_shared_from_this<EventServerConnection>,
                                    public Trackable {
public:
    EventServerConnection(Api::ISession& session, EventServerConnectionConfig config);

    Subscription AddListener(std::string eventName, MessageReceived onMessage);
    bool HasListeners() const { return !_listeners.empty(); }
    bool IsOpen() const { return _isOpen; }
    Event<bool> OnOpen; // See ConnectionOpen.
    std::function<void()> OnUnused; // The last listener has gone.

    EventServerConnectionConfig const& Config() const { return _config; }
    // A change closes the stream. The next check reopens it with the new settings.
    void ChangeServer(ServerType server);
    void SetQueryParams(std::map<std::string, std::string> queryParams);
    void Restart() { TryDisconnect(); } // With the next check.

private:
    struct Listener {
        uint64_t Id;
        std::string EventName;
        std::shared_ptr<MessageReceived> OnMessage;
    };

    void Remove(uint64_t id) override;
    Task<> CheckHealth();
    void Check();
    Device::EventStream::State State() const;
    void TryConnect();
    void TryDisconnect();
    void TakeMessage(Device::ServerEvent const& event);
    void Log(std::string const& text) const;

    Api::ISession& _session;
    EventServerConnectionConfig _config;
    std::vector<Listener> _listeners; // In the order in which they came.
    uint64_t _lastId = 0;
    std::string _uri; // Of the stream.
    std::unique_ptr<Device::EventStream> _stream;
    Subscriptions _streamEvents;
    bool _isOpen = false;
};

}
