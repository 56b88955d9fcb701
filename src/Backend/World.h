#pragma once

#include <functional>
#include <map>
#include <random>
#include <span>
#include <string>
#include <string_view>

#include "Backend/Database.h"
#include "Backend/Json.h"

namespace Lark::Backend {

class Api;
struct PlayedRound;
struct Request;
struct RoundProgress;

// The highest number of each kind that a state has given: the tables that count by themselves, and the counters.
using LastNumbers = std::map<std::string, int64_t, std::less<>>;

// Makes what the server holds at its first start. The same seed gives the same world.
class World {
public:
    World(Database& database, std::string folder, std::string_view seed, LastNumbers former = {});

    Database& Db;

    // Of the state that this world follows: phones still have its numbers, and may send them. 0 for none.
    int64_t FormerNumber(std::string_view name) const;

    std::string const& Folder() const { return _folder; }
    // A file of the packaged world.
    Json Read(std::string const& file) const;
    JsonArray ReadList(std::string const& file) const { return Read(file).as_array(); }

    // The id of a golfer of the world, by the beginning of the address: "nora.lindqvist".
    int64_t FindGolfer(std::string const& name) const;

    int Int(int lowest, int highest);
    double Real(double lowest, double highest);
    bool Chance(double probability) { return Real(0, 1) < probability; }
    Json const& Pick(JsonArray const& items) { return items[size_t(Int(0, int(items.size()) - 1))]; }

private:
    std::string _folder;
    std::mt19937_64 _random;
    LastNumbers _former;
};

// One part of the server: its tables, its calls, and what it adds to the world.
struct Feature {
    char const* Name;
    char const* Tables;
    void (*AddCalls)(Api&);
    void (*AddWorld)(World&); // May be null.

    // Called once for each golfer or guest who finishes a round, at the end of the call that finished it, or before the
    // next one when the round has been left open for too long. The request is made out to that golfer, whoever called. Not
    // called for the rounds that the world starts with.
    void (*OnRoundFinished)(Request&, PlayedRound const&) = nullptr;
    // The same for each change of a golfer's scores in a round that isn't finished, or ends with this change.
    void (*OnRoundProgress)(Request&, RoundProgress const&) = nullptr;
};

// Listed in Features.cpp.
std::span<Feature const* const> AllFeatures();

// Whether the file comes from a server whose tables differ from those of this one.
bool IsOutdated(Database& database);

// Raises the numbers to those of a state that has been set aside, whichever version has made it.
void AddLastNumbers(Database& oldState, LastNumbers& numbers);

// From now on the database gives higher numbers than these.
void GoOnFrom(Database& database, LastNumbers const& former);

// Makes missing tables, and the world of every feature that the file hasn't seen yet. A new file goes on from the former
// numbers, so that what a phone sends later never meets something else.
void PrepareWorld(
    Database& database, std::string const& folder, std::function<LastNumbers()> const& readFormer = nullptr);

void AddAllCalls(Api& api);

Json ReadWorldFile(std::string const& folder, std::string const& file);

}
