/*
 * Shows how often greens were reached in regulation, as a pie of hits and misses, a bar for each
 * par and a row of labels. The base class asks HasData first; Fill then sets both charts and all
 * labels from the one record it gets. When there is no data, that record has no numbers, and the
 * bar chart is switched to its empty look.
 */
#include "Core/TaskUtils.h"
#include "Lark/Controls/Charts/BarChart.h"
#include "Lark/Controls/Charts/PieChart.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Statistics/Model/StatsObject.h"
#include "Lark/Statistics/Screens/Cards/StatsWidgetBase.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Statistics {

using namespace Stage;
using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

// Greens in regulation.
class GIRsWidget final : public StatsWidgetBase {
public:
    static MemberTable const& Members();

private:
    bool HasData(StatsObject const& record) const override;
    void Fill(StatsObject const& record) override;
    void OnClick_GreenMissInfo();

    Handle<Controls::PieChart> _statsGIRChart;
    Handle<Label> _rate;
    Handle<Controls::BarChart> _girsAverageChart;
    Handle<Label> _averagePerRound;
    Handle<Label> _girsWithFairwayHit;
    Handle<Label> _girsWithFairwayMiss;
    Handle<Label> _scoreWithGIRHit;
    Handle<Label> _scoreWithGIRMiss;
};

bool GIRsWidget::HasData(StatsObject const& record) const
{
    // One positive value is enough. With GIRs 0 and NoGIRs 18 the card counts as filled, so a
    // round that missed every green isn't taken for one without data.
    return IsAnyPositive(
        Amounts({record.Par3GIRRate, record.Par4GIRRate, record.Par5GIRRate, record.GIRs, record.NoGIRs}));
}

void GIRsWidget::Fill(StatsObject const& record)
{
    _statsGIRChart->SetValues(Amounts({record.GIRs, record.NoGIRs}));
    _rate->SetText(StatText(record.GIRRate, "0%"));
    // These are three separate rates and not parts of one whole: 0.6, 0.4 and 0.5 can stand side
    // by side. That is why normalizing is skipped.
    _girsAverageChart->SetValues(Amounts({record.Par3GIRRate, record.Par4GIRRate, record.Par5GIRRate}),
        /*hideZero=*/false, /*extraNumbers=*/false, /*skipNormalize=*/true);
    // Fill isn't told whether the card is empty, so it asks again. This has to follow SetValues,
    // so that the empty text is what remains in the chart.
    if (!HasData(record))
        _girsAverageChart->ClearUI(EmptyStatString);
    _averagePerRound->SetText(StatText(record.GIRsPerRound, "N1"));
    _girsWithFairwayHit->SetText(StatText(record.GIRWithFairwayHitRate, "0.0%"));
    _girsWithFairwayMiss->SetText(StatText(record.GIRWithFairwayMissRate, "0.0%"));
    _scoreWithGIRHit->SetText(StatText(record.GIRToPar, ToParFormat));
    _scoreWithGIRMiss->SetText(StatText(record.NoGIRToPar, ToParFormat));
}

void GIRsWidget::OnClick_GreenMissInfo()
{
    // The handler returns without waiting for the popup's task.
    TaskUtils::Forget(PopupManager::Ok(Get("Statistics_GreenMisses"), Get("Statistics_GreenMissesInfo")));
}

MemberTable const& GIRsWidget::Members()
{
    static auto const table = MemberTable::Of<GIRsWidget, StatsWidgetBase>({
        Field<&GIRsWidget::_statsGIRChart>(),
        Field<&GIRsWidget::_rate>(),
        Field<&GIRsWidget::_girsAverageChart>(),
        Field<&GIRsWidget::_averagePerRound>(),
        Field<&GIRsWidget::_girsWithFairwayHit>(),
        Field<&GIRsWidget::_girsWithFairwayMiss>(),
        Field<&GIRsWidget::_scoreWithGIRHit>(),
        Field<&GIRsWidget::_scoreWithGIRMiss>(),
        Handler<&GIRsWidget::OnClick_GreenMissInfo>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<GIRsWidget>("GIRsWidget");

}
