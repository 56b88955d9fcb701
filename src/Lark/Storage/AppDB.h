#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Error.h"
#include "Lark/Base/Services.h"

struct sqlite3;
struct sqlite3_stmt;

namespace Lark::Storage {

// The application's one database: seven tables that map keys to bytes, with a stamp of the last change.
//
// Writes are synchronous and atomic: after a crash every key has its old or its new value. A damaged file is renamed to
// "PATH.broken-TIME" whenever the damage is met, and replaced by one with all the rows that can still be read. A file that
// is removed while the program runs is written again at the next change.
// If no file can be opened, values are kept in memory until LeaveMemory succeeds. A write that the full disk refuses raises
// IOUtils::OnDiskFull.
class AppDB : public IAppService {
public:
    enum DBKeyType {
        AppData = 0,
        Reports = 1,
        Users = 2,
        Challenges = 3,
        AppSettings = 4,
        RoundConfigs = 5,
        UserRights = 6
    };

    struct Header {
        int Size = 0;
        int64_t ModTime = 0;
    };
    struct Row {
        std::string Key;
        int Size = 0;
        int64_t ModTime = 0;
        std::string Data;
    };

    // A blank path leaves the database closed. Reading from it is then a programming error, and throws.
    explicit AppDB(std::string const& dbPath);
    ~AppDB() override;

    // Call before a database is moved: after an interrupted write its old content is in a journal that stays behind.
    static void FinishWrites(std::string const& file);
    AppDB(AppDB const&) = delete;

    bool IsOpen() const { return _conn != nullptr; }

    // Empty, or zeros, for a key that isn't there and for an unknown table.
    std::string Get(DBKeyType keyType, std::string_view key);
    Header GetBLOBHeader(DBKeyType keyType, std::string_view key);
    std::vector<Row> GetAll(DBKeyType keyType);
    std::vector<std::string> GetKeys(
        DBKeyType keyType, std::string_view prefix = {}); // Without reading what they hold.

    // After an error, which is logged too, the table is as it was.
    ErrorPtr Set(DBKeyType keyType, std::string_view key, int64_t modTime, std::string_view data);
    ErrorPtr Touch(DBKeyType keyType, std::string_view key, int64_t modTime);
    ErrorPtr Delete(DBKeyType keyType, std::string_view key);
    ErrorPtr DeleteAll(DBKeyType keyType);

    // Starts a transaction: the writes up to Commit are applied together, with a single disk sync, or not at all if the
    // program ends first. If Begin fails, each write is committed separately.
    ErrorPtr Begin();
    ErrorPtr Commit();

    // Moves values that are only in memory to the disk. The error tells why it doesn't take them yet. A file with entries
    // of its own is left to the next start.
    ErrorPtr LeaveMemory();

    // Deletes the damaged files that were set aside. What could be read of them has been taken over.
    void DeleteSetAside() const;

    // For tests: the database can't grow any more, or can't be changed at all.
    void SimulateFullDisk(bool isFull);
    void SimulateLockedDisk(bool isLocked);

private:
    enum Operation {
        SelectData,
        SelectHeader,
        SelectAll,
        SelectKeys,
        Update,
        Insert,
        TouchRow,
        DeleteRow,
        DeleteRows,
        OperationCount
    };

    struct Close {
        void operator()(sqlite3* connection) const;
    };
    struct Finalize {
        void operator()(sqlite3_stmt* statement) const;
    };
    class Query;

    static constexpr int TableCount = 7;

    int Open(std::string const& path);
    void OpenInMemory();
    void Disconnect();
    void Heal();
    // Runs the queries of `use`. If they meet damage, heals the file and runs them again.
    template<typename Use>
    auto Healing(Use const& use);
    void RequireOpen(char const* message) const;
    ErrorPtr Write(Query& query, char const* operation, DBKeyType keyType);
    ErrorPtr Execute(char const* sql);

    std::string _path;
    bool _isInMemory = false;
    bool _isDamaged = false;
    bool _isRemoved = false; // By a cleaning tool, say.
    bool _isInTransaction = false;
    std::unique_ptr<sqlite3, Close> _conn;
    // Prepared at first use and kept.
    std::array<std::array<std::unique_ptr<sqlite3_stmt, Finalize>, OperationCount>, TableCount> _statements;
};

}
