/*
 * Shows how many putts the holes took: a pie of holes by number of putts, a chart of putts per
 * hole for each par, and averages per round, per hole and after a green was hit or missed. The pie
 * and HasData share one list of counts, so the card is empty exactly when the pie would be. The
 * other values come straight from the record.
 */
#include "Core/TaskUtils.h"
#include "Lark/Controls/Charts/PieChart.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Statistics/Model/StatsObject.h"
#include "Lark/Statistics/Screens/Cards/StatsWidgetBase.h"
#include "Lark/Statistics/Screens/Charts/Stats2WayBarChart.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <vector>

namespace Lark::Statistics {

using namespace Stage;
using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

// How many putts the holes took.
class StatsPuttsWidget final : public StatsWidgetBase {
public:
    static MemberTable const& Members();

private:
    bool HasData(StatsObject const& record) const override;
    void Fill(StatsObject const& record) override;
    void OnClick_Info();

    Handle<Controls::PieChart> _puttsChart;
    Handle<Stats2WayBarChart> _puttsPerParChart;
    Handle<Label> _puttsAverage;
    Handle<Label> _puttsPerHole;
    Handle<Label> _puttsWithGIRHit;
    Handle<Label> _puttsWithGIRMiss;
};

// Runs from no putts to more than three, and a hole belongs to one count only. A round of 18 holes
// may give 0, 5, 10, 2, 1.
static std::vector<float> HolesByPutts(StatsObject const& record)
{
    return Amounts({record.HolesWithNoPutts, record.HolesWith1Putt, record.HolesWith2Putts, record.HolesWith3Putts,
        record.HolesWithOver3Putts});
}

// Averages alone don't fill the card; at least one of the counts has to be positive.
bool StatsPuttsWidget::HasData(StatsObject const& record) const { return IsAnyPositive(HolesByPutts(record)); }

void StatsPuttsWidget::Fill(StatsObject const& record)
{
    _puttsChart->SetValues(HolesByPutts(record));
    // Putts per hole are plain amounts that can't go below zero, so they take no plus sign, unlike
    // scores to par.
    _puttsPerParChart->SetValues(
        {record.Par3PuttsPerHole, record.Par4PuttsPerHole, record.Par5PuttsPerHole}, /*hasPlusSign=*/false);
    // One decimal is needed most for the averages per hole, where whole numbers would show 1.7 and
    // 2.1 alike as 2.
    _puttsAverage->SetText(StatText(record.PuttsPerRound, "N1"));
    _puttsPerHole->SetText(StatText(record.PuttsPerHole, "N1"));
    _puttsWithGIRHit->SetText(StatText(record.PuttsPerHoleWithGIR, "N1"));
    _puttsWithGIRMiss->SetText(StatText(record.PuttsPerHoleWithoutGIR, "N1"));
}

void StatsPuttsWidget::OnClick_Info()
{
    // The card of first putt lengths shows the same info text under another headline, so a change
    // to that text affects both.
    TaskUtils::Forget(PopupManager::Ok(Get("Statistics_PuttDistanceTitle"), Get("Statistics_PuttLengthInfo")));
}

MemberTable const& StatsPuttsWidget::Members()
{
    static auto const table = MemberTable::Of<StatsPuttsWidget, StatsWidgetBase>({
        Field<&StatsPuttsWidget::_puttsChart>(),
        Field<&StatsPuttsWidget::_puttsPerParChart>(),
        Field<&StatsPuttsWidget::_puttsAverage>(),
        Field<&StatsPuttsWidget::_puttsPerHole>(),
        Field<&StatsPuttsWidget::_puttsWithGIRHit>(),
        Field<&StatsPuttsWidget::_puttsWithGIRMiss>(),
        Handler<&StatsPuttsWidget::OnClick_Info>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatsPuttsWidget>("StatsPuttsWidget");

}
