// Reviews of courses: one for each golfer and course.

#include <algorithm>
#include <array>
#include <map>

#include <fmt/format.h>

#include "Backend/Courses/Courses.h"
#include "Backend/Time.h"
#include "Backend/Users/Users.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

// IS NOT also keeps golfers whose record has no Status, which a plain comparison with NULL would
// drop. CourseStars has a row for each course, with 0 stars where no review is visible.
constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS Reviews (
        CourseId INTEGER, UserId INTEGER, Time INTEGER, Record TEXT NOT NULL, PRIMARY KEY (CourseId, UserId)) WITHOUT ROWID;
    CREATE VIEW IF NOT EXISTS VisibleReviews AS
        SELECT Reviews.* FROM Reviews JOIN Users ON Users.Id = UserId
        WHERE json_extract(Users.Record, '$.Status') IS NOT 'inactive';
    CREATE VIEW IF NOT EXISTS CourseStars AS SELECT Id,
        (SELECT IFNULL(AVG(json_extract(VisibleReviews.Record, '$.Overall')), 0) FROM VisibleReviews WHERE CourseId = Courses.Id) AS Stars
        FROM Courses;
)";

// Ratings under other names in a request are dropped without a refusal.
constexpr std::array Categories{"value", "condition", "greens", "pace", "difficulty"};
constexpr size_t MostChips = 6;
constexpr size_t LongestChip = 40;
constexpr size_t LongestComment = 8000; // Bytes.

int64_t CheckStars(Json const& value)
{
    // The fallback 0 is outside the range, so a value that falls back to it is refused too.
    int64_t const stars = ToInteger(value, 0);
    if (stars < 1 || stars > 5)
        throw Refusal::BadInput("A rating has 1 to 5 stars");
    return stars;
}

// Builds a new record from the known fields instead of storing the body, so nothing else that a
// client sends gets into the table. The overall stars are required; categories, chips and comment
// may be missing.
JsonObject CheckReview(Json const& body)
{
    JsonObject ratings;
    for (char const* category : Categories) {
        if (Json const& stars = Member(Member(body, "ratings"), category); !stars.is_null())
            ratings[category] = CheckStars(stars);
    }
    JsonArray const& chips = List(body, "chips");
    auto const isChip = [](Json const& chip) { return chip.is_string() && chip.get_string().size() <= LongestChip; };
    if (chips.size() > MostChips || !std::ranges::all_of(chips, isChip))
        throw Refusal::BadInput("A review has at most six tags");
    JsonObject review{{"Overall", CheckStars(Member(body, "overall"))}, {"Ratings", ratings}, {"Chips", chips}};
    std::string const comment = Text(body, "comment");
    if (comment.size() > LongestComment)
        throw Refusal::BadInput("The comment is too long");
    // GetReviews tells reviews without a comment by the missing member, so a blank one must not be
    // stored.
    if (!IsBlank(comment))
        review["Comment"] = comment;
    return review;
}

// Replaces the golfer's earlier review of the course, if there is one, and with it the time, so an
// edited review counts as new. The time is both in the record, for clients, and in its own column,
// for sorting. It leaves the course's rating as it was: callers must update that afterwards.
JsonObject Store(Database& database, int64_t courseId, int64_t userId, int64_t time, Json const& body)
{
    JsonObject review = CheckReview(body);
    review["CreatedAt"] = time;
    database.Execute(
        "INSERT OR REPLACE INTO Reviews VALUES (?, ?, ?, ?)", courseId, userId, time, boost::json::serialize(review));
    return review;
}

// Refuses courses that don't exist.
JsonObject ReadCourse(Request const& request)
{
    return ShowCourse(request.Db, request.Id("course"), CourseDetail::Summary);
}

// Works out everything from the visible reviews at each call, rather than from the rating stored
// with the course.
Answer GetAggregate(Request& request)
{
    JsonObject const course = ReadCourse(request);
    int64_t const id = request.Id("course");
    Row const all =
        request.Db.SelectOne("SELECT COUNT(*) AS Count, MAX(Time) AS Time, "
                             "AVG(json_extract(Record, '$.Overall')) AS Stars FROM VisibleReviews WHERE CourseId = ?",
            id);
    JsonObject ratings;
    // Averages over those who rated the category: with 5 and 3 for greens and a third review
    // without greens, the result is 4.
    for (Row const& row :
        request.Db.Select("SELECT key AS Category, AVG(value) AS Stars "
                          "FROM VisibleReviews, json_each(Record, '$.Ratings') WHERE CourseId = ? GROUP BY key",
            id))
        ratings[row.Text("Category")] = row.Real("Stars");
    JsonArray chips;
    // The most frequent come first, and equally frequent ones in the order of their text, so that
    // the choice is stable.
    for (Row const& row : request.Db.Select("SELECT value AS Chip FROM VisibleReviews, json_each(Record, '$.Chips') "
                                            "WHERE CourseId = ? GROUP BY value ORDER BY COUNT(*) DESC, value LIMIT ?",
             id, MostChips))
        chips.emplace_back(row.Text("Chip"));
    return JsonObject{{"CourseId", id}, {"CourseName", Text(course, "CourseName")},
        {"CourseLocation", Text(course, "City")}, {"Overall", all.Real("Stars")}, {"Ratings", std::move(ratings)},
        {"Chips", std::move(chips)}, {"ReviewCount", all.Int("Count")}, {"UpdatedAt", all.Int("Time")}};
}

// Newest first. Sorted by "written", those with a comment come before the others. The cursor is the place of the last
// review in this order.
Answer GetReviews(Request& request)
{
    ReadCourse(request);
    int64_t const limit = request.Limit(100, 100);
    std::vector<int64_t> last = request.QueryNumbers("cursor");
    // IsBare is 0 or 1, so -1 comes before every review. A cursor without exactly three numbers
    // also starts at the first page.
    if (last.size() != 3)
        last = {-1, 0, 0};
    JsonArray reviews;
    PageInfo paging;
    // Age is the negative time, so that all three columns ascend and one row comparison finds what
    // follows the cursor. The UserId separates reviews of the same second. Unless sorted by
    // "written", IsBare is 0 for all. One row more than the limit is read, to learn whether
    // another page follows.
    for (Row const& row : request.Db.Select(
             "SELECT UserId, Record, -Time AS Age, ?1 AND json_extract(Record, '$.Comment') IS NULL AS IsBare "
             "FROM VisibleReviews WHERE CourseId = ?2 AND (IsBare, Age, UserId) > (?3, ?4, ?5) "
             "ORDER BY IsBare, Age, UserId LIMIT ?6",
             request.QueryText("sort") == "written", request.Id("course"), last[0], last[1], last[2], limit + 1)) {
        if (std::ssize(reviews) == limit) {
            // The extra row isn't shown, and `last` still holds the one before it. After a
            // commented review by user 7 at time 1700 the cursor is "0,-1700,7".
            paging.Next = fmt::format("{},{},{}", last[0], last[1], last[2]);
            break;
        }
        last = {row.Int("IsBare"), row.Int("Age"), row.Int("UserId")};
        JsonObject const user = ShowUser(request, row.Int("UserId"));
        JsonObject author{{"Id", row.Int("UserId")}, {"Name", Text(user, "fullName")},
            {"CountryId", Integer(user, "CountryId")},
            {"AvatarUrl", Flag(user, "HasAvatar") ? Text(user, "AvatarUrl") : ""}};
        reviews.push_back(JsonObject{{"Author", std::move(author)}, {"Review", row.Object("Record")}});
    }
    // Counts all visible reviews of the course, whatever the cursor.
    auto const total =
        request.Db.SelectInt("SELECT COUNT(*) FROM VisibleReviews WHERE CourseId = ?", request.Id("course"));
    return {std::move(reviews), paging, int(total)};
}

Answer GetOwn(Request& request)
{
    // Reads the table and not the view, so golfers get their own review even if it is hidden from
    // others.
    Row const row = request.Db.SelectOne(
        "SELECT Record FROM Reviews WHERE CourseId = ? AND UserId = caller()", request.Id("course"));
    if (!row)
        throw Refusal::NotFound("Review");
    return row.Object("Record");
}

Answer PutOwn(Request& request)
{
    ReadCourse(request);
    JsonObject review = Store(request.Db, request.Id("course"), request.UserId, UnixNow(), request.Body());
    // Has to follow Store, since the average is read from the table.
    PublishRating(request.Db, request.Id("course"));
    return review;
}

Answer DeleteOwn(Request& request)
{
    // Succeeds without a review to delete as well, and the course still counts as changed.
    request.Db.Execute("DELETE FROM Reviews WHERE CourseId = ? AND UserId = caller()", request.Id("course"));
    PublishRating(request.Db, request.Id("course"));
    return {};
}

void AddCalls(Api& api)
{
    api.Add("GET", "3/course/{course}/reviewaggregate", Access::SignedIn, GetAggregate);
    api.Add("GET", "3/course/{course}/reviews", Access::SignedIn, GetReviews);
    api.Add("GET", "3/user/{me}/course/{course}/review", Access::SignedIn, GetOwn);
    api.Add("PUT", "3/user/{me}/course/{course}/review", Access::SignedIn, PutOwn);
    api.Add("DELETE", "3/user/{me}/course/{course}/review", Access::SignedIn, DeleteOwn);
}

// Golfers have reviewed most of the courses that they have played with Lark, and some others in their country.
void AddWorld(World& world)
{
    constexpr int64_t Day = 24 * 60 * 60;
    JsonArray const samples = world.ReadList("reviews.json");
    std::map<int64_t, size_t> counts; // By course, so that its reviews differ.
    auto const add = [&](Row const& row, int64_t time) {
        int64_t const courseId = row.Int("CourseId");
        // Each course starts at its own sample and takes the next one each time: with 5 samples,
        // course 12 gets 2, 3, 4, 0 and so on. The list must not be empty.
        Store(world.Db, courseId, row.Int("UserId"), time,
            samples[(size_t(courseId) + counts[courseId]++) % samples.size()]);
    };
    // Pairs each course with the golfers of its country. The fixed order decides which pair gets
    // which draw of Chance.
    for (Row const& row : world.Db.Select(
             "SELECT Courses.Id AS CourseId, Users.Id AS UserId FROM Courses JOIN Clubs ON Clubs.Id = ClubId "
             "JOIN (SELECT Id, json_extract(Record, '$.CountryId') AS CountryId FROM Users) AS Users USING (CountryId) "
             "ORDER BY 1, 2")) {
        if (world.Chance(0.35))
            add(row, UnixNow() - world.Int(70, 600) * Day);
    }
    // Runs second, so that for a course the golfer has really played, the review dated to the last
    // round replaces one from the loop above.
    for (Row const& row : world.Db.Select("SELECT CourseId, UserId, MAX(FinishTime) AS Time FROM FinishedRounds "
                                          "GROUP BY CourseId, UserId ORDER BY CourseId, UserId")) {
        if (world.Chance(0.7))
            add(row, row.Int("Time"));
    }
    // Store doesn't touch ratings, so all are set here at once. Change stays as it is, unlike in
    // PublishRating.
    world.Db.Execute("UPDATE Courses SET Record = json_set(Record, '$.Rating', (SELECT Stars FROM CourseStars WHERE "
                     "CourseStars.Id = Courses.Id))");
}

}

extern Feature const Reviews{"Reviews", Tables, AddCalls, AddWorld};

void PublishRating(Database& database, int64_t courseId)
{
    // The new Change is one above the highest of all courses, not of this one: with 4, 9 and 7 it
    // becomes 10. An unknown course changes nothing.
    database.Execute(
        "UPDATE Courses SET Record = json_set(Record, '$.Rating', (SELECT Stars FROM CourseStars WHERE Id = ?1)), "
        "Change = (SELECT MAX(Change) + 1 FROM Courses) WHERE Id = ?1",
        courseId);
}

}
