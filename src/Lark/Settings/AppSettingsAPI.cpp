#include "Lark/Settings/AppSettingsAPI.h"

#include <optional>

#include "Core/MemberTable.h"
#include "Core/Text.h"
#include "Lark/Api/APIRequest.h"

namespace Lark::Settings {

MemberTable const& AppSetting::Members()
{
    static auto const table = MemberTable::Of<AppSetting>({
        Field<&AppSetting::Key>(),
        Field<&AppSetting::Value>(),
    });
    return table;
}

Task<Result<std::vector<AppSetting>>> AppSettingsAPI::Sync()
{
    auto const server = Api::APIRequest::GetServer();
    auto const settings = co_await Api::APIRequest::Get("settings", 2).Do<std::vector<AppSetting>>();
    // What a server says that has been left meanwhile counts no more.
    if (settings.HasError() || server != Api::APIRequest::GetServer())
        co_return settings;
    for (auto const& [key, value] : settings.Value())
        SetToStore(key, value);
    co_return settings;
}

void AppSettingsAPI::SetToStore(std::string const& key, std::string const& value)
{
    if (!_store || Text::IsBlank(key))
        return;
    // Most settings never change, and each write waits for the disk.
    if (auto const known = _store->Get<std::string>(key); known.Value().HasData && known.Value().Data == value)
        return;
    if (auto const error = _store->Set(key, value))
        error->Log("AppSettingsAPI::SetToStore: " + key + "/" + value);
}

std::string AppSettingsAPI::Get(std::string const& key, std::string_view defaultValue) const
{
    if (!_store)
        return std::string(defaultValue);
    auto const item = _store->Get<std::string>(key);
    if (item.HasError())
        item.Error()->Log("AppSettingsAPI::Get [key: " + key + "]");
    return !item.HasError() && item.Value().HasData ? item.Value().Data : std::string(defaultValue);
}

}
