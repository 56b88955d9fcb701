/*
 * Shows a value on a gauge, beside an optional target, with a second value as text. Setup sets the
 * texts, marker and color at once and then lets the gauge grow from empty to its new amount. The
 * target's range gives the gauge its scale; without a target, any value fills it.
 */
#include "Lark/Statistics/Screens/Charts/RSDoubleStatsGridWidget.h"

#include "Core/Format.h"
#include "Core/MathUtils.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Drawing/Arc.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"

#include <algorithm>

namespace Lark::Statistics {

using namespace Stage;
using Shell::ColorManager;
using Texts::ScriptLocalization::Get;

void RSDoubleStatsGridWidget::Setup(
    ComparisonStat const& targetStat, std::optional<float> ownStat, std::optional<float> secondStat, bool hasTarget)
{
    _gaugeValue->SetText(StatText(ownStat, "N0"));
    _secondValueText->SetText(StatText(secondStat, "N1"));
    _targetMarker->SetActive(hasTarget);
    _target->GetNode()->SetActive(hasTarget);
    _target->SetText(Get("Stats_Target", "Target {0}", Format::Number(targetStat.Average, "N0")));
    // Orange takes both a target and a value that isn't better than it. A missing value stays
    // green.
    bool const isWorse = hasTarget && ownStat && !targetStat.IsInputBetterThanTarget(*ownStat);
    _gaugeImage->SetColor(ColorManager::GetColor(isWorse ? "STATS_ORANGE" : "CVGREEN"));

    float const scale =
        hasTarget ? MathUtils::ScaleByAverage(targetStat.Min, targetStat.Max, targetStat.Average, ownStat) : 1;
    _gaugeImage->SetFillAmount(0);
    // A value at the bottom of the scale still gets _gaugeMin, which sets it apart from a missing
    // one at 0. The callback uses this component, so the tween is given it as owner.
    _fill = Tweens::Value(0.f, ownStat ? std::max(scale, _gaugeMin) : 0, 0.24f, [this](float amount) {
        _gaugeImage->SetFillAmount(amount);
    })->SetOwner(this);
}

MemberTable const& RSDoubleStatsGridWidget::Members()
{
    static auto const table = MemberTable::Of<RSDoubleStatsGridWidget>({
        Field<&RSDoubleStatsGridWidget::_gaugeImage>(),
        Field<&RSDoubleStatsGridWidget::_gaugeValue>(),
        Field<&RSDoubleStatsGridWidget::_target>(),
        Field<&RSDoubleStatsGridWidget::_targetMarker>(),
        Field<&RSDoubleStatsGridWidget::_secondValueText>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<RSDoubleStatsGridWidget>("RSDoubleStatsGridWidget");

}
