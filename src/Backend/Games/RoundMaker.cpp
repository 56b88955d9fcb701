#include "Backend/Games/RoundMaker.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "Backend/Games/GameMaker.h"
#include "Backend/Games/PlayedRounds.h"
#include "Backend/Time.h"
#include "Backend/Users/Users.h"

namespace Lark::Backend {

namespace {

constexpr int64_t Hour = 3600;
constexpr int64_t Day = 24 * Hour;
constexpr int64_t TeeTime = Hour / 6; // From one group to the next.

constexpr int StrokePlay = 2;
constexpr int Stableford = 3;

constexpr int KnownRounds = 44;
constexpr int DaysBetweenKnownRounds = 14;
constexpr double ImprovementPerDay = 0.007; // Of everybody's handicap.

JsonObject& First(JsonObject& record, char const* list) { return EditList(record, list)[0].as_object(); }

// One hole on a usual day of somebody who is expected to need that many strokes more than par on it.
JsonObject PlayHole(World& world, Json const& hole, double overPar)
{
    int const par = int(Integer(hole, "Par"));
    double luck = -2; // Four even numbers make a bell curve.
    for (int i = 0; i < 4; ++i)
        luck += world.Real(0, 1);
    double const difficulty = double(19 - 2 * Integer(hole, "HcpMen")) / 70;
    int const toPar = std::clamp(int(std::lround(overPar + difficulty + luck * (1.1 + overPar / 2))), -1, 5);
    int const putts = world.Chance(toPar < 0 ? 0.9
                              : toPar == 0   ? 0.35
                                             : 0.1)
        ? 1
        : toPar > 0 && world.Chance(0.2) ? 3
                                         : 2;
    bool const isOnGreen = toPar - putts <= -2;
    bool const isInSand = !isOnGreen && world.Chance(0.18);
    int const chips = isOnGreen || isInSand ? 0 : toPar - putts >= 0 && world.Chance(0.2) ? 2 : 1;
    static JsonArray const misses{"left", "right", "right", "short", "short", "short", "long"};
    bool const isOnFairway = world.Chance(toPar <= 0 ? 0.7 : 0.42);
    return {{"HoleNumber", Member(hole, "HoleNumber")}, {"Strokes", par + toPar}, {"Rudev", false}, {"Putts", putts},
        {"Chips", chips}, {"Sands", int(isInSand)}, {"Penalties", int(toPar - putts - chips >= 0 && world.Chance(0.6))},
        {"FirstPuttLength", std::min(putts + int(isOnGreen) + world.Int(0, 2), 5)},
        {"UpAndDown", chips > 0 ? Json(chips + putts == 2) : Json()},
        {"BunkerSave", isInSand ? Json(putts == 1) : Json()},
        {"GreenHit", isOnGreen ? Json("hit") : world.Pick(misses)},
        {"InitialStroke",
            par == 3                ? ""
                : isOnFairway       ? "fairway"
                : world.Chance(0.4) ? "left"
                                    : "right"}};
}

// What somebody of that handicap needs more than par for a hole, from their tee.
double ExpectedOverPar(Json const& scorecard, Json const& entry, bool isFemale)
{
    double const handicap = -Real(entry, "Hcp");
    JsonArray const& holes = List(scorecard, "Holes");
    double overPar = (handicap + 3) / 18; // A handicap stands for a good day.
    for (Json const& tee : List(scorecard, "Teeboxes")) {
        double rating = Real(tee, isFemale ? "RatingWomen" : "RatingMen");
        if (Integer(tee, "Id") != Integer(entry, "TeeboxId") || rating <= 0)
            continue;
        for (Json const& hole : holes)
            rating -= Real(hole, "Par");
        overPar = overPar * Real(tee, isFemale ? "SlopeWomen" : "SlopeMen") / 113 + rating / double(holes.size());
    }
    return overPar;
}

class RoundMaker {
public:
    explicit RoundMaker(World& world) : _world(world), _db(world.Db) {}

    // Every few of her rounds is of another kind, so that each list and figure has something to show.
    void PlaySeasons(int64_t userId)
    {
        for (int i = KnownRounds - 1; i >= 0; --i) {
            Game game = MakePastGame(userId, 3 + i * DaysBetweenKnownRounds + (i == 0 ? 0 : _world.Int(-4, 4)),
                i % 4 == 2 ? Stableford : StrokePlay);
            JsonObject& round = First(game.Record, "Rounds");
            JsonObject& settings = round["GenericConfig"].as_object();
            if (i % 11 == 5)
                settings["HolesToPlay"] = "f9";
            else if (i % 14 == 7)
                settings["IsSimulator"] = true;
            else if (i == 12)
                game.Record["IsPrivate"] = true;
            else if (Text(settings, "HolesToPlay") == "18")
                First(First(game.Record, "Groups"), "Players")["HcpStatus"] = "RETURNED";
            JsonArray const drives = i % 10 == 1 ? HoldLongestDrive(game) : JsonArray();
            PlayHoles(_world, game, 18);
            AddContestResults(_db, game.Id, drives);
            UpdatePlayedRounds(_db, UnixNow());
        }
    }

    void PlayNowAndThen(int64_t userId, int rounds)
    {
        for (int i = 0; i < rounds; ++i)
            PlayHoles(_world, MakePastGame(userId, _world.Int(3, 540), StrokePlay), 18);
    }

    void PlanRound(int64_t userId)
    {
        int64_t const start = _midnight + 5 * Day + 9 * Hour;
        PlayHoles(_world, MakeGame(_db, MakeParty(userId), PickCourse(userId), start, StrokePlay, Stableford), 0);
    }

    void StartRound(int64_t userId)
    {
        PlayHoles(_world, MakeGame(_db, {userId}, PickCourse(userId), UnixNow() - 2 * Hour, StrokePlay, Stableford), 7);
    }

private:
    Game MakePastGame(int64_t userId, int daysAgo, int format)
    {
        int64_t const start = _midnight - daysAgo * Day + _world.Int(7 * 6, 14 * 6) * TeeTime;
        std::vector<int64_t> const party = MakeParty(userId);
        Game game =
            MakeGame(_db, party, PickCourse(userId), start, format, format == StrokePlay ? Stableford : StrokePlay);
        for (JsonObject* record : {&game.Record, &First(game.Record, "Groups")}) {
            for (Json& player : EditList(*record, "Players"))
                player.as_object()["Hcp"] =
                    std::max(std::round((Real(player, "Hcp") - daysAgo * ImprovementPerDay) * 10) / 10, -54.0);
        }
        return game;
    }

    // The golfer and up to three friends.
    std::vector<int64_t> MakeParty(int64_t userId)
    {
        std::vector<int64_t> ids{userId};
        auto const friends = _db.SelectInts("SELECT TargetId FROM Relations WHERE IsFriend AND UserId = ?", userId);
        for (int i = friends.empty() ? 0 : _world.Int(0, 3); i > 0; --i) {
            int64_t const friendId = friends[size_t(_world.Int(0, int(friends.size()) - 1))];
            if (std::ranges::count(ids, friendId) == 0)
                ids.push_back(friendId);
        }
        return ids;
    }

    // Mostly at home, sometimes elsewhere in the country, now and then abroad.
    int64_t PickCourse(int64_t userId)
    {
        JsonObject const user = ReadUser(_db, userId);
        double const kind = _world.Real(0, 1);
        auto const courses = _db.SelectInts(
            "SELECT Courses.Id FROM Courses JOIN Clubs ON Clubs.Id = ClubId WHERE ClubId = ?1 OR CountryId = ?2 OR ?3",
            kind < 0.5 ? Integer(user, "HomeClubId") : 0, kind >= 0.5 ? Integer(user, "CountryId") : 0, kind > 0.92);
        return courses[size_t(_world.Int(0, int(courses.size()) - 1))];
    }

    // Adds the contest on the first long hole, and returns its results.
    JsonArray HoldLongestDrive(Game& game)
    {
        JsonObject& round = First(game.Record, "Rounds");
        JsonObject const course = ReadCourseOfRound(_db, game.Record, round);
        JsonArray const& holes = List(course.at("Scorecard"), "Holes");
        Json const number = Member(
            *std::ranges::max_element(holes, {}, [](Json const& hole) { return Integer(hole, "Par"); }), "HoleNumber");
        JsonObject& contests = round["Contests"].as_object();
        EditList(contests, "LongestDrive").push_back(number);
        contests["MeasureResultsLongestDrive"] = true;
        JsonArray results;
        for (int64_t const userId : PlayerIds(game.Record)) {
            int const inches = 36 * _world.Int(185, 235);
            results.push_back(JsonObject{{"RoundId", round.at("Id")}, {"HoleNumber", number}, {"PlayerId", userId},
                {"Value", inches}, {"IsDeleted", false}});
        }
        return results;
    }

    World& _world;
    Database& _db;
    int64_t _midnight = UnixNow() / Day * Day;
};

}

void PlayHoles(World& world, Game game, int holesPlayed)
{
    Json const& round = List(game.Record, "Rounds")[0];
    JsonObject const course = ReadCourseOfRound(world.Db, game.Record, round);
    Json const& scorecard = course.at("Scorecard");
    int const holeCount = Text(Member(round, "GenericConfig"), "HolesToPlay") == "18" ? 18 : 9;
    holesPlayed = std::min(holesPlayed, holeCount);

    JsonArray scores;
    for (Json& group : EditList(game.Record, "Groups")) {
        for (Json const& entry : List(group, "Players")) {
            bool const isFemale = std::ranges::any_of(List(game.Record, "Players"), [&](Json const& player) {
                return Integer(player, "UserId") == Integer(entry, "UserId") && Text(player, "Gender") == "female";
            });
            double const overPar = ExpectedOverPar(scorecard, entry, isFemale);
            for (int hole = 0; hole < holesPlayed; ++hole) {
                JsonObject score = PlayHole(world, List(scorecard, "Holes").at(size_t(hole)), overPar);
                score["RoundId"] = Integer(round, "Id");
                score["UserId"] = Integer(entry, "UserId");
                scores.push_back(std::move(score));
            }
        }
        if (holesPlayed > 0)
            group.as_object()["Status"] = holesPlayed < holeCount ? "play" : "closed";
    }
    AddGame(world.Db, game);
    AddScores(world.Db, game.Id, scores);
    int64_t const end = FromIso(Text(round, "StartTime")).value_or(0) + holesPlayed * world.Int(12 * 60, 15 * 60);
    UpdatePlayedRounds(world.Db, std::min(end, UnixNow()));
}

void PlayRounds(World& world)
{
    Database& db = world.Db;
    RoundMaker maker(world);
    int64_t const knownId =
        db.SelectInt("SELECT Id FROM Users WHERE Email = ?", Text(world.Read("world.json"), "KnownAccount"));
    auto const friends = db.SelectInts("SELECT TargetId FROM Relations WHERE IsFriend AND UserId = ?", knownId);
    maker.PlaySeasons(knownId);
    maker.PlanRound(knownId);
    maker.StartRound(friends.at(0));
    for (Row const& row : db.Select("SELECT Id, Record FROM Users WHERE Id <> ? ORDER BY Id", knownId)) {
        JsonObject const user = row.Object("Record");
        if (Integer(user, "Gender") != 0 && Text(user, "Status").empty() && !Flag(user, "IsTemporary"))
            maker.PlayNowAndThen(row.Int("Id"), std::ranges::count(friends, row.Int("Id")) > 0 ? 3 : world.Int(1, 2));
    }
}

}
