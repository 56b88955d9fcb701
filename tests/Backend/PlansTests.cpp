// What the server's statements read. It handles one call at a time, so a statement that reads all that golfers have ever
// done makes everybody wait, and longer with each round that is played.

#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

#include <doctest/doctest.h>

#include "Backend/Api.h"
#include "Backend/Server.h"
#include "Backend/World.h"

using namespace Lark::Backend;

namespace {

// Golfers don't make these longer, or they are soon emptied again.
std::set<std::string> const ShortTables{"Ads", "AuthorizationCodes", "Challenges", "ChangedGames", "Clubs",
    "Competitions", "CorrectedCareers", "Counters", "Countries", "Courses", "Features", "FederationMembers",
    "GolfersByLevels", "IdentityTokens", "json_each", "sqlite_master", "sqlite_sequence"};

// These read a whole table at the start of the server, or count an index.
std::set<std::string> const ReadAll{"SELECT count(Email) FROM Users",
    "INSERT OR IGNORE INTO ChangedGames SELECT Id FROM Games",
    "SELECT GameId FROM GameRounds GROUP BY GameId HAVING max(OpenUntil) < ?"};

// These name their column or table only when they run. Their conditions have a key.
std::set<std::string> const Composed{
    "UPDATE ChallengeMembers SET ", "UPDATE Relations SET ", "DELETE FROM ", "SELECT * FROM "};

// The texts of a source file but for the raw ones. Neighbours are one text, as for the compiler. What makes the world is
// left out: that happens once.
std::vector<std::string> ReadTexts(std::string const& source)
{
    std::vector<std::string> texts;
    bool isContinued = false;
    size_t functionStart = 0;
    for (size_t i = 0; i < source.size(); ++i) {
        if (source.compare(i, 3, "\n}\n") == 0) {
            functionStart = i;
        } else if (source.compare(i, 2, "//") == 0) {
            i = source.find('\n', i);
        } else if (source.compare(i, 3, "R\"(") == 0) {
            i = source.find(")\"", i) + 1;
        } else if (source[i] == '\'') {
            i += source[i + 1] == '\\' ? 3 : 2;
        } else if (source[i] == '"') {
            if (!isContinued)
                texts.emplace_back();
            while (source[++i] != '"')
                texts.back() += source[i] == '\\' ? source[++i] : source[i];
            isContinued = true;
            if (source.substr(functionStart, i - functionStart).find("World&") != std::string::npos)
                texts.back().clear();
        } else if (!std::isspace(static_cast<unsigned char>(source[i]))) {
            isContinued = false;
        }
    }
    return texts;
}

}

TEST_CASE("No statement of a call reads a table as a whole that grows with what golfers do")
{
    Database db(":memory:");
    Api const calls(db, {}, [](auto const&...) {}); // Has a table, too.
    PrepareWorld(db, FindWorldFolder());
    std::set<std::string> views;
    for (Row const& row : db.Select("SELECT name FROM sqlite_schema WHERE type = 'view'"))
        views.insert(row.Text("name"));

    int count = 0;
    for (auto const& file : std::filesystem::recursive_directory_iterator("src/Backend")) {
        if (file.path().extension() != ".cpp")
            continue;
        std::stringstream source;
        source << std::ifstream(file.path()).rdbuf();
        for (std::string sql : ReadTexts(source.str())) {
            std::string const first = sql.substr(0, sql.find(' ') + 1);
            if (views.contains(first.substr(0, first.find(' '))))
                sql = "SELECT * FROM " + sql; // What a list picks from.
            else if (first != "SELECT " && first != "INSERT " && first != "UPDATE " && first != "DELETE ")
                continue;
            if (Composed.contains(sql) || ReadAll.contains(sql))
                continue;
            INFO(file.path().string(), ": ", sql);
            ++count;
            for (Row const& step : db.Select(("EXPLAIN QUERY PLAN " + sql).c_str())) {
                std::istringstream detail(step.Text("detail"));
                std::string verb, table;
                detail >> verb >> table;
                // A view's own tables have steps of their own, and so has what stands in brackets.
                bool const isFine = verb != "SCAN" || ShortTables.contains(table) || views.contains(table)
                    || table.starts_with('(') || table == "CONSTANT";
                CHECK_MESSAGE(isFine, step.Text("detail"));
            }
        }
    }
    CHECK(count > 300);
}
