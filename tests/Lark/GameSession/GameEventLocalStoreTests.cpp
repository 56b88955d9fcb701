#include "Lark/GameSession/Services/GameEventLocalStore.h"

#include <algorithm>

#include <doctest/doctest.h>

#include "Core/MainLoop.h"
#include "Core/TemporaryFolder.h"
#include "Lark/Storage/AppDBBLOBStore.h"
#include "Lark/Storage/AppData.h"
#include "Lark/Storage/Damage.h"

using namespace Lark;
using namespace Lark::GameSession;
using namespace Lark::Storage;

namespace {

LocalGamePtr MakeGame(std::string const& name)
{
    auto const local = std::make_shared<LocalGame>();
    local->Game = std::make_shared<Game::GameEvent>();
    local->Game->SetName(name);
    local->HasUnsyncedData = true;
    return local;
}

}

TEST_CASE("Damage to one unsent game is told, and leaves the others and its own text")
{
    Testing::TemporaryFolder const folder;
    auto const db = std::make_shared<AppDB>(folder.Path + "/lark.db");
    auto const open = [&] {
        return std::make_unique<AppData>(
            std::make_shared<KeyValueStore>(std::make_unique<AppDBBLOBStore>(db, AppDB::AppData)));
    };
    auto const namesIn = [](AppData& data) {
        GameEventLocalStore store(data);
        store.Open(7, ServerType::Production);
        std::vector<std::string> names;
        for (auto const& local : store.GetLocalGames())
            names.push_back(local->Game->Name());
        return names;
    };
    {
        auto const data = open();
        GameEventLocalStore store(*data);
        store.Open(7, ServerType::Production);
        auto const first = MakeGame("first");
        auto const gone = MakeGame("gone");
        store.Save(first);
        store.Save(gone);
        store.Save(MakeGame("spoilt"));
        store.Save(MakeGame("last"));
        store.Remove(gone);
        store.Save(first);
    }
    CHECK(namesIn(*open()) == std::vector<std::string>{"spoilt", "last", "first"});

    std::string const damage(100, 'x');
    for (auto const& row : db->GetAll(AppDB::AppData)) {
        if (row.Data.find("spoilt") != std::string::npos)
            db->Set(AppDB::AppData, row.Key, 1, damage);
    }
    int told = 0;
    auto const listening = OnDamage().Add([&] { ++told; });
    for (int start = 0; start < 2; ++start) {
        CHECK(namesIn(*open()) == std::vector<std::string>{"last", "first"});
        MainLoop::RunContinuations();
        CHECK(told == 1);
    }
    CHECK(std::ranges::count(db->GetAll(AppDB::AppData), damage, &AppDB::Row::Data) == 1);
}
