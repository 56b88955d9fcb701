// Which friends are on the course, and the search for people.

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
constexpr int MostFound = 50;

JsonObject ShowActivity(Request const& request, Row const& round)
{
    int64_t const userId = round.Int("UserId");
    JsonObject const user = ShowUser(request, userId);
    JsonObject const listing = round.Object("Listing");
    auto const played = ReadStartedRounds(request.Db, userId, {.RoundId = round.Int("RoundId")});
    int const hole = played.empty() || played[0].Holes.empty() ? int(round.Int("HolesPlayed")) : played[0].Holes.back().Number;
    enum { Front9, Full18, Back9 };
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
        {"IsCompleted", round.Flag("IsOver")},
        {"HolesToPlay", int(round.Int("HoleCount") == 18 ? Full18 : hole > 9 ? Back9 : Front9)},
        {"HolesPlayedCount", round.Int("HolesPlayed")},
        {"CurrentHole", hole},
        {"Score", Text(listing, "Score")},
        {"ScoreBackgroundColor", ScoreColor(Text(listing, "Score"))},
        {"UpdatedAt", ToIso(round.Int("LastScoreTime"))},
    };
}

// The rounds of friends and of followed golfers: those being played, then those just finished.
Answer GetActivity(Request& request)
{
    JsonArray activities;
    for (Row const& round : request.Db.Select(
             "SELECT * FROM VisiblePlayedRounds WHERE UserId IN "
             "(SELECT TargetId FROM Relations WHERE UserId = ? AND (IsFriend OR IsFollowed)) AND StartTime > unixepoch() - ? "
             "AND HolesPlayed > 0 AND (NOT IsOver OR LastScoreTime > unixepoch() - ?) ORDER BY IsOver, StartTime DESC, RoundId, UserId",
             request.UserId, LongestOpenRound, FinishedShowFor))
        activities.push_back(ShowActivity(request, round));
    return activities;
}

// By a part of the name. Finds no guests, no closed accounts, and nobody who has blocked the caller.
Answer FindUsers(Request& request)
{
    std::string const query = request.QueryText("q");
    if (IsBlank(query))
        throw Refusal::BadInput("There is nothing to search for");
    JsonArray users;
    for (int64_t const id : request.Db.SelectInts(
             "SELECT Id FROM (SELECT Id, Record, fold(Record ->> 'firstName' || ' ' || (Record ->> 'lastName')) AS Name, "
             "  EXISTS (SELECT 1 FROM Relations WHERE UserId = caller() AND TargetId = Id AND IsFriend) AS IsFriend FROM Users) "
             "WHERE instr(Name, fold(?1)) AND Id <> caller() AND ?2 <> iif(IsFriend, 'exclude', 'only') "
             "AND Record ->> 'IsTemporary' IS NOT 1 AND Record ->> 'Status' IS NOT 'inactive' "
             "AND NOT EXISTS (SELECT 1 FROM Relations WHERE UserId = Id AND TargetId = caller() AND IsBlocked) "
             "ORDER BY instr(Name, fold(?1)) > 1, Name LIMIT ?3",
             query, request.QueryText("friends"), MostFound))
        users.push_back(ShowUser(request, id));
    return users;
}

void AddCalls(Api& api)
{
    api.Add("GET", "2/user/{me}/community/activity", Access::SignedIn, GetActivity);
    api.Add("GET", "3/users", Access::SignedIn, FindUsers);
}

// Two more friends are out together, beside the one whom PlayRounds has sent.
void AddWorld(World& world)
{
    constexpr int StrokePlay = 2;
    constexpr int Stableford = 3;
    std::vector const golfers{world.FindGolfer("oliver.tranmere"), world.FindGolfer("aino.korpela")};
    int64_t const courseId = world.Db.SelectInt("SELECT CourseId FROM PlayedRounds WHERE HoleCount = 18 AND UserId = ?", golfers[0]);
    PlayHoles(world, MakeGame(world.Db, golfers, courseId, UnixNow() - 3 * Hour, StrokePlay, Stableford), 12);
    UpdatePlayedRounds(world.Db, UnixNow());
}

}

extern Feature const Activity{"Activity", "", AddCalls, AddWorld};

}
