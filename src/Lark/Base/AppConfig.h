#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "Core/DateTime.h"
#include "Lark/Base/APILogging.h"
#include "Lark/Base/ServerType.h"
#include "Lark/Base/Services.h"

namespace Lark {

struct EnvironmentConfig {
    ServerType DefaultEnvironment = ServerType::Local;
    std::set<ServerType> SupportedEnvironments{
        ServerType::Production, ServerType::RC, ServerType::Staging, ServerType::Sandbox, ServerType::Local};
};

struct WhatsNewSettings {
    bool IsEnabled = true;
    bool IsDebug = false;
};

// The saved navigation.
struct HistoryFileConfig {
    std::string FileName = "history.bin";
    int RestorableTimeInSeconds = 600;

    std::string FilePath() const; // Empty without a name.
};

struct RoutingConfig {
    Lark::HistoryFileConfig HistoryFileConfig;
};

// Folders below the one that the device gives the application. They are made when asked for.
class CachingSettings {
public:
    std::string CacheFolder = "cache"; // What can be fetched again.
    std::string DataFolder = "data"; // What is kept.
    std::string DBFileName = "lark.db";

    std::string CachePath(std::string const& folderOrFile = {}) const;
    std::string DataPath(std::string const& folderOrFile = {}) const;
    // Moves a database that an older version has left elsewhere.
    std::string DBFile(void (*finishWrites)(std::string const& file)) const;
    std::string GetTempFile() const; // A new name each time.

    void CacheClear() const;
    void DataClear() const;
    int64_t CacheSize() const; // In bytes.
    int64_t DataSize() const;
};

struct GoogleServiceSettings {
    std::string WebClientId = "lark-local";
};

struct HTTPSettings {
    int RequestTimeoutInSeconds = 30;
    int ConnectTimeoutInSeconds = 10;
    uint8_t MaxConnectionPerServer = 0; // 0 takes 6.
};

struct PerformanceSettings {
    int DefaultDesiredFramerate = 60;
    int SleepDimTimeInSeconds = 60;
    TimeSpan LocationPollRate = TimeSpan::FromSeconds(1);
    TimeSpan LocationStartCheckRate = TimeSpan::FromMilliseconds(500);
};

struct DefaultProfileSettings {
    std::vector<std::string> DefaultCoverUrls; // Below the static root.

    std::vector<std::string> GetDefaultCoverUrls() const;
    // The built-in cover that an address leads to, or empty.
    std::string GetMatchingDefaultCoverUrl(std::string_view coverUrl) const;
    std::string GetCoverImageType(std::string_view coverUrl) const; // "none", "custom" or the built-in cover.
};

// Where links lead that aren't Lark's own.
struct LinkSettings {
    std::string ProductSite = "https://www.corvel.example"; // With the terms and policies.
    std::string WebStore = "https://shop.corvel.example";
    std::string MapHost = "maps.example.com";
};

struct ServiceDebugFlags {
    APILogging DefaultAPILoggingLevel = APILogging::Error;
    bool EventService = false;
    bool MediaCache = false;
    bool WHSService = false;
    bool Analytics = false;
    bool TimeService = false;
};

// The build-time configuration.
class AppConfig final : public IAppService {
public:
    AppConfig();

    int BuildNumber; // Rises with each commit, except in tests.
    std::string Version = "1.0.0";
    EnvironmentConfig Environment;
    WhatsNewSettings WhatsNew;
    Lark::RoutingConfig RoutingConfig;
    Lark::CachingSettings CachingSettings;
    Lark::GoogleServiceSettings GoogleServiceSettings;
    Lark::HTTPSettings HTTPSettings;
    Lark::PerformanceSettings PerformanceSettings;
    Lark::DefaultProfileSettings DefaultProfileSettings;
    Lark::LinkSettings LinkSettings;
    ServiceDebugFlags DebugFlags;

    // The first step of every start: sets up the HTTP client and links, and cleans up once after each update.
    void Apply() const;
    bool ApplyHTTPSettings() const; // Call again after changing the proxy. False if its address is invalid.

private:
    void TryRunMaintenanceForBuild() const;
};

}
