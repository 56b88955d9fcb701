/*
 * Runs SQL on one SQLite connection and copies the results into rows of typed values. The
 * templates in the header turn their arguments into a list of values for Run, which takes the
 * compiled statement from Prepare, binds the values, steps to the end and copies each row, so a
 * Row stays valid when the statement is used again. Rows share the column names with the kept
 * statement. Transaction brackets such calls on the same connection and rolls back if Commit
 * wasn't reached.
 */
#include "Backend/Database.h"

#include <algorithm>

#include <sqlite3.h>

#include "Backend/Time.h"
#include "Core/Folding.h"
#include "Core/Log.h"

namespace Lark::Backend {

Value const& Row::At(std::string_view column) const
{
    // At returns a reference, so the null for a row that wasn't found must outlive the call.
    static Value const null(nullptr);
    auto const found = std::ranges::find(*_names, column);
    // Checked before the values, so a misspelt column throws even if no row was found.
    if (found == _names->end())
        throw DatabaseError("The statement has no column " + std::string(column));
    return _values.empty() ? null : _values[size_t(found - _names->begin())];
}

std::string const& Row::OnlyColumn() const
{
    if (_names->size() != 1)
        throw DatabaseError("The statement must have one column");
    return _names->front();
}

bool Row::IsNull(std::string_view column) const { return std::holds_alternative<std::nullptr_t>(At(column)); }

int64_t Row::Int(std::string_view column) const
{
    Value const& value = At(column);
    if (auto const* number = std::get_if<int64_t>(&value))
        return *number;
    auto const* real = std::get_if<double>(&value);
    // The fraction is cut off: 2.9 gives 2 and -2.9 gives -2.
    return real ? int64_t(*real) : 0;
}

double Row::Real(std::string_view column) const
{
    auto const* real = std::get_if<double>(&At(column));
    return real ? *real : double(Int(column));
}

std::string Row::Text(std::string_view column) const
{
    Value const& value = At(column);
    if (auto const* text = std::get_if<std::string>(&value))
        return *text;
    return IsNull(column) ? "" : std::to_string(Int(column));
}

JsonObject Row::Object(std::string_view column) const
{
    // A null would reach Parse as empty text, so it is answered here.
    if (IsNull(column))
        return {};
    return std::move(Parse(Text(column)).as_object());
}

namespace {

void Caller(sqlite3_context* context, int, sqlite3_value**)
{
    // The pointer leads to _callerId itself, so SetCaller takes effect without registering the
    // function again.
    sqlite3_result_int64(context, *static_cast<int64_t const*>(sqlite3_user_data(context)));
}

// Takes the place of SQLite's own unixepoch(), so that the server has one clock.
void Now(sqlite3_context* context, int, sqlite3_value**) { sqlite3_result_int64(context, UnixNow()); }

// fold(text): the text as people search for it.
void Fold(sqlite3_context* context, int, sqlite3_value** arguments)
{
    auto const* text = reinterpret_cast<char const*>(sqlite3_value_text(arguments[0]));
    // SQLite hands over a null pointer for NULL, so fold(NULL) is an empty text and not NULL.
    std::string const folded = text ? Lark::Text::Fold(text) : "";
    // SQLITE_TRANSIENT makes SQLite copy the text, as folded is gone when this returns.
    sqlite3_result_text(context, folded.data(), int(folded.size()), SQLITE_TRANSIENT);
}

}

Database::Database(std::string const& file) : Database()
{
    // SQLite sets the handle even when opening fails, so the message can be read from it and the
    // destructor has something to close.
    if (sqlite3_open(file.c_str(), &_connection) != SQLITE_OK)
        throw DatabaseError("Can't open " + file + ": " + sqlite3_errmsg(_connection));
    sqlite3_busy_timeout(_connection, 5000); // First, as the rest may have to wait, too.
    // Only fold is marked deterministic: the results of the other two change between calls with
    // the same arguments.
    sqlite3_create_function(
        _connection, "fold", 1, SQLITE_UTF8 | SQLITE_DETERMINISTIC, nullptr, Fold, nullptr, nullptr);
    sqlite3_create_function(
        _connection, "caller", 0, SQLITE_UTF8 | SQLITE_INNOCUOUS, &_callerId, Caller, nullptr, nullptr);
    // Registered for no arguments only, so unixepoch with arguments stays SQLite's own.
    sqlite3_create_function(
        _connection, "unixepoch", 0, SQLITE_UTF8 | SQLITE_INNOCUOUS, nullptr, Now, nullptr, nullptr);
    // A killed process loses nothing that it committed; the next start plays the log back.
    ExecuteScript("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA foreign_keys = ON;");
}

Database::~Database()
{
    // Before the close, as sqlite3_close refuses while a statement is still there.
    for (auto const& [sql, statement] : _statements)
        sqlite3_finalize(statement.Handle);
    sqlite3_close(_connection);
}

void Database::ExecuteScript(std::string const& sql)
{
    // Runs the statements one by one and stops at the first error. What ran before it stays,
    // unless a transaction is rolled back.
    if (sqlite3_exec(_connection, sql.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK)
        throw DatabaseError(std::string(sqlite3_errmsg(_connection)) + " in: " + sql.substr(0, 200));
}

int64_t Database::LastId() const { return sqlite3_last_insert_rowid(_connection); }

int Database::Changes() const { return sqlite3_changes(_connection); }

void Database::Fail(char const* sql) const
{
    throw DatabaseError(std::string(sqlite3_errmsg(_connection)) + " in: " + sql);
}

Database::Statement const& Database::Prepare(char const* sql)
{
    // The map never moves its entries, so the reference that Run holds stays valid when later
    // statements are added.
    if (auto const found = _statements.find(std::string_view(sql)); found != _statements.end())
        return found->second;
    sqlite3_stmt* handle = nullptr;
    if (sqlite3_prepare_v2(_connection, sql, -1, &handle, nullptr) != SQLITE_OK)
        Fail(sql);
    auto names = std::make_shared<std::vector<std::string>>();
    for (int column = 0; column < sqlite3_column_count(handle); ++column)
        names->emplace_back(sqlite3_column_name(handle, column));
    // Reached only after success, so failing SQL isn't kept. The text is the key: values written
    // into it instead of bound would add an entry for each value.
    return _statements[sql] = {handle, std::move(names)};
}

Database::Outcome Database::Run(char const* sql, std::vector<Value> const& values)
{
    auto const& [statement, names] = Prepare(sql);
    // Resets on every way out, also when Fail throws. Otherwise the kept statement could hold its
    // lock, and its bindings would point at texts that are gone.
    struct Reset {
        sqlite3_stmt* Statement;
        ~Reset()
        {
            sqlite3_reset(Statement);
            sqlite3_clear_bindings(Statement);
        }
    } const reset{statement};

    for (int i = 0; i < int(values.size()); ++i) {
        // SQLite counts parameters from 1. Texts are bound without a copy, as the caller's values
        // outlive the reset. A value too many makes binding fail; a missing one leaves NULL.
        Value const& value = values[i];
        int code = SQLITE_OK;
        if (auto const* number = std::get_if<int64_t>(&value))
            code = sqlite3_bind_int64(statement, i + 1, *number);
        else if (auto const* real = std::get_if<double>(&value))
            code = sqlite3_bind_double(statement, i + 1, *real);
        else if (auto const* text = std::get_if<std::string>(&value))
            code = sqlite3_bind_text(statement, i + 1, text->data(), int(text->size()), SQLITE_STATIC);
        else
            code = sqlite3_bind_null(statement, i + 1);
        if (code != SQLITE_OK)
            Fail(sql);
    }

    std::vector<Row> rows;
    int code = sqlite3_step(statement);
    for (; code == SQLITE_ROW; code = sqlite3_step(statement)) {
        std::vector<Value> columns;
        for (int column = 0; column < sqlite3_column_count(statement); ++column) {
            // The type of the stored value decides, not the declared type of the column.
            switch (sqlite3_column_type(statement, column)) {
            case SQLITE_INTEGER:
                columns.emplace_back(int64_t(sqlite3_column_int64(statement, column)));
                break;
            case SQLITE_FLOAT:
                columns.emplace_back(sqlite3_column_double(statement, column));
                break;
            case SQLITE_NULL:
                columns.emplace_back(nullptr);
                break;
            default: {
                // An empty blob comes as a null pointer, from which no std::string may be made.
                auto const* bytes = static_cast<char const*>(sqlite3_column_blob(statement, column));
                columns.emplace_back(std::string(bytes ? bytes : "", size_t(sqlite3_column_bytes(statement, column))));
            }
            }
        }
        rows.emplace_back(names, std::move(columns));
    }
    // Broken constraints and a lock that stayed busy show up here, as the statement runs only
    // while it is stepped.
    if (code != SQLITE_DONE)
        Fail(sql);
    return {names, std::move(rows)};
}

// IMMEDIATE takes the write lock now, so the wait for it comes here and not at the first write
// halfway through. If it throws, the destructor doesn't run and nothing is rolled back.
Transaction::Transaction(Database& database) : _database(database) { _database.ExecuteScript("BEGIN IMMEDIATE"); }

Transaction::~Transaction()
{
    if (!_isOpen)
        return;
    // An exception that leaves a destructor ends the process, so a failed rollback is only logged.
    try {
        _database.ExecuteScript("ROLLBACK");
    } catch (DatabaseError const& error) {
        Log::Error(std::string("Rollback: ") + error.what());
    }
}

void Transaction::Commit()
{
    _database.ExecuteScript("COMMIT");
    // Only after success: if COMMIT throws, the destructor still rolls back.
    _isOpen = false;
}

}
