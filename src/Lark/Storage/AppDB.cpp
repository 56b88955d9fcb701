/*
 * Keeps keyed blobs in an SQLite file, one table for each DBKeyType, and goes on working when that
 * file is damaged, removed or can't be opened. A call runs a Query on a prepared statement that is
 * kept for the next time. A failed step can mark the database as damaged or removed; Healing then
 * repairs it and runs the call once more, or leaves the repair to Commit when a transaction is
 * open. If no file can be used, the same tables live in memory until LeaveMemory can write them to
 * the path.
 */
#include "Lark/Storage/AppDB.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <stdexcept>

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include "Core/IOUtils.h"
#include "Core/Log.h"
#include "Core/MainLoop.h"
#include "Core/Text.h"
#include "Lark/Storage/Damage.h"

namespace Lark::Storage {

namespace {

// Indexed by DBKeyType, so the order must follow the enum. The names are those in files already on
// disk: under a new name a table would start empty.
constexpr char const* TableNames[] = {
    "AppData", "Reports", "Users", "Challenges", "AppSettings", "RoundConfigs", "UserRights"};

constexpr char BrokenMark[] = ".broken-";

// The file holds the access token. The database gives its journal the same rights.
void KeepFromOthers(std::string const& path)
{
    // The mode counts only for a new file, hence the fchmod below for one that exists. Closing a
    // descriptor drops the process's POSIX locks on that file, so this must run before a
    // connection opens it.
    int const file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (file < 0)
        return;
    fchmod(file, 0600);
    close(file);
}

// Out of the way, but not lost. Its journal belongs to it.
bool SetAside(std::string const& path)
{
    auto const now =
        std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::system_clock::now().time_since_epoch())
            .count();
    auto const newPath = path + BrokenMark + std::to_string(now);
    std::error_code error;
    std::filesystem::rename(path, newPath, error);
    if (error)
        return false;
    // Left behind, the journal could be rolled back into the next database at this path. Often
    // there is none, so an error here is ignored.
    std::filesystem::rename(path + "-journal", newPath + "-journal", error);
    Log::Error("The database is damaged and is set aside as " + newPath);
    return true;
}

std::string ColumnBytes(sqlite3_stmt* statement, int column)
{
    // SQLite gives a null pointer for an empty blob as well as for NULL, and both become an empty
    // string.
    auto const data = static_cast<char const*>(sqlite3_column_blob(statement, column));
    return data ? std::string(data, std::size_t(sqlite3_column_bytes(statement, column))) : std::string();
}

bool IsDamage(int code) { return code == SQLITE_CORRUPT || code == SQLITE_NOTADB; }

// Logs a failed write and makes its error. A full disk gets an error of its own, and its listeners
// are called from the main loop, after the present call.
ErrorPtr Report(std::string const& message, int code)
{
    Log::Error(message);
    if (code != SQLITE_FULL)
        return Error::Make(message, ErrorCode::IOError);
    MainLoop::Post([] { IOUtils::OnDiskFull()(); }); // Whoever listens may write, too.
    return Error::IOErrorDiskFull()->SetMessage(message);
}

// What can still be read of a table. Reading by row number needs no index, and can go on behind a damaged page.
std::vector<AppDB::Row> Salvage(sqlite3* connection, std::string const& table)
{
    constexpr int MostFailures = 10'000; // More rows than any table has lost in one place.
    std::vector<AppDB::Row> rows;
    sqlite3_stmt* statement = nullptr;
    auto const sql = "SELECT rowid, key, modTime, data FROM " + table + " WHERE rowid >= ? ORDER BY rowid";
    if (sqlite3_prepare_v2(connection, sql.c_str(), -1, &statement, nullptr) != SQLITE_OK)
        return rows;
    int64_t next = 1;
    // Each failure moves the start one row on. If rows 41 to 60 are unreadable, the query fails
    // for 41, 42 and so on, and picks up again at 61 after 20 failures.
    for (int failures = 0; failures < MostFailures; ++failures, ++next) {
        sqlite3_bind_int64(statement, 1, next);
        while (sqlite3_step(statement) == SQLITE_ROW) {
            // A damaged page can yield any row number. The clamp never lets the start move back:
            // if 41 is next and the row claims to be 7, the search goes on at 42.
            next = std::clamp<int64_t>(sqlite3_column_int64(statement, 0), next, INT32_MAX) + 1;
            rows.push_back({.Key = ColumnBytes(statement, 1),
                .ModTime = sqlite3_column_int64(statement, 2),
                .Data = ColumnBytes(statement, 3)});
        }
        // Reset repeats the error of the last step, so SQLITE_OK means that the end of the table
        // was reached.
        if (sqlite3_reset(statement) == SQLITE_OK)
            break;
    }
    sqlite3_finalize(statement);
    return rows;
}

}

void AppDB::Close::operator()(sqlite3* connection) const { sqlite3_close_v2(connection); }
void AppDB::Finalize::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

// One run of a prepared statement.
class AppDB::Query {
public:
    Query(AppDB& db, DBKeyType keyType, Operation operation) : _db(db), _conn(db._conn.get())
    {
        // Prepared at the first use and kept until Disconnect. A failed preparation leaves it
        // null, so the next query tries again.
        auto& statement = db._statements[std::size_t(keyType)][operation];
        if (!statement) {
            sqlite3_stmt* prepared = nullptr;
            sqlite3_prepare_v3(_conn, MakeSql(TableNames[keyType], operation).c_str(), -1, SQLITE_PREPARE_PERSISTENT,
                &prepared, nullptr);
            statement.reset(prepared);
        }
        _statement = statement.get();
    }
    ~Query()
    {
        if (!_statement)
            return; // It couldn't be prepared: the table isn't ours.
        // Ends the statement's hold on the database and makes it ready for its next run. The
        // bindings are cleared because they point to bytes of the caller.
        sqlite3_reset(_statement);
        sqlite3_clear_bindings(_statement);
    }
    Query(Query const&) = delete;

    // The bytes must live as long as the query.
    Query& Text(std::string_view text)
    {
        // Parameters are numbered in the order of the calls. A null pointer would bind NULL, which
        // the key column refuses, so an empty view is bound as empty text.
        sqlite3_bind_text64(
            _statement, ++_parameter, text.data() ? text.data() : "", text.size(), SQLITE_STATIC, SQLITE_UTF8);
        return *this;
    }
    Query& Blob(std::string_view data)
    {
        // An empty view is stored as an empty blob, not as NULL.
        sqlite3_bind_blob64(_statement, ++_parameter, data.data() ? data.data() : "", data.size(), SQLITE_STATIC);
        return *this;
    }
    Query& Number(int64_t number)
    {
        sqlite3_bind_int64(_statement, ++_parameter, number);
        return *this;
    }

    // True for each row. What stops it otherwise is told by HasFailed.
    bool Next()
    {
        _code = _statement ? sqlite3_step(_statement) : SQLITE_ERROR;
        if (HasFailed()) {
            // Copied at once, since the next call on the connection can replace it.
            _message = sqlite3_errmsg(_conn);
            // Kept in the database object, because Healing and Commit look at it after this query
            // is gone.
            _db._isDamaged |= IsDamage(sqlite3_errcode(_conn));
            // SQLite reports this when the file was moved or deleted under the open connection.
            _db._isRemoved |= sqlite3_extended_errcode(_conn) == SQLITE_READONLY_DBMOVED;
        }
        return _code == SQLITE_ROW;
    }
    int Code() const { return _code; }
    bool HasFailed() const { return _code != SQLITE_ROW && _code != SQLITE_DONE; }
    std::string const& Message() const { return _message; }

    int64_t NumberAt(int column) const { return sqlite3_column_int64(_statement, column); }
    std::string BytesAt(int column) const { return ColumnBytes(_statement, column); }

private:
    static std::string MakeSql(std::string const& table, Operation operation)
    {
        // The order of the question marks is a contract with the callers: Update takes the key
        // last, Insert takes it first.
        switch (operation) {
        case SelectData:
            return "SELECT data FROM " + table + " WHERE key = ?";
        case SelectHeader:
            return "SELECT size, modTime FROM " + table + " WHERE key = ?";
        case SelectAll:
            return "SELECT key, size, modTime, data FROM " + table;
        case SelectKeys: // No character comes after the last one.
            // The range can use the index of the key and, unlike LIKE, gives "%" and "_" no
            // special meaning. The prefix "game_" finds "game_1" but not "gamf".
            return "SELECT key FROM " + table + " WHERE key >= ?1 AND key < ?1 || char(1114111)";
        case Update:
            return "UPDATE " + table + " SET size = ?, modTime = ?, data = ? WHERE key = ?";
        case Insert:
            return "INSERT INTO " + table + " (key, size, modTime, data) VALUES (?,?,?,?)";
        case TouchRow:
            return "UPDATE " + table + " SET modTime = ? WHERE key = ?";
        case DeleteRow:
            return "DELETE FROM " + table + " WHERE key = ?";
        default:
            return "DELETE FROM " + table;
        }
    }

    AppDB& _db;
    sqlite3* _conn;
    sqlite3_stmt* _statement = nullptr;
    int _parameter = 0;
    int _code = SQLITE_OK;
    std::string _message;
};

// A blank path leaves the object without a connection: reads then throw, and writes return an
// error.
AppDB::AppDB(std::string const& dbPath) : _path(dbPath)
{
    if (Text::IsBlank(dbPath))
        return;
    std::error_code error;
    std::filesystem::create_directories(std::filesystem::path(dbPath).parent_path(), error);
    // For the database a file of one byte or none is a new one.
    if (std::filesystem::file_size(dbPath, error) <= 1 && !error && IOUtils::FileSize(dbPath + "-journal") <= 0)
        ReportDamage();

    // A file that isn't a database gives SQLITE_NOTADB and is healed. One that stays locked gives
    // SQLITE_BUSY, and this run works in memory.
    int const code = Open(dbPath);
    // Another program that holds the file, or a full disk, is no reason to part with good data.
    if (IsDamage(code) || code == SQLITE_CANTOPEN || code == SQLITE_ERROR)
        Heal();
    else if (code != SQLITE_OK)
        OpenInMemory();
}

AppDB::~AppDB() { Disconnect(); }

// Statements go before their connection. sqlite3_close_v2 would otherwise keep it, and the file,
// open until the last one is finalized.
void AppDB::Disconnect()
{
    for (auto& statements : _statements) {
        for (auto& statement : statements)
            statement.reset();
    }
    _conn.reset();
}

void AppDB::OpenInMemory()
{
    Log::Error("No database file can be opened. For now nothing will outlive this run.");
    ReportRefusal();
    if (IOUtils::FileSize(_path) == 0)
        IOUtils::FileDelete(_path); // The next start would miss its entries.
    Open(":memory:");
    _isInMemory = true;
}

// Moves the tables to the path once it is free. Null means that they were moved or that there was
// nothing to do, and after an error the database in memory is still in use.
ErrorPtr AppDB::LeaveMemory()
{
    // A file or journal with content at the path is never overwritten.
    if (!_isInMemory || IOUtils::FileSize(_path) > 0 || IOUtils::FileSize(_path + "-journal") > 0)
        return nullptr;
    auto const newPath = _path + ".new";
    std::error_code error;
    std::filesystem::create_directories(std::filesystem::path(_path).parent_path(), error);
    std::filesystem::remove(newPath, error);
    // VACUUM INTO accepts an empty file as its target, so the copy has its narrow rights from the
    // start.
    KeepFromOthers(newPath);
    // %Q quotes the path and doubles any quote in it.
    std::unique_ptr<char, void (*)(void*)> const copy(sqlite3_mprintf("VACUUM INTO %Q", newPath.c_str()), sqlite3_free);
    if (auto const failure = Execute(copy.get()))
        return failure;
    std::filesystem::rename(newPath, _path, error);
    // Open begins with Disconnect, which would destroy the only copy of the data. It is therefore
    // held here until the file has opened.
    auto memory = std::move(_conn);
    if (!error && Open(_path) == SQLITE_OK) {
        _isInMemory = false;
        return nullptr;
    }
    // Drops the statements before the old connection returns; they are prepared again when needed.
    Disconnect();
    _conn = std::move(memory);
    return Error::Make("The database can't be moved to " + _path, ErrorCode::IOError);
}

// The new file is complete before it takes the place of the old one.
void AppDB::Heal()
{
    // A removed file isn't damaged, so nothing has to be salvaged. The flag is cleared first, so
    // that the same removal isn't handled twice.
    if (std::exchange(_isRemoved, false)) {
        _isInMemory = true; // The open file can still be read.
        // If this fails, _isInMemory stays true and a later call can try again.
        LeaveMemory();
        return;
    }
    // The old connection must let go of the file before it is read anew and renamed.
    Disconnect();
    ReportDamage();
    std::array<std::vector<Row>, TableCount> tables;
    {
        sqlite3* connection = nullptr;
        // Without the CREATE flag, a missing file isn't replaced by an empty one.
        sqlite3_open_v2(_path.c_str(), &connection, SQLITE_OPEN_READWRITE, nullptr);
        std::unique_ptr<sqlite3, Close> const damaged(connection);
        // Makes it read a file that is shorter than its header says.
        sqlite3_exec(connection, "PRAGMA writable_schema = ON", nullptr, nullptr, nullptr);
        for (std::size_t table = 0; table < tables.size(); ++table)
            tables[table] = Salvage(connection, TableNames[table]);
    }
    // Cleared before fill writes, or its Commit would start another Heal.
    _isDamaged = false;
    // Writes the salvaged rows to whichever database is open, first the new file and, if need be,
    // memory. True only if all of them were stored.
    auto const fill = [&] {
        bool isWhole = !Begin();
        for (std::size_t table = 0; table < tables.size(); ++table) {
            // A row that fails doesn't stop the rest. Of two salvaged rows with the same key the
            // later one stays, as Set updates the first.
            for (auto const& row : tables[table])
                isWhole &= !Set(DBKeyType(table), row.Key, row.ModTime, row.Data);
        }
        // Commit comes first in the condition because it has to end the transaction even when a
        // row has failed.
        return !Commit() && isWhole;
    };

    auto const newPath = _path + ".new";
    std::error_code error;
    std::filesystem::remove(newPath, error);
    // A journal from an interrupted attempt could be rolled back into the new file.
    std::filesystem::remove(newPath + "-journal", error);
    bool const isWritten = Open(newPath) == SQLITE_OK && fill();
    Disconnect();
    std::filesystem::remove(newPath + "-journal", error);
    // The damaged file leaves its place only when the copy is whole. If it can't be renamed, it
    // stays where it is.
    if (isWritten && SetAside(_path)) {
        std::filesystem::rename(newPath, _path, error);
        if (!error && Open(_path) == SQLITE_OK)
            return;
    }
    // The rows are still held here, so this run keeps them even without a file.
    OpenInMemory();
    fill();
}

// Runs a call and, if it found the database damaged or removed, repairs it and runs the call once
// more. The callable can thus run twice and must build its result afresh each time. The second
// result stands, even if it is a failure.
template<typename Use>
auto AppDB::Healing(Use const& use)
{
    auto result = use();
    if ((!_isDamaged && !_isRemoved) || _isInTransaction) // A transaction fails as a whole, and Commit heals.
        return result;
    Heal();
    return use();
}

// Opens a database with all its tables and returns SQLite's code. After a failure there is no
// connection, not even the previous one.
int AppDB::Open(std::string const& path)
{
    Disconnect();
    if (path != ":memory:")
        KeepFromOthers(path);
    sqlite3* connection = nullptr;
    int code = sqlite3_open_v2(path.c_str(), &connection, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, nullptr);
    // SQLite can hand out a connection even when opening fails, and it has to be closed all the
    // same.
    _conn.reset(connection);
    if (code == SQLITE_OK) {
        // Waits up to two seconds for a lock held by somebody else before giving SQLITE_BUSY.
        sqlite3_busy_timeout(connection, 2000);
        // In this mode a finished transaction cuts the journal to zero bytes but leaves the file.
        // That is why other methods test the journal's size, not its existence.
        code = sqlite3_exec(connection, "PRAGMA journal_mode = TRUNCATE", nullptr, nullptr, nullptr);
    }
    if (code == SQLITE_OK) {
        // At once, so that the first start waits for the disk only once.
        std::string sql = "BEGIN;";
        for (auto const table : TableNames)
            sql += "CREATE TABLE IF NOT EXISTS " + std::string(table)
                + " (key varchar primary key not null, size integer, modTime integer, data blob);";
        code = sqlite3_exec(connection, (sql + "COMMIT").c_str(), nullptr, nullptr, nullptr);
    }
    if (code != SQLITE_OK) {
        // The message belongs to the connection and must be read before the reset.
        Log::Error("Failed to Setup DB. Exception: "
            + std::string(connection ? sqlite3_errmsg(connection) : sqlite3_errstr(code)));
        _conn.reset();
    }
    return code;
}

void AppDB::RequireOpen(char const* message) const
{
    if (!_conn)
        throw std::logic_error(message);
}

// A missing key and a failed read both give an empty string; only the failure is logged.
std::string AppDB::Get(DBKeyType keyType, std::string_view key)
{
    RequireOpen("AppDB::Get: Called before Init");
    // The cast turns a negative value into a large one, so one comparison covers both ends.
    if (unsigned(keyType) >= TableCount)
        return {};
    return Healing([&]() -> std::string {
        Query query(*this, keyType, SelectData);
        if (query.Text(key).Next())
            return query.BytesAt(0);
        if (query.HasFailed())
            Log::Error("Failed to Get DB " + std::string(TableNames[keyType]) + " Exception: " + query.Message());
        return {};
    });
}

// Reads the stored size and time without loading the data. A missing key gives a default Header.
AppDB::Header AppDB::GetBLOBHeader(DBKeyType keyType, std::string_view key)
{
    RequireOpen("AppDB::Get: Called before Init");
    if (unsigned(keyType) >= TableCount)
        return {};
    return Healing([&]() -> Header {
        Query query(*this, keyType, SelectHeader);
        if (query.Text(key).Next())
            return {int(query.NumberAt(0)), query.NumberAt(1)};
        if (query.HasFailed())
            Log::Error("Failed to Get DB " + std::string(TableNames[keyType]) + " Exception: " + query.Message());
        return {};
    });
}

std::vector<AppDB::Row> AppDB::GetAll(DBKeyType keyType)
{
    RequireOpen("AppDB::GetAll: Called before Init");
    if (unsigned(keyType) >= TableCount)
        return {};
    return Healing([&] {
        std::vector<Row> rows;
        Query query(*this, keyType, SelectAll);
        // If a step fails and no repair follows, the rows read so far are still returned.
        while (query.Next())
            rows.push_back({query.BytesAt(0), int(query.NumberAt(1)), query.NumberAt(2), query.BytesAt(3)});
        if (query.HasFailed())
            Log::Error("Failed to GetAll DB " + std::string(TableNames[keyType]) + " Exception: " + query.Message());
        return rows;
    });
}

std::vector<std::string> AppDB::GetKeys(DBKeyType keyType, std::string_view prefix)
{
    RequireOpen("AppDB::GetKeys: Called before Init");
    return Healing([&] {
        std::vector<std::string> keys;
        Query query(*this, keyType, SelectKeys);
        // Bound once, though the statement uses it twice as ?1.
        query.Text(prefix);
        while (query.Next())
            keys.push_back(query.BytesAt(0));
        if (query.HasFailed())
            Log::Error("Failed to GetKeys DB " + std::string(TableNames[keyType]) + " Exception: " + query.Message());
        return keys;
    });
}

ErrorPtr AppDB::Write(Query& query, char const* operation, DBKeyType keyType)
{
    // One step is enough to carry out a statement that returns no rows.
    query.Next();
    if (!query.HasFailed())
        return nullptr;
    return Report(
        "Failed to " + std::string(operation) + " DB " + TableNames[keyType] + " Exception: " + query.Message(),
        query.Code());
}

// Tries an update first and inserts only if no row had the key. The size column is taken from the
// data, so the two agree.
ErrorPtr AppDB::Set(DBKeyType keyType, std::string_view key, int64_t modTime, std::string_view data)
{
    if (!_conn || unsigned(keyType) >= TableCount)
        return Error::Make("AppDB::Set: Called before Init", ErrorCode::IOError);
    return Healing([&]() -> ErrorPtr {
        {
            // Lives in its own block, so the update is reset before the insert starts.
            Query query(*this, keyType, Update);
            query.Number(int64_t(data.size())).Number(modTime).Blob(data).Text(key);
            if (auto const error = Write(query, "Set", keyType))
                return error;
        }
        // SQLite counts each matched row, even if its values stay the same, so 0 means that the
        // key is missing.
        if (sqlite3_changes(_conn.get()) > 0)
            return nullptr;
        Query query(*this, keyType, Insert);
        query.Text(key).Number(int64_t(data.size())).Number(modTime).Blob(data);
        return Write(query, "Set", keyType);
    });
}

// A missing key isn't an error: no row changes and the result is null.
ErrorPtr AppDB::Touch(DBKeyType keyType, std::string_view key, int64_t modTime)
{
    if (!_conn || unsigned(keyType) >= TableCount)
        return Error::Make("AppDB::Touch: Called before Init", ErrorCode::IOError);
    return Healing([&] {
        Query query(*this, keyType, TouchRow);
        query.Number(modTime).Text(key);
        return Write(query, "Touch", keyType);
    });
}

ErrorPtr AppDB::Delete(DBKeyType keyType, std::string_view key)
{
    if (!_conn || unsigned(keyType) >= TableCount)
        return Error::Make("AppDB::Delete: Called before Init", ErrorCode::IOError);
    return Healing([&] {
        Query query(*this, keyType, DeleteRow);
        query.Text(key);
        return Write(query, "Delete", keyType);
    });
}

ErrorPtr AppDB::DeleteAll(DBKeyType keyType)
{
    if (!_conn || unsigned(keyType) >= TableCount)
        return Error::Make("AppDB::DeleteAll: Called before Init", ErrorCode::IOError);
    return Healing([&] {
        Query query(*this, keyType, DeleteRows);
        return Write(query, "DeleteAll", keyType);
    });
}

ErrorPtr AppDB::Execute(char const* sql)
{
    int const code = _conn ? sqlite3_exec(_conn.get(), sql, nullptr, nullptr, nullptr) : SQLITE_MISUSE;
    if (code == SQLITE_OK)
        return nullptr;
    return Report("Failed to " + std::string(sql)
            + " DB Exception: " + (_conn ? sqlite3_errmsg(_conn.get()) : "Called before Init"),
        code);
}

ErrorPtr AppDB::Begin()
{
    auto const error = Execute("BEGIN");
    // Set only if the transaction has started. Until Commit, Healing then leaves repairs alone, as
    // they would replace the connection in the middle of it.
    _isInTransaction |= !error;
    return error;
}

// Ends the transaction and makes up for repairs put off during it. The error is returned even
// after a repair, so the caller knows that the writes didn't go through.
ErrorPtr AppDB::Commit()
{
    auto const error = Execute("COMMIT");
    // Some failures have ended it already.
    if (error && _conn && !sqlite3_get_autocommit(_conn.get()))
        Execute("ROLLBACK");
    _isInTransaction = false;
    if (_isDamaged || _isRemoved)
        Heal();
    return error;
}

void AppDB::DeleteSetAside() const
{
    std::filesystem::path const path(_path);
    std::error_code error;
    for (auto const& file : std::filesystem::directory_iterator(path.parent_path(), error)) {
        // For "app.db" this matches names such as "app.db.broken-1000" and also
        // "app.db.broken-1000-journal". If the folder can't be read, the loop has nothing to
        // visit.
        if (file.path().filename().string().starts_with(path.filename().string() + BrokenMark))
            IOUtils::FileDelete(file.path().string());
    }
}

void AppDB::SimulateFullDisk(bool isFull)
{
    // No limit lies below the present size.
    Execute(isFull ? "PRAGMA max_page_count = 1" : "PRAGMA max_page_count = 1000000");
}

// Writes then fail as read-only, but not as DBMOVED, so no repair starts.
void AppDB::SimulateLockedDisk(bool isLocked) { Execute(isLocked ? "PRAGMA query_only = 1" : "PRAGMA query_only = 0"); }

void AppDB::FinishWrites(std::string const& file)
{
    // A journal with content is left by an unfinished write. Opening the database lets SQLite roll
    // it back, and the object closes the file again at once.
    if (IOUtils::FileSize(file + "-journal") > 0)
        AppDB const recovered(file);
}

}
