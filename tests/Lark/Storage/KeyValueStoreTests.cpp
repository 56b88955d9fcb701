/*
 * Checks the key-value store on top of its database: stamps, expiry, bulk writes, damaged values,
 * and what happens when the disk refuses. The store keeps values in memory and writes them to a
 * table as JSON, so many tests restart it to tell what is on disk from what is only remembered.
 * Store does this on one folder. Simulated clocks move the age of values, while StepFrame moves
 * the main loop, on which refused writes are tried again.
 */
#include <csignal>
#include <optional>

#include <doctest/doctest.h>
#include <sys/resource.h>

#include "Core/IOUtils.h"
#include "Core/MainLoop.h"
#include "Core/MemberTable.h"
#include "Core/TemporaryFolder.h"
#include "Device/Clock.h"
#include "Lark/Storage/AppDBBLOBStore.h"
#include "Lark/Storage/AppData.h"
#include "Lark/Storage/Damage.h"

using namespace Lark;
using namespace Lark::Storage;
using Lark::Testing::TemporaryFolder;

namespace {

struct Golfer {
    std::string Name;
    std::optional<double> Hcp;

    static MemberTable const& Members()
    {
        // Built once, at the first call, and then shared by all who read or write a Golfer.
        static auto const table = MemberTable::Of<Golfer>({Field<&Golfer::Name>(), Field<&Golfer::Hcp>()});
        return table;
    }
};

// A store whose program can be started anew.
class Store {
public:
    explicit Store(std::optional<TimeSpan> expiry = {}) : _expiry(expiry) { Restart(); }
    // Also serves as the first start. The folder and its database file stay, so a restart loses
    // just what was in memory.
    void Restart()
    {
        _store.reset();
        Db = std::make_shared<AppDB>(_folder.Path + "/lark.db");
        _store = std::make_shared<KeyValueStore>(std::make_unique<AppDBBLOBStore>(Db, AppDB::Users), _expiry);
    }
    KeyValueStore* operator->() { return _store.get(); }
    // Shares ownership: whoever holds this keeps the old store alive beyond a Restart and has to
    // ask again for the new one.
    std::shared_ptr<KeyValueStore> Get() { return _store; }

    std::shared_ptr<AppDB> Db;

private:
    TemporaryFolder _folder;
    std::optional<TimeSpan> _expiry;
    std::shared_ptr<KeyValueStore> _store;
};

// No file can be written.
class NoRoom {
public:
    NoRoom()
    {
        getrlimit(RLIMIT_FSIZE, &_before);
        // Only the soft limit goes to zero. The hard one stays, because a process without special
        // rights couldn't raise it again.
        rlimit const none{0, _before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &none);
    }
    ~NoRoom()
    {
        // The limit goes back before the signal does, so that no write in between can end the
        // program.
        setrlimit(RLIMIT_FSIZE, &_before);
        std::signal(SIGXFSZ, _signal);
    }
    NoRoom(NoRoom const&) = delete;

private:
    // A write beyond the limit raises SIGXFSZ, which by default ends the process. Ignored, it lets
    // the write fail with an error instead. As a member's initialiser this runs before the
    // constructor lowers the limit.
    void (*_signal)(int) = std::signal(SIGXFSZ, SIG_IGN);
    rlimit _before{};
};

}

TEST_CASE("Stamps tell writes apart and never go back")
{
    Device::StandIn<Device::SimulatedClock> clock;
    TemporaryFolder const folder;
    auto const db = std::make_shared<AppDB>(folder.Path + "/lark.db");
    AppDBBLOBStore store(db, AppDB::Users);
    auto const millisecond = clock->Now.UnixMilliseconds();
    auto const stampOf = [&db](char const* key) { return db->GetBLOBHeader(AppDB::Users, key).ModTime; };

    CHECK(!store.Set({{"a", "1"}, {"b", "2"}}));
    clock->Advance(TimeSpan::FromSeconds(-10));
    CHECK(!store.Set({{"c", "3"}}));

    // A stamp is the time in milliseconds times a million, which leaves room to count within one.
    // At millisecond 5 the three writes get 5000000, 5000001 and 5000002, the last although the
    // clock went back ten seconds.
    CHECK(stampOf("a") == millisecond * 1'000'000);
    CHECK(stampOf("b") == millisecond * 1'000'000 + 1);
    CHECK(stampOf("c") == millisecond * 1'000'000 + 2);
    CHECK(store.GetHeader("c").Value().ModTime.UnixMilliseconds() == millisecond);
    CHECK(store.Set({}) == Error::InvalidParameters());
}

TEST_CASE("Values expire, across restarts too")
{
    Device::StandIn<Device::SimulatedClock> clock;
    Store store(TimeSpan::FromMinutes(5));
    auto const golfer = std::make_shared<Golfer>(Golfer{"Ida", 12.5});
    CHECK(!store->Set("user_1", golfer));
    // The very object that was stored comes back from memory. After the restart below it is a new
    // one, read from JSON, so its fields are compared instead.
    CHECK(store->Get<std::shared_ptr<Golfer>>("user_1").Value().Data == golfer);

    clock->Advance(TimeSpan::FromMinutes(2));
    store.Restart();
    auto const read = store->Get<std::shared_ptr<Golfer>>("user_1");
    REQUIRE(read.Value().HasData);
    CHECK(read.Value().Data->Name == "Ida");
    CHECK(read.Value().Data->Hcp == 12.5);

    clock->Advance(TimeSpan::FromMinutes(3)); // As old as the expiry.
    CHECK(store->Get<std::shared_ptr<Golfer>>("user_1").Error() == Error::IOErrorDataExpired());
    CHECK(store->GetEvenIfExpired<std::shared_ptr<Golfer>>("user_1").Value().Data->Name == "Ida");
    // In a store with an expiry a key that was never stored gives the same error as one that is
    // too old.
    CHECK(store->Get<int>("never stored").Error() == Error::IOErrorDataExpired());
    CHECK(store->GetAll<std::shared_ptr<Golfer>>().empty());
}

TEST_CASE("All values are those in memory, or the whole table when there are none")
{
    Store store;
    CHECK(!store->Set({{"a", 1}, {"b", 2}, {"c", "text"}}));
    store.Restart();
    CHECK(store->GetKeys("b") == std::vector<std::string>{"b"});
    // Listing keys loads no values, so memory is still empty and the whole table is read. "c"
    // holds text and is left out, which makes 2 of 3.
    CHECK(store->GetAll<int>().size() == 2);
    store.Restart();
    CHECK(store->Get<int>("a").Value().Data == 1);
    // The Get above put "a" into memory, and then memory alone is asked: 1, although the table has
    // two numbers.
    CHECK(store->GetAll<int>().size() == 1);
    store->Remove({"b"}); // Only in the table.
    store.Restart();
    CHECK(store->GetAll<int>().size() == 1);
}

TEST_CASE("Old values are removed by age")
{
    Device::StandIn<Device::SimulatedClock> clock;
    Store store;
    store->Set("old", 1);
    clock->Advance(TimeSpan::FromMinutes(90));
    store->Set("new", 2);
    // "old" is 90 minutes old and goes; "new" was stored just now and stays.
    CHECK(!store->RemoveByModTime(TimeSpan::FromHours(1)));
    CHECK(store->GetKeys() == std::vector<std::string>{"new"});
}

TEST_CASE("The application's data come back as they were stored, or as the default")
{
    Store store;
    AppData data(store.Get());
    CHECK(data.Get<std::string>("greeting", "none") == "none");
    CHECK(data.Get("count", 7) == 7);
    data.Set("greeting", std::string("hej"));
    data.Set({{"flag", true}, {"ids", std::vector<int64_t>{1, 2}}, {"nobody", std::shared_ptr<Golfer>()}});
    data.Set(AppData::OwnedKey(7, "rounds"), 3);
    // Goes past the store straight into the table, as half a JSON object that can't be parsed.
    store.Db->Set(AppDB::Users, "broken", 1, "{\"Name\":");

    for (bool const isRestarted : {false, true}) {
        CAPTURE(isRestarted);
        if (isRestarted) {
            store.Restart();
            // data still holds the store from before the restart, with all its values in memory,
            // so it has to be made anew as well.
            data = AppData(store.Get());
        }
        CHECK(data.Get<std::string>("greeting") == "hej");
        CHECK(data.Get("flag", false));
        CHECK(data.Get<std::vector<int64_t>>("ids") == std::vector<int64_t>{1, 2});
        auto const other = std::make_shared<Golfer>();
        // A stored null, broken JSON and a value of another type all give the caller's default,
        // from memory as well as from disk.
        CHECK(data.Get("nobody", other) == other);
        CHECK(data.Get("broken", other) == other);
        CHECK(data.Get("greeting", 5) == 5);
    }

    data.Clear();
    CHECK(data.Get<std::string>("greeting") == "");
    CHECK(data.Get(AppData::OwnedKey(7, "rounds"), 0) == 3); // Its owner comes back.
    CHECK_THROWS_WITH(AppData(nullptr), "Invalid store");
}

TEST_CASE("A list is stored and removed in one write each")
{
    TemporaryFolder const folder;
    auto const path = folder.Path + "/lark.db";
    // The database file counts its changes in its head.
    auto const countChanges = [&path] {
        // SQLite keeps this counter in bytes 24 to 27, highest byte first. The last two are enough
        // here: 1 and 4 make 260. If the file is missing, substr throws and the test fails.
        auto const head = IOUtils::FileRead(path).value_or("").substr(24, 4);
        return int(uint8_t(head.at(3))) + 256 * int(uint8_t(head.at(2)));
    };
    KeyValueStore store(std::make_unique<AppDBBLOBStore>(std::make_shared<AppDB>(path), AppDB::Users));
    std::vector<KeyValueStore::Pair> pairs;
    std::vector<std::string> keys;
    for (int i = 0; i < 50; ++i) {
        keys.push_back(std::to_string(i));
        pairs.emplace_back(keys.back(), i);
    }
    // Read after the store is open, so that creating the tables isn't counted. One write per value
    // would add 50 instead of 1.
    auto const before = countChanges();
    CHECK(!store.Set(pairs));
    CHECK(countChanges() == before + 1);
    // A second store on the same file has nothing in memory, so its 50 values come from disk.
    CHECK(KeyValueStore(std::make_unique<AppDBBLOBStore>(std::make_shared<AppDB>(path), AppDB::Users))
              .GetAll<int>()
              .size()
        == 50);
    CHECK(!store.Remove(keys));
    CHECK(countChanges() == before + 2);
}

TEST_CASE("A write that failed is reported")
{
    auto const closed = std::make_shared<AppDB>("");
    KeyValueStore store(std::make_unique<AppDBBLOBStore>(closed, AppDB::Users));
    CHECK(store.Set("a", 1));
}

TEST_CASE("An unchanged value is written again only to renew a long life")
{
    struct {
        std::optional<TimeSpan> Expiry;
        bool IsWrittenAgain;
    } const cases[] = {{{}, false}, {TimeSpan::FromMinutes(5), false}, {TimeSpan::FromDays(7), true}};
    for (auto const& [expiry, isWrittenAgain] : cases) {
        Store store(expiry);
        auto const stamp = [&] { return store.Db->GetBLOBHeader(AppDB::Users, "nora").ModTime; };
        store->Set("nora", Golfer{"Nora", 14.2});
        // Later stamps are higher than those already given, so one less than the current stamp
        // marks the row: if it is still there, nothing was written.
        auto const first = stamp() - 1;
        store.Db->Touch(AppDB::Users, "nora", first); // No later write can get this stamp.
        // Empties the memory, so the next Set has to compare with what the table holds.
        store.Restart();
        CHECK(!store->Set("nora", Golfer{"Nora", 14.2}));
        // The same value leaves the row alone without an expiry or with one of 5 minutes. With 7
        // days it is written again, which starts its life anew.
        CHECK((stamp() != first) == isWrittenAgain);

        store->Set("nora", Golfer{"Nora", 13.9});
        store.Restart();
        CHECK(store->Get<Golfer>("nora").Value().Data.Hcp == 13.9);
    }
}

TEST_CASE("What the full disk refuses is announced, stays in memory, and is saved as soon as there is room")
{
    MainLoop::SteerClock(0.5);
    int alarms = 0;
    auto const listener = IOUtils::OnDiskFull().Add([&alarms] { ++alarms; });
    Store store;
    std::string const large(100'000, 'x');
    CHECK(!store->Set("removed", large));
    CHECK(!store->Set("kept", std::string("old")));
    store.Db->SimulateFullDisk(true);
    // The caller gets the error, yet the new value is what later reads see.
    CHECK(store->Set("kept", large) == Error::IOErrorDiskFull());
    CHECK(!store->Remove({"removed"})); // That needs no room.
    MainLoop::StepFrame();
    CHECK(alarms == 1);
    CHECK(store->Get<std::string>("kept").Value().Data == large);
    CHECK(store->Set("changed back", std::string("small")) == nullptr);
    CHECK(store->Set("changed back", large + large).get());
    // The table still has "small", so nothing needs writing, but the 200,000 characters waiting in
    // memory must be dropped. Otherwise the next attempt would save them over it.
    CHECK(!store->Set("changed back", std::string("small")));

    store.Db->SimulateFullDisk(false);
    // Twelve frames of half a second are 6 seconds, enough for the store to try again by itself.
    for (int frame = 0; frame < 12; ++frame)
        MainLoop::StepFrame();
    MainLoop::SteerClock(0);
    store.Restart();
    CHECK(store->Get<std::string>("kept").Value().Data == large);
    CHECK(store->Get<std::string>("changed back").Value().Data == "small");
    CHECK_FALSE(store->Get<std::string>("removed").Value().HasData);
}

TEST_CASE("What the disk refuses for a while is saved later, and the golfer is told if that takes longer")
{
    MainLoop::SteerClock(0.5);
    MainLoop::RunContinuations(); // What earlier tests have left.
    int alarms = 0;
    auto const listener = OnRefusal().Add([&alarms] { ++alarms; });
    auto const wait = [](int seconds) {
        // The steered clock moves half a second per frame, hence two frames for each second.
        for (int frame = 0; frame < seconds * 2; ++frame)
            MainLoop::StepFrame();
    };
    Store store;
    CHECK(!store->Set("score", std::string("4")));
    store.Db->SimulateLockedDisk(true);
    CHECK(store->Set("score", std::string("5")));
    CHECK(store->Get<std::string>("score").Value().Data == "5");
    SUBCASE("a moment")
    {
        // 4 seconds of refusal pass without an alarm; the 6 seconds in the other subcase raise
        // one.
        wait(4);
        store.Db->SimulateLockedDisk(false);
        wait(2);
        CHECK(alarms == 0);
        store.Restart();
        CHECK(store->Get<std::string>("score").Value().Data == "5");
    }
    SUBCASE("longer, and all is cleared meanwhile")
    {
        wait(6);
        CHECK(alarms == 1);
        // Clear is refused too, but has to be remembered: once the disk gives way, neither the
        // waiting "5" nor the stored "4" may come back.
        CHECK(store->Clear());
        store.Db->SimulateLockedDisk(false);
        wait(6);
        store.Restart();
        CHECK_FALSE(store->Get<std::string>("score").Value().HasData);
    }
    MainLoop::SteerClock(0);
}

TEST_CASE("When the first start finds no room for a database, there is one as soon as there is room")
{
    MainLoop::SteerClock(0.5);
    MainLoop::RunContinuations(); // What earlier tests have left.
    int damages = 0;
    auto const listener = OnDamage().Add([&damages] { ++damages; });
    TemporaryFolder const folder;
    auto const path = folder.Path + "/lark's.db";
    {
        // Optional, so that the limit can be lifted in the middle of the block while the stores
        // live on.
        std::optional<NoRoom> noRoom(std::in_place);
        auto db = std::make_shared<AppDB>(path);
        db = std::make_shared<AppDB>(path); // The second start finds no room either.
        KeyValueStore users(std::make_unique<AppDBBLOBStore>(db, AppDB::Users));
        KeyValueStore reports(std::make_unique<AppDBBLOBStore>(db, AppDB::Reports));
        CHECK(users.Set("name", std::string("Nora")));
        CHECK(reports.Set("post", std::string("rude")));
        CHECK(reports.Get<std::string>("post").Value().Data == "rude");
        noRoom.reset();
        // Long enough for both stores to get their database and save what waited, without being
        // asked.
        for (int frame = 0; frame < 12; ++frame)
            MainLoop::StepFrame();
        CHECK(!users.Set("name", std::string("Henrik")));
    }
    MainLoop::SteerClock(0);
    // Opened after the stores are gone, so both values come from the file. They are JSON, hence
    // the quotes within the text.
    auto const db = std::make_shared<AppDB>(path);
    CHECK(db->Get(AppDB::Users, "name") == "\"Henrik\"");
    CHECK(db->Get(AppDB::Reports, "post") == "\"rude\"");
    MainLoop::RunContinuations();
    // Having no room must not be reported as a damaged database. The line above lets a pending
    // report arrive first.
    CHECK(damages == 0);
}

TEST_CASE("What was stored before the clock was set back has expired")
{
    Device::StandIn<Device::SimulatedClock> clock;
    Store store(TimeSpan::FromMinutes(5));
    CHECK(!store->Set("name", std::string("old")));
    CHECK(!store->Get<std::string>("name").HasError());
    // The value now seems to come from 3 hours ahead. Its age is negative and so below 5 minutes,
    // but a stamp from the future counts as expired.
    clock->Now = clock->Now + TimeSpan::FromHours(-3);
    CHECK(store->Get<std::string>("name").Error() == Error::IOErrorDataExpired());
    CHECK(store->GetEvenIfExpired<std::string>("name").Value().Data == "old");
}
