#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "Lark/Base/Services.h"
#include "Lark/Storage/KeyValueStore.h"

namespace Lark::Storage {

// Small persistent values: the session, flags and timestamps of screens, saved lists.
class AppData : public IAppService {
public:
    explicit AppData(std::shared_ptr<KeyValueStore> store); // Throws without a store.

    // The default when there is no such value.
    template<typename T>
    T Get(std::string const& key, T defaultValue = {}) const
    {
        auto const item = _store->Get<T>(key);
        return item.Value().HasData ? item.Value().Data : std::move(defaultValue);
    }

    // If saving fails, the error is logged and the value is kept in memory.
    template<typename T>
    ErrorPtr Set(std::string key, T value)
    {
        return _store->Set(std::move(key), std::move(value));
    }
    ErrorPtr Set(std::vector<KeyValueStore::Pair> pairs) { return _store->Set(std::move(pairs)); }
    ErrorPtr Remove(std::vector<std::string> const& keys) { return _store->Remove(keys); }

    std::vector<std::string> FindKeys(std::string const& prefix) const; // Without damaged values.

    // Removes the signed-in user's values, except those under an OwnedKey.
    ErrorPtr Clear();

    // The key of a value that outlives the sign-out of its owner, rounds with unsent scores for instance.
    static constexpr std::string_view OwnedPrefix = "owner/";
    static std::string OwnedKey(int64_t userId, std::string const& name);
    ErrorPtr ClearOwned(int64_t userId); // For an account that is deleted.

private:
    std::shared_ptr<KeyValueStore> _store;
};

}
