/*
 * Shows the number of rounds, averages, how the holes ended, and two best scores that open their
 * rounds. Without a filter, Fill takes everything from the list it already has. With one, the
 * record covers only the filtered rounds, so the best of all time starts out empty and
 * LoadAllTimeBest fetches it. Each Fill cancels the load of the one before, so that a late answer
 * can't write into a card that shows something else by now.
 */
#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Statistics/Model/ComparisonData.h"
#include "Lark/Statistics/Model/StatsList.h"
#include "Lark/Statistics/Model/StatsObject.h"
#include "Lark/Statistics/Screens/Cards/BestScore.h"
#include "Lark/Statistics/Screens/Cards/StatsWidgetBase.h"
#include "Lark/Statistics/Screens/Charts/Stats2WayBarChart.h"
#include "Lark/Statistics/Screens/ScoreStatisticsChart.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Statistics/Services/StatsAPI.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/LatestLoad.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <vector>

namespace Lark::Statistics {

using namespace Stage;
using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

// Averages, best rounds, and how the holes ended.
class StatsScoresWidget final : public StatsWidgetBase {
public:
    static MemberTable const& Members();

private:
    bool HasData(StatsObject const&) const override { return true; } // Each value has a dash of its own.
    void Fill(StatsObject const& record) override;
    Task<> LoadAllTimeBest(int holes, int otherBest);
    void OpenBest(BestScore const& best);

    void OnClick_OpenAllTimeBestGame() { OpenBest(*_allTimeBest); }
    void OnClick_OpenSeasonBestGame() { OpenBest(*_seasonBest); }
    void OnClick_RoundCountInfo() { TaskUtils::Forget(PopupManager::Show("Stats_RoundCountInfo")); }

    std::vector<Handle<Node>> _general; // What says nothing about a single round.
    Handle<Label> _rounds;
    Handle<Label> _averageStrokes;
    Handle<Label> _averageToPar;
    Handle<BestScore> _allTimeBest;
    Handle<BestScore> _seasonBest; // With a filter, the best within it.
    Handle<ScoreStatisticsChart> _scoresChart;
    Handle<Stats2WayBarChart> _scoresAverageChart;
    LatestLoad _load{this};
};

void StatsScoresWidget::Fill(StatsObject const& record)
{
    // A single round has no use for these nodes. They are switched on again for other data, as a
    // card can be filled more than once.
    for (auto const& node : _general)
        node->SetActive(Data().DataType != StatsDataType::Round);
    _rounds->SetText(StatText(record.RoundsPlayed));
    _averageStrokes->SetText(StatText(record.StrokesPerRound, "N1"));
    _averageToPar->SetText(StatText(record.ToParPerRound, ToParFormat));
    _scoresChart->Setup(record);
    _scoresAverageChart->SetValues({record.Par3ToPar, record.Par4ToPar, record.Par5ToPar}, /*hasPlusSign=*/true);

    // Has to happen even without a filter, as the former data may have had one and its load may
    // still be running.
    _load.Cancel();
    bool const isFiltered = Data().Filter.has_value();
    _seasonBest->SetCaption(isFiltered ? "Stats_BestInFilter" : "Stats_BestOfSeason");
    // With a filter, the record itself holds the best within it. Otherwise the season's record is
    // looked up in the list.
    _seasonBest->Setup(isFiltered ? record : ThisSeason(Data().Stats));
    _allTimeBest->Setup(isFiltered ? RecordOf(nullptr) : record);
    // Without a lowest score both arguments are 0, which tells the load that there is neither a
    // length to match nor a score to compare with.
    if (isFiltered)
        TaskUtils::Forget(
            LoadAllTimeBest(record.StrokesLow ? HolesPerRound(record) : 0, record.StrokesLow.value_or(0)));
}

// Of rounds as long as those of the other best score, which stands beside it, if there is one. That of a short course can
// only be lower, as these don't count beside others.
Task<> StatsScoresWidget::LoadAllTimeBest(int holes, int otherBest)
{
    // Asks without a filter first. If the best beside it is from rounds of 18 holes and this one
    // from rounds of 9, it asks again for 18 holes only.
    auto stats = co_await _load.Only(StatsAPI::FetchUserStatsById(Data().UserId));
    if (!stats.HasError() && holes > 0 && HolesPerRound(RecordOf(stats.Value())) != holes)
        stats = co_await _load.Only(StatsAPI::FetchUserStatsById(Data().UserId, StatsFilter{.Holes = holes}));
    // A best of all time can't be worse than the best of some of the rounds. Beside a 72, a 70 is
    // shown, but a 75 is dropped and the empty score stays, as it does after an error.
    if (!stats.HasError() && (otherBest == 0 || RecordOf(stats.Value()).StrokesLow <= otherBest))
        _allTimeBest->Setup(RecordOf(stats.Value()));
}

void StatsScoresWidget::OpenBest(BestScore const& best)
{
    // Without a round id there is nothing to open, so the click is answered with a message.
    if (best.RoundId() > 0)
        OpenRound(best.RoundId());
    else
        TaskUtils::Forget(PopupManager::Ok(/*headline=*/{}, Get("StatisticsView_MissingRound")));
}

MemberTable const& StatsScoresWidget::Members()
{
    static auto const table = MemberTable::Of<StatsScoresWidget, StatsWidgetBase>({
        Field<&StatsScoresWidget::_general>(),
        Field<&StatsScoresWidget::_rounds>(),
        Field<&StatsScoresWidget::_averageStrokes>(),
        Field<&StatsScoresWidget::_averageToPar>(),
        Field<&StatsScoresWidget::_allTimeBest>(),
        Field<&StatsScoresWidget::_seasonBest>(),
        Field<&StatsScoresWidget::_scoresChart>(),
        Field<&StatsScoresWidget::_scoresAverageChart>(),
        Handler<&StatsScoresWidget::OnClick_OpenAllTimeBestGame>(),
        Handler<&StatsScoresWidget::OnClick_OpenSeasonBestGame>(),
        Handler<&StatsScoresWidget::OnClick_RoundCountInfo>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatsScoresWidget>("StatsScoresWidget");

}
