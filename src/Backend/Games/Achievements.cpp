// Achievements. What a golfer has unlocked follows from their finished rounds; only what they have collected is stored.

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "Backend/Games/PlayedRounds.h"
#include "Backend/Time.h"
#include "Backend/Users/UserRights.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

// The triggers keep the counters in step with each row. A golfer who goes from 2 levels to 3 adds
// one to the row for 3 and takes one from the row for 2; losing a level does the reverse.
// CorrectedCareers only notes whose levels must be checked again, which TakeBackLevels does.
// RoundCorrected runs BEFORE the insert, while the old row is still there to compare, and IS NOT
// also tells NULL from a value.
constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS CollectedAchievements (
        UserId INTEGER, Type TEXT, Level INTEGER, Time INTEGER, PRIMARY KEY (UserId, Type, Level)) WITHOUT ROWID;

    -- How many golfers have collected a level, and how many have that many levels: no answer reads those of everybody.
    CREATE TABLE IF NOT EXISTS GolfersWithLevel (
        Type TEXT, Level INTEGER, Golfers INTEGER, PRIMARY KEY (Type, Level)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS GolfersByLevels (Levels INTEGER PRIMARY KEY, Golfers INTEGER);
    CREATE TRIGGER IF NOT EXISTS LevelCollected AFTER INSERT ON CollectedAchievements BEGIN
        INSERT INTO GolfersWithLevel VALUES (NEW.Type, NEW.Level, 1) ON CONFLICT DO UPDATE SET Golfers = Golfers + 1;
        INSERT INTO GolfersByLevels SELECT count(*), 1 FROM CollectedAchievements WHERE UserId = NEW.UserId
            ON CONFLICT DO UPDATE SET Golfers = Golfers + 1;
        UPDATE GolfersByLevels SET Golfers = Golfers - 1
            WHERE Levels = (SELECT count(*) - 1 FROM CollectedAchievements WHERE UserId = NEW.UserId);
    END;
    CREATE TRIGGER IF NOT EXISTS LevelLost AFTER DELETE ON CollectedAchievements BEGIN
        UPDATE GolfersWithLevel SET Golfers = Golfers - 1 WHERE Type = OLD.Type AND Level = OLD.Level;
        INSERT INTO GolfersByLevels SELECT count(*), 1 FROM CollectedAchievements WHERE UserId = OLD.UserId
            ON CONFLICT DO UPDATE SET Golfers = Golfers + 1;
        UPDATE GolfersByLevels SET Golfers = Golfers - 1
            WHERE Levels = (SELECT count(*) + 1 FROM CollectedAchievements WHERE UserId = OLD.UserId);
    END;

    -- Whose finished rounds have been corrected, deleted or hidden.
    CREATE TABLE IF NOT EXISTS CorrectedCareers (UserId INTEGER PRIMARY KEY);
    CREATE TRIGGER IF NOT EXISTS RoundCorrected BEFORE INSERT ON PlayedRounds
        WHEN EXISTS (SELECT 1 FROM PlayedRounds WHERE UserId = NEW.UserId AND RoundId = NEW.RoundId AND IsAnnounced
            AND (Holes, CourseId) IS NOT (NEW.Holes, NEW.CourseId))
        BEGIN INSERT OR IGNORE INTO CorrectedCareers VALUES (NEW.UserId); END;
    CREATE TRIGGER IF NOT EXISTS RoundDeleted AFTER DELETE ON PlayedRounds WHEN OLD.IsAnnounced
        BEGIN INSERT OR IGNORE INTO CorrectedCareers VALUES (OLD.UserId); END;
    CREATE TRIGGER IF NOT EXISTS RoundHidden AFTER INSERT ON HiddenRounds
        BEGIN INSERT OR IGNORE INTO CorrectedCareers VALUES (NEW.UserId); END;
)";

// What a golfer has done up to and including one round.
struct Tally {
    int Rounds = 0;
    // The highest number in any one calendar year so far, not in the current one.
    int MostRoundsInYear = 0;
    // Different years with at least one round; they needn't follow each other.
    int Seasons = 0;
    int Courses = 0;
    int Countries = 0;
    int BestScore = 0; // Over 18 holes; 0 without such a round.
    int RoundsUnderPar = 0;
    // In a single round, unlike Eagles and HolesInOne, which add up over all rounds.
    int MostBirdies = 0;
    int Eagles = 0;
    int HolesInOne = 0;

    // These three name the round that the tally ends with; they aren't measures.
    int64_t GameId = 0;
    int64_t RoundId = 0;
    int64_t Time = 0;
};
using Career = std::vector<Tally>; // Oldest first.

constexpr char const* Milestone = "ACHIEVEMENT_CATEGORY_MILESTONE";
constexpr char const* Performance = "ACHIEVEMENT_CATEGORY_PERFORMANCE";

// One achievement with its levels. The pointer to a member picks the figure that counts, so the
// same code serves every row of Goals.
struct Goal {
    char const* Type;
    char const* Category;
    int Tally::* Measure;
    // From easy to hard. The level number is the position plus 1 and is stored with what golfers
    // have collected, so a target put in between would change the meaning of stored levels.
    std::vector<int> Targets; // Of its levels.
    bool IsHidden = false;

    bool IsReached(Tally const& tally, int target) const
    {
        int const value = tally.*Measure;
        // BestScore is the one measure where less is better. With a target of 99, a score of 95
        // reaches it and 100 doesn't; 0 means no such round and must not count.
        return Measure == &Tally::BestScore ? value > 0 && value <= target : value >= target;
    }
};

// The targets for scores lie one below the number in the type, as IsReached includes the target:
// 99 strokes break 100, 100 don't. The types are stored in CollectedAchievements, so renaming one
// would cut golfers off from what they have collected.
Goal const Goals[] = {
    {"ACHIEVEMENT_TYPE_TOTAL_ROUNDS_PLAYED", Milestone, &Tally::Rounds, {1, 10, 25, 50, 100}},
    {"ACHIEVEMENT_TYPE_TOTAL_ROUNDS_PLAYED_WITHIN_YEAR", Milestone, &Tally::MostRoundsInYear, {10, 25, 50}},
    {"ACHIEVEMENT_TYPE_TOTAL_COURSES_PLAYED", Milestone, &Tally::Courses, {3, 10, 20, 30, 50}},
    {"ACHIEVEMENT_TYPE_TOTAL_COUNTRIES_PLAYED", Milestone, &Tally::Countries, {2, 3, 5, 10}},
    {"ACHIEVEMENT_TYPE_MEMBER_MEDAL", Milestone, &Tally::Seasons, {2, 5, 10}},
    {"ACHIEVEMENT_TYPE_BREAK_110", Performance, &Tally::BestScore, {109}},
    {"ACHIEVEMENT_TYPE_BREAK_100", Performance, &Tally::BestScore, {99}},
    {"ACHIEVEMENT_TYPE_BREAK_90", Performance, &Tally::BestScore, {89}},
    {"ACHIEVEMENT_TYPE_BREAK_80", Performance, &Tally::BestScore, {79}},
    {"ACHIEVEMENT_TYPE_BREAK_70", Performance, &Tally::BestScore, {69}, /*IsHidden=*/true},
    {"ACHIEVEMENT_TYPE_BIRDIES_PER_ROUND", Performance, &Tally::MostBirdies, {1, 2, 3, 5}},
    {"ACHIEVEMENT_TYPE_EAGLES", Performance, &Tally::Eagles, {1, 5, 10}},
    {"ACHIEVEMENT_TYPE_UNDER_PAR", Performance, &Tally::RoundsUnderPar, {1}},
    {"ACHIEVEMENT_TYPE_HOLE_IN_ONE", Performance, &Tally::HolesInOne, {1}},
};

// Adds one round to the tally. Holes count from every round that gets here, but the score and the
// result against par only from complete rounds over 18 holes.
void CountScores(Tally& tally, PlayedRound const& round)
{
    int birdies = 0;
    for (PlayedHole const& hole : round.Holes) {
        birdies += hole.HasResult() && hole.ToPar() == -1;
        // A 2 on a par 4 counts here, and so does a 1 on a par 3, which is a hole in one as well.
        tally.Eagles += hole.HasResult() && hole.ToPar() <= -2;
        tally.HolesInOne += hole.Strokes == 1;
    }
    tally.MostBirdies = std::max(tally.MostBirdies, birdies);
    if (round.HoleCount != 18 || !round.IsComplete())
        return;
    // The 0 for "none yet" needs its own case, as the minimum of 0 and any score would stay 0.
    // Short courses are left out of the best score, but not of the rounds under par.
    if (!round.IsOnShortCourse())
        tally.BestScore = tally.BestScore == 0 ? round.Strokes() : std::min(tally.BestScore, round.Strokes());
    tally.RoundsUnderPar += round.ToPar() < 0;
}

// From the rounds that the caller may see.
Career ReadCareer(Database& database, int64_t userId)
{
    // Reversed to run from the oldest round to the newest, so that the first tally that reaches a
    // target belongs to the round that unlocked it.
    auto rounds = ReadFinishedRounds(database, userId, {.Without = Figures::FromAchievements});
    std::ranges::reverse(rounds);
    std::map<std::string, int> roundsByYear;
    std::set<int64_t> courses;
    std::set<int64_t> countries;
    Career career;
    Tally tally;
    for (PlayedRound const& round : rounds) {
        // The insertion succeeds only at the first round on a course, so the country is looked up
        // once for each course.
        if (courses.insert(round.CourseId).second) {
            countries.insert(database.SelectInt(
                "SELECT CountryId FROM Courses JOIN Clubs ON Clubs.Id = ClubId WHERE Courses.Id = ?", round.CourseId));
        }
        ++tally.Rounds;
        // The year is the first four characters of ClubTime. This line also adds a new year to the
        // map, so it must come before the count of seasons.
        tally.MostRoundsInYear = std::max(tally.MostRoundsInYear, ++roundsByYear[round.ClubTime.substr(0, 4)]);
        tally.Seasons = int(roundsByYear.size());
        tally.Courses = int(courses.size());
        tally.Countries = int(countries.size());
        CountScores(tally, round);
        tally.GameId = round.GameId;
        tally.RoundId = round.RoundId;
        tally.Time = round.StartTime + round.Duration;
        // A copy of the running totals after this round. Counts never fall and the best score
        // never rises, so once a target is reached it stays reached in all later tallies.
        career.push_back(tally);
    }
    return career;
}

// The round that unlocked the level, or null.
Tally const* FindUnlock(Career const& career, Goal const& goal, int target)
{
    // Gives a pointer into the career, which must outlive its use.
    auto const found = std::ranges::find_if(career, [&](Tally const& tally) { return goal.IsReached(tally, target); });
    return found == career.end() ? nullptr : &*found;
}

double PercentOfGolfers(Database& database, int64_t count)
{
    int64_t const all = database.SelectInt("SELECT count(Email) FROM Users"); // Guests have none, and collect nothing.
    // One decimal place: 37 of 1200 golfers give 30.83, rounded to 31, so 3.1 percent.
    return std::round(1000.0 * double(count) / double(all)) / 10;
}

// Builds the answer for one goal. Whether a level is unlocked is worked out from the career at
// each call; only the time of collecting and the counts of golfers come from tables.
JsonObject ShowAchievement(Database& database, int64_t userId, Career const& career, Goal const& goal)
{
    JsonArray levels;
    JsonObject context;
    for (int const target : goal.Targets) {
        // Taken before the level is added, so it runs 1, 2, 3 and matches the stored level
        // numbers.
        auto const number = levels.size() + 1;
        // A level that nobody has collected yet has no row, which reads as 0.
        int64_t const golfers =
            database.SelectInt("SELECT Golfers FROM GolfersWithLevel WHERE Type = ? AND Level = ?", goal.Type, number);
        Row const collected =
            database.SelectOne("SELECT Time FROM CollectedAchievements WHERE UserId = ? AND Type = ? AND Level = ?",
                userId, goal.Type, number);
        // The latest total, the same on every level. The career may be empty, and back() is not
        // allowed then.
        JsonObject level{{"Level", number}, {"Target", target},
            {"Progress", career.empty() ? 0 : career.back().*goal.Measure},
            {"Rarity", PercentOfGolfers(database, golfers)}};
        if (Tally const* const unlock = FindUnlock(career, goal, target)) {
            // Each unlocked level overwrites this, so after the loop it names the round of the
            // highest one. It stays empty if none is unlocked.
            context = {{"GameId", std::to_string(unlock->GameId)}, {"RoundId", std::to_string(unlock->RoundId)}};
            level["Context"] = context;
            level["UnlockedAt"] = ToIso(unlock->Time);
            // Also null when there is no row, so a level that is unlocked but not collected has no
            // CollectedAt.
            if (!collected.IsNull("Time"))
                level["CollectedAt"] = ToIso(collected.Int("Time"));
        }
        levels.push_back(std::move(level));
    }
    return {{"UserId", std::to_string(userId)}, {"Category", goal.Category}, {"Type", goal.Type},
        {"Levels", std::move(levels)}, {"IsHidden", goal.IsHidden}, {"Context", std::move(context)}};
}

Goal const& FindGoal(std::string_view type)
{
    // Compares the characters, not the pointers, as one side is a string_view.
    auto const found = std::ranges::find_if(Goals, [type](Goal const& goal) { return goal.Type == type; });
    if (found == std::end(Goals))
        throw Refusal::NotFound("Achievement");
    return *found;
}

// All unlocked levels. Without a time, each is collected when it was unlocked.
void Collect(Database& database, int64_t userId, Career const& career, Goal const& goal, std::optional<int64_t> time)
{
    for (size_t i = 0; i < goal.Targets.size(); ++i) {
        if (Tally const* const unlock = FindUnlock(career, goal, goal.Targets[i])) {
            // A level that was collected before keeps its first time. An ignored row doesn't fire
            // LevelCollected either, so the counters don't count it twice.
            database.Execute("INSERT OR IGNORE INTO CollectedAchievements VALUES (?, ?, ?, ?)", userId, goal.Type,
                i + 1, time.value_or(unlock->Time));
        }
    }
}

Answer GetAll(Request& request)
{
    int64_t const userId = GolferWithOpenProfile(request);
    // Read once for all goals, as it goes through every finished round.
    Career const career = ReadCareer(request.Db, userId);
    JsonArray achievements;
    for (Goal const& goal : Goals)
        achievements.push_back(ShowAchievement(request.Db, userId, career, goal));
    JsonObject answer{{"Achievements", std::move(achievements)}};
    // A golfer who has collected nothing gets no rank.
    if (int64_t const own =
            request.Db.SelectInt("SELECT COUNT(*) FROM CollectedAchievements WHERE UserId = ?", userId)) {
        int64_t const ahead =
            request.Db.SelectInt("SELECT ifnull(sum(Golfers), 0) FROM GolfersByLevels WHERE Levels > ?", own);
        // The rank is a percentage, as in "the top 3 percent". With 29 golfers ahead among 1200,
        // 30 of them make 2.5 percent, rounded up to 3. The lower bound matters with many golfers:
        // 1 of 5000 rounds to 0.0 and is shown as 1.
        answer["Rank"] = std::max(1.0, std::ceil(PercentOfGolfers(request.Db, ahead + 1)));
    }
    return answer;
}

Answer GetOne(Request& request)
{
    int64_t const userId = GolferWithOpenProfile(request);
    // Before the career is read, so an unknown type is refused without that work.
    Goal const& goal = FindGoal(request.PathText("type"));
    return JsonObject{{"Achievement", ShowAchievement(request.Db, userId, ReadCareer(request.Db, userId), goal)}};
}

Answer PostCollect(Request& request)
{
    Career const career = ReadCareer(request.Db, request.UserId);
    JsonArray collected;
    std::set<std::string> types;
    for (Json const& type : List(request.Body(), "achievementTypes")) {
        if (!types.insert(ToText(type, "")).second)
            continue; // A list that names one again and again would keep everybody waiting.
        Goal const& goal = FindGoal(ToText(type, ""));
        Collect(request.Db, request.UserId, career, goal, UnixNow());
        // After Collect, so that the answer already holds the new CollectedAt.
        collected.push_back(ShowAchievement(request.Db, request.UserId, career, goal));
    }
    return JsonObject{{"CollectedAchievements", std::move(collected)}};
}

// A level that no round unlocks any more can be earned again.
void TakeBackLevels(Request& request)
{
    Database& db = request.Db;
    // Golfers without collected levels have nothing to lose and are skipped. SQLite keeps the
    // order of a CROSS JOIN, so it starts from the corrected careers and not from everything that
    // was ever collected.
    for (int64_t const userId :
        db.SelectInts("SELECT DISTINCT UserId FROM CorrectedCareers CROSS JOIN CollectedAchievements USING (UserId)")) {
        // The career holds only rounds that the caller may see. Read as somebody else, it could
        // miss rounds and cost the golfer levels that they have earned.
        db.SetCaller(userId);
        Career const career = ReadCareer(db, userId);
        for (Goal const& goal : Goals) {
            for (size_t i = 0; i < goal.Targets.size(); ++i) {
                if (!FindUnlock(career, goal, goal.Targets[i]))
                    db.Execute("DELETE FROM CollectedAchievements WHERE UserId = ? AND Type = ? AND Level = ?", userId,
                        goal.Type, i + 1);
            }
        }
    }
    // The rest of the request must run as its own golfer again.
    db.SetCaller(request.UserId);
    // Clears the notes of the skipped golfers too. Left in place, they would have the same careers
    // read again after every change.
    db.Execute("DELETE FROM CorrectedCareers");
}

void AddCalls(Api& api)
{
    // The triggers on the rounds only note the golfer; the levels are checked in this step.
    api.AfterEveryChange(TakeBackLevels);
    api.Add("GET", "gateway/achievements/v1/user_achievements/{user}", Access::SignedIn, GetAll);
    api.Add("GET", "gateway/achievements/v1/user_achievements/{user}/type/{type}", Access::SignedIn, GetOne);
    api.Add("POST", "gateway/achievements/v1/user_achievements/{me}/collect", Access::SignedIn, PostCollect);
}

// Everybody has collected what they have earned, except one golfer.
void AddWorld(World& world)
{
    // Guests are left out as well: their Email is NULL, and a comparison with NULL is never true.
    for (int64_t const userId :
        world.Db.SelectInts("SELECT Id FROM Users WHERE Email <> 'lukas.brenner@lark.example'")) {
        world.Db.SetCaller(userId);
        Career const career = ReadCareer(world.Db, userId);
        for (Goal const& goal : Goals)
            Collect(world.Db, userId, career, goal, std::nullopt);
    }
    // Back to nobody, so that what runs next doesn't see the data as the last golfer.
    world.Db.SetCaller(0);
}

}

// The extern makes the constant visible to Features.cpp, which takes its address.
extern Feature const Achievements{"Achievements", Tables, AddCalls, AddWorld};

}
