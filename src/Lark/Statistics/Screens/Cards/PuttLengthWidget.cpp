/*
 * Shows what became of first putts in five ranges of length, one page for each number of putts,
 * and two charts of how long first putts were after a green was hit or missed. Fill keeps a copy
 * of the record, selects the first tab and draws page 0. A click on a tab calls ShowPage, which
 * draws another page from that copy. RatesByPage turns the separate rates of a record into a table
 * of pages and ranges, which HasData and ShowPage share.
 */
#include "Core/TaskUtils.h"
#include "Device/Haptics.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Charts/BarChart.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Statistics/Model/StatsObject.h"
#include "Lark/Statistics/Screens/Cards/StatsWidgetBase.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Statistics/Services/StatsAPI.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <algorithm>
#include <array>
#include <optional>
#include <vector>

namespace Lark::Statistics {

using namespace Stage;
using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

// What became of first putts of each length, and how long they were after a green was hit or missed.
class PuttLengthWidget final : public StatsWidgetBase {
public:
    static MemberTable const& Members();

private:
    bool HasData(StatsObject const& record) const override;
    void Fill(StatsObject const& record) override;
    void ShowPage(int page);
    void OnClick_PuttLengthPage(int page);
    void OnClick_Info();

    std::vector<Handle<Toggle>> _puttLengthTabs; // From one putt to more than three.
    Handle<Label> _title;
    std::vector<Handle<Label>> _values;
    std::vector<Handle<Label>> _legendTexts;
    Handle<Controls::BarChart> _distanceWithGreenHitChart;
    Handle<Controls::BarChart> _distanceWithGreenMissChart;
    // A copy, because tabs are clicked long after Fill has returned and its reference may no
    // longer be valid.
    StatsObject _stats;
};

namespace {

using Rates = std::array<std::optional<float>, 5>; // By the length of the first putt.

// The index is the page number, so the order has to match that of RatesByPage and of the tabs.
constexpr std::array PageTitles{"Statistics_OnePuttProbability", "Statistics_TwoPuttProbability",
    "Statistics_ThreePuttProbability", "Statistics_OverThreePuttProbability"};
// Both legends need the same number of entries: Fill chooses between them in one conditional
// expression, which compiles only if the two arrays have the same type.
constexpr std::array MetricLegend{"<1m", "1-2", "2-4", "4-8", "+"};
constexpr std::array ImperialLegend{"3ft", "3-6", "6-13", "13-26", "+"};

// The first index is the page and the second the range, both from 0, while the record's names
// count from 1. So [1][2] is Range3TwoPuttRate.
std::array<Rates, 4> RatesByPage(StatsObject const& s)
{
    return {
        Rates{s.Range1OnePuttRate, s.Range2OnePuttRate, s.Range3OnePuttRate, s.Range4OnePuttRate, s.Range5OnePuttRate},
        Rates{s.Range1TwoPuttRate, s.Range2TwoPuttRate, s.Range3TwoPuttRate, s.Range4TwoPuttRate, s.Range5TwoPuttRate},
        Rates{s.Range1ThreePuttRate, s.Range2ThreePuttRate, s.Range3ThreePuttRate, s.Range4ThreePuttRate,
            s.Range5ThreePuttRate},
        Rates{s.Range1OverThreePuttRate, s.Range2OverThreePuttRate, s.Range3OverThreePuttRate,
            s.Range4OverThreePuttRate, s.Range5OverThreePuttRate},
    };
}

void ShowLengths(Controls::BarChart& chart, std::vector<float> const& shares, bool useMetric)
{
    auto const& labels = useMetric ? StatsAPI::PuttLengthMetric : StatsAPI::PuttLengthImperial;
    chart.SetDescriptions({labels.begin(), labels.end()});
    chart.SetValues(shares, /*hideZero=*/false, /*extraNumbers=*/false, /*skipNormalize=*/false);
    // Comes after SetValues, which also runs for shares that are all zero, so that the empty text
    // is what remains.
    if (!IsAnyPositive(shares))
        chart.ClearUI(EmptyStatString);
}

}

bool PuttLengthWidget::HasData(StatsObject const& record) const
{
    // A missing rate is never greater than 0, so it counts the same as a zero. The rates of the
    // two charts below aren't asked.
    return std::ranges::any_of(RatesByPage(record),
        [](Rates const& rates) { return std::ranges::any_of(rates, [](auto rate) { return rate > 0; }); });
}

void PuttLengthWidget::Fill(StatsObject const& record)
{
    // Has to come before ShowPage, which reads the copy and not the parameter.
    _stats = record;
    // With data but no hole of more than three putts, the last tab is hidden. A card without data
    // keeps it.
    _puttLengthTabs.back()->GetNode()->SetActive(record.HolesWithOver3Putts > 0 || !HasData(record));
    // Selects the tab without telling its listeners, so that filling the card doesn't count as a
    // click, which would also vibrate. The page is drawn by the direct call below.
    _puttLengthTabs.front()->SetIsOnWithoutNotify(true);
    ShowPage(0);

    bool const useMetric = Services::Need<Shell::CurrentUser>().Units.UseMetric();
    // The number of legend labels comes from the template. A sixth one would make at() throw.
    for (size_t range = 0; range < _legendTexts.size(); ++range)
        _legendTexts[range]->SetText((useMetric ? MetricLegend : ImperialLegend).at(range));
    ShowLengths(*_distanceWithGreenHitChart,
        Amounts({record.Range1GreenHitRate, record.Range2GreenHitRate, record.Range3GreenHitRate,
            record.Range4GreenHitRate, record.Range5GreenHitRate}),
        useMetric);
    ShowLengths(*_distanceWithGreenMissChart,
        Amounts({record.Range1GreenMissRate, record.Range2GreenMissRate, record.Range3GreenMissRate,
            record.Range4GreenMissRate, record.Range5GreenMissRate}),
        useMetric);
}

void PuttLengthWidget::ShowPage(int page)
{
    // Pages run from 0 to 3. Any other number throws here, a negative one too, as it becomes a
    // huge size_t.
    _title->SetTerm(PageTitles.at(size_t(page)));
    auto const rates = RatesByPage(_stats).at(size_t(page));
    // If only the first range has a rate on this page, the other four labels stay blank. The dash
    // is for a card that has no rates on any page.
    for (size_t range = 0; range < rates.size(); ++range)
        _values.at(range)->SetText(StatText(rates[range], "0%", HasData(_stats) ? "" : "-"));
}

void PuttLengthWidget::OnClick_PuttLengthPage(int page)
{
    ShowPage(page);
    Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
}

void PuttLengthWidget::OnClick_Info()
{
    TaskUtils::Forget(PopupManager::Ok(Get("StatisticSettings_FirstPuttLength"), Get("Statistics_PuttLengthInfo")));
}

MemberTable const& PuttLengthWidget::Members()
{
    static auto const table = MemberTable::Of<PuttLengthWidget, StatsWidgetBase>({
        Field<&PuttLengthWidget::_puttLengthTabs>(),
        Field<&PuttLengthWidget::_title>(),
        Field<&PuttLengthWidget::_values>(),
        Field<&PuttLengthWidget::_legendTexts>(),
        Field<&PuttLengthWidget::_distanceWithGreenHitChart>(),
        Field<&PuttLengthWidget::_distanceWithGreenMissChart>(),
        Handler<&PuttLengthWidget::OnClick_PuttLengthPage>(),
        Handler<&PuttLengthWidget::OnClick_Info>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<PuttLengthWidget>("PuttLengthWidget");

}
