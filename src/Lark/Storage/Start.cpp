/*
 * Registers the database before the stores built on it, then opens the application data's table
 * through those stores.
 */
#include "Lark/Storage/Start.h"

#include "Lark/Base/AppConfig.h"
#include "Lark/Storage/AppData.h"
#include "Lark/Storage/Drafts.h"
#include "Lark/Storage/MemoryCache.h"
#include "Lark/Storage/Stores.h"

namespace Lark::Storage {

void Start(Shell::Startup& app)
{
    // Both resets are plain functions, handed over before any database exists.
    app.AddReset(MemoryCache::ResetAll);
    app.AddReset(Drafts::ResetAll);
    auto const database =
        std::make_shared<AppDB>(Services::Need<AppConfig>().CachingSettings.DBFile(AppDB::FinishWrites));
    app.Register<AppDB>(database);
    auto const& stores = app.Add<Stores>(database);
    app.Add<AppData>(stores.Open(AppDB::AppData));
}

}
