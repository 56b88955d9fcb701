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
// Each write is done when it returns: whenever the program ends, the file holds the old or the new value of every key.
// A file that is no database any more is set aside as "PATH.broken-TIME" and a new one takes its place. When no file
// can be opened at all, values last as long as the program.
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

    // A blank path leaves the database closed. Reading from it then throws, as a mistake of the program.
    explicit AppDB(std::string const& dbPath);
    ~AppDB() override;

    // Call before a database is moved: after an interrupted write its old content is in a journal that stays behind.
    static void FinishWrites(std::string const& file);
    AppDB(AppDB const&) = delete;

    // Empty, or zeros, for a key that isn't there and for an unknown table.
    std::string Get(DBKeyType keyType, std::string_view key);
    Header GetBLOBHeader(DBKeyType keyType, std::string_view key);
    std::vector<Row> GetAll(DBKeyType keyType);

    // After an error, which is logged too, the table is as it was.
    ErrorPtr Set(DBKeyType keyType, std::string_view key, int64_t modTime, std::string_view data);
    ErrorPtr Touch(DBKeyType keyType, std::string_view key, int64_t modTime);
    ErrorPtr Delete(DBKeyType keyType, std::string_view key);
    ErrorPtr DeleteAll(DBKeyType keyType);

    // What is written in between is done together by Commit: the disk, which takes its time, is waited for once, and a
    // program that ends before leaves the old values. After an error of Begin each write is done on its own.
    ErrorPtr Begin();
    ErrorPtr Commit();

private:
    enum Operation {
        SelectData,
        SelectHeader,
        SelectAll,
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
    void RequireOpen(char const* message) const;
    ErrorPtr Write(Query& query, char const* operation, DBKeyType keyType);
    ErrorPtr Execute(char const* sql);

    std::unique_ptr<sqlite3, Close> _conn;
    // Prepared at first use and kept.
    std::array<std::array<std::unique_ptr<sqlite3_stmt, Finalize>, OperationCount>, TableCount> _statements;
};

}
