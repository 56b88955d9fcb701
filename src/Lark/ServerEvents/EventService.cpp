#include "Lark/ServerEvents/EventService.h"

#include <algorithm>

#include "Core/Log.h"
#include "Core/QueryUtils.h"
#include "Device/Clock.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Shell/FocusManager.h"

namespace Lark::ServerEvents {

EventService::EventService(Api::ISession& session, Shell::FocusManager& focusManager, bool debug)
    : _session(session), _debug(debug)
{
    _subscriptions += focusManager.OnFocus.Add([this](bool hasFocus) { OnFocusChanged(hasFocus); });
    _subscriptions += focusManager.OnQuit.Add([this] { _connections.clear(); });
    _subscriptions += Api::APIRequest::OnServerChanged().Add([this](ServerType server) {
        for (auto const& connection : _connections)
            connection->ChangeServer(server);
    });
}

// A phone that was asleep has lost its connections, and may not know it for minutes.
void EventService::OnFocusChanged(bool hasFocus)
{
    auto const now = Device::Clock::Get().UtcNow();
    if (!hasFocus)
        _focusLostAt = now;
    else if (_focusLostAt && now - *_focusLostAt > TimeSpan::FromSeconds(45))
        for (auto const& connection : _connections)
            connection->Restart();
}

Subscription EventService::AddEventListener(
    std::string const& endpointWithQueryParameters, std::string eventType, MessageReceived onMessage)
{
    Log("AddEventListener | Args: " + endpointWithQueryParameters + "," + eventType);
    return GetConnection(endpointWithQueryParameters, /*updateParams=*/true)
        .AddListener(std::move(eventType), std::move(onMessage));
}

Subscription EventService::AddConnectionOpenedListener(std::string const& endpoint, ConnectionOpen onOpen)
{
    Log("AddConnectionOpenedListener | Args: " + endpoint);
    return GetConnection(endpoint, /*updateParams=*/false).OnOpen.Add(std::move(onOpen));
}

EventServerConnection& EventService::GetConnection(std::string const& endpointWithQueryParameters, bool updateParams)
{
    std::string const endpoint(QueryUtils::RemoveQuery(endpointWithQueryParameters));
    auto query = endpoint.size() == endpointWithQueryParameters.size()
        ? std::map<std::string, std::string>()
        : QueryUtils::ParseQuery(endpointWithQueryParameters);
    auto const found =
        std::ranges::find(_connections, endpoint, [](auto const& connection) { return connection->Config().Endpoint; });
    Log(std::string("GetConnection:: ") + (found != _connections.end() ? "Use old" : "Create new")
        + " | Args: " + endpoint);
    if (found != _connections.end()) {
        if (updateParams)
            (*found)->SetQueryParams(std::move(query));
        return **found;
    }
    auto const connection = std::make_shared<EventServerConnection>(_session,
        EventServerConnectionConfig{.Endpoint = endpoint,
            .Server = Api::APIRequest::GetServer(),
            .QueryParams = std::move(query),
            .LogsEnabled = _debug});
    connection->OnUnused = [this, self = connection.get()] {
        std::erase_if(_connections, [self](auto const& connection) { return connection.get() == self; });
    };
    _connections.push_back(connection);
    return *connection;
}

void EventService::Log(std::string const& text) const
{
    if (_debug)
        Lark::Log::Info("EventService::" + text);
}

}
