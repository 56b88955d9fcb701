/*
 * Wraps tables of one shared database as key-value stores.
 */
#include "Lark/Storage/Stores.h"

#include "Lark/Storage/AppDBBLOBStore.h"
#include "Lark/Storage/KeyValueStore.h"

namespace Lark::Storage {

// The database is declared before the join codes, so Open can already use it here.
Stores::Stores(std::shared_ptr<AppDB> database)
    : _database(std::move(database)), _joinCodes(Open(AppDB::UserRights, TimeSpan::FromDays(7)))
{
}

std::shared_ptr<KeyValueStore> Stores::Open(AppDB::DBKeyType table, std::optional<TimeSpan> expiry) const
{
    return std::make_shared<KeyValueStore>(std::make_unique<AppDBBLOBStore>(_database, table), expiry);
}

}
