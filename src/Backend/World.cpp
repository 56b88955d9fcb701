/*
 * Fills the server's database with the tables and first content of each feature, and keeps its
 * numbers ahead of those given before. PrepareWorld makes the tables, raises the numbers with
 * GoOnFrom and then runs AddWorld for the features that the table Features doesn't list yet.
 * AddWorld works through a World, which hands it the database, the packaged files and repeatable
 * random numbers. IsOutdated and AddLastNumbers deal with an older state: whether its tables
 * differ, and which numbers it has reached.
 */
#include "Backend/World.h"

#include <algorithm>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "Backend/Games/GameSaving.h"
#include "Backend/Games/PlayedRounds.h"
#include "Backend/Time.h"

namespace Lark::Backend {

namespace {

// Which features the state holds, with the tables that they had.
constexpr char const* FeatureTable = "CREATE TABLE IF NOT EXISTS Features (Name TEXT PRIMARY KEY, Tables TEXT)";

// FNV-1a over the bytes. Unlike std::hash, it gives the same seed for the same text with any
// standard library.
uint64_t ToSeed(std::string_view text)
{
    uint64_t seed = 14695981039346656037u;
    for (unsigned char const letter : text)
        seed = (seed ^ letter) * 1099511628211u;
    return seed;
}

}

World::World(Database& database, std::string folder, std::string_view seed, LastNumbers former)
    : Db(database), _folder(std::move(folder)), _random(ToSeed(seed)), _former(std::move(former))
{
}

int64_t World::FormerNumber(std::string_view name) const
{
    auto const found = _former.find(name);
    return found == _former.end() ? 0 : found->second;
}

Json World::Read(std::string const& file) const { return ReadWorldFile(_folder, file); }

// The distributions of the standard library differ from one machine to the next.
int64_t World::FindGolfer(std::string const& name) const
{
    int64_t const id = Db.SelectInt("SELECT Id FROM Users WHERE Email = ?", name + "@lark.example");
    // Ids count from 1 here: 0 stands for no such row.
    if (id == 0)
        throw std::runtime_error("The world has no golfer " + name);
    return id;
}

// Both ends are included: Int(1, 6) adds a remainder of 0 to 5 to 1. The range must hold at least
// one number, so Pick needs a list that isn't empty.
int World::Int(int lowest, int highest) { return lowest + int(_random() % uint64_t(highest - lowest + 1)); }
double World::Real(double lowest, double highest)
{
    // The upper 53 bits fill a double exactly, and the factor brings them to 0 or more and below
    // 1. So Chance(0) never holds and Chance(1) always does.
    return lowest + (highest - lowest) * double(_random() >> 11) * 0x1p-53;
}

bool IsOutdated(Database& database)
{
    database.ExecuteScript(FeatureTable);
    // IF NOT EXISTS leaves an older table of another shape as it is, so its columns are counted:
    // Name and Tables make two.
    if (database.Select("PRAGMA table_info(Features)").size() != 2)
        return true;
    return std::ranges::any_of(AllFeatures(), [&](Feature const* feature) {
        Row const stored = database.SelectOne("SELECT Tables FROM Features WHERE Name = ?", feature->Name);
        // A feature without a row doesn't make the file outdated: PrepareWorld adds it.
        return stored && stored.Text("Tables") != feature->Tables;
    });
}

void AddLastNumbers(Database& oldState, LastNumbers& numbers)
{
    for (char const* sql : {"SELECT name AS Name, seq AS Last FROM sqlite_sequence", "SELECT Name, Last FROM Counters",
             "SELECT 'Courses' AS Name, max(Change) AS Last FROM Courses"}) {
        // Caught for each query by itself, so that a missing table doesn't stop the others.
        try {
            for (Row const& row : oldState.Select(sql)) {
                int64_t& number = numbers[row.Text("Name")];
                number = std::max(number, row.Int("Last"));
            }
        } catch (DatabaseError const&) {
            // That version had no such table.
        }
    }
}

void GoOnFrom(Database& database, LastNumbers const& former)
{
    for (auto const& [name, number] : former) {
        database.Execute("UPDATE Counters SET Last = max(Last, ?) WHERE Name = ?", number, name);
        database.Execute("UPDATE sqlite_sequence SET seq = max(seq, ?) WHERE name = ?", number, name);
        // SQLite lists a table in sqlite_sequence only after its first insert, so the update above
        // misses tables that are still empty.
        database.Execute("INSERT INTO sqlite_sequence SELECT name, ? FROM sqlite_master WHERE name = ? "
                         "AND sql LIKE '%AUTOINCREMENT%' AND name NOT IN (SELECT name FROM sqlite_sequence)",
            number, name);
    }
}

// The state may be a backup, while phones know the numbers that were given after it. Counted in tens of seconds, the time
// is ahead of those: a server gives fewer.
LastNumbers NumbersOfThisStart(Database& database)
{
    constexpr int64_t start2020 = 1577836800;
    LastNumbers numbers;
    AddLastNumbers(database, numbers);
    for (auto& [name, number] : numbers)
        number = std::max(number, (UnixNow() - start2020) / 10);
    return numbers;
}

void PrepareWorld(Database& database, std::string const& folder, std::function<LastNumbers()> const& readFormer)
{
    database.ExecuteScript(FeatureTable);
    Transaction transaction(database);
    // Has to be asked before the loop below adds rows to Features.
    bool const isNew = !database.Exists("SELECT 1 FROM Features");
    LastNumbers const last = !isNew ? NumbersOfThisStart(database) : readFormer ? readFormer() : LastNumbers();
    for (Feature const* feature : AllFeatures())
        database.ExecuteScript(feature->Tables);
    // After the tables exist, and before any AddWorld inserts rows that take numbers.
    GoOnFrom(database, last);
    RepackPlayedRounds(database);
    LeaveVersionsOfOldGames(database);
    for (Feature const* feature : AllFeatures()) {
        // Name is the primary key, so a feature that is already listed changes no row and its
        // world isn't added twice.
        if (database.Execute("INSERT OR IGNORE INTO Features VALUES (?, ?)", feature->Name, feature->Tables) > 0) {
            // Seeded by its own name, a feature draws the same numbers whichever others come
            // before it.
            World world(database, folder, feature->Name, last);
            if (feature->AddWorld)
                feature->AddWorld(world);
            UpdatePlayedRounds(database, UnixNow());
        }
    }
    transaction.Commit();
}

void AddAllCalls(Api& api)
{
    for (Feature const* feature : AllFeatures())
        feature->AddCalls(api);
}

Json ReadWorldFile(std::string const& folder, std::string const& file)
{
    std::ifstream stream(folder + "/" + file, std::ios::binary);
    std::ostringstream text;
    text << stream.rdbuf();
    // Set when the file couldn't be opened.
    if (!stream)
        throw std::runtime_error("Can't read " + folder + "/" + file);
    try {
        return Parse(text.str());
    } catch (std::exception const& error) {
        throw std::runtime_error(folder + "/" + file + ": " + error.what());
    }
}

}
