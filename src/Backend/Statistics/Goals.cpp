/*
 * Stores a golfer's handicap goals as JSON records, one row each, and serves them to their owner.
 * ReadGoal finds a goal by its id and the caller's, so the calls that change or delete one go
 * through it first. The stored record holds the dates and the three handicaps; ShowGoal adds the
 * rest whenever a goal is sent. The calls that add, change or delete a goal also report it through
 * ReportHappening.
 */
#include <cmath>

#include "Backend/Social/Notifications.h"
#include "Backend/Time.h"
#include "Backend/Users/Users.h"
#include "Backend/World.h"

// Handicap goals, which clients call milestones. Clients advance them themselves.
namespace Lark::Backend {

namespace {

// AUTOINCREMENT keeps the id of a deleted goal from being given out again, and makes a higher id
// mean a later goal, which GetGoals relies on for its order.
constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS Goals (Id INTEGER PRIMARY KEY AUTOINCREMENT, UserId INTEGER NOT NULL, Record TEXT NOT NULL);
    CREATE INDEX IF NOT EXISTS GoalsOfUsers ON Goals (UserId);
)";

constexpr char const* HandicapGoal = "HCP_GOAL"; // The only type.

// NAN is the fallback for a value that can't be read. It compares false with both bounds, so the
// negated test refuses it together with numbers out of range; "handicap < -54 || handicap > 10"
// would let it through.
double ReadHandicap(Json const& goal, char const* name)
{
    double const handicap = Real(goal, name, NAN);
    if (!(handicap >= -54 && handicap <= 10))
        throw Refusal::BadInput(std::string(name) + " is no handicap");
    return handicap;
}

// The record has no Id, UserId, Progress or Milestone. ShowGoal fills those in, so they needn't be
// kept in step here.
int64_t AddGoal(Database& database, int64_t userId, int64_t time, double start, double best, double target)
{
    database.Execute("INSERT INTO Goals (UserId, Record) VALUES (?, ?)", userId,
        boost::json::serialize(JsonObject{{"StartedAt", ToIso(time)}, {"CompletedAt", nullptr},
            {"StartProgress", start}, {"BestProgress", best}, {"CustomTargetValue", target}}));
    return database.LastId();
}

// Refuses goals of others as if they didn't exist.
JsonObject ReadGoal(Request const& request, int64_t goalId)
{
    Row const row =
        request.Db.SelectOne("SELECT Record FROM Goals WHERE Id = ? AND UserId = ?", goalId, request.UserId);
    if (!row)
        throw Refusal::NotFound("Goal");
    return row.Object("Record");
}

// Progress is the handicap that the golfer has now, read anew at each showing, so a stored goal
// doesn't go stale when the handicap changes.
JsonObject ShowGoal(Request const& request, int64_t goalId)
{
    JsonObject goal = ReadGoal(request, goalId);
    Merge(goal,
        {{"Id", goalId}, {"UserId", request.UserId}, {"Progress", Real(ReadUser(request.Db, request.UserId), "Hcp")},
            {"Milestone", JsonObject{{"Id", 1}, {"Type", HandicapGoal}, {"TargetValue", nullptr}}}});
    return goal;
}

// The newest first: it is the one that counts.
Answer GetGoals(Request& request)
{
    JsonArray goals;
    // No type means all goals. An unknown type gives an empty list here, while PostGoal refuses
    // it.
    if (std::string const type = request.QueryText("type"); type.empty() || type == HandicapGoal) {
        for (int64_t const id :
            request.Db.SelectInts("SELECT Id FROM Goals WHERE UserId = ? ORDER BY Id DESC", request.UserId))
            goals.push_back(ShowGoal(request, id));
    }
    return goals;
}

// The type must be given here. A new goal has its start as its best progress too, as nothing has
// been reached yet.
Answer PostGoal(Request& request)
{
    if (request.QueryText("type") != HandicapGoal)
        throw Refusal::BadInput("There is no such type of goal");
    Json const sent = request.Body();
    double const start = ReadHandicap(sent, "StartProgress");
    ReportHappening(request, request.UserId, "Goal");
    return ShowGoal(
        request, AddGoal(request.Db, request.UserId, UnixNow(), start, start, ReadHandicap(sent, "CustomTargetValue")));
}

Answer PutGoal(Request& request)
{
    int64_t const goalId = request.Id("goal");
    // Refuses goals of others, which is why the UPDATE below can go by the id alone.
    JsonObject goal = ReadGoal(request, goalId);
    Json const sent = request.Body();
    // All three must be sent and in range, even those that stay the same.
    for (char const* name : {"StartProgress", "BestProgress", "CustomTargetValue"})
        goal[name] = ReadHandicap(sent, name);
    // An empty optional compares as less than 0, so a missing or unreadable date keeps the stored
    // start.
    if (auto const start = FromIso(Text(sent, "StartedAt")); start > 0)
        goal["StartedAt"] = ToIso(*start);
    // Here a missing or unreadable date isn't ignored: it sets CompletedAt to null, which opens a
    // completed goal again.
    auto const completion = FromIso(Text(sent, "CompletedAt"));
    goal["CompletedAt"] = completion ? Json(ToIso(*completion)) : Json();
    request.Db.Execute("UPDATE Goals SET Record = ? WHERE Id = ?", boost::json::serialize(goal), goalId);
    ReportHappening(request, request.UserId, "Goal");
    return ShowGoal(request, goalId);
}

Answer DeleteGoal(Request& request)
{
    // Called for its refusal alone; the record isn't needed.
    ReadGoal(request, request.Id("goal"));
    request.Db.Execute("DELETE FROM Goals WHERE Id = ?", request.Id("goal"));
    ReportHappening(request, request.UserId, "Goal");
    return {};
}

void AddCalls(Api& api)
{
    api.Add("GET", "3/user/{me}/milestones", Access::SignedIn, GetGoals);
    api.Add("POST", "3/user/{me}/milestones", Access::SignedIn, PostGoal);
    api.Add("PUT", "3/usermilestone/{goal}", Access::SignedIn, PutGoal);
    api.Add("DELETE", "3/usermilestone/{goal}", Access::SignedIn, DeleteGoal);
}

// The known golfer set hers some months ago, with the handicap of her round of that time.
void AddWorld(World& world)
{
    constexpr int64_t age = 200 * 86400;
    int64_t const userId =
        world.Db.SelectInt("SELECT Id FROM Users WHERE Email = ?", Text(world.Read("world.json"), "KnownAccount"));
    // The latest round that began more than 200 days ago gives the start. The best is today's
    // handicap, and the target lies two above it once rounded: -18.4 becomes -18 and gives -16.
    Row const then =
        world.Db.SelectOne("SELECT Hcp FROM FinishedRounds WHERE UserId = ? AND StartTime < ? ORDER BY StartTime DESC",
            userId, UnixNow() - age);
    double const now = Real(ReadUser(world.Db, userId), "Hcp");
    AddGoal(world.Db, userId, UnixNow() - age, then.Real("Hcp"), now, std::round(now) + 2);
}

}

extern Feature const Goals{"Goals", Tables, AddCalls, AddWorld};

}
