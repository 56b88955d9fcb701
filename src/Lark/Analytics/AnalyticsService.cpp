/*
 * Turns events into text properties and sends them to each back-end, and times the open view. Log
 * is the common exit: errors, debug events and view times pass through it. A view is timed from
 * OpenView until the next view, the loss of focus or the end of the program, when FlushCurrentView
 * logs it under its own name. Session changes are passed on as logins and logouts.
 */
#include "Lark/Analytics/AnalyticsService.h"

#include <algorithm>
#include <cmath>

#include "Core/Format.h"
#include "Core/Log.h"
#include "Device/Clock.h"
#include "Device/Lifecycle.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Api/Session.h"

namespace Lark::Analytics {

namespace {

int64_t NowUnix() { return int64_t(std::floor(Device::Clock::Get().UtcNow().UnixSeconds())); }

// Screens of a game, whose times tell which game it was.
bool IsLeaderBoardOrGameFeedView(std::string_view name)
{
    return name == "UI/Views/GameLeaderboards" || name == "UI/Views/GameFeed";
}

}

std::string EventProperty::NumberText(double value) { return Format::Number(value); }

AnalyticsService::AnalyticsService(Api::ISession& session, std::vector<std::shared_ptr<IAnalyticsService>> services)
    : _services(std::move(services)), _start(Device::Clock::Get().Uptime())
{
    // Back-ends are initialized before they hear of a login. A session that is already valid is
    // reported here, because its event may have been raised before the subscription below.
    for (auto const& service : _services)
        service->Initialize();
    if (session.Data().IsValid())
        OnAuthenticated(session.Data());
    _subscriptions += session.OnAuthenticated.Add([this](Api::SessionData const& data) { OnAuthenticated(data); });
    _subscriptions += Device::Lifecycle::Get().OnFocus.Add([this](bool hasFocus) { OnFocusChanged(hasFocus); });
    _subscriptions += Device::Lifecycle::Get().OnQuit.Add([this] { FlushCurrentView(); });
}

void AnalyticsService::Log(std::string_view category, Properties const& customData)
{
    if (category.empty()) {
        Log::Warning("AnalyticsService::InternalLog: Invalid category given");
        return;
    }
    IAnalyticsService::Properties properties;
    for (auto const& [key, value] : customData) {
        // Properties with an empty key are dropped. Assigning over an existing key is what makes
        // the last of equal keys count.
        if (!key.empty())
            properties.insert_or_assign(key, value);
    }
    for (auto const& service : _services)
        service->LogEvent(std::string(category), properties);
}

void AnalyticsService::LogError(ErrorPtr const& error, Properties const& custom)
{
    if (!error) {
        Log::Warning("AnalyticsService::LogError: Error is null");
        return;
    }
    Properties properties;
    for (auto const& [key, value] : error->ToAnalyticsDictionary())
        properties.emplace_back(key, ToText(value));
    // The order sets the priority, since Log keeps the last of equal keys: custom values replace
    // those of the error, and session_length replaces both.
    properties.insert(properties.end(), custom.begin(), custom.end());
    // Uptime is in seconds: 12.3456 since the start becomes 12346 milliseconds.
    double const milliseconds = std::round((Device::Clock::Get().Uptime() - _start) * 1000);
    properties.emplace_back("session_length", TimeSpan::FromMilliseconds(milliseconds));
    Log("Error", properties);
}

void AnalyticsService::LogDebug(std::string_view category, Properties const& customData)
{
    if (category.empty())
        Log::Warning("AnalyticsService::LogDebug: Invalid message given");
    else if (_isDeveloper || Api::APIRequest::GetServer() != ServerType::Production)
        Log(category, customData);
}

void AnalyticsService::SetCurrentUser(Api::UserObject const& user)
{
    _isDeveloper = user.IsDeveloper();
    for (auto const& service : _services)
        service->SetUser(user);
}

void AnalyticsService::SetUserProp(std::string const& key, std::string const& value)
{
    for (auto const& service : _services)
        service->SetUserProp(key, value);
}

void AnalyticsService::RegisterSuperProp(std::string const& key, std::string const& value)
{
    for (auto const& service : _services)
        service->RegisterSuperProp(key, value);
}

void AnalyticsService::RegisterPushToken(std::string const& provider, std::string const& token, bool isRegistered)
{
    for (auto const& service : _services)
        service->SendPushToken(provider, token, isRegistered);
}

void AnalyticsService::OnAuthenticated(Api::SessionData const& session)
{
    for (auto const& service : _services) {
        // The same event covers both directions: a session that isn't valid means a logout.
        if (session.IsValid())
            service->OnLoggedIn(session.UserId);
        else
            service->OnLoggedOut();
    }
}

void AnalyticsService::OnFocusChanged(bool hasFocus)
{
    if (!hasFocus) {
        // The name is saved before the flush, which clears the current view.
        _lastViewName = _currentView.value_or("");
        FlushCurrentView();
    } else if (!_currentView && !_lastViewName.empty()) {
        // Opening the view again starts a new measurement, so the time without focus isn't
        // counted. A view that was opened in the meantime keeps running instead.
        OpenView(_lastViewName);
    }
}

void AnalyticsService::OpenView(std::string name)
{
    // Must come first, because the flush still needs the old name and start time.
    FlushCurrentView();
    _lastViewName = name;
    _currentView = std::move(name);
    _viewStart = NowUnix();
}

void AnalyticsService::FlushCurrentView()
{
    // Taking the view out means that a second flush in a row logs nothing.
    auto const view = std::exchange(_currentView, std::nullopt);
    auto const seconds = NowUnix() - _viewStart;
    // Times are differences of whole seconds: from 10.9 to 11.1 counts as 1 and is logged, from
    // 10.1 to 10.9 counts as 0 and isn't.
    if (!view || view->empty() || seconds < 1)
        return;
    Properties properties = {{"timeSpentSeconds", seconds}};
    if (IsLeaderBoardOrGameFeedView(*view)) {
        // The condition tests whether there is a value, not what it is, so "false" is sent too.
        // Both functions are asked when the view closes and must still describe its game then.
        if (auto const isSpectating = GetSpectateState ? GetSpectateState() : std::nullopt)
            properties.emplace_back("spectate", *isSpectating);
        if (auto const eventId = GetCurrentEventId ? GetCurrentEventId() : 0; eventId > 0)
            properties.emplace_back("event_id", eventId);
    }
    Log(*view, properties);
}

}
