/*
 * Keeps a stream of server events open while it is needed, and hands each message to the listeners
 * for its event name. The constructor starts a loop that calls Check at intervals, and only Check
 * opens a stream. A new server, new query parameters or a closed stream just drop the current one,
 * so reopening waits for the next check.
 */
#include "Lark/ServerEvents/EventServerConnection.h"

#include <algorithm>

#include <fmt/format.h>

#include "Core/EnumNames.h"
#include "Core/Log.h"
#include "Core/QueryUtils.h"
#include "Core/TaskUtils.h"
#include "Core/UnhandledExceptions.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Session.h"
#include "Lark/ServerEvents/Message.h"

namespace Lark::ServerEvents {

std::string Message::ToString() const { return Id + ": " + EnumText(State) + " " + Event + " => " + Data; }

std::string EventServerConnectionConfig::GenerateUri() const
{
    return ServerTypeExtensions::ToEventServer(Server) + Endpoint + QueryUtils::CreateQuery(QueryParams);
}

EventServerConnection::EventServerConnection(Api::ISession& session, EventServerConnectionConfig config)
    : _session(session), _config(std::move(config))
{
    TaskUtils::Forget(CheckHealth());
}

Subscription EventServerConnection::AddListener(std::string eventName, MessageReceived onMessage)
{
    // The callback is shared, so the copy of the list in TakeMessage keeps it alive even if its
    // listener is removed while it runs.
    _listeners.push_back({++_lastId, std::move(eventName), std::make_shared<MessageReceived>(std::move(onMessage))});
    // Holds the connection weakly and so doesn't keep it alive. The connection must be owned by a
    // shared_ptr for this.
    return Subscription(weak_from_this(), _lastId);
}

void EventServerConnection::Remove(uint64_t id)
{
    std::erase_if(_listeners, [id](Listener const& listener) { return listener.Id == id; });
    // Stays last, because whoever is told may let go of the connection.
    if (_listeners.empty() && OnUnused)
        OnUnused();
}

void EventServerConnection::ChangeServer(ServerType server)
{
    Log(fmt::format("SSEServer::ChangeServer:{}", _config.Endpoint));
    if (std::exchange(_config.Server, server) != server)
        TryDisconnect();
}

void EventServerConnection::SetQueryParams(std::map<std::string, std::string> queryParams)
{
    if (queryParams == _config.QueryParams)
        return;
    _config.QueryParams = std::move(queryParams);
    TryDisconnect();
}

// Ends with the connection.
Task<> EventServerConnection::CheckHealth()
{
    Log(fmt::format(
        "SSEServer::StartHealthCheck: {}, Delay: {}", _config.Endpoint, _config.HealthCheckStartDelay.TotalSeconds()));
    co_await TaskUtils::SafeDelay(_config.HealthCheckStartDelay);
    while (true) {
        Check();
        co_await TaskUtils::SafeDelay(_config.HealthCheckInterval);
    }
}

// Acts only on a mismatch. When the last listener leaves an open stream, the next check drops it;
// the one after finds Initial and does nothing. A wanted stream in a state other than Initial or
// Closed is left to itself.
void EventServerConnection::Check()
{
    using enum Device::EventStream::State;
    bool const isWanted = HasListeners() && _session.Data().IsValid();
    auto const state = State();
    Log(fmt::format("SSEServer::HealthCheck:{}: {}, {}", _config.Endpoint, EnumText(state), HasListeners()));
    if (!isWanted && (state == Open || state == Closed))
        TryDisconnect();
    else if (isWanted && (state == Initial || state == Closed))
        TryConnect();
}

Device::EventStream::State EventServerConnection::State() const
{
    // Says Closed even if a stream is still open, so that Check drops it once the session is gone.
    if (!_session.Data().IsValid())
        return Device::EventStream::State::Closed;
    return _stream ? _stream->GetState() : Device::EventStream::State::Initial;
}

void EventServerConnection::TryConnect()
{
    Log(fmt::format("SSEServer:TryConnect:{}", _config.Endpoint));
    TryDisconnect();
    _uri = _config.GenerateUri();
    // The access token is fixed when the stream opens. A newer one is used only by the next
    // stream.
    _stream = Device::EventStreams::Get().Open(_uri, {{"Authorization", "Bearer " + _session.Data().AccessToken}});
    _streamEvents += _stream->OnOpen.Add([this] {
        Log(fmt::format("SSEServer::OnSSEOpen:{}: New: {} {}", _config.Endpoint, !_isOpen, _uri));
        // The flag is false for the first opening of a stream and true when the same stream opens
        // again. TryDisconnect resets it, so a stream from TryConnect starts as new, and only then
        // does OnBack go out.
        bool const isRetry = std::exchange(_isOpen, true);
        OnOpen(isRetry);
        if (!isRetry)
            Api::Connection::OnBack()();
    });
    _streamEvents += _stream->OnError.Add([this](std::string const& reason) {
        Log(fmt::format("SSEServer::OnSSEError:{}: {}, {}, {}", _config.Endpoint, _uri, EnumText(State()), reason));
    });
    _streamEvents += _stream->OnMessage.Add([this](Device::ServerEvent const& event) { TakeMessage(event); });
    _streamEvents += _stream->OnClosed.Add([this] {
        Log(fmt::format("SSEServer::OnSSEClosed:{}: {}, {}", _config.Endpoint, _uri, EnumText(State())));
        // Leaves no stream behind, so State gives Initial and the next check connects again if
        // that is still wanted.
        TryDisconnect();
    });
}

void EventServerConnection::TryDisconnect()
{
    if (!_stream)
        return;
    Log(fmt::format("SSEServer:TryDisconnect:{}", _config.Endpoint));
    _isOpen = false;
    // The handlers capture this object and go before the stream, so that none is called while it
    // is torn down.
    _streamEvents.Clear();
    _stream.reset();
}

void EventServerConnection::TakeMessage(Device::ServerEvent const& event)
{
    Message const message(_uri, State(), event);
    Log(fmt::format("SSEServer::OnSSEMessage:{}: {}, {}, {}, {}, {}", _config.Endpoint, _uri, EnumText(message.State),
        event.Id, event.Name, event.Data));
    // Some of those who listen may go, and the connection with them.
    Watch const self(*this);
    // Goes through a copy, since a callback may add or remove listeners. One that was added
    // meanwhile misses this message, and one that was removed is skipped by the search below.
    for (auto const& listener : std::vector(_listeners)) {
        if (!self.IsAlive())
            return;
        bool const isThere = std::ranges::find(_listeners, listener.Id, &Listener::Id) != _listeners.end();
        if (!isThere || listener.EventName != event.Name)
            continue;
        try {
            (*listener.OnMessage)(message);
        } catch (std::exception const&) { // The others still hear of it.
            LogException("A listener of server events");
        }
    }
}

void EventServerConnection::Log(std::string const& text) const
{
    if (_config.LogsEnabled)
        Lark::Log::Info(text);
}

}
