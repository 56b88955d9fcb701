/*
 * Keeps countries, clubs and courses and serves them, mostly as JSON that lies ready in the Record
 * columns. To fill the tables, AddWorld stores the countries and goes through the regions,
 * AddClubs gives each club a name and land, and AddCourse has a scorecard invented for each
 * course. The Change number of a course drives the paging of the catalogue. A trigger saves
 * replaced scorecards, from which ShowCourseAt shows a course as it was at a given time.
 */
#include "Backend/Courses/Courses.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include <fmt/format.h>

#include "Backend/Courses/CourseMaker.h"
#include "Backend/Courses/Land.h"
#include "Backend/Time.h"
#include "Backend/Users/UserRights.h"
#include "Backend/World.h"
#include "Core/Timezone.h"

namespace Lark::Backend {

namespace {

// The trigger fires on UPDATE only, so replacing a course by deleting and inserting it would lose
// the former scorecard. Two changes within one second share a key; OR IGNORE then keeps the first,
// which is what held before that second.
constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS Countries (
        Id INTEGER PRIMARY KEY, Code TEXT, Name TEXT, SlopeRule TEXT, States TEXT);
    CREATE TABLE IF NOT EXISTS Clubs (
        Id INTEGER PRIMARY KEY, CountryId INTEGER NOT NULL, Name TEXT NOT NULL, Record TEXT NOT NULL);
    CREATE TABLE IF NOT EXISTS Courses (
        Id INTEGER PRIMARY KEY, ClubId INTEGER NOT NULL,
        Change INTEGER UNIQUE NOT NULL, -- Grows with every change of any course. Clients ask for what came after theirs.
        Record TEXT NOT NULL, Scorecard TEXT NOT NULL);
    -- What holes and tees were like before a change. Rounds that were played by then keep them.
    CREATE TABLE IF NOT EXISTS FormerScorecards (
        CourseId INTEGER, Until INTEGER, Scorecard TEXT NOT NULL, PRIMARY KEY (CourseId, Until)) WITHOUT ROWID;
    CREATE TRIGGER IF NOT EXISTS ScorecardChanged AFTER UPDATE OF Scorecard ON Courses WHEN OLD.Scorecard <> NEW.Scorecard
        BEGIN INSERT OR IGNORE INTO FormerScorecards VALUES (OLD.Id, unixepoch(), OLD.Scorecard); END;
    CREATE TABLE IF NOT EXISTS CourseMarks (
        UserId INTEGER, CourseId INTEGER, IsFavorite INTEGER DEFAULT 0, IsPlayed INTEGER DEFAULT 0, IsWished INTEGER DEFAULT 0,
        PRIMARY KEY (UserId, CourseId)) WITHOUT ROWID;
)";

Answer GetCountries(Request& request)
{
    JsonArray countries;
    for (Row const& row : request.Db.Select("SELECT Id, Code, Name, SlopeRule, States FROM Countries ORDER BY Name"))
        countries.push_back(JsonObject{{"CountryId", row.Int("Id")}, {"CountryCode", row.Text("Code")},
            {"CountryName", row.Text("Name")}, {"SlopeRule", row.Text("SlopeRule")},
            {"States", Parse(row.Text("States"))}});
    return countries;
}

// Every page with courses names the next one, since the client goes on asking there for what changes later.
Answer GetCatalogue(Request& request)
{
    int64_t const limit = request.Limit(1000, 10000);
    // The cursor is the Change number of the last course the client has seen. A course that
    // changes while a client is paging gets a higher number, so it comes again later instead of
    // being missed.
    int64_t last = request.QueryNumber("cursor", 0);
    JsonArray courses;
    for (Row const& row :
        request.Db.Select("SELECT Change, Record FROM Courses WHERE Change > ? ORDER BY Change LIMIT ?", last, limit)) {
        last = row.Int("Change");
        courses.push_back(Parse(row.Text("Record")));
    }
    int const total = int(request.Db.SelectInt("SELECT count(*) FROM Courses"));
    // On an empty page `last` is still the client's own cursor, so it can ask again from the same
    // place. The total counts the entire catalogue, not what is left after the cursor.
    return {std::move(courses), {.Next = std::to_string(last)}, total};
}

Answer GetCourse(Request& request)
{
    auto const detail = request.QueryFlag("scorecard") ? CourseDetail::WithScorecard : CourseDetail::Summary;
    return ShowCourse(request.Db, request.Id("course"), detail);
}

Answer GetClub(Request& request)
{
    Row const row = request.Db.SelectOne("SELECT Record FROM Clubs WHERE Id = ?", request.Id("club"));
    if (!row)
        throw Refusal::NotFound("Club");
    JsonObject club = row.Object("Record");
    JsonArray courses;
    for (Row const& course :
        request.Db.Select("SELECT Record FROM Courses WHERE ClubId = ? ORDER BY Id", request.Id("club")))
        courses.push_back(Parse(course.Text("Record")));
    // The stored club doesn't hold its courses, so they are put in with each request, without
    // scorecards.
    club["Courses"] = std::move(courses);
    return club;
}

Answer FindClubs(Request& request)
{
    int64_t const countryId = request.QueryNumber("countryId", 0);
    // "No home club" is a choice too.
    JsonArray clubs;
    // Offered only when no name is searched for, and on top of the limit below.
    if (request.QueryText("name").empty())
        clubs.push_back(JsonObject{{"ClubId", "-1"}, {"ClubName", ""}, {"CountryId", countryId}});
    // Country 0 stands for all: "0 IN (0, CountryId)" holds for each club, while another number
    // must equal the club's own. An empty name is found in every name, so it filters nothing.
    for (Row const& row :
        request.Db.Select("SELECT Record FROM Clubs WHERE instr(fold(Name), fold(?)) AND ? IN (0, CountryId) "
                          "ORDER BY Name LIMIT ?",
            request.QueryText("name"), countryId, request.Limit(200, 1000)))
        clubs.push_back(Parse(row.Text("Record")));
    return clubs;
}

// The federations have numbers of their own for the clubs. This server's stand-ins count from here.
constexpr int64_t FirstProviderClub = 7000;

Answer ShowMapping(Request const& request, int64_t clubId)
{
    if (!request.Db.Exists("SELECT 1 FROM Clubs WHERE Id = ?", clubId))
        throw Refusal::NotFound("Club");
    return JsonObject{{"ClubId", std::to_string(clubId)}, {"ProviderClubId", ProviderClubId(clubId)}};
}

// The provider in the path has no influence: all of them share one numbering.
Answer GetClubMapping(Request& request) { return ShowMapping(request, request.Id("club")); }

Answer GetProviderClubMapping(Request& request)
{
    // Undoes ProviderClubId: 7101 becomes 101. Numbers below the first one become 0 instead of
    // negative, and as club ids start at 101, ShowMapping refuses them as not found.
    return ShowMapping(request, std::max(request.Id("club"), FirstProviderClub) - FirstProviderClub);
}

Answer GetUserCourses(Request& request)
{
    int64_t const userId = GolferWithOpenProfile(request);
    // Wishes and favourites are the golfer's own business.
    bool const isOwn = userId == request.UserId;
    JsonArray courses;
    // Marks and finished rounds are put in one list, then grouped by course. A favourite with two
    // finished rounds gives three rows, which max() merges into one with both flags set. The two
    // uses of ?1 share a single bound value.
    for (Row const& row : request.Db.Select(
             "SELECT CourseId, max(IsFavorite) AS IsFavorite, max(IsPlayed) AS IsPlayed, max(IsWished) AS IsWished, "
             "max(HasRound) AS HasRound FROM ("
             "SELECT CourseId, IsFavorite, IsPlayed, IsWished, 0 AS HasRound FROM CourseMarks WHERE UserId = ?1 "
             "UNION ALL SELECT CourseId, 0, 0, 0, 1 FROM FinishedRounds WHERE UserId = ?1) "
             "JOIN Courses ON Courses.Id = CourseId JOIN Clubs ON Clubs.Id = ClubId GROUP BY CourseId "
             "ORDER BY Clubs.Name, Courses.Record ->> 'CourseName', CourseId",
             userId)) {
        bool const hasPlayed = row.Flag("IsPlayed") || row.Flag("HasRound");
        // Others see just the courses the golfer has played. Leaving out the rest also keeps a
        // wish from showing through the mere presence of a course.
        if (!isOwn && !hasPlayed)
            continue;
        JsonObject course = ShowCourse(request.Db, row.Int("CourseId"), CourseDetail::Summary);
        course["IsFavorite"] = isOwn && row.Flag("IsFavorite");
        // HasPlayed tells of finished rounds, TaggedPlayed of the golfer's own mark; either can be
        // set without the other.
        course["HasPlayed"] = row.Flag("HasRound");
        course["TaggedPlayed"] = row.Flag("IsPlayed");
        course["TaggedWished"] = isOwn && row.Flag("IsWished");
        courses.push_back(std::move(course));
    }
    return courses;
}

// Serves PUT and DELETE.
Answer MarkCourse(Request& request, char const* set)
{
    int64_t const courseId = request.Id("course");
    // Called only for its refusal: the table has no foreign key, so this is what keeps marks from
    // naming courses that don't exist.
    ShowCourse(request.Db, courseId, CourseDetail::Summary);
    // The update below needs a row to work on. An existing one stays as it is, with its other
    // marks.
    request.Db.Execute("INSERT OR IGNORE INTO CourseMarks (UserId, CourseId) VALUES (?, ?)", request.UserId, courseId);
    // PUT binds 1 and DELETE 0, so `set` must take the value, the user and the course in this
    // order. Repeating a call changes nothing more.
    request.Db.Execute(set, request.Method == "PUT", request.UserId, courseId);
    // A row without a mark has no use. Taking away a mark that was never set creates a row above
    // and removes it here.
    request.Db.Execute(
        "DELETE FROM CourseMarks WHERE UserId = ? AND CourseId = ? AND NOT (IsFavorite OR IsPlayed OR IsWished)",
        request.UserId, courseId);
    return {};
}

Answer MarkFavorite(Request& request)
{
    return MarkCourse(request, "UPDATE CourseMarks SET IsFavorite = ? WHERE UserId = ? AND CourseId = ?");
}

Answer TagCourse(Request& request)
{
    // A column name can't be bound as a parameter, so the tag chooses between fixed statements and
    // never becomes part of the SQL.
    std::string const& tag = request.PathText("tag");
    if (tag == "played")
        return MarkCourse(request, "UPDATE CourseMarks SET IsPlayed = ? WHERE UserId = ? AND CourseId = ?");
    if (tag == "wished")
        return MarkCourse(request, "UPDATE CourseMarks SET IsWished = ? WHERE UserId = ? AND CourseId = ?");
    throw Refusal::BadInput("Unknown tag " + tag);
}

void AddCalls(Api& api)
{
    api.Add("GET", "2/countries", Access::Anyone, GetCountries);
    api.Add("GET", "2/courses", Access::Anyone, GetCatalogue);
    api.Add("GET", "2/course/{course}", Access::Anyone, GetCourse);
    api.Add("GET", "2/clubs", Access::Anyone, FindClubs);
    api.Add("GET", "2/club/{club}", Access::Anyone, GetClub);
    api.Add("GET", "2/club/{club}/mapping/{provider}", Access::SignedIn, GetClubMapping);
    api.Add("GET", "2/provider/{provider}/club/{club}/mapping", Access::SignedIn, GetProviderClubMapping);
    api.Add("GET", "2/user/{user}/courses", Access::SignedIn, GetUserCourses);
    // Both methods share a handler; MarkCourse tells them apart by request.Method.
    for (char const* method : {"PUT", "DELETE"}) {
        api.Add(method, "2/user/{me}/favorite/c/{course}", Access::SignedIn, MarkFavorite);
        api.Add(method, "2/user/{me}/course/{course}/tag/{tag}", Access::SignedIn, TagCourse);
    }
}

// What AddCourse needs to know of a club that has just been made. State is empty where the town
// names none.
struct Club {
    int64_t Id;
    Place ClubHouse;
    JsonObject Record;
    std::string State;
};

void AddCourse(World& world, Club const& club, std::string const& name, int holeCount, Json const& region, int number)
{
    // Leaves each course ten tee ids: course 1001 has 10010 to 10019. An eleventh tee would take
    // the first id of the next course.
    static constexpr int64_t teesPerCourse = 10;
    int64_t const courseId = world.Db.SelectInt("SELECT coalesce(max(Id), 1000) + 1 FROM Courses");
    // The club's id serves as an angle in radians, which turns each club's grounds differently:
    // 101 comes to about 0.47 after 16 full turns. Course number 1 lies half a turn from number 0,
    // so the two don't overlap.
    double const direction = double(club.Id) + number * std::numbers::pi;
    JsonObject const scorecard =
        MakeScorecard(world, holeCount, List(region, "Tees"), club.ClubHouse, direction, courseId * teesPerCourse);
    int par = 0;
    for (Json const& hole : List(scorecard, "Holes"))
        par += int(Integer(hole, "Par"));
    JsonObject course{{"CourseId", courseId}, {"CourseName", name}, {"State", club.State},
        {"Rating", world.Int(28, 49) / 10.0}, {"Par", std::to_string(par)}, {"Holes", std::to_string(holeCount)},
        {"IsOfficial", true}, {"IsDeactivated", false}, {"Geolocation", ToGeolocation(club.ClubHouse)},
        {"ClubTimezone", club.Record.at("Timezone")}};
    // Copied so that a course can be shown without its club. Whoever changes one of these in a
    // club must change the Records of its courses too.
    for (char const* shared : {"ClubId", "ClubName", "City", "Country", "CountryId", "CountryCode"})
        course[shared] = club.Record.at(shared);
    // The values follow the order of the columns in Tables. Change has to be unique over all
    // courses, which adding the course's id provides for within one run of numbers.
    world.Db.Execute("INSERT INTO Courses VALUES (?, ?, ?, ?, ?)", courseId, club.Id,
        world.FormerNumber("Courses") + courseId, boost::json::serialize(course), boost::json::serialize(scorecard));
}

// A place near the town whose grounds lie wholly in the country and touch no other club's.
Place FindGrounds(World& world, Place const& town, Outline const& country, std::vector<Place> const& clubHouses)
{
    // Metres from the town. Both the first distance and the later steps stay within this ring.
    constexpr double nearest = 3000, farthest = 18000;
    double bearing = world.Real(0, 2 * std::numbers::pi);
    double distance = world.Real(nearest, farthest);
    for (int attempt = 0; attempt < 500; ++attempt) {
        Place const place = Move(town, distance * std::cos(bearing), distance * std::sin(bearing));
        // Each club may use a circle of GroundsRadius, so club houses at least 3000 metres apart
        // have circles that touch at most.
        auto const isTooClose = [&](Place const& other) { return Distance(place, other) < 2 * GroundsRadius; };
        if (std::ranges::none_of(clubHouses, isTooClose) && country.Holds(place, GroundsRadius))
            return place;
        // Steps that never come back to the same spot.
        bearing += 2.4;
        // Moves outwards by 4237 metres and wraps around at the far edge: 4000 becomes 8237, and
        // 17000 becomes 6237.
        distance = nearest + std::fmod(distance + 1237, farthest - nearest);
    }
    // Gives up instead of placing a club on another's grounds or across the border.
    throw std::runtime_error(fmt::format("No land for a club near {}, {}", town.Latitude, town.Longitude));
}

// The clubs of one region, each with its own name, near one of the towns.
void AddClubs(World& world, Json const& region, Land const& land, std::vector<Place>& clubHouses)
{
    Row const country =
        world.Db.SelectOne("SELECT Id, Code, Name FROM Countries WHERE Code = ?", Text(region, "Country"));
    // The region can give another name where the atlas spells the country differently.
    Outline const outline = land.Country(Text(region, "NameInAtlas", country.Text("Name")));
    JsonArray const& starts = List(region, "Starts");
    JsonArray const& ends = List(region, "Ends");
    // One name for each pair of start and end. Neither list may be empty, since this number is a
    // divisor below. Names repeat within a region once it has more clubs than pairs.
    int const nameCount = int(starts.size() * ends.size());
    int const step = 13; // Walks through all names before one comes again: no list has a multiple of it.
    int nameIndex = world.Int(0, nameCount - 1);
    for (int64_t i = 0; i < Integer(region, "Clubs"); ++i) {
        nameIndex = (nameIndex + step) % nameCount;
        // The index counts through a table with a row for each start and a column for each end.
        // With 10 ends, 47 is start 4 with end 7, and the next index, 60, is start 6 with end 0.
        std::string const start(starts[size_t(nameIndex) / ends.size()].as_string());
        std::string const end(ends[size_t(nameIndex) % ends.size()].as_string());
        // The pattern comes from the data, so fmt can't check it when compiling; a malformed one
        // throws here.
        std::string const name = fmt::format(fmt::runtime(Text(region, "Name")), start, end);

        // A town is a list of name, latitude, longitude and, in some regions, a state.
        JsonArray const& town = world.Pick(List(region, "Towns")).as_array();
        Club club;
        // Ids start at 101. The club must be inserted before the next round of the loop, or that
        // would get the same id.
        club.Id = world.Db.SelectInt("SELECT coalesce(max(Id), 100) + 1 FROM Clubs");
        club.ClubHouse =
            FindGrounds(world, {town[1].to_number<double>(), town[2].to_number<double>()}, outline, clubHouses);
        // Must happen before the next search, which keeps its distance from the club houses in
        // this list.
        clubHouses.push_back(club.ClubHouse);
        club.State = town.size() > 3 ? std::string(town[3].as_string()) : "";
        club.Record = {{"ClubId", std::to_string(club.Id)}, {"ClubName", name}, {"Url", ""}, {"City", town[0]},
            {"Country", country.Text("Name")}, {"CountryId", country.Int("Id")}, {"CountryCode", country.Text("Code")},
            {"Timezone", JsonObject{{"Name", Text(region, "Zone")}, {"Offset", Integer(region, "Offset")}}}};
        world.Db.Execute("INSERT INTO Clubs VALUES (?, ?, ?, ?)", club.Id, country.Int("Id"), name,
            boost::json::serialize(club.Record));

        JsonArray const& names = List(region, "Courses");
        double const kind = world.Real(0, 1);
        // Follows the pattern of the club's name: "{} {}" puts a space between the two parts,
        // "{}{}" makes them one word.
        std::string const ownName = start + (Text(region, "Name").find("{} {}") == std::string::npos ? "" : " ") + end;
        // Of all clubs, about 8% have a single course of 9 holes and 70% one of 18. The others
        // have two: 14% both with 18 holes, 8% with a short second one of 9.
        if (kind < 0.08) {
            AddCourse(world, club, ownName, 9, region, 0);
        } else if (kind < 0.78) {
            AddCourse(world, club, ownName, 18, region, 0);
        } else {
            // With two courses, each has a name from the region's list instead of the club's, so
            // that list needs at least two entries.
            AddCourse(world, club, std::string(names[0].as_string()), 18, region, 0);
            bool const isShort = kind > 0.92;
            AddCourse(world, club, isShort ? Text(region, "Short") : std::string(names[1].as_string()),
                isShort ? 9 : 18, region, 1);
        }
    }
}

void AddWorld(World& world)
{
    // Countries come first, since AddClubs looks up its country by the code.
    for (Json const& country : world.ReadList("countries.json"))
        world.Db.Execute("INSERT INTO Countries VALUES (?, ?, ?, ?, ?)", Integer(country, "CountryId"),
            Text(country, "CountryCode"), Text(country, "CountryName"), Text(country, "SlopeRule"),
            boost::json::serialize(Member(country, "States")));
    Land const land(world.Folder());
    // Shared by all regions, so clubs on either side of a border keep their distance too.
    std::vector<Place> clubHouses;
    for (Json const& region : world.ReadList("places.json"))
        AddClubs(world, region, land, clubHouses);
}

// Each of the world's golfers dreams of a few courses, spread over the catalogue.
void AddWishes(World& world)
{
    // User 5 wishes for courses 1032, 1093 and so on, where the sum of both ids is a multiple of
    // 61. The plain INSERT fails if one of these pairs already has a mark.
    world.Db.Execute("INSERT INTO CourseMarks (UserId, CourseId, IsWished) "
                     "SELECT Users.Id, Courses.Id, 1 FROM Users JOIN Courses ON (Courses.Id + Users.Id) % 61 = 0");
}

}

extern Feature const Courses{"Courses", Tables, AddCalls, AddWorld};
// Apart from Courses because its wishes can only be made once both users and courses exist. It has
// no tables of its own: CourseMarks belongs to Courses.
extern Feature const BucketLists{"BucketLists", "", [](Api&) {}, AddWishes};

PlayedPlaces CountPlayedPlaces(Database& database, int64_t userId)
{
    // DISTINCT counts a course once however often it was played, and a country once for all its
    // courses. A count without GROUP BY gives a row even if nothing matches, so a golfer who
    // hasn't played gets zeros.
    Row const row = database.SelectOne(
        "SELECT count(DISTINCT CourseId) AS Courses, count(DISTINCT CountryId) AS Countries "
        "FROM PlayedCourses JOIN Courses ON Courses.Id = CourseId JOIN Clubs ON Clubs.Id = ClubId WHERE UserId = ?",
        userId);
    return {row.Int("Courses"), row.Int("Countries")};
}

JsonObject ShowCourse(Database& database, int64_t courseId, CourseDetail detail)
{
    Row const row = database.SelectOne("SELECT Record, Scorecard FROM Courses WHERE Id = ?", courseId);
    if (!row)
        throw Refusal::NotFound("Course");
    JsonObject course = row.Object("Record");
    // Without the scorecard the member is missing altogether, which matters to ParOf.
    if (detail == CourseDetail::WithScorecard)
        course["Scorecard"] = Parse(row.Text("Scorecard"));
    return course;
}

JsonObject ShowCourseAt(Database& database, int64_t courseId, int64_t time)
{
    JsonObject course = ShowCourse(database, courseId, CourseDetail::WithScorecard);
    // Of the scorecards replaced after `time`, the first to go is the one that held then. With
    // changes at 100 and 200, time 50 finds the one until 100, time 150 the one until 200, and
    // time 250 none, so today's stays. Only the scorecard goes back; name and rating are today's.
    if (Row const former = database.SelectOne(
            "SELECT Scorecard FROM FormerScorecards WHERE CourseId = ? AND Until > ? ORDER BY Until LIMIT 1", courseId,
            time))
        course["Scorecard"] = Parse(former.Text("Scorecard"));
    return course;
}

std::string ToClubTime(Json const& zone, int64_t time)
{
    return TimezoneUtils::ToZone(
        DateTime::FromUnixSeconds(double(time)), {.Name = Text(zone, "Name"), .Offset = int(Integer(zone, "Offset"))})
        .ToText();
}

std::string ShowLocalTime(Database& database, int64_t userId)
{
    // A golfer without a home club, or with the -1 that FindClubs offers for that, matches no club
    // here and goes on to the last round.
    Row const club = database.SelectOne("SELECT Clubs.Record FROM Users JOIN Clubs "
                                        "ON Clubs.Id = json_extract(Users.Record, '$.HomeClubId') WHERE Users.Id = ?",
        userId);
    if (club)
        return ToClubTime(Member(club.Object("Record"), "Timezone"), UnixNow());
    // Rounds without a played hole say nothing about where the golfer is.
    Row const round = database.SelectOne(
        "SELECT Listing FROM PlayedRounds WHERE UserId = ? AND HolesPlayed > 0 ORDER BY StartTime DESC LIMIT 1",
        userId);
    // With no round either, the zone is looked up in an empty object.
    return ToClubTime(Member(round ? round.Object("Listing") : JsonObject(), "ClubTimezone"), UnixNow());
}

// Club 101 becomes "7101"; GetProviderClubMapping reckons back, so both must use the same first
// number.
std::string ProviderClubId(int64_t clubId) { return std::to_string(FirstProviderClub + clubId); }

// Goes by the hole's number, not its place in the list. The course must come with its scorecard. 0
// means that the card has no such hole, like hole 12 on a course of 9.
int ParOf(JsonObject const& course, int holeNumber)
{
    for (Json const& hole : List(Member(course, "Scorecard"), "Holes")) {
        if (Integer(hole, "HoleNumber") == holeNumber)
            return int(Integer(hole, "Par"));
    }
    return 0;
}

}
