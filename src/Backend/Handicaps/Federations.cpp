#include "Backend/Handicaps/Federations.h"

#include <algorithm>

#include "Backend/Courses/Courses.h"
#include "Backend/Games/Games.h"
#include "Backend/Handicaps/HandicapIndex.h"
#include "Backend/Time.h"
#include "Backend/Users/Users.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS FederationMembers (
        Id INTEGER PRIMARY KEY, Provider TEXT NOT NULL, Number TEXT NOT NULL, CountryId INTEGER,
        Password TEXT,   -- A hash.
        Trouble TEXT,    -- "inactive", "unreachable", "expired" or empty.
        FirstIndex REAL, -- Holds until there are enough rounds. Null for a beginner. Here 18 is 18.
        Record TEXT,
        UserId INTEGER,  -- The golfer who has linked it.
        UNIQUE (Provider, Number));
    CREATE TABLE IF NOT EXISTS FederationScores (
        Id INTEGER PRIMARY KEY AUTOINCREMENT, Member INTEGER NOT NULL, RoundId INTEGER, TeeTime INTEGER,
        Differential REAL, IndexAfter REAL, Record TEXT, Holes TEXT);
    CREATE INDEX IF NOT EXISTS FederationScoresOfMembers ON FederationScores (Member, TeeTime);
)";

constexpr double BeginnersIndex = 54;

// Clients get handicaps with the opposite sign.
Json ShowIndex(std::optional<double> index) { return index ? Json(-*index) : Json(); }

JsonObject ShowClub(int64_t clubId, std::string const& name)
{
    return {{"Id", ProviderClubId(clubId)}, {"Name", name}};
}

// Newest first.
std::vector<double> ReadDifferentials(Database& database, int64_t member)
{
    std::vector<double> differentials;
    for (Row const& row : database.Select(
             "SELECT Differential FROM FederationScores WHERE Member = ? ORDER BY TeeTime DESC, Id DESC", member))
        differentials.push_back(row.Real("Differential"));
    return differentials;
}

std::optional<double> IndexOf(Database& database, int64_t member, std::vector<double> const& differentials)
{
    if (auto const index = CalculateIndex(differentials))
        return index;
    Row const row = database.SelectOne("SELECT FirstIndex FROM FederationMembers WHERE Id = ?", member);
    return row.IsNull("FirstIndex") ? std::nullopt : std::optional(row.Real("FirstIndex"));
}

std::optional<double> IndexOf(Database& database, int64_t member)
{
    return IndexOf(database, member, ReadDifferentials(database, member));
}

// The member in the path, who has to be the caller's own.
int64_t ReadMember(Request const& request)
{
    int64_t const member =
        request.Db.SelectInt("SELECT Id FROM FederationMembers WHERE Provider = ? AND Number = ? AND UserId = ?",
            request.PathText("provider"), request.PathText("number"), request.UserId);
    if (member == 0)
        throw Refusal::Forbidden("This membership isn't linked to your account");
    return ReadOwnMembership(request);
}

Answer GetMembership(Request& request)
{
    return request.Db.SelectOne("SELECT Record FROM FederationMembers WHERE Id = ?", ReadMember(request))
        .Object("Record");
}

Answer GetHandicap(Request& request)
{
    int64_t const member = ReadMember(request);
    auto const index = IndexOf(request.Db, member);
    if (!index)
        throw Refusal::NotFound("Handicap");
    Row const season = request.Db.SelectOne("SELECT min(IndexAfter) AS Lowest FROM FederationScores "
                                            "WHERE Member = ? AND json_extract(Record, '$.TeeTime.Time') >= ?",
        member, ShowLocalTime(request.Db, request.UserId).substr(0, 4));
    double const lowest = season.IsNull("Lowest") ? *index : season.Real("Lowest");
    return JsonObject{{"Hcp", ShowIndex(index)}, {"HcpLowest", ShowIndex(lowest)}};
}

// Without their holes.
JsonArray ShowScores(Database& database, int64_t member)
{
    std::vector<bool> const isCounted = FindCounted(ReadDifferentials(database, member));
    JsonArray scores;
    for (Row const& row : database.Select(
             "SELECT Id, Record FROM FederationScores WHERE Member = ? ORDER BY TeeTime DESC, Id DESC", member)) {
        JsonObject score = row.Object("Record");
        score["Id"] = row.Text("Id");
        score["IsUsedInCalculation"] = bool(isCounted[scores.size()]);
        score["IsPartial"] = true;
        scores.push_back(std::move(score));
    }
    return scores;
}

void AddHoles(Database& database, Json& score)
{
    score.as_object()["HoleScores"] =
        Parse(database.SelectText("SELECT Holes FROM FederationScores WHERE Id = ?", Text(score, "Id")));
    score.as_object()["IsPartial"] = false;
}

Answer GetScores(Request& request)
{
    constexpr size_t inFull = 20;
    JsonArray scores = ShowScores(request.Db, ReadMember(request));
    if (scores.empty())
        throw Refusal::NotFound("Scores");
    for (size_t i = 0; i < std::min(scores.size(), inFull); ++i)
        AddHoles(request.Db, scores[i]);
    return scores;
}

Answer GetScore(Request& request)
{
    for (Json& score : ShowScores(request.Db, ReadOwnMembership(request))) {
        if (Text(score, "Id") == request.PathText("score")) {
            AddHoles(request.Db, score);
            return score;
        }
    }
    throw Refusal(404, 1450, 10031, "Round not found");
}

Answer GetClubs(Request& request)
{
    JsonArray clubs;
    for (Row const& row :
        request.Db.Select("SELECT Id, Name FROM Clubs WHERE CountryId IN "
                          "(SELECT CountryId FROM FederationMembers WHERE Provider = ?) ORDER BY Name",
            request.PathText("provider")))
        clubs.push_back(ShowClub(row.Int("Id"), row.Text("Name")));
    return clubs;
}

void AddCalls(Api& api)
{
    api.Add("GET", "2/provider/{provider}/user/{number}", Access::SignedIn, GetMembership);
    api.Add("GET", "3/provider/{provider}/user/{number}/hcp", Access::SignedIn, GetHandicap);
    api.Add("GET", "2/provider/{provider}/user/{number}/scores", Access::SignedIn, GetScores);
    api.Add("GET", "2/provider/{provider}/userscore/{score}", Access::SignedIn, GetScore);
    api.Add("GET", "2/provider/{provider}/clubs", Access::SignedIn, GetClubs);
}

void AddPlayedRounds(Database& database, int64_t member, int64_t userId)
{
    database.SetCaller(userId); // Private games count too.
    std::vector<PlayedRound> rounds = ReadFinishedRounds(database, userId);
    database.SetCaller(0);
    std::ranges::reverse(rounds);
    for (PlayedRound const& round : rounds) {
        if (round.HcpStatus != "NONE" && round.IsComplete() && round.Slope > 0)
            AddFederationScore(database, member, round);
    }
}

void AddMember(Database& database, Json const& entry)
{
    Row const golfer = database.SelectOne("SELECT Id, Password FROM Users WHERE Email = ?", Text(entry, "Email"));
    int64_t const userId = golfer.Int("Id");
    JsonObject user = ReadUser(database, userId);
    JsonObject record{{"Name", Text(user, "firstName") + " " + Text(user, "lastName")},
        {"Gender", Member(user, "Gender")}, {"Birthday", Member(user, "Birthday")},
        {"MemberId", Text(entry, "Number")}};
    int64_t clubId = Integer(user, "HomeClubId");
    if (entry.as_object().contains("Birthday"))
        record["Birthday"] = Member(entry, "Birthday");
    if (Flag(entry, "HasOtherClub"))
        clubId = database.SelectInt(
            "SELECT Id FROM Clubs WHERE CountryId = ? AND Id != ?", Integer(user, "CountryId"), clubId);
    record["HomeClubId"] = ProviderClubId(clubId);
    record["HomeClubName"] = database.SelectText("SELECT Name FROM Clubs WHERE Id = ?", clubId);

    bool const isLinked = Flag(entry, "IsLinked");
    bool const isBeginner = Flag(entry, "IsBeginner");
    database.Execute("INSERT INTO FederationMembers VALUES (NULL, ?, ?, ?, ?, ?, ?, ?, nullif(?, 0))",
        Text(entry, "Provider"), Text(entry, "Number"), Integer(user, "CountryId"), golfer.Text("Password"),
        Text(entry, "Trouble"), isBeginner ? Value(nullptr) : Value(Real(entry, "Index", -Real(user, "Hcp"))),
        boost::json::serialize(record), isLinked ? userId : 0);
    int64_t const member = database.LastId();
    if (!isBeginner)
        AddPlayedRounds(database, member, userId);
    if (auto const index = IndexOf(database, member); index && isLinked) {
        FollowHandicap(database, userId, Real(user, "Hcp"), -*index); // In the rounds that the world has ahead.
        user["Hcp"] = ShowIndex(index);
        WriteUser(database, userId, user);
    }
}

void AddWorld(World& world)
{
    for (Json const& entry : world.ReadList("federations.json"))
        AddMember(world.Db, entry);
}

}

extern Feature const Federations{"Federations", Tables, AddCalls, AddWorld};

int64_t ReadOwnMembership(Request const& request)
{
    Row const member =
        request.Db.SelectOne("SELECT Id, Trouble FROM FederationMembers WHERE Provider = ? AND UserId = ?",
            request.PathText("provider"), request.UserId);
    if (!member)
        throw FederationRefusal(400, FederationError::NotLinked, "Missing WHS provider linking for hcp round");
    if (member.Text("Trouble") == "expired")
        throw FederationRefusal(401, FederationError::ExpiredToken, "Token Expired");
    return member.Int("Id");
}

void AddFederationScore(Database& database, int64_t member, PlayedRound const& round)
{
    std::vector<double> differentials = ReadDifferentials(database, member);
    double const before = IndexOf(database, member, differentials).value_or(BeginnersIndex);
    JsonObject const course = ShowCourse(database, round.CourseId, CourseDetail::Summary);
    Assessment const result = Assess(round, int(ToNumber(Text(course, "Par")).value_or(0)), before);
    differentials.insert(differentials.begin(), result.Differential);
    double const after = IndexOf(database, member, differentials).value_or(BeginnersIndex);

    JsonArray holes;
    int total = 0;
    for (PlayedHole const& hole : round.Holes) {
        int const points = result.Points[holes.size()];
        total += points;
        holes.push_back(JsonObject{{"HoleNumber", hole.Number}, {"Points", points}, {"Hcp", hole.StrokeIndex},
            {"Par", hole.Par}, {"Strokes", std::max(hole.Strokes, 0)}});
    }
    JsonObject const record{{"Points", total}, {"Score", result.AdjustedScore}, {"Pcc", 0},
        {"HolesPlayed", std::ssize(holes) - std::ranges::count(round.Holes, NotEntered, &PlayedHole::Strokes)},
        {"Club", ShowClub(ToNumber(Text(course, "ClubId")).value_or(0), Text(course, "ClubName"))},
        {"Course", JsonObject{{"Name", Text(course, "CourseName")}}}, {"PlayingHcp", -result.CourseHandicap},
        {"HCPOld", ShowIndex(before)}, {"HCPNew", ShowIndex(after)}, {"ScoreDifferential", -result.Differential},
        {"TeeTime", JsonObject{{"Time", round.ClubTime}}},
        {"TeeBox", JsonObject{{"Name", round.TeeName}, {"Rating", round.CourseRating}, {"Slope", round.Slope}}}};
    database.Execute("INSERT INTO FederationScores VALUES (NULL, ?, ?, ?, ?, ?, ?, ?)", member, round.RoundId,
        round.StartTime, result.Differential, after, boost::json::serialize(record), boost::json::serialize(holes));
}

}
