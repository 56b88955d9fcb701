#include "Lark/Base/AppConfig.h"

#include <chrono>
#include <filesystem>

#include "Core/IOUtils.h"
#include "Core/Log.h"
#include "Core/StringExtensions.h"
#include "Core/Text.h"
#include "Device/HttpClient.h"
#include "Device/PlatformUtils.h"
#include "Device/Preferences.h"
#include "Device/SystemInfo.h"

namespace Lark {

namespace fs = std::filesystem;

namespace {

constexpr char const* ProxyOnOffKey = "PROXY_ON";
constexpr char const* ProxyUriKey = "PROXY_URI";
constexpr char const* SavedBuildVersionKey = "SavedBuildVersion_Int";

fs::path PersistentFolder() { return Device::SystemInfo::Get().PersistentDataFolder(); }

std::string GetPath(std::string const& folder, std::string const& folderOrFile)
{
    auto const path = PersistentFolder() / folder;
    IOUtils::DirEnsure(path);
    return Text::IsBlank(folderOrFile) ? path : path / folderOrFile;
}

// What uploads and the camera had to leave behind when the application was killed. Caches have folders of their own.
void DeleteLooseFiles(std::string const& folder)
{
    std::error_code error;
    for (fs::directory_iterator file(folder, error), end; !error && file != end; file.increment(error)) {
        if (file->is_regular_file(error))
            IOUtils::FileDelete(file->path().string());
    }
}

}

std::string HistoryFileConfig::FilePath() const
{
    return Text::IsBlank(FileName) ? std::string() : (PersistentFolder() / FileName).string();
}

std::string CachingSettings::CachePath(std::string const& folderOrFile) const
{
    return GetPath(CacheFolder, folderOrFile);
}
std::string CachingSettings::DataPath(std::string const& folderOrFile) const
{
    return GetPath(DataFolder, folderOrFile);
}

std::string CachingSettings::DBFile(void (*finishWrites)(std::string const& file)) const
{
    auto const path = DataPath(DBFileName);
    auto const oldPath = (PersistentFolder() / DBFileName).string();
    std::error_code error;
    if (!IOUtils::FileExists(oldPath) || fs::weakly_canonical(oldPath, error) == fs::weakly_canonical(path, error))
        return path;
    finishWrites(oldPath);
    IOUtils::FileDelete(path + "-journal"); // It belongs to the file that is replaced.
    if (!IOUtils::FileMove(oldPath, path))
        Log::Error("The database of an older version can't be moved to " + path);
    return path;
}

std::string CachingSettings::GetTempFile() const { return CachePath(StringExtensions::CreateRandomString()); }

void CachingSettings::CacheClear() const { IOUtils::DirClear(CachePath()); }
void CachingSettings::DataClear() const { IOUtils::DirClear(DataPath()); }
int64_t CachingSettings::CacheSize() const { return IOUtils::DirSize(CachePath()); }
int64_t CachingSettings::DataSize() const { return IOUtils::DirSize(DataPath()); }

std::vector<std::string> DefaultProfileSettings::GetDefaultCoverUrls() const
{
    return DefaultCoverUrls.empty() ? std::vector<std::string>{"defaults/default_cover_1.jpg"} : DefaultCoverUrls;
}

std::string DefaultProfileSettings::GetMatchingDefaultCoverUrl(std::string_view coverUrl) const
{
    for (auto const& url : GetDefaultCoverUrls()) {
        if (coverUrl.find(url) != std::string_view::npos)
            return url;
    }
    return {};
}

std::string DefaultProfileSettings::GetCoverImageType(std::string_view coverUrl) const
{
    if (coverUrl.empty())
        return "none";
    auto const url = GetMatchingDefaultCoverUrl(coverUrl);
    return url.empty() ? "custom" : url;
}

AppConfig::AppConfig() : BuildNumber(LARK_BUILD_NUMBER) {}

void AppConfig::Apply() const
{
    DeleteLooseFiles(CachingSettings.CachePath());
    ApplyHTTPSettings();
    Device::PlatformUtils::SetMapHost(LinkSettings.MapHost);
    TryRunMaintenanceForBuild();
}

bool AppConfig::ApplyHTTPSettings() const
{
    auto const& preferences = Device::Preferences::Get();
    Device::HttpSettings settings{
        .ConnectTimeout = std::chrono::seconds(HTTPSettings.ConnectTimeoutInSeconds),
        .Timeout = std::chrono::seconds(HTTPSettings.RequestTimeoutInSeconds),
        .MaxConnectionsPerServer = HTTPSettings.MaxConnectionPerServer == 0 ? 6 : HTTPSettings.MaxConnectionPerServer,
    };
    bool const hasProxy = preferences.GetInt(ProxyOnOffKey) == 1;
    if (hasProxy)
        settings.Proxy = preferences.GetString(ProxyUriKey);
    bool const isMissing = hasProxy && settings.Proxy.empty();
    auto const address = settings.Proxy;
    bool const isValid = Device::HttpClient::Get().Configure(std::move(settings)) && !isMissing;
    if (!isValid)
        Log::Error("Failed to setup proxy: " + address + " exception: Invalid URI");
    return isValid;
}

void AppConfig::TryRunMaintenanceForBuild() const
{
    auto& preferences = Device::Preferences::Get();
    if (preferences.GetInt(SavedBuildVersionKey) == BuildNumber)
        return;
    if (auto const history = RoutingConfig.HistoryFileConfig.FilePath(); !history.empty())
        IOUtils::FileDelete(history);
    CachingSettings.CacheClear();
    preferences.SetInt(SavedBuildVersionKey, BuildNumber);
    preferences.Save();
}

}
