/*
 * Shows a statistic and its norm as a ring with labels. Setup writes the texts and the colour at
 * once, then sweeps the ring from empty to its final share.
 */
#include "Lark/Statistics/Screens/Charts/StatsGridWidget.h"

#include "Core/Format.h"
#include "Core/MathUtils.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Drawing/Arc.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"

#include <algorithm>

namespace Lark::Statistics {

using namespace Stage;
using Shell::ColorManager;
using Texts::ScriptLocalization::Get;

void StatsGridWidget::Setup(std::string_view titleTerm, std::optional<float> ownStat, ComparisonStat const& targetStat)
{
    // One format serves both numbers, so that they compare at a glance: whole percent for a rate,
    // else one decimal.
    auto const format = targetStat.IsRate ? "P0" : "N1";
    _title->SetTerm(titleTerm);
    _gaugeValue->SetText(StatText(ownStat, format, "N/A"));
    _gaugeTarget->SetText(Get("Stats_Target", "Target {0}", Format::Number(targetStat.Average, format)));
    _gaugeImage->SetColor(
        ColorManager::GetColor(targetStat.IsInputBetterThanTarget(ownStat.value_or(0)) ? "CVGREEN" : "STATS_ORANGE"));

    float const scale = MathUtils::ScaleByAverage(targetStat.Min, targetStat.Max, targetStat.Average, ownStat);
    // Where small is better, a scale of 0.3 fills 0.7 of the ring. The floor of 0.05 keeps a
    // sliver for the worst value, which sets it apart from a missing one at 0.
    float const fill = ownStat ? std::max(targetStat.IsSmallBetter ? 1 - scale : scale, 0.05f) : 0;
    // Empties the ring now, so that a repeated Setup doesn't show the old fill until the first
    // tween step.
    _gaugeImage->SetFillAmount(0);
    _fill =
        Tweens::Value(0.f, fill, 0.5f, [this](float amount) { _gaugeImage->SetFillAmount(amount); })->SetOwner(this);
}

MemberTable const& StatsGridWidget::Members()
{
    static auto const table = MemberTable::Of<StatsGridWidget>({
        Field<&StatsGridWidget::_title>(),
        Field<&StatsGridWidget::_gaugeImage>(),
        Field<&StatsGridWidget::_gaugeValue>(),
        Field<&StatsGridWidget::_gaugeTarget>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatsGridWidget>("StatsGridWidget");

}
