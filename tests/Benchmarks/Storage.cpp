// What the application's store costs on top of SQLite: keys written and read, each by statements of the same effect.
#include <cstdio>
#include <cstdlib>
#include <string>

#include <sqlite3.h>

#include "Benchmarks/Benchmarks.h"
#include "Core/TemporaryFolder.h"
#include "Lark/Storage/AppDBBLOBStore.h"
#include "Lark/Storage/AppData.h"

using namespace Lark;
using namespace Lark::Storage;

namespace {

constexpr int KeyCount = 40;

// The number makes each key distinct, so a run works on KeyCount rows and not on one row again and
// again.
std::string KeyOf(int i) { return "LastSeenPost_" + std::to_string(i); }
// The number at the end gives each key a value of its own, so a mixed-up row fails the comparison.
// Number 7 gives 5 + 300 + 1 = 306 bytes, number 39 gives 307.
std::string ValueOf(int i) { return "post " + std::string(300, 'p') + std::to_string(i); }

// A plain function, not an assert: its argument is evaluated in every build, and the SQLite calls
// made inside it must run even where asserts are compiled out.
void Require(bool isGood)
{
    if (!isGood)
        std::abort();
}

// The statements by hand, prepared once.
class BareStore {
public:
    explicit BareStore(std::string const& path)
    {
        Require(sqlite3_open(path.c_str(), &_connection) == SQLITE_OK);
        Run("PRAGMA journal_mode = TRUNCATE");
        // Without IF NOT EXISTS the statement fails on a file that already has the table, so the
        // path must name a new database.
        Run("CREATE TABLE AppData (key varchar primary key not null, size integer, modTime integer, data blob)");
        _update = Prepare("UPDATE AppData SET size = ?, modTime = ?, data = ? WHERE key = ?");
        _insert = Prepare("INSERT INTO AppData (size, modTime, data, key) VALUES (?,?,?,?)");
        _select = Prepare("SELECT data FROM AppData WHERE key = ?");
    }
    ~BareStore()
    {
        // The statements go first, since sqlite3_close refuses to close a connection that still
        // has unfinalized ones.
        for (auto* const statement : {_update, _insert, _select})
            sqlite3_finalize(statement);
        sqlite3_close(_connection);
    }
    // The raw pointers are owned here; a copy would finalize and close them a second time.
    BareStore(BareStore const&) = delete;

    // Tries the update first and inserts only if no row had the key. Both statements take size,
    // time, blob and key in the same places, 1 to 4, which is why one loop can bind either.
    void Set(std::string const& key, std::string const& value)
    {
        ++_stamp; // A row that stays the same isn't written at all.
        for (auto* const statement : {_update, _insert}) {
            sqlite3_bind_int64(statement, 1, int64_t(value.size()));
            sqlite3_bind_int64(statement, 2, _stamp);
            // SQLITE_STATIC makes SQLite keep the pointer instead of a copy. The caller's strings
            // outlive the step, and the next call binds new ones before it steps again.
            sqlite3_bind_blob(statement, 3, value.data(), int(value.size()), SQLITE_STATIC);
            sqlite3_bind_text(statement, 4, key.data(), int(key.size()), SQLITE_STATIC);
            Require(sqlite3_step(statement) == SQLITE_DONE);
            // A statement that has been stepped must be reset before it can be bound again.
            sqlite3_reset(statement);
            // An update that finds no key succeeds with 0 changed rows, and the loop goes on to
            // the insert.
            if (sqlite3_changes(_connection) > 0)
                return;
        }
    }
    std::string Get(std::string const& key)
    {
        sqlite3_bind_text(_select, 1, key.data(), int(key.size()), SQLITE_STATIC);
        // A missing key gives SQLITE_DONE and aborts, so Get is only for keys that were set.
        Require(sqlite3_step(_select) == SQLITE_ROW);
        // Copied before the reset, which makes the blob's pointer invalid.
        std::string const value(
            static_cast<char const*>(sqlite3_column_blob(_select, 0)), size_t(sqlite3_column_bytes(_select, 0)));
        sqlite3_reset(_select);
        return value;
    }

private:
    void Run(char const* sql) { Require(sqlite3_exec(_connection, sql, nullptr, nullptr, nullptr) == SQLITE_OK); }
    sqlite3_stmt* Prepare(char const* sql)
    {
        sqlite3_stmt* statement = nullptr;
        Require(sqlite3_prepare_v2(_connection, sql, -1, &statement, nullptr) == SQLITE_OK);
        return statement;
    }

    int64_t _stamp = 0;
    sqlite3* _connection = nullptr;
    sqlite3_stmt* _update = nullptr;
    sqlite3_stmt* _insert = nullptr;
    sqlite3_stmt* _select = nullptr;
};

}

bool Benchmarks::MeasureStorage()
{
    constexpr double Goal = 1.3;
    // Declared first and so destroyed last, after the databases in it.
    Testing::TemporaryFolder const folder;
    BareStore bare(folder.Path + "/bare.db");
    auto const db = std::make_shared<AppDB>(folder.Path + "/lark.db");

    auto const [statements, store] = Compare(
        15,
        [&] {
            // The database outlives the lambda, so only a first run inserts; a later one finds its
            // rows and updates them.
            for (int i = 0; i < KeyCount; ++i)
                bare.Set(KeyOf(i), ValueOf(i));
            for (int i = 0; i < KeyCount; ++i)
                Require(bare.Get(KeyOf(i)) == ValueOf(i));
        },
        [&] {
            // A new one each time, so that its memory is empty and every key is read from the file.
            auto const make = [&db] {
                return AppData(std::make_shared<KeyValueStore>(std::make_unique<AppDBBLOBStore>(db, AppDB::AppData)));
            };
            AppData writer = make();
            for (int i = 0; i < KeyCount; ++i)
                writer.Set(KeyOf(i), ValueOf(i));
            // The writer is still alive here, so its values must have reached the shared database
            // without waiting for its destructor.
            AppData const reader = make();
            for (int i = 0; i < KeyCount; ++i)
                Require(reader.Get<std::string>(KeyOf(i)) == ValueOf(i));
        });
    std::printf("%d keys written and read: bare statements take %.2f ms, the store %.2f ms, ratio %.2f (goal: at most "
                "%.1f)\n",
        KeyCount, statements * 1e3, store * 1e3, store / statements, Goal);
    // Both times come from the same Compare call. If the bare statements took 10 ms, the store
    // could take up to 13 ms.
    return store <= Goal * statements;
}
