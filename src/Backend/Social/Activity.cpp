// Which friends are on the course.

#include "Backend/Games/GameMaker.h"
#include "Backend/Games/PlayedRounds.h"
#include "Backend/Games/RoundMaker.h"
#include "Backend/Time.h"
#include "Backend/Users/Users.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

constexpr int64_t Hour = 3600;
constexpr int64_t FinishedShowFor = 12 * Hour;
constexpr int64_t LongestPause = 4 * Hour; // A golfer who hasn't scored for longer has left the course.

// Takes a row of the query in GetActivity, which adds IsFinished to the columns of the view.
JsonObject ShowActivity(Request const& request, Row const& round)
{
    int64_t const userId = round.Int("UserId");
    JsonObject const user = ShowUser(request, userId);
    JsonObject const listing = ReadListing(round, request.UserId);
    auto const played = ReadStartedRounds(request.Db, userId, {.RoundId = round.Int("RoundId")});
    // The number of the last hole in the list, which need not equal the count: after three holes
    // from the tenth it can be 12. The count stands in when no holes are found.
    int const hole =
        played.empty() || played[0].Holes.empty() ? int(round.Int("HolesPlayed")) : played[0].Holes.back().Number;
    // Sent as numbers, so the order matters: 0, 1 and 2.
    enum { Front9, Full18, Back9 };
    // While holes remain, CurrentHole is the one after the last: 12 leads to 13, and 18 wraps
    // round to 1. Once all are played it stays on the last. A round that isn't of 18 holes counts
    // as the back nine if that last hole is above 9.
    return {
        {"User",
            JsonObject{{"ProfileId", userId}, {"FirstName", user.at("firstName")}, {"LastName", user.at("lastName")},
                {"Gender", user.at("Gender")}, {"HasAvatar", user.at("HasAvatar")}, {"AvatarUrl", user.at("AvatarUrl")},
                {"IsFavorite", Flag(user, "IsFavorite")}}},
        {"GameId", round.Int("GameId")},
        {"RoundId", round.Int("RoundId")},
        {"Name", Text(listing, "Name")},
        {"ClubName", Text(listing, "ClubName")},
        {"CourseName", Text(listing, "CourseName")},
        {"IsSimulator", round.Flag("IsSimulator")},
        {"IsCompleted", round.Flag("IsFinished")},
        {"HolesToPlay",
            int(round.Int("HoleCount") == 18 ? Full18
                    : hole > 9               ? Back9
                                             : Front9)},
        {"HolesPlayedCount", round.Int("HolesPlayed")},
        {"CurrentHole", round.Int("HolesPlayed") < round.Int("HoleCount") ? hole % 18 + 1 : hole},
        {"Score", Text(listing, "Score")},
        {"ScoreBackgroundColor", ScoreColor(Text(listing, "Score"))},
        {"UpdatedAt", ToIso(round.Int("LastScoreTime"))},
    };
}

// The latest round of each friend and followed golfer: those being played, then those just finished. Many forget to end a
// round, so who has no hole left isn't playing either.
Answer GetActivity(Request& request)
{
    JsonArray activities;
    // With a lone max(), SQLite takes the other columns from the row that holds the maximum, so
    // each golfer gives the whole latest round. The age is tested only after that: with a last
    // score five hours ago, a finished round is listed and an unfinished one isn't, and no earlier
    // round takes its place. IsFinished is 0 for rounds in play, which puts them first.
    for (Row const& round : request.Db.Select(
             "SELECT * FROM (SELECT *, max(LastScoreTime), IsOver OR HolesPlayed >= HoleCount AS IsFinished "
             "FROM VisiblePlayedRounds WHERE UserId IN (SELECT UserId FROM Companions) "
             "AND StartTime > unixepoch() - ? AND HolesPlayed > 0 GROUP BY UserId) "
             "WHERE LastScoreTime > unixepoch() - iif(IsFinished, ?, ?) "
             "ORDER BY IsFinished, StartTime DESC, RoundId, UserId",
             LongestOpenRound, FinishedShowFor, LongestPause))
        activities.push_back(ShowActivity(request, round));
    return activities;
}

void AddCalls(Api& api) { api.Add("GET", "2/user/{me}/community/activity", Access::SignedIn, GetActivity); }

// Two more friends are out together, beside the one whom PlayRounds has sent.
void AddWorld(World& world)
{
    constexpr int StrokePlay = 2;
    constexpr int Stableford = 3;
    std::vector const golfers{world.FindGolfer("oliver.tranmere"), world.FindGolfer("aino.korpela")};
    // Borrows a course on which the first golfer has already played 18 holes, so the past rounds
    // must be in PlayedRounds before this runs.
    int64_t const courseId =
        world.Db.SelectInt("SELECT CourseId FROM PlayedRounds WHERE HoleCount = 18 AND UserId = ?", golfers[0]);
    // Twelve of 18 holes leave the round unfinished, and a start three hours ago lies within
    // LongestPause, so both golfers can show up as playing.
    PlayHoles(world, MakeGame(world.Db, golfers, courseId, UnixNow() - 3 * Hour, StrokePlay, Stableford), 12);
    UpdatePlayedRounds(world.Db, UnixNow());
}

}

// A const at namespace scope is private to its source file unless it is declared extern.
extern Feature const Activity{"Activity", "", AddCalls, AddWorld};

}
