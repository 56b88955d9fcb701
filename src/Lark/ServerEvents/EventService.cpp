#include "Lark/ServerEvents/EventService.h"

#include <algorithm>

#include "Core/Log.h"
#include "Core/QueryUtils.h"
#include "Core/TaskUtils.h"
#include "Device/Clock.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Connection.h"
#include "Lark/Shell/FocusManager.h"

namespace Lark::ServerEvents {

EventService::EventService(Api::ISession& session, Shell::FocusManager& focusManager, bool debug)
    : _session(session), _debug(debug)
{
    _subscriptions += focusManager.OnFocus.Add([this](bool hasFocus) { OnFocusChanged(hasFocus); });
    _subscriptions += Api::Connection::OnFailed().Add([this] { TaskUtils::Forget(CheckStreams()); });
    _subscriptions += focusManager.OnQuit.Add([this] { _connections.clear(); });
    _subscriptions += Api::APIRequest::OnServerChanged().Add([this](ServerType server) {
        for (auto const& connection : _connections)
            connection->ChangeServer(server);
    });
}

// A phone that was asleep has lost its connections, and may not know it for minutes.
void EventService::OnFocusChanged(bool hasFocus)
{
    constexpr double ShortAbsence = 45;
    auto const now = Device::Clock::Get().Uptime();
    if (!hasFocus) {
        _focusLostAt = now;
        return;
    }
    if (_focusLostAt && now - *_focusLostAt > ShortAbsence) {
        for (auto const& connection : _connections)
            connection->Restart();
    }
    Api::Connection::OnBack()();
}

// A request has got no answer, so a stream that looks open may be dead too. Opened anew, it tells when there is a
// network again. Some requests also fail on a good one, hence the pause.
Task<> EventService::CheckStreams()
{
    constexpr double Pause = 60;
    if (std::exchange(_isCheckPlanned, true))
        co_return;
    auto const elapsed = _checkedAt ? Device::Clock::Get().Uptime() - *_checkedAt : Pause;
    if (elapsed < Pause)
        co_await TaskUtils::SafeDelay(TimeSpan::FromSeconds(Pause - elapsed));
    _isCheckPlanned = false;
    _checkedAt = Device::Clock::Get().Uptime();
    for (auto const& connection : _connections) {
        if (connection->IsOpen())
            connection->Restart();
    }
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
