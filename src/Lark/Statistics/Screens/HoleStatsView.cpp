#include "Lark/Statistics/Screens/HoleStatsView.h"

#include <optional>
#include <string>
#include <string_view>

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Controls/Overlays/BottomSheet.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/GameSession/Screens/Notes/HoleNotesReminder.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Statistics/Screens/Cards/FairwaysWidget.h"
#include "Lark/Statistics/Screens/ScoreStatisticsChart.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Statistics/Services/StatsAPI.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Statistics {

using namespace Stage;
using namespace Texts;

namespace {

StatsObject const* FindHole(
    StatsList const& stats, int hole, StatsListType type = StatsListType::All, std::string_view group = {})
{
    return stats.GetByTypeGroupAndPath(type, group, Format::Text("hole/{0}", hole));
}

// 1 is the hole that the user plays worst against par. Of equal holes the earlier one comes first.
int GetRank(StatsList const& stats, int hole)
{
    auto const toPar = [&](int number) {
        auto const record = FindHole(stats, number);
        return record ? record->ToParPerHole.value_or(0) : 0;
    };
    auto const own = toPar(hole);
    int rank = 1;
    for (int other = 1; other <= 18; ++other)
        rank += other < hole ? toPar(other) >= own : toPar(other) > own;
    return rank;
}

}

void HoleStatsView::Init(int64_t courseId)
{
    Hide();
    _infoButton->SetActive(Services::Need<Settings::AppSettingsService>().GetBool("HoleStats_InfoEnabled"));
    _courseId = courseId;
    _hole = 1;
    _stats = {};
    if (_course && _course->CourseId != courseId)
        _course = {};
    _statsLoad.Cancel();
    _courseLoad.Cancel();
    _notes->Init(courseId);
    TaskUtils::Forget(LoadStats(/*forceRefresh=*/true));
    Reload();
}

void HoleStatsView::UpdateHole(int hole)
{
    _hole = hole;
    Reload();
    _notes->UpdateHole(hole);
}

// Only what is missing, and isn't on its way.
void HoleStatsView::Reload()
{
    _failure = {};
    if (!_stats && !_statsLoad.IsWaiting())
        TaskUtils::Forget(LoadStats(/*forceRefresh=*/false));
    if (!_course && !_courseLoad.IsWaiting())
        TaskUtils::Forget(LoadCourse());
    RefreshUI();
}

Task<> HoleStatsView::LoadStats(bool forceRefresh)
{
    if (_courseId < 1 || Shell::SignedInUserId() == 0)
        co_return;
    auto const stats =
        co_await _statsLoad.Only(StatsAPI::FetchCourseStatsById(Shell::SignedInUserId(), _courseId, forceRefresh));
    if (stats.HasError())
        _failure = stats.Error();
    else
        _stats = stats.Value();
    RefreshUI();
}

Task<> HoleStatsView::LoadCourse()
{
    if (_courseId < 1)
        co_return;
    auto const course = co_await _courseLoad.Only(Services::Need<Courses::CourseAPI>().FetchById(_courseId));
    if (course.HasError())
        _failure = course.Error();
    else
        _course = course.Value();
    RefreshUI();
}

bool HoleStatsView::Visible() const { return _sheet->IsOpen(); }

void HoleStatsView::Hide() { _sheet->Close(); }

void HoleStatsView::ToggleShow()
{
    if (Visible())
        return Hide();
    _sheet->Open();
    Reload();
    Analytics::Log("HoleStats_Opened");
}

void HoleStatsView::OnDrag(PointerEvent& event)
{
    if (!Visible() && GetNode()->ToLocal(event.Position).Y - GetNode()->ToLocal(event.PressPosition).Y > _dragThreshold)
        ToggleShow();
}

void HoleStatsView::RefreshUI()
{
    if (!Visible())
        return;
    auto const hole = _course ? _course->GetHole(_hole) : Courses::CourseHole();
    auto const user = Services::Need<Shell::CurrentUser>().User();
    auto const strokeIndex = hole.GetStrokeIndex(user ? user->Gender : Gender::unknown);
    _holeText->SetText(Format::Text("{0} {1}", ScriptLocalization::Get("Hole"), _hole));
    _parText->SetText("Par " + (hole.Par > 0 ? std::to_string(hole.Par) : EmptyStatString));
    _hcpText->SetText(ScriptLocalization::Get("Scorecard_StrokeIndex") + " "
        + (strokeIndex > 0 ? std::to_string(strokeIndex) : EmptyStatString));

    if (!_stats || !_course)
        return _failure ? _state->ShowFailed(_failure) : _state->ShowLoading();
    auto const record = FindHole(*_stats, _hole);
    if (!record || record->HolesPlayed.value_or(0) < 1)
        return _state->ShowEmpty();
    PopulateStats(*record, hole.Par);
    _state->ShowContent();
}

void HoleStatsView::PopulateStats(StatsObject const& record, int par)
{
    auto const season = FindHole(*_stats, _hole, StatsListType::Season, std::to_string(ServerTime::ThisYear()));
    _bestText->SetText(StatText(record.StrokesLow));
    _seasonBestText->SetText(StatText(season ? season->StrokesLow : std::nullopt));
    _averageText->SetText(StatText(record.StrokesPerHole, "0.0"));
    _rankText->SetText(std::to_string(GetRank(*_stats, _hole)));
    _playCountText->SetText(StatText(record.HolesPlayed));
    _puttAverageText->SetText(StatText(record.PuttsPerHole, "0.00"));
    _scoreWithBunkerText->SetText(StatText(record.HolesWithSandsToPar, ToParFormat));
    _scoreWithoutBunkerText->SetText(StatText(record.HolesWithoutSandsToPar, ToParFormat));
    _penaltyAverageText->SetText(StatText(record.PenaltiesPerRound, "0.00"));
    _chipAverageText->SetText(Format::Number(record.ChipsPerRound.value_or(0), "0.00"));

    _fairwaysWidget->SetPar3ElementsState(par <= 3);
    if (par > 3)
        _fairwaysWidget->Setup(record);
    _scoreStatistics->Setup(record);
    for (auto const& card : _cards)
        card->Setup(record);
}

void HoleStatsView::OnClickInfo()
{
    TaskUtils::Forget(Shell::PopupManager::Ok(
        ScriptLocalization::Get("HoleStats_InfoTitle"), ScriptLocalization::Get("HoleStats_InfoText")));
}

MemberTable const& HoleStatsView::Members()
{
    static auto const table = MemberTable::Of<HoleStatsView>({
        Field<&HoleStatsView::_sheet>(),
        Field<&HoleStatsView::_notes>(),
        Field<&HoleStatsView::_state>(),
        Field<&HoleStatsView::_infoButton>(),
        Field<&HoleStatsView::_holeText>(),
        Field<&HoleStatsView::_parText>(),
        Field<&HoleStatsView::_hcpText>(),
        Field<&HoleStatsView::_bestText>(),
        Field<&HoleStatsView::_seasonBestText>(),
        Field<&HoleStatsView::_averageText>(),
        Field<&HoleStatsView::_rankText>(),
        Field<&HoleStatsView::_playCountText>(),
        Field<&HoleStatsView::_puttAverageText>(),
        Field<&HoleStatsView::_scoreWithBunkerText>(),
        Field<&HoleStatsView::_scoreWithoutBunkerText>(),
        Field<&HoleStatsView::_penaltyAverageText>(),
        Field<&HoleStatsView::_chipAverageText>(),
        Field<&HoleStatsView::_fairwaysWidget>(),
        Field<&HoleStatsView::_scoreStatistics>(),
        Field<&HoleStatsView::_cards>(),
        Field<&HoleStatsView::_dragThreshold>(),
        Handler<&HoleStatsView::ToggleShow>(),
        Handler<&HoleStatsView::Reload>(),
        Handler<&HoleStatsView::OnClickInfo>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<HoleStatsView>("HoleStatsView");

}
