/*
 * Fills the sections of the summary that follows a round: score, statistics, scorecards and course
 * review. Each widget is driven by its Setup, which takes data that may be missing and shows or
 * hides nodes to suit. The score and review widgets also hold work that outlasts the call, tweens
 * in one and a load in the other, which their Reset stops. The paged widgets settle which pages
 * are active before they have the pages counted. The tables and the registration at the end tie
 * the classes to their templates.
 */
#include "Lark/Results/Screens/AfterRound/AfterRoundWidgets.h"

#include "Core/Format.h"
#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Controls/Tabs/UIPagingComponent.h"
#include "Lark/Courses/Screens/CourseRatingElement.h"
#include "Lark/Courses/Screens/Reviews/CourseWriteReviewOverlay.h"
#include "Lark/Courses/Services/CourseReviewAPI.h"
#include "Lark/GameSession/Model/ScorecardExtensions.h"
#include "Lark/Results/Screens/Cards/EcleticScoreCard.h"
#include "Lark/Results/Screens/RoundSummaryScorecard.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Statistics/Model/ComparisonGroupManager.h"
#include "Lark/Statistics/Screens/Cards/StatsWidgetBase.h"
#include "Lark/Statistics/Screens/Charts/RSDoubleStatsGridWidget.h"
#include "Lark/Statistics/Screens/Charts/StatRangeChart.h"
#include "Lark/Statistics/Screens/RSStatsGridWidget.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

namespace Lark::Results {

using namespace Stage;
using namespace Statistics;
using StringExtensions::AsInt;
using Texts::ScriptLocalization::Get;
namespace Totals = GameSession::ScorecardExtensions;

void RoundSummaryScoreWidget::Setup(StatsListPtr const& courseStats, Game::Scorecard const* card, bool fullRound)
{
    // Setup can run again on a filled widget. Tweens of the earlier run would go on writing old
    // numbers into the labels, so they are stopped first.
    Reset();
    _scoreLayout->SetActive(fullRound);
    _toParLayout->SetActive(!fullRound);
    if (fullRound) {
        SetupFullRound(courseStats, card);
    } else {
        constexpr float DelayForNotfullRound = 0.3f;
        // CountUp has already shown the first value, so the delay holds back only the counting.
        // The pattern has parts for plus, minus and zero: 3 reads +3, -2 reads -2 and 0 reads E.
        // Without a card both labels show zero.
        for (auto const& count : {CountUp(_holesPlayed, card ? float(AsInt(card->Thru)) : 0),
                 CountUp(_toPar, card ? float(AsInt(card->ActiveToPar)) : 0, "+0;-0;'E'", /*seconds=*/1.5f)})
            count->SetEase(Ease::Linear)->SetDelay(DelayForNotfullRound);
    }
}

void RoundSummaryScoreWidget::SetupFullRound(StatsListPtr const& courseStats, Game::Scorecard const* card)
{
    auto const& all = RecordOf(courseStats);
    // The average comes from the record of the last ten, while the best score and the number of
    // rounds come from the overall one. 0 stands for no average, and then the label keeps its
    // dash.
    float const average = RecordOf(courseStats, StatsListType::Last, "10").StrokesPerRound.value_or(0);
    // A missing count compares as less than any number, so it hides the element just as a single
    // round does. The best score below relies on the same rule before it is dereferenced.
    _averageElementHolder->SetActive(all.RoundsPlayed >= 2);
    if (average > 0)
        CountUp(_averageScore, average, "N1");
    _alltimeBest->GetNode()->Parent()->SetActive(all.StrokesLow >= 1);
    if (all.StrokesLow >= 1)
        CountUp(_alltimeBest, float(*all.StrokesLow));
    if (!card)
        return;

    // The fallback of -1 tells an unreadable total from a real 0, which is still shown. A card
    // with neither net scores nor points leaves the element hidden, as Reset left it.
    if (int const points = AsInt(Totals::TotalNetScore(*card), -1);
        points >= 0 && (card->HasNetScores || card->UsePoints)) {
        _pointsElement->SetActive(true);
        _roundPointsText->SetText(card->UsePoints ? Get("GameSummaryScorecard_01") : Get("GameSummaryScorecard_02"));
        CountUp(_roundPoints, float(points));
    }

    // Without a readable total the dash stays and the marker remains hidden, since there is
    // nothing to place on the dial.
    int const strokes = AsInt(Totals::TotalScore(*card), -1);
    if (strokes < 0)
        return;
    CountUp(_roundScore, float(strokes));
    // Without an average the angle means nothing, so the marker stays hidden while it turns.
    _scoreMarkerRect->SetActive(average > 0);
    _tweens.push_back(Tweens::Rotation(_scoreMarkerRect.Get(), GetTargetAngle(strokes, average), AnimationLength)
            ->SetEase(Ease::OutCubic));
}

// Counts a label up to a number and returns the tween, so that the caller can change its ease or
// delay. The tween is also kept in the list, where Reset finds it.
TweenPtr RoundSummaryScoreWidget::CountUp(Handle<Label> const& label, float to, std::string pattern, float seconds)
{
    // The closure remembers the last number shown and sets the text only when it changes: 3.6 and
    // 4.4 both round to 4, so the second leaves the label alone. With "N1" the values aren't
    // rounded first, so nearly every step sets the text.
    auto show = [label, pattern = std::move(pattern), shown = std::optional<float>()](float value) mutable {
        // Whole numbers are rounded first, so that the sign and "E" are those of the number shown.
        auto const next = pattern == "N1" ? value : std::round(value);
        if (std::exchange(shown, next) != next)
            label->SetText(Format::Number(next, pattern));
    };
    float const from = std::abs(to) > 1 ? 0 : to; // A single hole isn't counted: it would only read 0 for a while.
    // Shown at once, as a delayed tween would otherwise leave the dash of Reset standing until it
    // starts.
    show(from);
    return _tweens.emplace_back(Tweens::Value(from, to, seconds, show)->SetEase(Ease::OutCubic)->SetOwner(this));
}

// Puts back the state that the setup methods build on: dashes in the labels, and the marker and
// points hidden. They only ever switch these on or fill them in, so whatever they skip must
// already be blank.
void RoundSummaryScoreWidget::Reset()
{
    for (auto const& tween : std::exchange(_tweens, {}))
        tween->Kill();
    for (auto const& label : {_roundScore, _roundPoints, _averageScore, _alltimeBest, _toPar, _holesPlayed})
        label->SetText("-");
    _scoreMarkerRect->SetRotation(0);
    _scoreMarkerRect->SetActive(false);
    _pointsElement->SetActive(false);
}

float RoundSummaryScoreWidget::GetTargetAngle(int strokes, float average) const
{
    // The lead over the average is scaled to between -1 and 1, then moved onto the dial. With an
    // average of 90 and a limit of 20, 80 strokes give 135 * (0.5 - 1) = -67.5 degrees. 70 or
    // fewer stop at 0, and 110 or more at -270. The limit has to stay above 0, as it is the
    // divisor.
    return 135 * (std::clamp((average - float(strokes)) / _maximumMarkerAngleScoreDiff, -1.f, 1.f) - 1);
}

void RoundSummaryStatsWidget::Setup(StatsObject const& roundStats, UserMilestone const* milestone, bool fullRound)
{
    // Without a goal the comparison values are those of handicap 0, and hasTarget tells the meters
    // that no goal stands behind them. The goal is stored with the opposite sign to the one the
    // lookup takes: -18 looks up 18.
    bool const hasTarget = milestone && milestone->CustomTargetValue;
    auto const target =
        ComparisonGroupManager::GetExactByHcp(hasTarget ? -*milestone->CustomTargetValue : 0).For(roundStats);
    _fairwaysMeter->Setup(target.FairwayHitRate, roundStats.FairwayHitRate, hasTarget);
    _greenHitsMeter->Setup(target.GIRRate, roundStats.GIRRate, hasTarget);
    _puttsMeter->Setup(target.PuttsPerRound, roundStats.PuttsPerRound, roundStats.PuttsPerHole, hasTarget);
    _upAndDownMeter->Setup(target.UpDowns, roundStats.UpAndDownRate, hasTarget);
    _penaltiesMeter->Setup(target.Penalties, roundStats.PenaltiesPerRound, hasTarget);
    // The sand saves get the round's rate alone, with no target to compare it to.
    _sandSaveMeter->SetupRateValue(roundStats.BunkerSaveRate);

    auto const user = Shell::SignedInUser();
    // The user's handicap is negated in the same way, so -12 finds the group that holds 12. With
    // nobody signed in, the group of 54 is taken.
    auto const group = ComparisonGroupManager::GetGroupByHcp(user ? -user->Hcp : 54).For(roundStats);
    auto const low = Format::Number(group.GroupRangeMin.Value, "N0");
    auto const high = Format::Number(group.GroupRangeMax.Value, "N0");
    // A group may be open at one end. Without a minimum only the upper bound is named, without a
    // maximum only the lower one, and with 10 and 18 it reads "HCP 10-18".
    _HCPGroupSubtitle->SetText(!group.GroupRangeMin.HasValue ? Get("RoundSummary_HCPUpTo", "HCP up to {0}", high)
            : !group.GroupRangeMax.HasValue                  ? Get("RoundSummary_HCPFrom", "HCP {0} and over", low)
                                                             : Format::Text("HCP {0}-{1}", low, high));
    _fairways->Setup(group.FairwayHitRate, roundStats.FairwayHitRate);
    _greens->Setup(group.GIRRate, roundStats.GIRRate);
    _putts->Setup(group.PuttsPerRound, roundStats.PuttsPerRound);
    _greenMisses->Setup(roundStats);
    // An unfinished round isn't compared with the group. This has to come before the page count,
    // which would otherwise be out of date.
    _HCPGroupComparison->SetActive(fullRound);
    _pager->RefreshPageCount();
    _pager->SetPage(0);
}

void RoundSummaryStatsWidget::OnClick_Info()
{
    TaskUtils::Forget(
        Shell::PopupManager::Ok(Get("RoundSummary_HCPGroupInfoTitle"), Get("RoundSummary_HCPGroupInfoText")));
}

void RoundSummaryScorecardWidget::Setup(Courses::GameCourse const& course, Game::Scorecard const* scorecard,
    std::vector<Game::EclecticHole> const& eclecticData)
{
    // With neither card the whole widget goes. With one of them, only that one's node is active,
    // and the other gets no data.
    GetNode()->SetActive(scorecard || !eclecticData.empty());
    _eclecticScorecard->GetNode()->SetActive(!eclecticData.empty());
    if (!eclecticData.empty())
        _eclecticScorecard->SetData(eclecticData, course, /*showTrendAndDelta=*/true, /*useAnimatedScores=*/true);
    _scorecard->GetNode()->SetActive(scorecard != nullptr);
    if (scorecard)
        _scorecard->Refresh(*scorecard, /*holeScores=*/{}, course, scorecard->PlayerId);
    // Counted after both cards have been switched on or off, and then turned back to the first
    // page, as the page shown before may be gone.
    _pagingComponent->RefreshPageCount();
    _pagingComponent->SetPage(0);
}

Task<> RoundSummaryCourseReviewWidget::Setup(int64_t courseId, int64_t userId)
{
    // Kept for OnClick_WriteReview, which needs the course to open the overlay and both ids to
    // load the stars again.
    _courseId = courseId;
    _userId = userId;
    auto const review = co_await _load.Only(Courses::CourseReviewAPI::GetUserReview(courseId, userId));
    // A failed request and a course without a review both give 0 stars. The widget appears either
    // way, so that a review can still be written.
    int const stars = !review.HasError() && review.Value() ? review.Value()->Overall : 0;
    GetNode()->SetActive(true);
    _ratingElement->SetStarAmount(stars);
}

void RoundSummaryCourseReviewWidget::OnClick_WriteReview()
{
    // The overlay may outlast this widget, so the callback checks its handle before using it. A
    // completed review is fetched again to show the new stars, and an abandoned one changes
    // nothing.
    Courses::CourseWriteReviewOverlay::Open("roundsummaryview", _courseId, [self = Handle(this)](bool completed) {
        if (self && completed)
            TaskUtils::Forget(self->Setup(self->_courseId, self->_userId));
    });
}

void RoundSummaryCourseReviewWidget::Reset()
{
    // Cancelled before hiding, because an answer that still arrived would make the node active
    // again.
    _load.Cancel();
    GetNode()->SetActive(false);
}

MemberTable const& RoundSummaryScoreWidget::Members()
{
    // Built on the first call and shared from then on. The tweens aren't listed, as they exist
    // only while the widget runs.
    static auto const table = MemberTable::Of<RoundSummaryScoreWidget>({
        Field<&RoundSummaryScoreWidget::_scoreLayout>(),
        Field<&RoundSummaryScoreWidget::_roundScore>(),
        Field<&RoundSummaryScoreWidget::_pointsElement>(),
        Field<&RoundSummaryScoreWidget::_roundPoints>(),
        Field<&RoundSummaryScoreWidget::_roundPointsText>(),
        Field<&RoundSummaryScoreWidget::_averageElementHolder>(),
        Field<&RoundSummaryScoreWidget::_averageScore>(),
        Field<&RoundSummaryScoreWidget::_alltimeBest>(),
        Field<&RoundSummaryScoreWidget::_scoreMarkerRect>(),
        Field<&RoundSummaryScoreWidget::_toParLayout>(),
        Field<&RoundSummaryScoreWidget::_toPar>(),
        Field<&RoundSummaryScoreWidget::_holesPlayed>(),
        Field<&RoundSummaryScoreWidget::_maximumMarkerAngleScoreDiff>(),
    });
    return table;
}

MemberTable const& RoundSummaryStatsWidget::Members()
{
    static auto const table = MemberTable::Of<RoundSummaryStatsWidget>({
        Field<&RoundSummaryStatsWidget::_pager>(),
        Field<&RoundSummaryStatsWidget::_HCPGroupComparison>(),
        Field<&RoundSummaryStatsWidget::_HCPGroupSubtitle>(),
        Field<&RoundSummaryStatsWidget::_fairways>(),
        Field<&RoundSummaryStatsWidget::_greens>(),
        Field<&RoundSummaryStatsWidget::_putts>(),
        Field<&RoundSummaryStatsWidget::_fairwaysMeter>(),
        Field<&RoundSummaryStatsWidget::_greenHitsMeter>(),
        Field<&RoundSummaryStatsWidget::_puttsMeter>(),
        Field<&RoundSummaryStatsWidget::_upAndDownMeter>(),
        Field<&RoundSummaryStatsWidget::_penaltiesMeter>(),
        Field<&RoundSummaryStatsWidget::_sandSaveMeter>(),
        Field<&RoundSummaryStatsWidget::_greenMisses>(),
        Handler<&RoundSummaryStatsWidget::OnClick_Info>(),
    });
    return table;
}

MemberTable const& RoundSummaryScorecardWidget::Members()
{
    static auto const table = MemberTable::Of<RoundSummaryScorecardWidget>({
        Field<&RoundSummaryScorecardWidget::_eclecticScorecard>(),
        Field<&RoundSummaryScorecardWidget::_scorecard>(),
        Field<&RoundSummaryScorecardWidget::_pagingComponent>(),
    });
    return table;
}

MemberTable const& RoundSummaryCourseReviewWidget::Members()
{
    // The ids and the load are left out: Setup provides them, not the template.
    static auto const table = MemberTable::Of<RoundSummaryCourseReviewWidget>({
        Field<&RoundSummaryCourseReviewWidget::_ratingElement>(),
        Handler<&RoundSummaryCourseReviewWidget::OnClick_WriteReview>(),
    });
    return table;
}

// Initialised with the program's other statics, so the types are registered without any call from
// this code.
static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<RoundSummaryScoreWidget>("RoundSummaryScoreWidget"),
    Stage::ComponentType::Add<RoundSummaryStatsWidget>("RoundSummaryStatsWidget"),
    Stage::ComponentType::Add<RoundSummaryScorecardWidget>("RoundSummaryScorecardWidget"),
    Stage::ComponentType::Add<RoundSummaryCourseReviewWidget>("RoundSummaryCourseReviewWidget"),
};

}
