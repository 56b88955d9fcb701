#include "Backend/Games/RoundMaker.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "Backend/Courses/Courses.h"
#include "Backend/Games/GameMaker.h"
#include "Backend/Time.h"
#include "Backend/Users/Users.h"

namespace Lark::Backend {

namespace {

constexpr int64_t Hour = 3600;
constexpr int64_t Day = 24 * Hour;
constexpr int64_t TeeTime = Hour / 6; // From one group to the next.

// One hole as somebody of that handicap plays it on a usual day.
JsonObject PlayHole(World& world, Json const& hole, int64_t roundId, int64_t userId, double handicap)
{
    int const par = int(Integer(hole, "Par"));
    // Twelve even numbers make a bell curve.
    double luck = -6;
    for (int i = 0; i < 12; ++i)
        luck += world.Real(0, 1);
    int const toPar = int(std::lround((handicap + 3) / 18 + luck * (0.65 + handicap / 60)));
    int const strokes = std::clamp(par + toPar, std::max(2, par - 2), par + 5);
    int const putts = std::clamp(world.Chance(0.25) ? 1 : world.Chance(0.15) ? 3 : 2, 1, strokes - 1);
    bool const isOnGreen = strokes - putts <= par - 2;
    JsonArray const misses{"left", "right", "short", "long"};
    return {{"RoundId", roundId}, {"HoleNumber", Member(hole, "HoleNumber")}, {"UserId", userId}, {"Strokes", strokes},
        {"Rudev", false}, {"Putts", putts}, {"Chips", isOnGreen ? 0 : 1}, {"Sands", world.Chance(0.1) ? 1 : 0},
        {"Penalties", toPar > 2 ? 1 : 0}, {"FirstPuttLength", -1}, {"UpAndDown", nullptr}, {"BunkerSave", nullptr},
        {"GreenHit", isOnGreen ? Json("hit") : world.Pick(misses)},
        {"InitialStroke",
            par == 3                ? ""
                : world.Chance(0.6) ? "fairway"
                : world.Chance(0.5) ? "left"
                                    : "right"}};
}

// `holesPlayed` is how far they have come.
void PlayRound(World& world, std::vector<int64_t> const& userIds, int64_t courseId, int64_t start, int holesPlayed)
{
    Game game = MakeGame(world.Db, userIds, courseId, start, 2, 3);
    JsonObject const course = ShowCourse(world.Db, courseId, CourseDetail::WithScorecard);
    JsonArray const& holes = List(course.at("Scorecard"), "Holes");
    int64_t const roundId = Integer(List(game.Record, "Rounds")[0], "Id");
    JsonArray scores;
    for (int64_t const userId : userIds) {
        double const handicap = -Real(ReadUser(world.Db, userId), "Hcp");
        for (Json const& hole : holes) {
            if (Integer(hole, "HoleNumber") <= holesPlayed)
                scores.push_back(PlayHole(world, hole, roundId, userId, handicap));
        }
    }
    if (holesPlayed > 0)
        EditList(game.Record, "Groups")[0].as_object()["Status"] = holesPlayed < int(holes.size()) ? "play" : "closed";
    AddGame(world.Db, game);
    AddScores(world.Db, game.Id, scores);
}

}

void PlayRounds(World& world)
{
    Database& db = world.Db;
    std::string const known = Text(world.Read("world.json"), "KnownAccount");
    int64_t const now = UnixNow();
    int64_t const midnight = now / Day * Day;

    // The golfer and up to three friends.
    auto const party = [&](int64_t userId) {
        std::vector<int64_t> ids{userId};
        for (Row const& friendRow : db.Select("SELECT TargetId FROM Relations WHERE IsFriend AND UserId = ?", userId)) {
            if (ids.size() < 4 && world.Chance(0.35))
                ids.push_back(friendRow.Int("TargetId"));
        }
        return ids;
    };
    // Mostly at home, sometimes elsewhere in the country, now and then abroad.
    auto const pickCourse = [&](JsonObject const& user) {
        double const kind = world.Real(0, 1);
        auto const courses = db.SelectInts(
            "SELECT Courses.Id FROM Courses JOIN Clubs ON Clubs.Id = ClubId WHERE ClubId = ?1 OR CountryId = ?2 OR ?3",
            kind < 0.45 ? Integer(user, "HomeClubId") : 0, kind >= 0.45 ? Integer(user, "CountryId") : 0, kind > 0.93);
        return courses[size_t(world.Int(0, int(courses.size()) - 1))];
    };

    for (Row const& row :
        db.Select("SELECT Id, Record, Email = ? AS IsKnown FROM Users WHERE NOT coalesce(json_extract(Record, "
                  "'$.IsTemporary'), 0) ORDER BY Id",
            known)) {
        JsonObject const user = row.Object("Record");
        bool const isPerson = Integer(user, "Gender") != 0 && Text(user, "Status").empty();
        int const rounds = !isPerson ? 0 : row.Flag("IsKnown") ? 24 : world.Int(1, 4);
        for (int i = 0; i < rounds; ++i)
            PlayRound(world, party(row.Int("Id")), pickCourse(user),
                midnight - world.Int(3, 540) * Day + world.Int(7 * 6, 14 * 6) * TeeTime, 18);
        if (row.Flag("IsKnown")) {
            PlayRound(world, party(row.Int("Id")), pickCourse(user), midnight + 5 * Day + 9 * Hour, 0);
            int64_t const friendId =
                db.SelectInt("SELECT TargetId FROM Relations WHERE IsFriend AND UserId = ?", row.Int("Id"));
            PlayRound(world, {friendId}, pickCourse(user), now - 2 * Hour, 7);
        }
    }
}

}
