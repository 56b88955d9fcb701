/*
 * Fills the part of a course page with the user's latest rounds, statistics and one scorecard.
 * Reset puts the section into its loading state, and Load then fetches the rounds and decides on
 * the rest. With rounds, it looks for an eclectic scorecard and starts the statistics alongside.
 * Without rounds, or without that card, the course's own scorecard takes its place. Both endings
 * remove the skeleton and leave a single card visible.
 */
#include "Lark/Courses/Screens/Page/CourseRoundsSection.h"

#include "Core/TaskUtils.h"
#include "Device/Clock.h"
#include "Lark/Api/Pager.h"
#include "Lark/Courses/Screens/Page/CourseHolesTable.h"
#include "Lark/Courses/Services/UserCoursesAPI.h"
#include "Lark/Results/Screens/Cards/EcleticScoreCard.h"
#include "Lark/Results/Screens/PlayedGameElement.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Statistics/Screens/Widgets/StatisticsWidget.h"
#include "Lark/Statistics/Services/StatsAPI.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Courses {

using Texts::Outside;
using Texts::ScriptLocalization::Get;

void CourseRoundsSection::Reset()
{
    // Stops the former course's loads before anything is cleared, so they don't write into the
    // emptied section.
    _load.Cancel();
    _skeleton->SetActive(true);
    _title->SetText("");
    _parAndHoles->SetText("");
    _myRoundsObject->SetActive(false);
    _ecleticScorecardObject->GetNode()->SetActive(false);
    _courseScorecardObject->GetNode()->SetActive(false);
    _statsWidget->Setup(nullptr, nullptr, 0);
}

Task<> CourseRoundsSection::Load(CoursePtr course)
{
    auto const userId = Shell::SignedInUserId();
    // Needs nothing but the course, so it is shown before the first wait.
    _parAndHoles->SetText(Get("CourseView_ParAndHoles", "", Outside(course->Par), Outside(course->Holes)));
    auto const pager = Services::Need<Results::UserRoundsService>().ListsAPI.GetCoursePager(userId, course->CourseId);
    co_await _load.Only(pager->Next());

    auto rounds = pager->Data();
    // Drops empty entries, and unfinished rounds that start later than now. An unfinished round
    // that began an hour ago stays, and so does a completed one whatever its start time. The clock
    // is read once, so all rounds are measured against the same moment.
    std::erase_if(rounds, [now = Device::Clock::Get().UtcNow()](auto const& round) {
        return !round || (!round->GameCompleted && round->StartTime > now); // Still to be played.
    });
    _myRoundsObject->SetActive(!rounds.empty());
    if (rounds.empty()) {
        _statsWidget->Setup(nullptr, nullptr, 0);
        // A failed load leaves the list empty as well. The title says "not played" only if the
        // load succeeded, as otherwise that isn't known.
        ShowCourseScorecardHere(*course, pager->HasError() ? "CourseView_Holes" : "CourseView_NotPlayed");
        co_return;
    }
    // Two rounds don't bring up the button, three do.
    _viewPlayedRoundsButton->SetActive(rounds.size() > 2);
    for (size_t i = 0; i < _recentRoundElements.size(); ++i) {
        // Elements beyond the number of rounds are hidden, not left with an earlier course's
        // round.
        _recentRoundElements[i]->GetNode()->SetActive(i < rounds.size());
        if (i < rounds.size())
            _recentRoundElements[i]->SetData(rounds[i], userId);
    }

    // Not awaited, so slow statistics don't hold up the scorecard.
    TaskUtils::Forget(LoadCourseStats(course->CourseId));
    auto const best = co_await _load.Also(UserCoursesAPI::FetchEclecticScorecard(userId, course->CourseId));
    // An error and an empty answer are treated alike, and the golfer sees the course's card
    // without a message.
    if (best.HasError() || best.Value().empty()) {
        ShowCourseScorecardHere(*course, "CourseView_Holes");
        co_return;
    }
    _skeleton->SetActive(false);
    _title->SetText(Get("CourseView_Holes"));
    // Each path hides the other's card, so the two are never shown together after a repeated Load.
    _courseScorecardObject->GetNode()->SetActive(false);
    _ecleticScorecardObject->GetNode()->SetActive(true);
    _ecleticScorecardObject->SetData(best.Value(), *course, /*showTrendAndDelta=*/false, /*useAnimatedScores=*/false);
}

Task<> CourseRoundsSection::LoadCourseStats(int64_t courseId)
{
    auto const stats = co_await _load.Also(
        Statistics::StatsAPI::FetchCourseStatsById(Shell::SignedInUserId(), courseId, /*forceRefresh=*/true));
    // On an error the widget keeps what it had, and no message is shown.
    if (!stats.HasError())
        _statsWidget->Setup(stats.Value(), Shell::SignedInUser(), courseId);
}

void CourseRoundsSection::ShowCourseScorecardHere(Course const& course, char const* titleTerm)
{
    // The skeleton goes here and at the end of Load, so it stays up until it is known which card
    // to show.
    _skeleton->SetActive(false);
    _title->SetText(Get(titleTerm));
    _ecleticScorecardObject->GetNode()->SetActive(false);
    _courseScorecardObject->GetNode()->SetActive(true);
    _courseScorecardObject->Setup(course);
}

MemberTable const& CourseRoundsSection::Members()
{
    static auto const table = MemberTable::Of<CourseRoundsSection>({
        Field<&CourseRoundsSection::_skeleton>(),
        Field<&CourseRoundsSection::_myRoundsObject>(),
        Field<&CourseRoundsSection::_recentRoundElements>(),
        Field<&CourseRoundsSection::_viewPlayedRoundsButton>(),
        Field<&CourseRoundsSection::_ecleticScorecardObject>(),
        Field<&CourseRoundsSection::_statsWidget>(),
        Field<&CourseRoundsSection::_title>(),
        Field<&CourseRoundsSection::_parAndHoles>(),
        Field<&CourseRoundsSection::_courseScorecardObject>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<CourseRoundsSection>("CourseRoundsSection");

}
