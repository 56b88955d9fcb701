/*
 * Separates values that end with the sign-out from those under the owner prefix, which survive
 * Clear and go with ClearOwned.
 */
#include "Lark/Storage/AppData.h"

#include <stdexcept>

namespace Lark::Storage {

AppData::AppData(std::shared_ptr<KeyValueStore> store) : _store(std::move(store))
{
    if (!_store)
        throw std::invalid_argument("Invalid store");
}

std::string AppData::OwnedKey(int64_t userId, std::string const& name)
{
    // User 7 gets "owner/7/" before the name. The closing slash keeps ClearOwned for 7 away from
    // the keys of 71.
    return std::string(OwnedPrefix) + std::to_string(userId) + "/" + name;
}

std::vector<std::string> AppData::FindKeys(std::string const& prefix) const
{
    auto keys = _store->GetKeys(prefix);
    std::erase_if(keys, KeyValueStore::IsSetAside);
    return keys;
}

ErrorPtr AppData::ClearOwned(int64_t userId) { return _store->Remove(_store->GetKeys(OwnedKey(userId, ""))); }

ErrorPtr AppData::Clear()
{
    auto keys = _store->GetKeys();
    auto const ownedCount = std::erase_if(keys, [](std::string const& key) { return key.starts_with(OwnedPrefix); });
    // The store's own Clear would take the owned values too.
    return ownedCount == 0 ? _store->Clear() : _store->Remove(keys);
}

}
