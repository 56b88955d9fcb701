#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Base/Services.h"
#include "Lark/Settings/AppSettingsAPI.h"
#include "Lark/Settings/RemoteConfigManager.h"

namespace Lark::Settings {

// Switches and numbers that can change without a release. The remote configuration comes first, then what the server
// says, then the default; a text that can't be read as the type asked for counts as missing.
//
//     Services::Need<AppSettingsService>().GetBool("IsDGUEnabled", true)
class AppSettingsService final : public IAppService, public Trackable {
public:
    AppSettingsService(std::unique_ptr<AppSettingsAPI> api, RemoteConfigManager& remote);

    Event<> OnRefresh; // The values may have changed.

    Task<> Sync();

    std::string GetString(std::string const& key, std::string_view defaultValue = {}) const;
    int GetInt(std::string const& key, int defaultValue = 0) const;
    float GetFloat(std::string const& key, float defaultValue = 0) const;
    bool GetBool(std::string const& key, bool defaultValue = false) const;

private:
    std::unique_ptr<AppSettingsAPI> _api;
    RemoteConfigManager& _remote;
    Subscriptions _subscriptions;
};

}
