#include "Lark/Statistics/Screens/ScoreStatisticsChart.h"

#include "Core/Format.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace Lark::Statistics {

namespace {

constexpr float EmptyVisiblePercentageSize = 0.08f; // No column is lower than this share of the highest.

std::string Percentage(std::optional<int> hits, int misses)
{
    int const total = hits.value_or(0) + misses;
    return total > 0 ? Format::Number(100.0 * hits.value_or(0) / total, "0") + "%" : "-";
}

std::string StatToString(std::optional<float> value, std::string_view pattern)
{
    return value && !std::isnan(*value) ? Format::Number(*value, pattern) : "-";
}

}

void RoundSummaryPercentageBar::Setup(int value, int total, int max)
{
    GetNode()->SetActive(value > 0);
    if (value <= 0)
        return;
    int const percentage = int(std::nearbyint(100.0 * value / total));
    _percentageValue->SetText(percentage < 1 ? "<1%" : Format::Text("{0}%", percentage));
    _valueText->SetText(std::to_string(value));
    _bar->SetHeight(std::max(float(value) / float(max), EmptyVisiblePercentageSize) * _maxBarHeight);
}

void RoundSummaryPercentageBar::SetupEmptyVisible()
{
    GetNode()->SetActive(true);
    _percentageValue->SetText("<color=#BBBBBD>%</color>");
    _valueText->SetText("<color=#BBBBBD>-</color>");
    _bar->SetHeight(EmptyVisiblePercentageSize * _maxBarHeight);
}

void ScoreStatisticsChart::Setup(StatsObject const& stats)
{
    std::vector<int> counts;
    for (auto const count : {stats.HoleInOnes, stats.BetterThanEagles, stats.Eagles, stats.Birdies, stats.Pars,
             stats.Bogeys, stats.DoubleBogeys, stats.TripleBogeysOrWorse, stats.NoResults})
        counts.push_back(std::max(count.value_or(0), 0));
    int const total = std::reduce(counts.begin(), counts.end());

    constexpr std::size_t Birdie = 3;
    constexpr std::size_t DoubleBogey = 6;
    for (std::size_t index = 0; index < _bars.size(); ++index) {
        if (total == 0 && index >= Birdie && index <= DoubleBogey)
            _bars[index]->SetupEmptyVisible();
        else
            _bars[index]->Setup(counts.at(index), total, std::ranges::max(counts));
    }

    _fairWayHits->SetText(
        Percentage(stats.FairwayHits, stats.FairwayMissLefts.value_or(0) + stats.FairwayMissRights.value_or(0)));
    _greenHits->SetText(Percentage(stats.GIRs, stats.NoGIRs.value_or(0)));
    _putts->SetText(StatToString(stats.PuttsPerRound, "0"));
    _puttPerHoles->SetText(StatToString(stats.PuttsPerHole, "0.0"));
}

MemberTable const& RoundSummaryPercentageBar::Members()
{
    static auto const table = MemberTable::Of<RoundSummaryPercentageBar>({
        Field<&RoundSummaryPercentageBar::_percentageValue>(),
        Field<&RoundSummaryPercentageBar::_valueText>(),
        Field<&RoundSummaryPercentageBar::_bar>(),
        Field<&RoundSummaryPercentageBar::_maxBarHeight>(),
    });
    return table;
}

MemberTable const& ScoreStatisticsChart::Members()
{
    static auto const table = MemberTable::Of<ScoreStatisticsChart>({
        Field<&ScoreStatisticsChart::_bars>(),
        Field<&ScoreStatisticsChart::_fairWayHits>(),
        Field<&ScoreStatisticsChart::_greenHits>(),
        Field<&ScoreStatisticsChart::_putts>(),
        Field<&ScoreStatisticsChart::_puttPerHoles>(),
    });
    return table;
}

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<RoundSummaryPercentageBar>("RoundSummaryPercentageBar"),
    Stage::ComponentType::Add<ScoreStatisticsChart>("ScoreStatisticsChart"),
};

}
