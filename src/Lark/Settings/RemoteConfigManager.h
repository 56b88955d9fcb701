#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Base/ServerType.h"
#include "Lark/Base/Services.h"
#include "Lark/Settings/OnlineServices.h"

namespace Lark::Settings {

// The environments of the remote configuration.
struct RemoteConfigManagerAppConfig {
    std::string ProdID = "prod";
    std::string RcID = "rc";
    std::string StagingID = "staging";
    float MinAutoRefreshTimeInSeconds = 300;
};

// Values that can change without a release, by key. Most features ask AppSettingsService, which asks here first.
class RemoteConfigManager final : public IAppService, public Trackable {
public:
    RemoteConfigManager(RemoteConfigManagerAppConfig config, OnlineServices::Core& core, ServerType server);

    Event<> OnConfigChanged; // After each successful fetch.

    void TryRefresh(); // Fetches when the last time is long enough ago.
    Task<> FetchConfig();
    void SetCountryCode(std::string countryCode) { _countryCode = std::move(countryCode); } // For later fetches.

    void SetEnvironmentByServer(ServerType server);
    std::string const& GetEnvIDByServer(ServerType server) const;
    std::string GetCurrentEnvironment() const; // "staging", "rc" or "prod": where the values at hand come from.

    std::string GetString(std::string_view key, std::string_view defaultValue = {}) const;
    int GetInt(std::string_view key, int defaultValue = 0) const;
    int64_t GetLong(std::string_view key, int64_t defaultValue = 0) const;
    float GetFloat(std::string_view key, float defaultValue = 0) const;
    bool GetBool(std::string_view key, bool defaultValue = false) const;
    std::string GetJson(std::string_view key, std::string_view defaultValue = {}) const;

private:
    RemoteConfigManagerAppConfig _config;
    OnlineServices::Core& _core;
    OnlineServices::RemoteConfigClient _client;
    std::string _countryCode;
    std::optional<double> _lastSync; // In device uptime.
    Subscriptions _subscriptions;
};

}
