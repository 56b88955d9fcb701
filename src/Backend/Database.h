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

class Row {
public:
    explicit Row(std::vector<Value> values) : _values(std::move(values)) {}
    bool IsNull(size_t column) const { return _values.at(column).index() == 0; }
    int64_t Int(size_t column) const;       // 0 for null and text.
    double Real(size_t column) const;       // The same.
    std::string Text(size_t column) const;  // Empty for null; numbers as text.

private:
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
        return Run(sql, {Value(values)...});
    }
    // Answers the first row's first column, or null when there is no row.
    template<typename... Values>
    Row SelectOne(char const* sql, Values const&... values)
    {
        auto rows = Run(sql, {Value(values)...});
        return rows.empty() ? Row(std::vector<Value>(16, nullptr)) : std::move(rows.front());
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

private:
    std::vector<Row> Run(char const* sql, std::vector<Value> const& values);
    int Changes() const;

    sqlite3* _connection = nullptr;
    std::map<std::string, sqlite3_stmt*, std::less<>> _statements;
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
