/*
 * Fills a new world with invented rounds of golf. PlayRounds goes through the golfers and chooses
 * for each the company, the course and the start; PlayRound then builds the game record with its
 * single round and group, and PlayHole invents the scores hole by hole. The game is stored first
 * and its scores after it, under the same game id. All chance comes from the World that is passed
 * along.
 */
#include "Backend/RoundMaker.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "Backend/Courses.h"
#include "Backend/Games.h"
#include "Backend/Time.h"
#include "Backend/Users.h"

namespace Lark::Backend {

namespace {

constexpr int64_t Hour = 3600;
constexpr int64_t Day = 24 * Hour;
// 600 seconds, so six groups start in an hour.
constexpr int64_t TeeTime = Hour / 6; // From one group to the next.

// One hole as somebody of that handicap plays it on a usual day.
JsonObject PlayHole(World& world, Json const& hole, int64_t roundId, int64_t userId, double handicap)
{
    int const par = int(Integer(hole, "Par"));
    // Twelve even numbers make a bell curve.
    double luck = -6;
    // Each number between 0 and 1 has a mean of 1/2 and a variance of 1/12. Twelve of them less 6
    // have a mean of 0 and a variance of 1, so luck is close to a standard normal value and can't
    // leave the range from -6 to 6.
    for (int i = 0; i < 12; ++i)
        luck += world.Real(0, 1);
    // The first part is the usual result and the second the spread, and both grow with the
    // handicap. At handicap 18, luck 0 gives 21 / 18 = 1.17, so one over par; luck 1 adds 0.65 +
    // 0.3 and gives 2.12, so two over.
    int const toPar = int(std::lround((handicap + 3) / 18 + luck * (0.65 + handicap / 60)));
    // A par 3 takes 2 to 8 strokes, a par 5 takes 3 to 10. The floor of 2 also matters to the
    // putts below, whose upper bound of strokes - 1 must not fall under 1.
    int const strokes = std::clamp(par + toPar, std::max(2, par - 2), par + 5);
    // One putt in 25% of cases, three in 15% of the rest, otherwise two. At least one stroke is
    // left for reaching the green, so a hole of 2 strokes has a single putt.
    int const putts = std::clamp(world.Chance(0.25) ? 1 : world.Chance(0.15) ? 3 : 2, 1, strokes - 1);
    // The green counts as hit when two strokes of par remain on reaching it. On a par 4, 4 strokes
    // with 2 putts leave 2 and hit it; 5 strokes with 2 putts leave 3 and miss.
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
    Database& db = world.Db;
    JsonObject const course = ShowCourse(db, courseId, true);
    Json const& scorecard = course.at("Scorecard");
    Json const& defaultTee = Member(scorecard, "DefaultTeeboxId");
    int64_t const gameId = MakeGameId(db);
    int64_t const roundId = MakeGameId(db);
    // Compared with the holes of the scorecard, so 18 also finishes a round on a course of nine.
    bool const isFinished = holesPlayed >= int(List(scorecard, "Holes").size());

    JsonArray players, places, teams, scores;
    for (int64_t const userId : userIds) {
        JsonObject const user = ReadUser(db, userId);
        int64_t const gender = Integer(user, "Gender");
        int64_t const teamId = MakeTeamId(db);
        // Taken before this golfer is added to the players, so it starts at 1.
        int const order = int(players.size()) + 1;
        teams.push_back(JsonObject{
            {"Id", teamId}, {"Name", "TEAM " + std::to_string(order)}, {"Status", ""}, {"IsDeleted", false}});
        players.push_back(
            JsonObject{{"UserId", userId}, {"FirstName", user.at("firstName")}, {"LastName", user.at("lastName")},
                {"Gender",
                    gender == 1       ? "male"
                        : gender == 2 ? "female"
                                      : "unknown"},
                {"IsTemporary", false}, {"Email", ""}, {"Hcp", user.at("Hcp")}, {"HomeClubId", user.at("HomeClubId")},
                {"CountryId", user.at("CountryId")}, {"Team", JsonObject{{"Id", teamId}, {"Order", 1}}}, {"Status", ""},
                {"IsDeleted", false}});
        places.push_back(JsonObject{{"UserId", userId}, {"Hcp", user.at("Hcp")},
            {"TeeboxId", Member(defaultTee, gender == 2 ? "Women" : "Men")}, {"HcpStatus", "NONE"}, {"Order", order},
            {"Status", ""}, {"IsDeleted", false}});
        // Holes not yet reached get no score entry at all, rather than one with zero strokes. Hcp
        // is stored with the opposite sign to what PlayHole takes: -18 in the record is passed as
        // 18.
        for (Json const& hole : List(scorecard, "Holes")) {
            if (Integer(hole, "HoleNumber") <= holesPlayed)
                scores.push_back(PlayHole(world, hole, roundId, userId, -Real(user, "Hcp")));
        }
    }

    auto const format = [](int id) {
        return JsonObject{{"Id", id}, {"UseHandicaps", true}, {"UsePlayingHandicaps", false},
            {"HandicapPercentage", 100}, {"TieBreakRule", "countback"}, {"StablefordType", "regular"}};
    };
    JsonObject const settings{{"IsScoringDisabled", false}, {"HideFinalHoles", 0}, {"IsSimulator", false},
        {"GroupSize", 4}, {"DefaultStartHole", 1}, {"HolesToPlay", "18"}, {"DisableGPS", false}, {"DisableAds", false},
        {"ShowFlags", false}, {"UseStartTimes", false}, {"StartTimeInterval", 600}};
    // Cuts the seconds off, as a start reckoned from the present time rarely falls on a full
    // minute: 10:15:42 becomes 10:15:00.
    std::string const startText = ToIso(start / 60 * 60);
    JsonObject const round{{"Id", roundId}, {"CourseId", courseId}, {"StartTime", startText},
        {"DefaultTeeboxId", defaultTee}, {"IsDeleted", false}, {"PrimaryConfig", format(2)},
        {"SecondaryConfig", format(3)}, {"GenericConfig", settings},
        {"Contests",
            JsonObject{
                {"ClosestToPin", JsonArray()}, {"LongestDrive", JsonArray()}, {"StraightestDrive", JsonArray()}}},
        {"State", nullptr}, {"IsConfigured", true}, {"IsCompleted", nullptr}};
    JsonObject const group{{"Id", MakeGameId(db)}, {"RoundId", roundId}, {"Name", "Group 1"}, {"StartHole", 1},
        {"Status",
            isFinished            ? "closed"
                : holesPlayed > 0 ? "play"
                                  : "open"},
        {"IsDeleted", false}, {"StartTime", startText}, {"Players", std::move(places)}};
    JsonObject const game{{"Name", Text(course, "ClubName")}, {"IsPrivate", false}, {"IsConfigured", true},
        {"StartTime", startText}, {"PlayerLimit", 0}, {"Description", ""}, {"NameDisplayMode", ""},
        {"ForceRoundScoreVerification", false}, {"SlopeRule", "WHS"}, {"TournamentType", nullptr},
        {"Rounds", JsonArray{round}}, {"Groups", JsonArray{group}}, {"Teams", std::move(teams)},
        {"Players", std::move(players)}};
    // The first golfer of the list becomes the creator, so the list must not be empty.
    AddGame(db, {.Id = gameId, .CreatorId = userIds.front(), .Record = game});
    AddScores(db, gameId, scores);
}

}

void PlayRounds(World& world)
{
    Database& db = world.Db;
    std::string const known = Text(world.Read("world.json"), "KnownAccount");
    int64_t const now = UnixNow();
    // Whole days since the epoch, so this is midnight in UTC, and the tee times below are in UTC
    // too.
    int64_t const midnight = now / Day * Day;

    // The golfer and up to three friends.
    auto const party = [&](int64_t userId) {
        // The golfer must stay in front, as PlayRound makes the first one the creator.
        std::vector<int64_t> ids{userId};
        for (Row const& friendRow : db.Select("SELECT TargetId FROM Relations WHERE IsFriend AND UserId = ?", userId)) {
            if (ids.size() < 4 && world.Chance(0.35))
                ids.push_back(friendRow.Int(0));
        }
        return ids;
    };
    // Mostly at home, sometimes elsewhere in the country, now and then abroad.
    auto const pickCourse = [&](JsonObject const& user) {
        double const kind = world.Real(0, 1);
        // One draw decides among three cases: below 0.45 the home club, up to 0.93 the golfer's
        // country, above that any course, since ?3 is then true for every row. The id that doesn't
        // apply is passed as 0.
        auto courses = db.Select(
            "SELECT Courses.Id FROM Courses JOIN Clubs ON Clubs.Id = ClubId WHERE ClubId = ?1 OR CountryId = ?2 OR ?3",
            kind < 0.45 ? Integer(user, "HomeClubId") : 0, kind >= 0.45 ? Integer(user, "CountryId") : 0, kind > 0.93);
        return courses[size_t(world.Int(0, int(courses.size()) - 1))].Int(0);
    };

    // Column 2 tells whether this is the known account. Without coalesce, a record lacking
    // IsTemporary would give NULL, and NOT NULL would drop that golfer.
    for (Row const& row : db.Select("SELECT Id, Record, Email = ? FROM Users WHERE NOT coalesce(json_extract(Record, "
                                    "'$.IsTemporary'), 0) ORDER BY Id",
             known)) {
        JsonObject const user = Parse(row.Text(1)).as_object();
        bool const isPerson = Integer(user, "Gender") != 0 && Text(user, "Status").empty();
        // Records without a gender or with a status get no rounds, the known account gets 24, and
        // others get one to four.
        int const rounds = !isPerson ? 0 : row.Int(2) ? 24 : world.Int(1, 4);
        // Past rounds lie at least three days back and are played to the end. The start is counted
        // in tee times from midnight: 42 of them make 7:00, and 84 make 14:00.
        for (int i = 0; i < rounds; ++i)
            PlayRound(world, party(row.Int(0)), pickCourse(user),
                midnight - world.Int(3, 540) * Day + world.Int(7 * 6, 14 * 6) * TeeTime, 18);
        // The known account also gets a round five days ahead at 9:00, still open and without
        // scores. One friend is sent out alone, two hours ago and seven holes in, on a course
        // picked for the known golfer. This needs the known account to have a friend.
        if (row.Int(2)) {
            PlayRound(world, party(row.Int(0)), pickCourse(user), midnight + 5 * Day + 9 * Hour, 0);
            int64_t const friendId =
                db.SelectOne("SELECT TargetId FROM Relations WHERE IsFriend AND UserId = ?", row.Int(0)).Int(0);
            PlayRound(world, {friendId}, pickCourse(user), now - 2 * Hour, 7);
        }
    }
}

}
