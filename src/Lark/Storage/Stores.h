#pragma once

#include <memory>
#include <optional>

#include "Core/DateTime.h"
#include "Lark/Base/Services.h"
#include "Lark/Storage/AppDB.h"

namespace Lark::Storage {

class KeyValueStore;

// Opens the tables of the application's database as stores.
class Stores final : public IAppService {
public:
    explicit Stores(std::shared_ptr<AppDB> database);

    // Once a table: two stores on one table don't see each other's changes.
    std::shared_ptr<KeyValueStore> Open(AppDB::DBKeyType table, std::optional<TimeSpan> expiry = {}) const;

    // The codes of joined games, by the id of the game. Several features share it.
    std::shared_ptr<KeyValueStore> const& JoinCodes() const { return _joinCodes; }

private:
    std::shared_ptr<AppDB> _database;
    std::shared_ptr<KeyValueStore> _joinCodes;
};

}
