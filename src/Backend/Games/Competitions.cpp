#include <algorithm>

#include <fmt/format.h>

#include "Backend/Courses/Courses.h"
#include "Backend/Games/GameMaker.h"
#include "Backend/Games/RoundMaker.h"
#include "Backend/Time.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS Competitions (
        Id INTEGER PRIMARY KEY, CourseId INTEGER NOT NULL, Attempts INTEGER, -- Null: as many as one likes.
        EndTime INTEGER NOT NULL, Record TEXT NOT NULL);
    CREATE TABLE IF NOT EXISTS CompetitionRounds (
        CompetitionId INTEGER, UserId INTEGER, GameId INTEGER PRIMARY KEY);
    CREATE INDEX IF NOT EXISTS RoundsOfCompetitions ON CompetitionRounds (CompetitionId, UserId);
)";

JsonObject ShowCompetition(Request const& request, int64_t competitionId)
{
    Row const row = request.Db.SelectOne("SELECT Record, EndTime, Attempts, (SELECT count(*) FROM CompetitionRounds "
                                         "WHERE CompetitionId = Id AND UserId = ?) AS Played "
                                         "FROM Competitions WHERE Id = ?",
        request.UserId, competitionId);
    if (!row)
        throw Refusal::NotFound("Competition");
    JsonObject competition = row.Object("Record");
    competition["Id"] = competitionId;
    competition["EndTime"] = ToIso(row.Int("EndTime"));
    competition["LeaderboardUrl"] = request.Address("competitions/" + std::to_string(competitionId));
    for (char const* name : {"LogoImageUrl", "CoverImageUrl"})
        competition[name] = request.Address(Text(competition, name));
    competition["UserParams"] = JsonObject{{"TeeboxId", 0}};
    if (!row.IsNull("Attempts"))
        competition["AttemptsRemaining"] = std::max<int64_t>(0, row.Int("Attempts") - row.Int("Played"));
    return competition;
}

Answer GetCompetition(Request& request) { return ShowCompetition(request, request.Id("competition")); }

Answer GetCompetitionsOfCourse(Request& request)
{
    JsonArray competitions;
    for (Row const& row :
        request.Db.Select("SELECT Id FROM Competitions WHERE CourseId = ? AND EndTime > unixepoch() ORDER BY Id",
            request.Id("course")))
        competitions.push_back(ShowCompetition(request, row.Int("Id")));
    return competitions;
}

// Makes a game that isn't stored yet an attempt of its creator.
void Enter(Database& db, Game& game, int64_t competitionId, std::string const& name)
{
    game.Record["Name"] = name;
    game.Record["Competition"] =
        JsonObject{{"Id", competitionId}, {"ForceHandicapRound", false}, {"CompetitionType", "weekly"},
            {"Players", JsonArray{JsonObject{{"UserId", game.CreatorId}, {"Status", "JOINED"}}}}};
    db.Execute("INSERT INTO CompetitionRounds VALUES (?, ?, ?)", competitionId, game.CreatorId, game.Id);
}

Answer StartRound(Request& request)
{
    Json const body = request.Body();
    int64_t const competitionId = request.Id("competition");
    JsonObject const competition = ShowCompetition(request, competitionId);
    Row const row = request.Db.SelectOne("SELECT CourseId, EndTime FROM Competitions WHERE Id = ?", competitionId);
    auto const start = FromIso(Text(body, "startTime"));
    if (row.Int("CourseId") != Integer(body, "courseId"))
        throw Refusal(400, 400, 2001, "The competition is played on another course");
    if (!start || *start > row.Int("EndTime"))
        throw Refusal(400, 400, 2001, "The competition is over by then");
    if (Integer(competition, "AttemptsRemaining", 1) == 0)
        throw Refusal(403, 400, 2001, "No attempt is left");

    Game game = MakeGame(request.Db, {request.UserId}, row.Int("CourseId"), *start,
        int(Integer(competition, "PrimaryGame")), int(Integer(competition, "SecondaryGame")));
    Enter(request.Db, game, competitionId, Text(competition, "Name"));
    AddGame(request.Db, game);
    return JsonObject{{"GameId", std::to_string(game.Id)}};
}

std::string EscapeHtml(std::string const& text)
{
    std::string escaped;
    for (char const letter : text)
        escaped += letter == '<' ? "&lt;" : letter == '&' ? "&amp;" : std::string(1, letter);
    return escaped;
}

// The web page of the competition: everybody's best whole round, by the result of its format. A golfer who has played
// another format, another course or nine of its holes instead isn't ranked.
Answer ShowLeaderboard(Request& request)
{
    constexpr int MostPlaces = 500;
    int64_t const competitionId = request.Id("competition");
    JsonObject const competition = ShowCompetition(request, competitionId);
    int64_t const courseId = request.Db.SelectInt("SELECT CourseId FROM Competitions WHERE Id = ?", competitionId);
    JsonObject const course = ShowCourse(request.Db, courseId, CourseDetail::WithScorecard);
    int const holeCount = List(course.at("Scorecard"), "Holes").size() < 18 ? 9 : 18;
    std::string const name = EscapeHtml(Text(competition, "Name"));
    std::string page = fmt::format("<!doctype html><meta charset=utf-8><title>{0}</title>"
                                   "<style>li {{ list-style: none }}</style><h1>{0}</h1><ol>",
        name);
    // Lower is better, also where points count.
    for (Row const& row : request.Db.Select(
             "SELECT rank() OVER (ORDER BY ToPar) AS Place, json_extract(Record, '$.fullName') AS Name, Total FROM ("
             "SELECT UserId, min(CAST(Listing ->> '$.ToPar' AS INTEGER)) AS ToPar, Listing ->> '$.Total' AS Total "
             "FROM CompetitionRounds JOIN VisiblePlayedRounds USING (GameId, UserId) WHERE CompetitionId = ? "
             "AND CourseId = ? AND FormatId = ? AND HoleCount = ? AND HolesPlayed = HoleCount "
             "AND Listing ->> '$.Total' <> '' GROUP BY UserId ORDER BY ToPar LIMIT ?) "
             "JOIN Users ON Id = UserId AND json_extract(Record, '$.Status') IS NOT 'inactive' ORDER BY Place, Name",
             competitionId, courseId, Integer(competition, "PrimaryGame"), holeCount, MostPlaces))
        page +=
            fmt::format("<li>{}. {} {}", row.Int("Place"), EscapeHtml(row.Text("Name")), EscapeHtml(row.Text("Total")));
    return {page + "</ol>", "text/html"};
}

void AddCalls(Api& api)
{
    api.Add("GET", "2/user/{me}/course/{course}/competitions", Access::SignedIn, GetCompetitionsOfCourse);
    api.Add("GET", "2/competition/{competition}", Access::SignedIn, GetCompetition);
    api.Add("POST", "2/user/{me}/competition/{competition}/rounds", Access::SignedIn, StartRound);
    api.Add("GET", "static/competitions/{competition}", Access::Anyone, ShowLeaderboard);
}

// Friends of the known golfer have played in the last days.
void PlayAttempts(World& world, int64_t competitionId, std::string const& name, int64_t courseId)
{
    constexpr int64_t Day = 86400;
    int64_t start = UnixNow() / Day * Day + 9 * 3600;
    for (int64_t const userId :
        world.Db.SelectInts("SELECT TargetId FROM Relations JOIN Users ON Id = UserId WHERE IsFriend AND Email = ? "
                            "ORDER BY TargetId LIMIT 5",
            Text(world.Read("world.json"), "KnownAccount"))) {
        start -= Day;
        Game game = MakeGame(world.Db, {userId}, courseId, start, /*primaryFormat=*/2, /*sideFormat=*/1);
        Enter(world.Db, game, competitionId, name);
        PlayHoles(world, std::move(game), 18);
    }
}

// Two at the home of the golfer who is there for trying things out, one of them without attempts.
void AddWorld(World& world)
{
    Database& db = world.Db;
    int64_t const courseId =
        db.SelectInt("SELECT Courses.Id FROM Users JOIN Courses ON ClubId = json_extract(Users.Record, '$.HomeClubId') "
                     "WHERE Email = ? ORDER BY Courses.Id",
            Text(world.Read("world.json"), "KnownAccount"));
    JsonObject const tees =
        Member(ShowCourse(db, courseId, CourseDetail::WithScorecard).at("Scorecard"), "DefaultTeeboxId").as_object();
    auto const add = [&](char const* name, int format, Value const& attempts) {
        JsonObject const record{{"Name", name}, {"PrimaryGame", format}, {"SecondaryGame", 1},
            {"DefaultTeeboxId", tees}, {"LogoImageUrl", ""}, {"CoverImageUrl", "defaults/default_cover_2.jpg"}};
        db.Execute("INSERT INTO Competitions (CourseId, Attempts, EndTime, Record) VALUES (?, ?, ?, ?)", courseId,
            attempts, UnixNow() + 365 * int64_t(86400), boost::json::serialize(record));
    };
    add("Weekly Medal", 2, 3);
    PlayAttempts(world, db.LastId(), "Weekly Medal", courseId);
    add("Winter Stableford", 3, 0);
}

}

extern Feature const Competitions{"Competitions", Tables, AddCalls, AddWorld};

}
