#pragma once

#include <concepts>
#include <cstdint>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "Backend/Json.h"

struct sqlite3;
struct sqlite3_stmt;

namespace Lark::Backend {

// A value that goes into a statement or comes out of one.
struct Value : std::variant<std::nullptr_t, int64_t, double, std::string> {
    Value(std::nullptr_t) {}
    Value(std::integral auto number) : variant(int64_t(number)) {}
    Value(double number) : variant(number) {}
    Value(std::string_view text) : variant(std::string(text)) {}
    Value(std::string text) : variant(std::move(text)) {}
    Value(char const* text) : variant(std::string(text)) {}
};

// One row of a result. Columns are read by name, so an expression needs an `AS`. An unknown name throws DatabaseError.
class Row {
public:
    using Names = std::shared_ptr<std::vector<std::string> const>;

    // Without values it stands for a row that wasn't found: every column is null.
    Row(Names names, std::vector<Value> values) : _names(std::move(names)), _values(std::move(values)) {}

    // Whether the row was found.
    explicit operator bool() const { return !_values.empty(); }

    bool IsNull(std::string_view column) const;
    int64_t Int(std::string_view column) const;       // 0 for null and text.
    double Real(std::string_view column) const;       // The same.
    bool Flag(std::string_view column) const { return Int(column) != 0; }
    std::string Text(std::string_view column) const;  // Empty for null; numbers as text.
    JsonObject Object(std::string_view column) const; // Of a column that holds a JSON object; empty for null.

private:
    friend class Database;
    Value const& At(std::string_view column) const;
    std::string const& OnlyColumn() const;

    Names _names;
    std::vector<Value> _values;
};

class DatabaseError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// The one file that holds the server's state. Every failure throws DatabaseError.
// Used by one thread at a time: the server handles calls one after the other.
class Database {
public:
    explicit Database(std::string const& file);
    ~Database();
    Database(Database const&) = delete;

    // Values take the places of the question marks. Statements are prepared once and kept.
    template<typename... Values>
    std::vector<Row> Select(char const* sql, Values const&... values)
    {
        return Run(sql, {Value(values)...}).Rows;
    }
    // The first row. Test it with `if (!row)`.
    template<typename... Values>
    Row SelectOne(char const* sql, Values const&... values)
    {
        Outcome outcome = Run(sql, {Value(values)...});
        return outcome.Rows.empty() ? Row(outcome.Names, {}) : std::move(outcome.Rows.front());
    }
    template<typename... Values>
    bool Exists(char const* sql, Values const&... values)
    {
        return !Select(sql, values...).empty();
    }

    // For statements with one column. Without a row, SelectInt gives 0 and SelectText an empty text.
    template<typename... Values>
    int64_t SelectInt(char const* sql, Values const&... values)
    {
        Row const row = SelectOne(sql, values...);
        return row.Int(row.OnlyColumn());
    }
    template<typename... Values>
    std::string SelectText(char const* sql, Values const&... values)
    {
        Row const row = SelectOne(sql, values...);
        return row.Text(row.OnlyColumn());
    }
    template<typename... Values>
    std::vector<int64_t> SelectInts(char const* sql, Values const&... values)
    {
        std::vector<int64_t> numbers;
        for (Row const& row : Select(sql, values...))
            numbers.push_back(row.Int(row.OnlyColumn()));
        return numbers;
    }

    // Returns the number of rows changed.
    template<typename... Values>
    int Execute(char const* sql, Values const&... values)
    {
        Run(sql, {Value(values)...});
        return Changes();
    }
    void ExecuteScript(std::string const& sql);
    int64_t LastId() const;

    // What `caller()` gives in statements and views: the golfer whose request is being handled, or 0.
    void SetCaller(int64_t userId) { _callerId = userId; }

private:
    Database() = default; // Once this is done, whatever fails closes the connection.

    struct Statement {
        sqlite3_stmt* Handle = nullptr;
        Row::Names Names;
    };
    struct Outcome {
        Row::Names Names;
        std::vector<Row> Rows;
    };
    Statement const& Prepare(char const* sql);
    Outcome Run(char const* sql, std::vector<Value> const& values);
    int Changes() const;
    [[noreturn]] void Fail(char const* sql) const;

    sqlite3* _connection = nullptr;
    int64_t _callerId = 0;
    std::map<std::string, Statement, std::less<>> _statements;
};

// Undoes what happened since, unless Commit was reached.
class Transaction {
public:
    explicit Transaction(Database& database);
    ~Transaction();
    Transaction(Transaction const&) = delete;
    void Commit();

private:
    Database& _database;
    bool _isOpen = true;
};

}
