/*
 * Checks the services that fetch statistics and keep a golfer's goals, against the simulated
 * server. Answers are kept in memory, so the tests count requests to see when one is fetched
 * again. Goals are held as negative handicaps: from -18 to -10 is an improvement from 18 to 10.
 */
#include "Lark/Statistics/Services/StatsAPI.h"

#include "Lark/AppTest.h"
#include "Lark/Statistics/Model/StatsList.h"
#include "Lark/Statistics/Services/MilestoneAPI.h"

using namespace Lark;
using namespace Lark::Statistics;

namespace {

struct StatsTest : Testing::AppTest {
    int64_t UserId = SignIn();
    MilestoneAPI& Goals = Services::Need<MilestoneAPI>();

    template<typename T>
    T Await(Task<T> task)
    {
        // Ends the test when the task doesn't finish in time, as its value may be read only after
        // completion.
        REQUIRE(WaitUntil([&] { return task.IsCompleted(); }));
        return task.Value();
    }
    // Gives a null pointer when the golfer has no goal, which isn't an error.
    UserMilestonePtr Goal() { return Await(Goals.GetUserMilestone(UserId, MilestoneTypes::HcpGoal)).Value(); }
};

}

TEST_CASE_FIXTURE(StatsTest, "Statistics come by filter, season, month and hole")
{
    auto const all = Await(StatsAPI::FetchUserStatsById(UserId)).Value();
    REQUIRE(all);
    auto const seasons = all->GetSeasons();
    REQUIRE(seasons.size() >= 2);
    // The newest season comes first, so the second entry is an earlier one.
    CHECK(seasons[0] > seasons[1]);
    CHECK(all->GetByTypeGroupAndPath(StatsListType::Last, "10")->RoundsPlayed == 10);

    StatsFilter filter;
    filter.SetSeason(std::stoi(seasons[1]));
    auto const season = Await(StatsAPI::FetchUserStatsById(UserId, filter)).Value();
    // The same season is reached in two ways, by a filter and as a group of the unfiltered answer,
    // and both must agree.
    CHECK(season->Records.at(0).Strokes == all->GetByTypeGroupAndPath(StatsListType::Season, seasons[1])->Strokes);
    // Five rounds of 18 holes make 90.
    CHECK(Await(StatsAPI::FetchUserStatsById(UserId, {.Rounds = 5, .Holes = 18})).Value()->Records.at(0).HolesPlayed
        == 90);

    auto const& overall = all->Records.at(0);
    auto const best = Await(StatsAPI::FetchRoundStatsById(UserId, overall.StrokesLow_RoundId.value())).Value();
    CHECK(best->Records.at(0).Strokes == overall.StrokesLow);
    CHECK(Await(StatsAPI::FetchUserMonthlyStatsById(UserId)).Value()->Records.at(11).GetMonth().size() == 2);
    CHECK(Await(StatsAPI::FetchCourseStatsById(UserId, 0)).Error() == Error::InvalidParameters());
}

TEST_CASE_FIXTURE(StatsTest, "Statistics are fetched again after a failure, an hour, a new round or a sign-out")
{
    StatsAPI::Clear(); // The home page has fetched some.
    // Asks for both kinds of statistics and gives the number of requests this caused, from 0 when
    // both are kept to 2 when neither is.
    auto const requestsForBoth = [&] {
        int const before = Server.Count("GET stats") + Server.Count("GET monthly");
        CHECK(!Await(StatsAPI::FetchUserStatsById(UserId, {.Rounds = 20})).HasError());
        CHECK(!Await(StatsAPI::FetchUserMonthlyStatsById(UserId)).HasError());
        return Server.Count("GET stats") + Server.Count("GET monthly") - before;
    };
    Server.Fail("GET stats");
    CHECK(Await(StatsAPI::FetchUserStatsById(UserId, {.Rounds = 20})).HasError());
    Server.Restore();
    // The failure before wasn't kept, or the filtered statistics would fail here without a
    // request.
    CHECK(requestsForBoth() == 2);
    CHECK(requestsForBoth() == 0);
    StatsAPI::InvalidateUserStats(UserId);
    // Only the filtered statistics are dropped; the monthly ones are still kept.
    CHECK(requestsForBoth() == 1);
    AdvanceClock(TimeSpan::FromMinutes(61));
    CHECK(requestsForBoth() == 2);
    SignOut();
    CHECK(Await(StatsAPI::FetchUserMonthlyStatsById(UserId)).Error() == Error::InvalidSession());
    SignIn("henrik.sandell");
    // UserId is still the first golfer's, so the same statistics are asked for as before. Two
    // requests show that signing out has emptied what was kept.
    CHECK(requestsForBoth() == 2);
}

TEST_CASE_FIXTURE(StatsTest, "A new goal takes the place of the old one, and a change that fails isn't kept")
{
    REQUIRE(Goal());
    auto const goal = Await(Goals.CreateUserMilestone(UserId, MilestoneTypes::HcpGoal, -18, -10)).Value();
    REQUIRE(goal->IsValid());
    CHECK(Goal()->Id == goal->Id);
    CHECK(!goal->IsTargetAchieved());

    goal->BestProgress = -10;
    goal->CompletedAt = DateTime(2026, 5, 1);
    Server.Fail("PUT usermilestone/*");
    CHECK(Await(Goals.UpdateUserMilestone(*goal)).HasError());
    // The failed update changed the caller's object alone; the service still gives the start of
    // -18.
    CHECK(Goal()->BestProgress == -18);
    Server.Restore();
    CHECK(Await(Goals.UpdateUserMilestone(*goal)).Value()->IsCompleted());
    CHECK(Goal()->IsTargetAchieved());
    // Creating and updating have kept the list current without fetching it again.
    CHECK(Server.Count("GET milestones") == 1);

    auto const stones = Await(Goals.GetUserMilestones(UserId)).Value();
    // Deletes the whole list, so that no earlier goal is left to be found.
    for (auto const& stone : stones)
        CHECK(!Await(Goals.DeleteUserMilestone(stone)));
    CHECK(!Goal());
    CHECK(Await(Goals.GetUserMilestone(UserId + 1, MilestoneTypes::HcpGoal)).Error() == Error::InvalidParameters());
}

TEST_CASE("A goal that is worse than the start is reached from the other side")
{
    // From -10 down to -18, a best of -17 falls one short and -19 is past the goal. Without any
    // progress the goal isn't reached.
    CHECK(!UserMilestone{.StartProgress = -10, .BestProgress = -17, .CustomTargetValue = -18}.IsTargetAchieved());
    CHECK(UserMilestone{.StartProgress = -10, .BestProgress = -19, .CustomTargetValue = -18}.IsTargetAchieved());
    CHECK(!UserMilestone{.StartProgress = -10, .CustomTargetValue = -18}.IsTargetAchieved());
}
