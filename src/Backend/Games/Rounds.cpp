#include <algorithm>
#include <map>

#include <fmt/format.h>

#include "Backend/Courses/Courses.h"
#include "Backend/Games/Games.h"
#include "Backend/Games/RoundMaker.h"
#include "Backend/Time.h"
#include "Backend/Users/Users.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

Json const& FindById(JsonArray const& list, int64_t id)
{
    static Json const none;
    auto const found =
        std::find_if(list.begin(), list.end(), [&](Json const& item) { return Integer(item, "Id") == id; });
    return found == list.end() ? none : *found;
}

// What the golfer's place in a group says about the handicap round, as a number.
int HandicapStatus(Game const& game, int64_t roundId, int64_t userId)
{
    static constexpr std::array names{"NONE", "MARKED", "RETURNED", "CALCULATED", "CALCULATION_FAILED", "NO_RETURN",
        "NO_RETURN_FAILED", "RETURN_FAILED", "TOGGLED_ON"};
    for (Json const& group : List(game.Record, "Groups")) {
        if (Integer(group, "RoundId") != roundId)
            continue;
        for (Json const& player : List(group, "Players")) {
            auto const status = std::find(names.begin(), names.end(), Text(player, "HcpStatus"));
            if (Integer(player, "UserId") == userId && status != names.end())
                return int(status - names.begin());
        }
    }
    return 0;
}

// One round as the lists of a golfer show it.
JsonObject ShowRound(Request const& request, int64_t userId, int64_t gameId, int64_t roundId)
{
    Game const game = ReadGame(request, gameId, GameRight::See);
    Json const& round = FindById(List(game.Record, "Rounds"), roundId);
    int64_t const courseId = Integer(round, "CourseId");
    JsonObject const course =
        courseId == 0 ? JsonObject() : ShowCourse(request.Db, courseId, CourseDetail::WithScorecard);

    struct Sum {
        int Holes = 0, Strokes = 0, Par = 0;
    };
    std::map<int64_t, Sum> sums;
    for (Score const& score : ReadScores(request.Db, gameId)) {
        if (score.RoundId != roundId)
            continue;
        Sum& sum = sums[score.UserId];
        sum.Holes += 1;
        sum.Strokes += score.Strokes;
        sum.Par += ParOf(course, score.HoleNumber);
    }
    Sum const own = sums[userId];
    bool const isCompleted = IsRoundCompleted(game, round);
    int place = 0;
    if (isCompleted && own.Holes > 0)
        place = 1 + int(std::count_if(sums.begin(), sums.end(), [&](auto const& other) {
            return other.second.Holes == own.Holes && other.second.Strokes < own.Strokes;
        }));

    JsonArray others;
    for (Json const& player : List(game.Record, "Players")) {
        int64_t const otherId = Integer(player, "UserId");
        if (otherId == userId || Flag(player, "IsDeleted"))
            continue;
        JsonObject const user = ShowUser(request, otherId);
        others.push_back(JsonObject{{"ProfileId", otherId}, {"FirstName", user.at("firstName")},
            {"LastName", user.at("lastName")}, {"Gender", user.at("Gender")}, {"IsTemporary", user.at("IsTemporary")},
            {"HasAvatar", user.at("HasAvatar")}, {"AvatarUrl", user.at("AvatarUrl")}});
    }
    int const playerCount = int(others.size()) + 1;
    int const toPar = own.Strokes - own.Par;
    return JsonObject{{"EventId", gameId}, {"RoundId", roundId}, {"CreatorId", game.CreatorId},
        {"ClubName", Text(course, "ClubName")}, {"CourseName", Text(course, "CourseName")},
        {"Name", Text(game.Record, "Name")}, {"CoverImageURL", request.Address("defaults/default_cover_1.jpg")},
        {"LogoImageURL", ""}, {"StartTime", Member(round, "StartTime")},
        {"ClubTimezone", Member(course, "ClubTimezone")}, {"CourseId", courseId}, {"GameCompleted", isCompleted},
        {"IsMultiround", List(game.Record, "Rounds").size() > 1}, {"Private", Flag(game.Record, "IsPrivate")},
        {"IsSimulator", Flag(Member(round, "GenericConfig"), "IsSimulator")}, {"IsOwnRound", userId == request.UserId},
        {"TournamentId", 0}, {"TournamentType", Text(game.Record, "TournamentType")},
        {"Parent", JsonObject{{"EventId", 0}, {"TournamentType", ""}}},
        {"Score", own.Holes == 0 ? "" : ToParText(toPar)}, {"ToPar", own.Holes == 0 ? "" : std::to_string(toPar)},
        {"ScoreBackgroundColor", toPar > 0 ? "#1D4F91" : "#B45309"}, {"Result", place},
        {"WithPlayers", std::move(others)}, {"HcpRoundStatus", HandicapStatus(game, roundId, userId)},
        {"PlayerCount", playerCount}};
}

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
    return request.Db.SelectInt("SELECT instr(fold(?), fold(?))", text, filter) != 0;
}

// Newest first. The cursor is the start and the number of the last round of a page.
Answer ListRounds(Request& request, int64_t courseId)
{
    int64_t const userId = request.Golfer("user");
    int64_t const limit = request.Limit(100, 1000);
    std::string const cursor = request.QueryText("cursor");
    int64_t start = INT64_MAX;
    int64_t last = INT64_MAX;
    if (size_t const dot = cursor.find('.'); dot != std::string::npos) {
        start = ToNumber(cursor.substr(0, dot)).value_or(0);
        last = ToNumber(cursor.substr(dot + 1)).value_or(0);
    }
    JsonArray rounds;
    PageInfo paging;
    for (Row const& row : request.Db.Select("SELECT GameId, RoundId, StartTime FROM VisibleRounds WHERE UserId = ? "
                                            "AND ? IN (0, CourseId) AND (StartTime, RoundId) < (?, ?) "
                                            "ORDER BY StartTime DESC, RoundId DESC",
             userId, courseId, start, last)) {
        JsonObject round = ShowRound(request, userId, row.Int("GameId"), row.Int("RoundId"));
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

// What can be played today or was left open.
Answer GetOngoingRounds(Request& request)
{
    int64_t const userId = request.Golfer("user");
    JsonArray rounds;
    for (Row const& row : request.Db.Select("SELECT GameId, RoundId FROM VisibleRounds WHERE UserId = ? "
                                            "AND StartTime BETWEEN unixepoch() - 3 * 86400 AND unixepoch() + 43200 "
                                            "ORDER BY StartTime DESC",
             userId)) {
        JsonObject round = ShowRound(request, userId, row.Int("GameId"), row.Int("RoundId"));
        if (!Flag(round, "GameCompleted"))
            rounds.push_back(std::move(round));
    }
    return rounds;
}

Answer GetPlayedWith(Request& request)
{
    JsonArray users;
    for (Row const& row :
        request.Db.Select("SELECT Other.UserId FROM UserRounds AS Own JOIN GamePlayers AS Other USING (GameId) "
                          "WHERE Own.UserId = ?1 AND Other.UserId <> ?1 GROUP BY Other.UserId ORDER BY "
                          "max(Own.StartTime) DESC LIMIT 50",
            request.UserId))
        users.push_back(ShowCompactUser(request, row.Int("UserId")));
    return users;
}

Answer GetGameStats(Request& request)
{
    int64_t const userId = request.Golfer("user");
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
    std::set<int64_t> courses;
    for (Row const& row :
        request.Db.Select("SELECT GameId, RoundId, CourseId, Code, strftime('%Y', StartTime, 'unixepoch') AS Year "
                          "FROM VisibleRounds JOIN Courses ON Courses.Id = CourseId JOIN Clubs ON Clubs.Id = ClubId "
                          "JOIN Countries ON Countries.Id = CountryId WHERE UserId = ? AND StartTime < unixepoch()",
            userId)) {
        JsonObject const round = ShowRound(request, userId, row.Int("GameId"), row.Int("RoundId"));
        if (!Flag(round, "GameCompleted"))
            continue;
        for (Counts* counts : {&all, &years[row.Text("Year")]}) {
            counts->Total += 1;
            counts->Handicap += Integer(round, "HcpRoundStatus") != 0;
            counts->Simulator += Flag(round, "IsSimulator");
        }
        ++countries[row.Text("Code")];
        courses.insert(row.Int("CourseId"));
    }

    JsonObject stats = all.Show();
    stats["CoursesPlayed"] = courses.size();
    stats["CountriesPlayed"] = countries.size();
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
    JsonObject const course = ShowCourse(db, courseId, CourseDetail::WithScorecard);
    int64_t const lastStart =
        roundId == 0 ? INT64_MAX : db.SelectInt("SELECT StartTime FROM GameRounds WHERE RoundId = ?", roundId);
    std::map<int, int> before, after;
    auto const keepBest = [](std::map<int, int>& best, Score const& score) {
        auto const [place, isFirst] = best.emplace(score.HoleNumber, score.Strokes);
        if (!isFirst)
            place->second = std::min(place->second, score.Strokes);
    };
    for (Row const& row :
        db.Select("SELECT GameId, RoundId FROM VisibleRounds WHERE UserId = ? AND CourseId = ? AND StartTime <= ?",
            userId, courseId, lastStart)) {
        for (Score const& score : ReadScores(db, row.Int("GameId"))) {
            if (score.UserId != userId || score.RoundId != row.Int("RoundId") || score.Strokes == 0)
                continue;
            keepBest(after, score);
            if (score.RoundId != roundId)
                keepBest(before, score);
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
    return ShowBestHoles(request.Db, request.Golfer("user"), request.Id("course"), 0);
}

Answer GetRoundEclectic(Request& request)
{
    int64_t const roundId = request.Id("round");
    Row const round = request.Db.SelectOne("SELECT GameId, CourseId FROM GameRounds WHERE RoundId = ?", roundId);
    ReadGame(request, round.Int("GameId"), GameRight::See);
    return ShowBestHoles(request.Db, request.Golfer("user"), round.Int("CourseId"), roundId);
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
