#include "Lark/Settings/RemoteConfigManager.h"

#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Device/Clock.h"
#include "Device/Lifecycle.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Connection.h"

namespace Lark::Settings {

RemoteConfigManager::RemoteConfigManager(
    RemoteConfigManagerAppConfig config, OnlineServices::Core& core, ServerType server)
    : _config(std::move(config)), _core(core)
{
    _subscriptions += Device::Lifecycle::Get().OnFocus.Add([this](bool hasFocus) {
        if (hasFocus)
            TryRefresh();
    });
    _subscriptions += _client.OnFetchCompleted.Add([this](OnlineServices::ConfigRequestStatus status) {
        if (status == OnlineServices::ConfigRequestStatus::Success)
            OnConfigChanged();
    });
    _subscriptions += Api::Connection::OnBack().Add([this] {
        if (_client.RequestStatus() == OnlineServices::ConfigRequestStatus::Failed)
            TaskUtils::Forget(FetchConfig());
    });
    _subscriptions +=
        Api::APIRequest::OnServerChanged().Add([this](ServerType changed) { SetEnvironmentByServer(changed); });
    SetEnvironmentByServer(server);
}

void RemoteConfigManager::TryRefresh()
{
    if (!_core.IsReadyToUse()) // The first fetch still waits for them.
        return;
    double const now = Device::Clock::Get().Uptime();
    if (_lastSync && now - *_lastSync <= double(_config.MinAutoRefreshTimeInSeconds))
        return;
    _lastSync = now;
    TaskUtils::Forget(FetchConfig());
}

Task<> RemoteConfigManager::FetchConfig()
{
    while (!_core.IsReadyToUse())
        co_await TaskUtils::SafeDelay(200);
    if (_client.RequestStatus() != OnlineServices::ConfigRequestStatus::Pending)
        co_await _client.Fetch(_countryCode);
}

void RemoteConfigManager::SetEnvironmentByServer(ServerType server)
{
    _client.SetEnvironmentId(GetEnvIDByServer(server));
    TaskUtils::Forget(FetchConfig());
}

std::string const& RemoteConfigManager::GetEnvIDByServer(ServerType server) const
{
    switch (server) {
    case ServerType::RC:
        return _config.RcID;
    case ServerType::Staging:
    case ServerType::Sandbox:
    case ServerType::Local:
        return _config.StagingID;
    default:
        return _config.ProdID;
    }
}

std::string RemoteConfigManager::GetCurrentEnvironment() const
{
    auto const& held = _client.HeldEnvironmentId();
    return held == _config.StagingID ? "staging" : held == _config.RcID ? "rc" : "prod";
}

std::string RemoteConfigManager::GetString(std::string_view key, std::string_view defaultValue) const
{
    auto const text = _client.Find(key);
    return text ? *text : std::string(defaultValue);
}

int RemoteConfigManager::GetInt(std::string_view key, int defaultValue) const
{
    return StringExtensions::AsInt(GetString(key), defaultValue);
}

int64_t RemoteConfigManager::GetLong(std::string_view key, int64_t defaultValue) const
{
    return StringExtensions::AsLong(GetString(key), defaultValue);
}

float RemoteConfigManager::GetFloat(std::string_view key, float defaultValue) const
{
    return StringExtensions::AsFloat(GetString(key), defaultValue);
}

bool RemoteConfigManager::GetBool(std::string_view key, bool defaultValue) const
{
    return StringExtensions::AsBool(GetString(key), defaultValue);
}

std::string RemoteConfigManager::GetJson(std::string_view key, std::string_view defaultValue) const
{
    return GetString(key, defaultValue);
}

}
