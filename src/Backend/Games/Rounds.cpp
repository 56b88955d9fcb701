#include <algorithm>
#include <array>
#include <map>

#include <fmt/format.h>

#include "Backend/Courses/Courses.h"
#include "Backend/Games/Games.h"
#include "Backend/Games/PlayedRounds.h"
#include "Backend/Games/RoundMaker.h"
#include "Backend/Time.h"
#include "Backend/Users/UserRights.h"
#include "Backend/Users/Users.h"
#include "Backend/World.h"
#include "Core/Folding.h"

namespace Lark::Backend {

namespace {

// Shows rows of VisiblePlayedRounds as the lists of a golfer's rounds do.
class RoundLister {
public:
    explicit RoundLister(Request const& request) : _request(request) {}

    JsonObject Show(Row const& row)
    {
        static constexpr std::array statusNames{"NONE", "MARKED", "RETURNED", "CALCULATED", "CALCULATION_FAILED",
            "NO_RETURN", "NO_RETURN_FAILED", "RETURN_FAILED", "TOGGLED_ON"};
        auto const status = std::ranges::find(statusNames, row.Text("HcpStatus"));

        JsonObject round = ReadListing(row, _request.UserId);
        for (Json& player : EditList(round, "WithPlayers"))
            player = ShowParticipant(ToInteger(player, 0));
        round["EventId"] = row.Int("GameId");
        round["RoundId"] = row.Int("RoundId");
        round["CourseId"] = row.Int("CourseId");
        round["CoverImageURL"] = _request.Address("defaults/default_cover_1.jpg");
        round["GameCompleted"] = row.Flag("IsOver");
        round["IsSimulator"] = row.Flag("IsSimulator");
        round["IsOwnRound"] = row.Int("UserId") == _request.UserId;
        round["ScoreBackgroundColor"] = ScoreColor(Text(round, "Score"));
        // A match is decided without the others, who may still be on the course, or about to begin.
        bool const isMatch = Text(round, "ToPar").empty();
        bool const hasPlace = row.Flag("IsOver") && row.Int("PlayerCount") > 1 && (isMatch || !IsPlayedByOthers(row));
        round["Result"] = hasPlace ? row.Int("Place") : 0;
        if (std::string const margin = Text(round, "Margin"); Integer(round, "Result") > 1 && !margin.empty())
            round["Score"] = margin; // The list says "Lost" beside it.
        if (std::string const out = Text(round, "Status"); !out.empty())
            round["Score"] = out; // The strokes of a few holes would read as the result of the round.
        round["HcpRoundStatus"] = status == statusNames.end() ? 0 : status - statusNames.begin();
        round["PlayerCount"] = row.Int("PlayerCount");
        return round;
    }

    JsonObject const& ShowParticipant(int64_t userId)
    {
        JsonObject& shown = _participants[userId];
        if (shown.empty()) {
            JsonObject const user = ShowUser(_request, userId);
            shown = {{"ProfileId", userId}, {"FirstName", user.at("firstName")}, {"LastName", user.at("lastName")},
                {"Gender", user.at("Gender")}, {"IsTemporary", user.at("IsTemporary")},
                {"HasAvatar", user.at("HasAvatar")}, {"AvatarUrl", user.at("AvatarUrl")}};
        }
        return shown;
    }

private:
    bool IsPlayedByOthers(Row const& row) const
    {
        return _request.Db.Exists(
            "SELECT 1 FROM PlayedRounds WHERE GameId = ? AND RoundId = ? AND FinishTime > unixepoch()",
            row.Int("GameId"), row.Int("RoundId"));
    }

    Request const& _request;
    std::map<int64_t, JsonObject> _participants;
};

bool Matches(Request const& request, JsonObject const& round)
{
    if (request.QueryFlag("hcpOnly") && Integer(round, "HcpRoundStatus") == 0)
        return false;
    if (request.QueryFlag("simulationOnly") && !Flag(round, "IsSimulator"))
        return false;
    std::string const filter = request.QueryText("filter");
    if (filter.empty())
        return true;
    std::string text = Text(round, "Name") + "\n" + Text(round, "ClubName") + "\n" + Text(round, "CourseName");
    for (Json const& player : List(round, "WithPlayers"))
        text += "\n" + Text(player, "FirstName") + " " + Text(player, "LastName");
    return Lark::Text::IsFoundBy(text, filter);
}

// An event or a round that the golfer has made, as long as no round of their own leads back to it.
JsonObject ShowOwnEvent(Request const& request, Row const& row)
{
    JsonObject const event = row.Object("Record");
    JsonObject const course = row.Object("Course");
    std::string const type = Text(event, "TournamentType");
    int64_t const gameId = row.Int("Id");
    return {{"EventId", gameId}, {"RoundId", row.Int("RoundId")}, {"CreatorId", row.Int("CreatorId")},
        {"Name", Text(event, "Name")}, {"CourseName", Text(course, "CourseName")},
        {"ClubTimezone", Member(course, "ClubTimezone")},
        {"StartTime", row.Int("StartTime") == 0 ? Member(event, "StartTime") : Json(ToIso(row.Int("StartTime")))},
        {"Private", Flag(event, "IsPrivate")}, {"TournamentType", type},
        {"Parent", JsonObject{{"EventId", type == "rvb" ? gameId : 0}, {"TournamentType", type == "rvb" ? type : ""}}},
        {"CoverImageURL", request.Address("defaults/default_cover_1.jpg")}, {"IsOwnRound", true},
        {"WithPlayers", JsonArray()}, {"PlayerCount", List(event, "Players").size()}};
}

std::vector<Row> FindRoundsForOthers(Request const& request)
{
    return request.Db.Select("SELECT ForOthers.*, 0 AS UserId, Games.Id, Games.Record, Courses.Record AS Course "
                             "FROM RoundsForOthers AS ForOthers JOIN Games ON Games.Id = GameId "
                             "LEFT JOIN Courses ON Courses.Id = CourseId WHERE ForOthers.CreatorId = ? "
                             "AND (IsPlayed OR NOT IsOver) ORDER BY StartTime DESC, RoundId DESC",
        request.UserId);
}

// The last round that is over in each event that the caller organises or belongs to. It leads back to the event until the
// caller has played in it.
std::vector<Row> FindMissedRounds(Request const& request)
{
    return request.Db.Select(R"(
        WITH Unplayed AS MATERIALIZED (SELECT Id FROM Games WHERE CreatorId = caller() AND ParentId IS NULL
                UNION SELECT GameId FROM GamePlayers WHERE UserId = caller() AND HasLeft IS NOT 1
                EXCEPT SELECT ifnull(ParentId, Id) FROM PlayedRounds JOIN Games ON Id = GameId
                    WHERE UserId = caller() AND HolesPlayed > 0),
            Events AS MATERIALIZED (SELECT Id AS EventId, CreatorId FROM Unplayed CROSS JOIN Games USING (Id)
                WHERE ParentId IS NULL AND json_extract(Record, '$.TournamentType') IN ('user', 'rvb'))
        SELECT GameId, RoundId, CourseId, max(StartTime) AS StartTime, TRUE AS IsOver, 0 AS UserId,
            Games.Id, Events.CreatorId, Games.Record, Courses.Record AS Course
        FROM Events CROSS JOIN Games ON Games.Id = EventId OR ParentId = EventId
            CROSS JOIN GameRounds ON GameId = Games.Id LEFT JOIN Courses ON Courses.Id = CourseId
        WHERE (SELECT max(FinishTime) <= unixepoch() AND (Events.CreatorId = caller() OR max(HolesPlayed) > 0)
                FROM PlayedRounds AS Played WHERE (Played.GameId, Played.RoundId) = (Games.Id, GameRounds.RoundId))
        GROUP BY EventId
        HAVING NOT EXISTS (SELECT 1 FROM HiddenRounds
            WHERE UserId = caller() AND HiddenRounds.RoundId = GameRounds.RoundId))");
}

JsonObject ShowRoundForOthers(RoundLister& lister, Request const& request, Row const& row)
{
    JsonObject round = ShowOwnEvent(request, row);
    JsonObject const game = row.Object("Record");
    if (Json const& event = Member(game, "Parent"); Integer(event, "Id") != 0)
        round["Parent"] = {{"EventId", Integer(event, "Id")}, {"TournamentType", Text(event, "TournamentType")}};
    for (int64_t const playerId : request.Db.SelectInts(
             "SELECT UserId FROM PlayedRounds WHERE GameId = ? AND RoundId = ? AND (HasGroup OR NOT ?) "
             "AND UserId <> caller() ORDER BY UserId",
             row.Int("GameId"), row.Int("RoundId"), row.Flag("IsOver")))
        round["WithPlayers"].as_array().push_back(lister.ShowParticipant(playerId));
    round["CourseId"] = row.Int("CourseId");
    round["GameCompleted"] = row.Flag("IsOver");
    return round;
}

// Newest first. The cursor is the start and the number of the last round of a page.
Answer ListRounds(Request& request, int64_t courseId)
{
    int64_t const userId = GolferWithOpenProfile(request);
    int64_t const limit = request.Limit(100, 1000);
    std::string const cursor = request.QueryText("cursor");
    int64_t start = INT64_MAX;
    int64_t last = INT64_MAX;
    if (size_t const dot = cursor.find('.'); dot != std::string::npos) {
        start = ToNumber(cursor.substr(0, dot)).value_or(0);
        last = ToNumber(cursor.substr(dot + 1)).value_or(0);
    }
    std::vector<Row> rows = request.Db.Select(
        "SELECT * FROM VisiblePlayedRounds WHERE UserId = ? "
        "AND (HolesPlayed > 0 OR NOT IsOver) AND ? IN (0, CourseId) AND (StartTime, RoundId) < (?, ?) "
        "ORDER BY StartTime DESC, RoundId DESC",
        userId, courseId, start, last);
    auto const place = [](Row const& row) { return std::pair(row.Int("StartTime"), row.Int("RoundId")); };
    if (userId == request.UserId && courseId == 0) {
        for (auto& others : {FindRoundsForOthers(request), FindMissedRounds(request)}) {
            std::ranges::copy_if(
                others, std::back_inserter(rows), [&](Row const& row) { return place(row) < std::pair(start, last); });
        }
        std::ranges::sort(rows, std::ranges::greater(), place);
    }
    RoundLister lister(request);
    JsonArray rounds;
    PageInfo paging;
    for (Row const& row : rows) {
        JsonObject round = row.Int("UserId") ? lister.Show(row) : ShowRoundForOthers(lister, request, row);
        if (!Matches(request, round))
            continue;
        rounds.push_back(std::move(round));
        if (int64_t(rounds.size()) == limit) {
            paging.Next = fmt::format("{}.{}", row.Int("StartTime"), row.Int("RoundId"));
            break;
        }
    }
    return {std::move(rounds), paging};
}

Answer GetRounds(Request& request) { return ListRounds(request, 0); }
Answer GetCourseRounds(Request& request) { return ListRounds(request, request.Id("course")); }

// What starts within twelve hours, or today by the club's clock, was left open, or has been moved while it was played.
// First come those in which the golfer has a group and holes to play, by their start; eight hours after it, nobody is on
// the course any more. A round that a partner has ended stays the golfer's own as long as its handicap card can be sent.
Answer GetOngoingRounds(Request& request)
{
    int64_t const userId = GolferWithOpenProfile(request);
    RoundLister lister(request);
    JsonArray rounds;
    for (Row const& row : request.Db.Select(
             "SELECT * FROM VisiblePlayedRounds WHERE UserId = ? "
             "AND (NOT IsOver OR (UserId = caller() AND HcpStatus = 'MARKED' AND OpenUntil > unixepoch())) "
             "AND (StartTime BETWEEN 1 AND unixepoch() + 43200 OR HolesPlayed > 0 OR substr(ClubTime, 1, 10) = "
             "date(unixepoch() - StartTime + strftime('%s', substr(ClubTime, 1, 19)), 'unixepoch')) "
             "ORDER BY HasGroup DESC, HolesPlayed >= HoleCount, StartTime < unixepoch() - 28800, StartTime, RoundId",
             userId))
        rounds.push_back(lister.Show(row));
    if (userId != request.UserId)
        return rounds;
    for (Row const& row : FindRoundsForOthers(request)) {
        if (!row.Flag("IsOver") && row.Int("StartTime") > 0 && row.Int("StartTime") <= UnixNow() + 43200)
            rounds.push_back(ShowRoundForOthers(lister, request, row));
    }
    // Those without a round, and those that the golfer only organises, until the last round has been left open. An event
    // has the start and the course of its first round.
    for (Row const& row : request.Db.Select(
             "SELECT Event.Id, Event.CreatorId, Event.Record, 0 AS RoundId, Courses.Record AS Course, "
             "min(GameRounds.StartTime) AS StartTime, sum(OpenUntil > unixepoch()) AS OpenRounds FROM Games AS Event "
             "LEFT JOIN Games AS Round ON Round.Id = Event.Id OR Round.ParentId = Event.Id "
             "LEFT JOIN GameRounds ON GameId = Round.Id LEFT JOIN Courses ON Courses.Id = CourseId "
             "WHERE Event.CreatorId = ? AND Event.ParentId IS NULL "
             "AND json_extract(Event.Record, '$.TournamentType') IN ('rvb', 'user') GROUP BY Event.Id "
             "HAVING OpenRounds IS NULL OR (OpenRounds > 0 AND NOT EXISTS (SELECT 1 FROM GamePlayers "
             "WHERE GameId = Event.Id AND UserId = Event.CreatorId AND HasLeft IS NOT 1)) ORDER BY Event.Id DESC",
             userId))
        rounds.push_back(ShowOwnEvent(request, row));
    return rounds;
}

// Also those for whom the golfer has kept the scores without playing.
// A guest who has an account by now is shown by it, so that the next round counts for them. Only the same first name tells
// that: a child may play with the address of a parent.
Answer GetPlayedWith(Request& request)
{
    JsonArray users;
    for (Row const& row : request.Db.Select(
             "SELECT ifnull(Member.Id, Other.UserId) AS PartnerId FROM ("
             "SELECT GameId, StartTime FROM UserRounds WHERE UserId = ?1 "
             "UNION ALL SELECT GameId, StartTime FROM RoundsForOthers WHERE CreatorId = ?1) "
             "JOIN GamePlayers AS Other USING (GameId) "
             "JOIN Users ON Users.Id = Other.UserId AND json_extract(Users.Record, '$.Status') IS NOT 'inactive' "
             "LEFT JOIN Users AS Member ON json_extract(Users.Record, '$.IsTemporary') "
             "AND Member.Email = nullif(json_extract(Users.Record, '$.ContactEmail'), '') "
             "AND fold(json_extract(Member.Record, '$.firstName')) = fold(json_extract(Users.Record, '$.firstName')) "
             "WHERE PartnerId <> ?1 AND PartnerId NOT IN Blockers AND StartTime < unixepoch() GROUP BY PartnerId "
             "ORDER BY max(StartTime) DESC LIMIT 50",
             request.UserId))
        users.push_back(ShowCompactUser(request, row.Int("PartnerId")));
    return users;
}

Answer GetGameStats(Request& request)
{
    int64_t const userId = GolferWithOpenProfile(request);
    struct Counts {
        int Total = 0, Handicap = 0, Simulator = 0;
        JsonObject Show() const
        {
            return {{"TotalRoundsPlayed", Total}, {"HCPRoundsPlayed", Handicap}, {"SimulatorRoundsPlayed", Simulator}};
        }
    };
    Counts all;
    std::map<std::string, Counts> years;
    std::map<std::string, int> countries;
    for (Row const& row :
        request.Db.Select("SELECT HcpStatus, IsSimulator, Code, substr(ClubTime, 1, 4) AS Year "
                          "FROM FinishedRounds JOIN Courses ON Courses.Id = CourseId JOIN Clubs ON Clubs.Id = ClubId "
                          "JOIN Countries ON Countries.Id = CountryId WHERE UserId = ?",
            userId)) {
        for (Counts* counts : {&all, &years[row.Text("Year")]}) {
            counts->Total += 1;
            counts->Handicap += row.Text("HcpStatus") != "NONE";
            counts->Simulator += row.Flag("IsSimulator");
        }
        ++countries[row.Text("Code")];
    }

    JsonObject stats = all.Show();
    PlayedPlaces const places = CountPlayedPlaces(request.Db, userId);
    stats["CoursesPlayed"] = places.Courses;
    stats["CountriesPlayed"] = places.Countries;
    JsonArray byCountry;
    for (auto const& [code, count] : countries)
        byCountry.push_back(JsonObject{{"CountryCode", code}, {"TotalRoundsPlayed", count}});
    stats["CountryStats"] = std::move(byCountry);
    JsonObject seasons;
    for (auto const& [year, counts] : years)
        seasons[year] = counts.Show();
    stats["Seasonal"] = std::move(seasons);
    return stats;
}

// The best that the golfer has made of every hole of a course, in all rounds or as it stood after one. What that round
// has improved tells its difference.
Answer ShowBestHoles(Database& db, int64_t userId, int64_t courseId, int64_t roundId)
{
    // The golfer's group may begin after the first one.
    int64_t const lastStart = roundId == 0
        ? INT64_MAX
        : db.SelectInt("SELECT max(StartTime) AS Start FROM (SELECT StartTime FROM GameRounds WHERE RoundId = ?1 "
                       "UNION ALL SELECT StartTime FROM PlayedRounds WHERE (UserId, RoundId) = (?2, ?1))",
              roundId, userId);
    JsonObject const course = ShowCourseAt(db, courseId, lastStart);
    std::map<int, int> before, after;
    auto const keepBest = [](std::map<int, int>& best, PlayedHole const& hole) {
        auto const [place, isFirst] = best.emplace(hole.Number, hole.Strokes);
        if (!isFirst)
            place->second = std::min(place->second, hole.Strokes);
    };
    for (PlayedRound const& round : ReadStartedRounds(db, userId, {.CourseId = courseId})) {
        for (PlayedHole const& hole : round.Holes) {
            if (round.StartTime > lastStart || !hole.HasResult())
                continue;
            keepBest(after, hole);
            if (round.RoundId != roundId)
                keepBest(before, hole);
        }
    }

    JsonArray holes;
    int sum = 0;
    for (Json const& hole : List(course.at("Scorecard"), "Holes")) {
        int const number = int(Integer(hole, "HoleNumber"));
        int const par = int(Integer(hole, "Par"));
        auto const best = after.find(number);
        bool const isPlayed = best != after.end();
        std::string const strokes = isPlayed ? std::to_string(best->second) : "-";
        sum += isPlayed ? best->second - par : 0;
        holes.push_back(JsonObject{{"Hole", number}, {"Strokes", strokes}, {"Score", strokes},
            {"ToPar", isPlayed ? ToParText(best->second - par) : "-"}, {"ToParCumulative", ToParText(sum)},
            {"Par", par}, {"Handicap", std::to_string(Integer(hole, "HcpMen"))},
            {"RoundDelta", isPlayed && before.contains(number) ? best->second - before[number] : 0}});
    }
    return holes;
}

Answer GetCourseEclectic(Request& request)
{
    return ShowBestHoles(request.Db, GolferWithOpenProfile(request), request.Id("course"), 0);
}

Answer GetRoundEclectic(Request& request)
{
    int64_t const roundId = request.Id("round");
    Row const round = request.Db.SelectOne("SELECT GameId, CourseId FROM GameRounds WHERE RoundId = ?", roundId);
    ReadGame(request, round.Int("GameId"), GameRight::See);
    return ShowBestHoles(request.Db, GolferWithOpenProfile(request), round.Int("CourseId"), roundId);
}

void AddCalls(Api& api)
{
    api.Add("GET", "2/user/{user}/course/{course}/eclectic", Access::SignedIn, GetCourseEclectic);
    api.Add("GET", "2/user/{user}/round/{round}/eclectic", Access::SignedIn, GetRoundEclectic);
    api.Add("GET", "2/user/{user}/rounds", Access::SignedIn, GetRounds);
    api.Add("GET", "2/user/{user}/course/{course}/rounds", Access::SignedIn, GetCourseRounds);
    api.Add("GET", "2/user/{user}/ongoingrounds", Access::SignedIn, GetOngoingRounds);
    api.Add("GET", "3/user/{me}/rounds/playedwith", Access::SignedIn, GetPlayedWith);
    api.Add("GET", "2/user/{user}/gamestats", Access::SignedIn, GetGameStats);
}

}

extern Feature const Rounds{"Rounds", "", AddCalls, PlayRounds};

}
