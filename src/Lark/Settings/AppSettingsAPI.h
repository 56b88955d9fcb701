#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Handle.h"
#include "Core/Record.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Storage/KeyValueStore.h"

namespace Lark::Settings {

// One setting of the server's document. The value is a text whatever it means.
struct AppSetting {
    std::string Key;
    std::string Value;

    static MemberTable const& Members();
};

// Fetches the server's settings. The last known values survive a restart, and are kept if the server stops sending
// them.
class AppSettingsAPI final : public Trackable {
public:
    explicit AppSettingsAPI(std::shared_ptr<Storage::KeyValueStore> store) : _store(std::move(store)) {}

    Task<Result<std::vector<AppSetting>>> Sync();
    std::string Get(std::string const& key, std::string_view defaultValue) const;

private:
    void SetToStore(std::vector<AppSetting> const& settings);

    std::shared_ptr<Storage::KeyValueStore> _store;
};

}
