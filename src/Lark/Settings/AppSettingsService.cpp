#include "Lark/Settings/AppSettingsService.h"

#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Connection.h"

namespace Lark::Settings {

namespace {

// Without an answer all switches stand at their defaults.
Task<> SyncOnceBack(Handle<AppSettingsService> service, ServerType server)
{
    co_await Api::Connection::UntilBack();
    if (service && server == Api::APIRequest::GetServer())
        co_await service->Sync();
}

}

AppSettingsService::AppSettingsService(std::unique_ptr<AppSettingsAPI> api, RemoteConfigManager& remote)
    : _api(std::move(api)), _remote(remote)
{
    _subscriptions += _remote.OnConfigChanged.Add([this] { OnRefresh(); });
    _subscriptions += Api::APIRequest::OnServerChanged().Add([this](ServerType) { TaskUtils::Forget(Sync()); });
    TaskUtils::Forget(Sync());
}

Task<> AppSettingsService::Sync()
{
    auto const server = Api::APIRequest::GetServer();
    auto const settings = co_await _api->Sync();
    if (settings.HasError()) {
        settings.Error()->Log("AppSettings::Sync: ");
        TaskUtils::Forget(SyncOnceBack(this, server));
    } else if (server == Api::APIRequest::GetServer()) {
        OnRefresh();
    }
}

std::string AppSettingsService::GetString(std::string const& key, std::string_view defaultValue) const
{
    return _remote.GetString(key, _api->Get(key, defaultValue));
}

int AppSettingsService::GetInt(std::string const& key, int defaultValue) const
{
    return _remote.GetInt(key, StringExtensions::AsInt(_api->Get(key, {}), defaultValue));
}

float AppSettingsService::GetFloat(std::string const& key, float defaultValue) const
{
    return _remote.GetFloat(key, StringExtensions::AsFloat(_api->Get(key, {}), defaultValue));
}

bool AppSettingsService::GetBool(std::string const& key, bool defaultValue) const
{
    return _remote.GetBool(key, StringExtensions::AsBool(_api->Get(key, {}), defaultValue));
}

}
