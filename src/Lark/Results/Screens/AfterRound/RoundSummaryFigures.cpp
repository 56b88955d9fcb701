/*
 * Gathers the figures that the summary sets a round against, and picks the greeting from them.
 * Fetch fills what it can and leaves the rest empty, so one failed request doesn't cost the
 * others. GetGreeting has GetContext reduce the figures and the card to plain numbers, with -1 for
 * what is missing, and those decide which kind of text is picked.
 */
#include "Lark/Results/Screens/AfterRound/RoundSummaryFigures.h"

#include "Core/StringExtensions.h"
#include "Lark/Achievements/Services/MotivationalEngine.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Courses/Services/UserCoursesAPI.h"
#include "Lark/GameSession/Model/ScorecardExtensions.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Statistics/Services/MilestoneAPI.h"
#include "Lark/Statistics/Services/StatsAPI.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Results {

using namespace Game;
using namespace GameSession;
using namespace Statistics;
using Texts::ScriptLocalization::Get;

// All are asked for at once, so that a bad connection costs one wait.
Task<RoundSummaryFigures> RoundSummaryFigures::Fetch(int64_t userId, int64_t roundId, int64_t courseId)
{
    // The three statistics are forced to refresh, since a round that has just ended changes them
    // and stored ones would lack it.
    auto const round = StatsAPI::FetchRoundStatsById(userId, roundId, /*forceRefresh=*/true);
    auto const course = StatsAPI::FetchCourseStatsById(userId, courseId, /*forceRefresh=*/true);
    auto const overall = StatsAPI::FetchUserStatsById(userId, /*filter=*/{}, /*forceRefresh=*/true);
    auto const eclectic = Courses::UserCoursesAPI::FetchRoundEclecticScorecard(userId, roundId);
    auto const goal = Services::Need<MilestoneAPI>().GetUserMilestone(userId, MilestoneTypes::HcpGoal);

    // A failed list is logged and becomes null. Readers get at the lists through RecordOf, which
    // also has to cope with the null of figures that were never fetched.
    auto const listOf = [](auto const& result, char const* source) {
        if (result.HasError())
            result.Error()->Log(source);
        return result.HasError() ? nullptr : result.Value();
    };
    RoundSummaryFigures figures;
    figures.Round = listOf(co_await round, "RoundSummary::FetchRoundStats: ");
    figures.Course = listOf(co_await course, "RoundSummary::FetchCourseStats: ");
    figures.Overall = listOf(co_await overall, "RoundSummary::FetchUserStats: ");
    if (auto const result = co_await eclectic; result.HasError())
        result.Error()->Log("RoundSummary::LoadEclecticScorecard: ");
    else
        figures.Eclectic = result.Value();
    // A goal that can't be fetched is passed over without a log entry, and the meters then show no
    // target.
    if (auto const result = co_await goal; !result.HasError())
        figures.Goal = result.Value();
    co_return figures;
}

static Achievements::UserRoundContext GetContext(
    RoundSummaryFigures const& figures, Scorecard const* card, int64_t roundId, bool fullRound)
{
    using StringExtensions::AsInt;
    // For an unfinished round StrokeCount holds the score to par, since a total of some holes
    // can't be measured against full rounds.
    if (!fullRound)
        return {.StrokeCount = card ? AsInt(card->ActiveToPar) : 0, .AllTimeBest = 0, .RoundId = roundId};

    auto const& course = RecordOf(figures.Course);
    auto const& overall = RecordOf(figures.Overall);
    int const strokes = card ? AsInt(ScorecardExtensions::TotalScore(*card)) : 0;
    auto const average = RecordOf(figures.Course, StatsListType::Last, "10").StrokesPerRound;
    // With 85 strokes and an average of 90 both numbers are passed on. With 0 strokes the average
    // becomes -1, which GetGreeting takes as having nothing to compare. A first valid round on a
    // course would itself be the best there, so a course best needs two.
    return {.StrokeCount = strokes,
        .AverageScore = strokes > 0 ? average.value_or(-1) : -1, // A round without a total beats no average.
        .AllTimeBest = overall.StrokesLow.value_or(-1),
        .CourseBest = course.ValidRoundsPlayed > 1 ? course.StrokesLow.value_or(-1) : -1, // Else there is none to beat.
        .FullRound = true,
        .CoursePlayCount = course.RoundsPlayed.value_or(0),
        .RoundId = roundId,
        .AllTimeBestRoundId = overall.StrokesLow_RoundId.value_or(-1),
        .CourseBestRoundId = course.StrokesLow_RoundId.value_or(-1)};
}

std::string RoundSummaryFigures::GetGreeting(
    Achievements::MotivationalEngine& motivations, Scorecard const* card, int64_t roundId, bool fullRound) const
{
    auto const context = GetContext(*this, card, roundId, fullRound);
    // Pick weighs the round against the averages and bests. Without an average a neutral text is
    // drawn instead, even if a best score is known.
    auto const term =
        context.AverageScore < 0 ? motivations.PickSingle("RS_Motivational_Neutral_") : motivations.Pick(context);
    auto const user = Shell::SignedInUser();
    // The name is the user's own input, so it passes through Outside before it goes into the text.
    // Without one, a translated form of address takes its place.
    auto const name =
        user && !user->FirstName().empty() ? Texts::Outside(user->FirstName()) : Get("LeaderBoardScorecardMatchPlay_3");
    return Get(term.value_or(""), "Thanks for the round! Hope you had a great time out there!", name);
}

}
