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
    SetToStore(settings.Value());
    co_return settings;
}

void AppSettingsAPI::SetToStore(std::vector<AppSetting> const& settings)
{
    if (!_store)
        return;
    // Most settings never change, and each write waits for the disk.
    std::vector<Storage::KeyValueStore::Pair> changed;
    for (auto const& [key, value] : settings) {
        auto const known = _store->Get<std::string>(key);
        if (!Text::IsBlank(key) && !(known.Value().HasData && known.Value().Data == value))
            changed.emplace_back(key, value);
    }
    if (auto const error = _store->Set(std::move(changed)))
        error->Log("AppSettingsAPI::SetToStore");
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
