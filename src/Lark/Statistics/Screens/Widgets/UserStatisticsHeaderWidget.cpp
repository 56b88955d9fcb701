/*
 * Shows two averages and an arrow for the trend between them. Setup clears the display, waits for
 * the unfiltered statistics and passes them to Show, which also does the clearing when it gets
 * null.
 */
#include "Lark/Statistics/Screens/Widgets/UserStatisticsHeaderWidget.h"

#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Statistics/Model/ComparisonData.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Statistics/Services/StatsAPI.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Statistics {

using namespace Stage;
using Shell::ColorManager;

Task<> UserStatisticsHeaderWidget::Setup(int64_t userId)
{
    // Removes the previous golfer's figures before the wait. If the request fails, the header
    // stays like this.
    Show(nullptr);
    auto const stats = co_await _load.Only(StatsAPI::FetchUserStatsById(userId));
    if (!stats.HasError())
        Show(stats.Value());
}

void UserStatisticsHeaderWidget::Show(StatsListPtr const& stats)
{
    auto const& ofSeason = ThisSeason(stats);
    auto const& ofLastTen = RecordOf(stats, StatsListType::Last, "10");
    auto const season = ofSeason.StrokesPerRound;
    auto const lastTen = ofLastTen.StrokesPerRound;
    _seasonAvg->SetText(StatText(season, "N1"));
    _last10Avg->SetText(StatText(lastTen, "N1"));
    // Comparing the texts hides the arrow when the averages look equal: 90.12 and 90.14 both read
    // 90.1. Rounds of different lengths can't be compared, so the holes per round must match, too.
    _trendArrow->GetNode()->SetActive(season && lastTen && _seasonAvg->Text() != _last10Avg->Text()
        && HolesPerRound(ofSeason) == HolesPerRound(ofLastTen));
    // Fewer strokes are better. A season of 92.4 and a last ten of 90.1 give a downward arrow in
    // CVGREEN.
    _trendArrow->SetIcon(lastTen < season ? "arrow_downward" : "arrow_upward");
    _trendArrow->SetColor(ColorManager::GetColor(lastTen < season ? "CVGREEN" : "STATS_ORANGE"));
}

MemberTable const& UserStatisticsHeaderWidget::Members()
{
    static auto const table = MemberTable::Of<UserStatisticsHeaderWidget>({
        Field<&UserStatisticsHeaderWidget::_seasonAvg>(),
        Field<&UserStatisticsHeaderWidget::_last10Avg>(),
        Field<&UserStatisticsHeaderWidget::_trendArrow>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<UserStatisticsHeaderWidget>("UserStatisticsHeaderWidget");

}
