/*
 * Checks the plain functions behind the handicap history, with no app or server running: rounds
 * and updates are built by hand and the results compared. The stored values are negated indexes,
 * so the helpers take an index as a golfer reads it and flip its sign. The dated rounds run from
 * the newest to the oldest.
 */
#include "Lark/Handicaps/Model/HandicapHistory.h"

#include "Lark/GameSession/Model/ScorecardExtensions.h"
#include "Lark/Handicaps/Screens/Rounds/WHSScorecard.h"
#include "Lark/Statistics/Model/HandicapUpdate.h"

#include <doctest/doctest.h>

using namespace Lark;
using namespace Lark::Handicaps;
using namespace Lark::Handicaps::HandicapHistory;

namespace {

std::vector<WHSRound> RoundsWith(std::vector<float> const& indexes)
{
    std::vector<WHSRound> rounds;
    for (float const index : indexes)
        rounds.push_back({.HCPNew = -index});
    return rounds;
}

WHSRound RoundOn(DateTime day, float before, float after)
{
    return {.HCPOld = -before, .HCPNew = -after, .TeeTime = {day}};
}

}

TEST_CASE("The chart's scale holds every index")
{
    CHECK(PageScale(RoundsWith({14.2f, 21.9f})) == ChartScale{12, 11, 2});
    CHECK(PageScale(RoundsWith({22.5f, 10})) == ChartScale{8, 16, 3});
    // The page's origins here are even and at least 1 below the lowest index: 14.5 gives 12, since
    // 14 is only 0.5 below, while 15.5 gives 14.
    CHECK(PageScale(RoundsWith({14.5f})).Origin == 12);
    CHECK(PageScale(RoundsWith({15.5f})).Origin == 14);
    CHECK(PageScale(RoundsWith({-2.3f, 0})) == ChartScale{-4, 6, 1});
    CHECK(WidgetScale(RoundsWith({12.1f, 12.4f, 13})) == ChartScale{11, 3, 1});
    // The eighth round's 54 doesn't stretch the scale, as a size of 2 can't hold both it and 12.
    CHECK(WidgetScale(RoundsWith({12, 12, 12, 12, 12, 12, 12, 54})).Size == 2);
}

TEST_CASE("The year's figures come from the rounds at its edges")
{
    std::vector const rounds = {RoundOn({2026, 6, 1}, 13, 12.5f), RoundOn({2026, 4, 1}, 13.4f, 13),
        RoundOn({2025, 9, 1}, 15, 14), RoundOn({2025, 5, 1}, 20, 19)};
    // Counts from the index after the oldest round of the last twelve months: 12.5 - 14 = -1.5.
    // The round in May 2025 is too old.
    CHECK(ChangeInLastYear(rounds, {2026, 7, 1}) == -1.5f);
    CHECK_FALSE(ChangeInLastYear(rounds, {2027, 7, 1}));
    CHECK(CountInYear(rounds, 2026) == 2);
    // The last index of the year before opens a season, so it is 14 and not April's 13.4. Without
    // an earlier round, as for 2025, it is the index before the first one.
    CHECK(SeasonStart(rounds, 2026) == "14.0");
    CHECK(SeasonStart(rounds, 2025) == "20.0");
    CHECK(SeasonStart(rounds, 2030) == "12.5"); // After years without a round.
    CHECK(SeasonStart({}, 2026) == "-");
}

TEST_CASE("A round whose differential equals the index was played to the handicap")
{
    // With negated values, a differential at or above HCPOld counts: -12 does, and so does 3
    // against 2, but -12.1 doesn't.
    std::vector<WHSRound> const rounds = {{.HCPOld = -12, .ScoreDifferential = -12},
        {.HCPOld = -12, .ScoreDifferential = -12.1f}, {.HCPOld = 2, .ScoreDifferential = 3}};
    CHECK(CountPlayedToHandicap(rounds) == 2);
}

TEST_CASE("A hole without a place on the card is skipped, and the others stay")
{
    WHSRound round;
    // Holes 0 and 19 don't exist, and 5 has no place on a card of the back nine. That leaves eight
    // fives and a seven, so 47.
    for (int const number : {10, 5, 0, 19, 11, 12, 13, 14, 15, 16, 17, 18})
        round.HoleScores.push_back({.HoleNumber = number, .Points = 2, .Par = 4, .Strokes = number == 11 ? 7 : 5});
    auto const card = ToScorecard(round, 7, /*usePoints=*/true);
    CHECK(card.HolesType == Game::HolesType::Back9);
    CHECK(GameSession::ScorecardExtensions::GetHole(card, 11)->Score == "7");
    CHECK(card.InScore == 47);
    CHECK(card.InPar == 36);
    CHECK(card.OutScore == 0);

    // One hole without strokes empties the par sum, rather than lowering it to 32.
    round.HoleScores.back().Strokes = 0;
    CHECK(ToScorecard(round, 7, /*usePoints=*/true).InPar == 0);
}

TEST_CASE("A new index moves the goal on, and completes it once")
{
    struct Case {
        float NewIndex;
        float Progress;
        bool IsChanged;
        bool IsAchieved;
    };
    DateTime const now(2026, 6, 1);
    // The goal leads from 20 to 15, so 17.5 gives (20 - 17.5) / 5 = 0.5, while 21 stays at 0 and
    // 14 stops at 1.
    for (auto const& [index, progress, isChanged, isAchieved] :
        {Case{17.5f, 0.5f, true, false}, Case{21, 0, false, false}, Case{14, 1, true, true}}) {
        CAPTURE(index);
        Statistics::HandicapUpdate update{.OldHcp = -20,
            .NewHcp = -index,
            .Goal = std::make_shared<Statistics::UserMilestone>(Statistics::UserMilestone{
                .StartedAt = now, .StartProgress = -20, .BestProgress = -20, .CustomTargetValue = -15})};
        CHECK(update.UpdateMilestoneProgression(now) == isChanged);
        CHECK(update.GoalAchieved == isAchieved);
        CHECK(update.GoalProgress() == progress);
        CHECK(update.DaysToGoal() == 1);
        CHECK_FALSE(update.UpdateMilestoneProgression(now.AddDays(1)));
    }
    CHECK(Statistics::HandicapUpdate{.OldHcp = 0.5f, .NewHcp = -0.2f}.ChangeText() == "+0.7");
    CHECK(Statistics::HandicapUpdate{.OldHcp = -18, .NewHcp = -17.2f}.ChangeText() == "-0.8");
}
