// Challenges. Scores are counted at each request from the rounds that were played in a challenge's period.

#include <algorithm>
#include <map>
#include <set>

#include "Backend/Courses/Courses.h"
#include "Backend/Games/PlayedRounds.h"
#include "Backend/Social/Notifications.h"
#include "Backend/Time.h"
#include "Backend/Users/Users.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

// The primary key allows one member row for each golfer and challenge, so the view gives each
// challenge once. For a challenge that the caller has never touched, the LEFT JOIN leaves the
// three flags NULL, which Row::Flag reads as false and a WHERE doesn't accept. A member row
// doesn't mean that somebody takes part: it may only record that they have seen the challenge, so
// HasJoined has to be asked as well.
constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS Challenges (
        Id INTEGER PRIMARY KEY, StartTime INTEGER, EndTime INTEGER,
        CourseId INTEGER, -- 0 when rounds on any course count.
        Record TEXT NOT NULL);
    CREATE TABLE IF NOT EXISTS ChallengeMembers (
        ChallengeId INTEGER, UserId INTEGER, HasJoined INTEGER DEFAULT 0, HasSeen INTEGER DEFAULT 0,
        IsCompletionReported INTEGER DEFAULT 0, PRIMARY KEY (ChallengeId, UserId)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS ChallengesOfUsers ON ChallengeMembers (UserId);
    -- With the caller's state. Everybody may see a challenge: a hidden one is joined through its link.
    CREATE VIEW IF NOT EXISTS OwnChallenges AS
        SELECT Challenges.*, HasJoined, HasSeen, IsCompletionReported,
            (SELECT COUNT(*) FROM ChallengeMembers WHERE ChallengeId = Id AND HasJoined) AS Participants
        FROM Challenges LEFT JOIN ChallengeMembers ON ChallengeId = Id AND UserId = caller();
)";

// In seconds, like the times in the tables.
constexpr int64_t Day = 24 * 60 * 60;

using Rounds = std::vector<PlayedRound>;

Row ReadChallenge(Request const& request, int64_t id)
{
    Row row = request.Db.SelectOne("SELECT * FROM OwnChallenges WHERE Id = ?", id);
    if (!row)
        throw Refusal::NotFound("Challenge");
    return row;
}

Rounds ReadCountedRounds(Database& database, Row const& challenge, int64_t userId)
{
    // Must pick the same rounds as the statement in ReadAllCountedRounds, or a golfer's own score
    // would differ from the one on the leaderboard.
    return ReadFinishedRounds(database, userId,
        {.CourseId = challenge.Int("CourseId"),
            .From = challenge.Int("StartTime"),
            .Before = challenge.Int("EndTime"),
            .Without = Figures::FromChallenges});
}

// The best result on each hole, by its number.
std::map<int, PlayedHole> BestHoles(Rounds const& rounds)
{
    std::map<int, PlayedHole> best;
    for (PlayedRound const& round : rounds) {
        for (PlayedHole const& hole : round.Holes) {
            // Asks contains first, as best[] would otherwise add an empty hole and compare with
            // that. Results are compared against par, and an equal one leaves the earlier in
            // place. Holes are told apart by number alone, whatever the course.
            if (hole.HasResult() && (!best.contains(hole.Number) || hole.ToPar() < best[hole.Number].ToPar()))
                best[hole.Number] = hole;
        }
    }
    return best;
}

// Turns the counted rounds into the one number that is compared with the target. The record's unit
// decides: rounds, different courses, or holes with a good enough result.
int64_t CountScore(JsonObject const& challenge, Rounds const& rounds)
{
    std::string const unit = Text(Member(challenge, "Unit"), "StatValue");
    if (unit == "rounds")
        return std::ssize(rounds);
    // Counts the holes whose best result is par or better. Best results of -1, 0 and +1 on three
    // holes give 2, however often each was played.
    if (unit == "eclectic_course")
        return std::ranges::count_if(BestHoles(rounds), [](auto const& hole) { return hole.second.ToPar() <= 0; });
    std::set<int64_t> courses;
    int64_t holes = 0;
    for (PlayedRound const& round : rounds) {
        courses.insert(round.CourseId);
        // For birdies a hole must be at least one under par, for the units that remain at least
        // level. Results of -2, -1, 0 and +1 count as 2 and as 3.
        holes += std::ranges::count_if(round.Holes, [most = unit == "birdies" ? -1 : 0](PlayedHole const& hole) {
            return hole.HasResult() && hole.ToPar() <= most;
        });
    }
    return unit == "courses" ? std::ssize(courses) : holes;
}

// The same of everybody who takes part. One statement for each golfer would keep the others waiting.
std::map<int64_t, Rounds> ReadAllCountedRounds(Database& database, Row const& challenge)
{
    std::map<int64_t, Rounds> rounds;
    // The CROSS JOIN makes SQLite start from the members of this one challenge and then look up
    // their rounds. A CourseId of 0 is always in (0, CourseId), so every course passes. The rounds
    // get only a course and their holes, which is all that CountScore reads; a unit that needs
    // more must select more here.
    for (Row const& row : database.Select(
             "SELECT UserId, CourseId, Holes FROM ChallengeMembers CROSS JOIN AllPlayedRounds USING (UserId) "
             "WHERE ChallengeId = ? AND HasJoined AND ? IN (0, CourseId) AND StartTime >= ? AND StartTime < ? "
             "AND IsOver AND HolesPlayed > 0 AND Kind & ? = 0",
             challenge.Int("Id"), challenge.Int("CourseId"), challenge.Int("StartTime"), challenge.Int("EndTime"),
             Figures::FromChallenges))
        rounds[row.Int("UserId")].push_back({.CourseId = row.Int("CourseId"), .Holes = UnpackHoles(row.Text("Holes"))});
    return rounds;
}

JsonObject ShowTargetCourse(Database& database, int64_t courseId, Rounds const& rounds)
{
    JsonObject const course = ShowCourse(database, courseId, CourseDetail::WithScorecard);
    auto const best = BestHoles(rounds);
    JsonArray card;
    int toPar = 0;
    // Ends at the first number for which ParOf gives 0, so the card is as long as the course.
    for (int number = 1; int const par = ParOf(course, number); ++number) {
        // Dashes stay on holes without a result, which also lack ToPar, ToParCumulative and
        // Handicap.
        JsonObject hole{{"HoleNumber", number}, {"Par", par}, {"Strokes", "-"}, {"Score", "-"}};
        if (auto const found = best.find(number); found != best.end()) {
            hole["Strokes"] = std::to_string(found->second.Strokes);
            hole["Score"] = hole["ToPar"] = std::to_string(found->second.ToPar());
            // Adds up only the holes that have a result. With +1 on hole 1, none on hole 2 and -1
            // on hole 3, the card shows 1, nothing and 0.
            hole["ToParCumulative"] = std::to_string(toPar += found->second.ToPar());
            hole["Handicap"] = std::to_string(found->second.StrokeIndex);
        }
        card.push_back(std::move(hole));
    }
    return {{"CourseId", courseId}, {"CourseName", Text(course, "CourseName")}, {"ClubName", Text(course, "ClubName")},
        {"Eclectic", std::move(card)}};
}

// As the caller sees it. Progress counts before joining too: the answer to joining brings no figures.
JsonObject ShowChallenge(Request const& request, Row const& row)
{
    JsonObject challenge = row.Object("Record");
    // Held as a value of its own, as the entry is erased from the challenge before its texts are
    // merged in. It is erased for every language, so the answer doesn't carry both.
    if (Json const german = Member(challenge, "German"); german.is_object()) {
        challenge.erase("German");
        if (ReadLanguage(request) == "de")
            Merge(challenge, german.as_object());
    }
    // Read once, for the score, the number of rounds and the card of the target course.
    Rounds const rounds = ReadCountedRounds(request.Db, row, request.UserId);
    int64_t const score = CountScore(challenge, rounds);
    int64_t const target = Integer(challenge, "TargetScore");
    // A score of 3 with a target of 8 gives 37.5 percent, and 10 of 8 stays at 100. Without a
    // target, progress is 0 and nothing is divided by zero.
    Merge(challenge,
        {{"Id", row.Text("Id")}, {"StartTime", ToIso(row.Int("StartTime"))}, {"EndTime", ToIso(row.Int("EndTime"))},
            {"HasJoined", row.Flag("HasJoined")}, {"HasSeen", row.Flag("HasSeen")},
            {"CannotJoin", row.Int("EndTime") < UnixNow()}, {"ParticipantCount", row.Int("Participants")},
            {"Score", score}, {"RoundCount", rounds.size()},
            {"ProgressPercentage", target > 0 ? std::min(100.0, 100.0 * double(score) / double(target)) : 0.0}});
    for (char const* file : {"LogoImageUrl", "CoverImageUrl", "VideoThumbnailUrl", "VideoUrl"}) {
        // Only for files that the record names, so that the others don't appear as empty
        // addresses.
        if (challenge.contains(file))
            challenge[file] = request.Address(Text(challenge, file));
    }
    if (int64_t const courseId = row.Int("CourseId"))
        challenge["TargetCourse"] = ShowTargetCourse(request.Db, courseId, rounds);
    return challenge;
}

// Sets one of the caller's flags. The name of a column can't be bound like a value, so it becomes
// part of the SQL: pass only fixed names, never text from a request.
void SetOwn(Request const& request, int64_t challengeId, std::string const& column, bool value)
{
    // The caller may have no row yet, and the update would then change nothing. The new row starts
    // with all flags at 0; an existing one is left as it is.
    request.Db.Execute(
        "INSERT OR IGNORE INTO ChallengeMembers (ChallengeId, UserId) VALUES (?, caller())", challengeId);
    request.Db.Execute(
        ("UPDATE ChallengeMembers SET " + column + " = ? WHERE ChallengeId = ? AND UserId = caller()").c_str(), value,
        challengeId);
}

// Each is reported once.
JsonArray TakeCompletions(Request const& request)
{
    int64_t const limit = request.Limit(3, 20);
    JsonArray completed;
    // Select has read all rows before the loop starts, so the updates inside don't disturb it.
    for (Row const& row : request.Db.Select(
             "SELECT * FROM OwnChallenges WHERE HasJoined AND NOT IsCompletionReported ORDER BY EndTime DESC")) {
        JsonObject challenge = ShowChallenge(request, row);
        // Challenges beyond the limit aren't marked, so a later call brings them. With a limit of
        // 3 and five completed, the first call gives the three that end last and the next call the
        // other two.
        if (Real(challenge, "ProgressPercentage") < 100 || std::ssize(completed) == limit)
            continue;
        SetOwn(request, row.Int("Id"), "IsCompletionReported", true);
        completed.push_back(std::move(challenge));
    }
    return completed;
}

Answer GetChallenges(Request& request)
{
    // Unlike the plain list, this changes state: what it returns is marked as reported and won't
    // come again.
    if (request.QueryText("status") == "latest-completions")
        return TakeCompletions(request);
    JsonArray challenges;
    for (Row const& row : request.Db.Select("SELECT * FROM OwnChallenges ORDER BY Id"))
        challenges.push_back(ShowChallenge(request, row));
    return challenges;
}

Answer GetChallenge(Request& request)
{
    return ShowChallenge(request, ReadChallenge(request, request.Id("challenge")));
}

Answer Join(Request& request)
{
    // Read before SetOwn, so HasJoined below still tells how it was before this call.
    Row const challenge = ReadChallenge(request, request.Id("challenge"));
    // Whoever has already joined may repeat the call after the end without being refused.
    if (challenge.Int("EndTime") < UnixNow() && !challenge.Flag("HasJoined"))
        throw Refusal::Forbidden("The challenge has ended");
    SetOwn(request, challenge.Int("Id"), "HasJoined", true);
    ReportHappening(request, request.UserId, "Challenge");
    // Repeating the call must not notify the friends again.
    if (challenge.Flag("HasJoined"))
        return {};
    // Only friends who take part themselves and whom the caller hasn't blocked.
    for (int64_t const friendId : request.Db.SelectInts(
             "SELECT TargetId FROM Relations CROSS JOIN ChallengeMembers AS Member ON Member.UserId = TargetId "
             "WHERE Relations.UserId = caller() AND IsFriend AND NOT IsBlocked AND ChallengeId = ? AND HasJoined",
             challenge.Int("Id")))
        Notify(request, friendId, "joined a challenge that you are in", "challenge",
            "corvelapp://challenges/details/" + challenge.Text("Id"),
            {.Setting = "ChallengeFriendJoined", .Listed = Listed::IfSwitchedOn});
    return {};
}

Answer Leave(Request& request)
{
    // Only the flag is cleared and the row stays, so a completion that was already reported isn't
    // reported again after joining once more. ReadChallenge comes first, so an unknown number
    // makes no row.
    SetOwn(request, ReadChallenge(request, request.Id("challenge")).Int("Id"), "HasJoined", false);
    ReportHappening(request, request.UserId, "Challenge");
    return {};
}

Answer MarkSeen(Request& request)
{
    auto const ids = request.QueryNumbers("ids");
    // The set drops repeated numbers, so each challenge is read and updated once.
    for (int64_t const id : std::set(ids.begin(), ids.end()))
        SetOwn(request, ReadChallenge(request, id).Int("Id"), "HasSeen", true);
    return {};
}

struct Entry {
    int64_t UserId = 0;
    int64_t Score = 0;
    bool IsFriend = false; // Or the caller.
};

constexpr size_t MostEntries = 500; // Beside the caller and their friends.

// Equal scores share a position.
JsonObject ShowLeaderboard(Request const& request, char const* type, std::vector<Entry> const& sorted)
{
    // Expects the entries sorted by falling score, as only neighbours are compared.
    JsonArray entries;
    size_t position = 0;
    for (size_t i = 0; i < sorted.size(); ++i) {
        // Scores of 9, 7, 7 and 4 get the positions 1, 2, 2 and 4: after a tie, the places that it
        // took up are skipped.
        if (i == 0 || sorted[i].Score != sorted[i - 1].Score)
            position = i + 1;
        // Positions are counted over everybody, including those left out. A friend in place 812 is
        // still listed, with that position.
        if (i < MostEntries || sorted[i].IsFriend)
            entries.push_back(JsonObject{{"User", ShowUser(request, sorted[i].UserId)}, {"Position", position},
                {"PositionString", std::to_string(position) + "."}, {"Score", sorted[i].Score},
                {"ScoreString", std::to_string(sorted[i].Score)}});
    }
    return {{"Type", type}, {"Entries", std::move(entries)}};
}

Answer GetLeaderboards(Request& request)
{
    Row const challenge = ReadChallenge(request, request.Id("challenge"));
    JsonObject const record = challenge.Object("Record");
    // Not const, as the lookup below adds an empty list for members without a round. They score 0
    // and are listed too.
    auto rounds = ReadAllCountedRounds(request.Db, challenge);
    std::vector<Entry> all;
    // Leaves out inactive golfers and those in Blockers, so they take up no position either.
    for (Row const& row : request.Db.Select(
             "SELECT UserId, UserId = caller() OR EXISTS (SELECT 1 FROM Relations "
             "WHERE UserId = caller() AND TargetId = ChallengeMembers.UserId AND IsFriend) AS IsFriend "
             "FROM ChallengeMembers WHERE ChallengeId = ? AND HasJoined AND UserId NOT IN Blockers "
             "AND UserId NOT IN (SELECT Id FROM Users WHERE json_extract(Record, '$.Status') = 'inactive')",
             challenge.Int("Id")))
        all.push_back({row.Int("UserId"), CountScore(record, rounds[row.Int("UserId")]), row.Flag("IsFriend")});
    std::ranges::stable_sort(all, std::greater(), &Entry::Score);
    // Copied after sorting, and erasing keeps the order, so it needs no sorting of its own.
    auto friends = all;
    std::erase_if(friends, [](Entry const& entry) { return !entry.IsFriend; });
    // A board with nobody on it but the caller compares nothing, so it is sent empty.
    if (friends.size() == 1 && friends.front().UserId == request.UserId)
        friends.clear();
    return JsonArray{ShowLeaderboard(request, "all", all), ShowLeaderboard(request, "friends", friends)};
}

void AddCalls(Api& api)
{
    api.Add("GET", "2/user/{me}/challenges", Access::SignedIn, GetChallenges);
    api.Add("GET", "2/user/{me}/challenge/{challenge}", Access::SignedIn, GetChallenge);
    api.Add("PUT", "2/user/{me}/challenge/{challenge}/subscription", Access::SignedIn, Join);
    api.Add("DELETE", "2/user/{me}/challenge/{challenge}/subscription", Access::SignedIn, Leave);
    api.Add("PUT", "2/user/{me}/challenges/seen", Access::SignedIn, MarkSeen);
    // No score is stored, so there is none to bring up to date.
    api.Add("POST", "2/user/{me}/challenges/refresh", Access::SignedIn, [](Request&) { return Answer(); });
    api.Add("GET", "2/challenge/{challenge}/leaderboards", Access::SignedIn, GetLeaderboards);
}

void AddWorld(World& world)
{
    // Whole days since 1970, so midnight in UTC: 1000000 seconds are 11 full days, which gives
    // 950400.
    int64_t const today = UnixNow() / Day * Day;
    int64_t const noraId = world.Db.SelectInt("SELECT Id FROM Users WHERE Email = 'nora.lindqvist@lark.example'");
    // The course with the most rounds; among equals the lowest number, so the choice doesn't
    // depend on the order of the rows. SelectInt takes the first row.
    int64_t const homeCourseId = world.Db.SelectInt(
        "SELECT CourseId FROM UserRounds WHERE UserId = ? GROUP BY CourseId ORDER BY COUNT(*) DESC, CourseId", noraId);
    auto const others = world.Db.SelectInts("SELECT DISTINCT UserId FROM PlayedRounds WHERE UserId <> ?", noraId);
    for (Json const& item : world.ReadList("challenges.json")) {
        JsonObject record = Member(item, "Record").as_object();
        record["German"] = Member(item, "German"); // The texts that differ.
        // Days count from today. FirstDay -3 and LastDay 3 run from midnight three days ago to one
        // second before the midnight that ends the third day from now. The NULL lets SQLite assign
        // the Id.
        world.Db.Execute("INSERT INTO Challenges VALUES (NULL, ?, ?, ?, ?)", today + Integer(item, "FirstDay") * Day,
            today + (Integer(item, "LastDay") + 1) * Day - 1, Flag(item, "IsOnHomeCourse") ? homeCourseId : 0,
            boost::json::serialize(record));
        int64_t const id = world.Db.LastId();
        auto const join = [&](int64_t userId) {
            // Joined and seen, but with the completion not reported yet, so TakeCompletions can
            // still find it.
            world.Db.Execute("INSERT INTO ChallengeMembers VALUES (?, ?, 1, 1, 0)", id, userId);
        };
        if (Flag(item, "HasNoraJoined"))
            join(noraId);
        for (int64_t const userId : others) {
            // About four in ten join. Inactive golfers are kept out, as the leaderboards wouldn't
            // show them, though Participants would count them.
            if (world.Chance(0.4) && Text(ReadUser(world.Db, userId), "Status") != "inactive")
                join(userId);
        }
    }
}

}

extern Feature const Challenges{"Challenges", Tables, AddCalls, AddWorld};

}
