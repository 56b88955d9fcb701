#include <algorithm>

#include "Backend/Games/GameChecks.h"
#include "Backend/Games/GameMaker.h"
#include "Backend/Games/PlayedRounds.h"
#include "Backend/Games/RedsVsBlue.h"
#include "Backend/Games/RoundMaker.h"
#include "Backend/Time.h"

// The known golfer's tournament and her Red-vs-Blue event. Of each, one round has been played and one is to come.
// Also an organiser's game, in whose start list she is.
namespace Lark::Backend {

namespace {

constexpr int64_t Hour = 3600;
constexpr int64_t Day = 24 * Hour;
constexpr size_t GroupSize = 4;

constexpr int NoSide = 1;
constexpr int StrokePlay = 2;
constexpr int Stableford = 3;
constexpr int Singles = 23;
constexpr int BetterBallMatch = 24;

using Golfers = std::vector<int64_t>;

int64_t MorningIn(int days) { return (UnixNow() / Day + days) * Day + 8 * Hour; }

void EndRound(Game& game) { EditList(game.Record, "Rounds")[0].as_object()["IsCompleted"] = true; }

void AddTournament(World& world, Golfers const& golfers, std::vector<int64_t> const& courses)
{
    Database& db = world.Db;
    Game game = MakeGame(db, golfers, courses.at(0), MorningIn(-4), Stableford, StrokePlay);
    JsonObject roundTemplate = List(game.Record, "Rounds")[0].as_object();
    Merge(roundTemplate, {{"Id", MakeGameId(db)}, {"CourseId", 0}, {"Version", 1}});
    Merge(game.Record,
        {{"Name", "Order of Merit"}, {"TournamentType", "user"}, {"PlayerLimit", 72}, {"RoundTemplate", roundTemplate},
            {"Description", "Two rounds of Stableford. The winner chooses where we eat."}});
    EndRound(game);
    PlayHoles(world, game, 18);

    game.Record = db.SelectOne("SELECT Record FROM Games WHERE Id = ?", game.Id).Object("Record");
    Game const next = MakeGame(db, golfers, courses.at(1), MorningIn(10), Stableford, StrokePlay);
    for (char const* list : {"Rounds", "Groups"}) {
        Json const& item = List(next.Record, list)[0];
        AddGamePart(db, game.Id, list, Integer(item, "Id"));
        EditList(game.Record, list).push_back(item);
    }
    for (Json& player : EditList(game.Record, "Players"))
        player.as_object()["RoundCount"] = 2;
    WriteGame(db, game);
}

// Cuts the one group into groups of four, and these into teams: a match or pair of two, or the whole group.
void MakeGroups(Database& database, Game& game, std::string const& teamWord, size_t teamSize)
{
    JsonObject const all = List(game.Record, "Groups")[0].as_object();
    int64_t const start = FromIso(Text(all, "StartTime")).value_or(0);
    JsonArray groups, teams;
    JsonArray& players = EditList(game.Record, "Players");
    for (size_t i = 0; i < players.size(); ++i) {
        size_t const slot = i % GroupSize + 1;
        if (slot == 1) {
            JsonObject group = all;
            Merge(group,
                {{"Id", MakeGameId(database)}, {"Name", "Group " + std::to_string(groups.size() + 1)},
                    {"StartTime", ToIso(start + 600 * int64_t(groups.size()))}, {"Players", JsonArray()}});
            groups.push_back(std::move(group));
        }
        if (slot % teamSize == 1)
            teams.push_back(JsonObject{{"Id", MakeTeamId(database)},
                {"Name", teamWord + " " + std::to_string(teams.size() + 1)}, {"Status", ""}, {"IsDeleted", false}});
        JsonObject place = List(all, "Players")[i].as_object();
        place["Order"] = slot;
        EditList(groups.back().as_object(), "Players").push_back(std::move(place));
        players[i].as_object()["Team"] = JsonObject{{"Id", Integer(teams.back(), "Id")}, {"Order", slot}};
    }
    Merge(game.Record, {{"Groups", groups}, {"Teams", teams}});
}

// The golfers are red and blue by turns.
void TakeSides(Game& game, Golfers const& golfers)
{
    for (Json& player : EditList(game.Record, "Players")) {
        auto const position = std::ranges::find(golfers, Integer(player, "UserId")) - golfers.begin();
        player.as_object()["SuperTeam"] = JsonObject{{"Id", position % 2 + 1}, {"Order", position / 2 + 1}};
    }
}

void AddRedsVsBlue(World& world, Golfers const& golfers, std::vector<int64_t> const& courses)
{
    Database& db = world.Db;
    std::string const name = "Friends' Cup";
    auto const side = [](int id, char const* sideName) {
        return JsonObject{{"Id", id}, {"Name", sideName}, {"IsDeleted", false}};
    };
    Game event = MakeGame(db, golfers, courses.at(0), MorningIn(-6), Singles, NoSide);
    for (char const* list : {"Rounds", "Groups", "Teams"})
        event.Record.erase(list);
    for (Json& player : EditList(event.Record, "Players"))
        player.as_object().erase("Team");
    Merge(event.Record,
        {{"Name", name}, {"TournamentType", "rvb"}, {"PlayerLimit", 72},
            {"SuperTeams", JsonArray{side(1, "Team Reds"), side(2, "Team Blues")}}});
    TakeSides(event, golfers);
    AddGame(db, event);

    auto const addRound = [&](int number, Golfers const& lineUp, int format, int day) {
        Game game = MakeGame(db, lineUp, courses.at(size_t(number - 1)), MorningIn(day), format, NoSide);
        Merge(game.Record,
            {{"Name", name + " Round " + std::to_string(number)},
                {"Parent", JsonObject{{"Id", event.Id}, {"TournamentType", "rvb"}}}});
        MakeGroups(db, game, format == Singles ? "MATCH" : "TEAM", /*teamSize=*/2);
        TakeSides(game, golfers);
        if (day < 0)
            EndRound(game);
        PlayHoles(world, game, day < 0 ? 18 : 0);
        MakeRoundOf(db, event.Id, game);
    };
    Golfers inPairs = golfers;
    for (size_t first = 0; first < inPairs.size(); first += GroupSize)
        std::swap(inPairs[first + 1], inPairs[first + 2]);
    addRound(1, golfers, Singles, -6);
    addRound(2, inPairs, BetterBallMatch, 8);
}

void AddOrganisersGame(World& world, Golfers const& golfers, int64_t courseId)
{
    Game game = MakeGame(world.Db, golfers, courseId, MorningIn(14), Stableford, NoSide);
    game.CreatorId =
        world.Db.SelectOne("SELECT Id FROM Users WHERE Email = ?", Text(world.Read("world.json"), "Organiser"))
            .Int("Id");
    Merge(game.Record,
        {{"Name", "Harbour Open"}, {"TournamentType", "org"},
            {"Links", JsonObject{{"Site", "https://lark.example/harbour-open"}}}});
    MakeGroups(world.Db, game, "TEAM", GroupSize);
    PlayHoles(world, game, 0);
}

void AddWorld(World& world)
{
    Database& db = world.Db;
    Row const known =
        db.SelectOne("SELECT Id, Record FROM Users WHERE Email = ?", Text(world.Read("world.json"), "KnownAccount"));
    Golfers golfers =
        db.SelectInts("SELECT TargetId FROM Relations JOIN Users ON Users.Id = TargetId WHERE IsFriend AND UserId = ? "
                      "AND coalesce(json_extract(Record, '$.Status'), '') = '' ORDER BY TargetId LIMIT 7",
            known.Int("Id"));
    golfers.insert(golfers.begin(), known.Int("Id"));
    golfers.resize(golfers.size() / GroupSize * GroupSize);
    auto const courses = db.SelectInts("SELECT CourseId FROM PlayedRounds WHERE UserId = ? AND HolesPlayed = 18 "
                                       "GROUP BY CourseId ORDER BY count(*) DESC, CourseId LIMIT 2",
        known.Int("Id"));
    AddTournament(world, {golfers.begin(), golfers.begin() + GroupSize}, courses);
    AddRedsVsBlue(world, golfers, courses);
    AddOrganisersGame(world, golfers, courses.at(0));
    UpdatePlayedRounds(db, UnixNow());
}

}

extern Feature const Tournaments{"Tournaments", "", [](Api&) {}, AddWorld};

}
