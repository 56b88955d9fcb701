#include "Lark/Statistics/Screens/RSStatsGridWidget.h"

#include "Core/Format.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Drawing/Arc.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Statistics {

using Shell::ColorManager;
using Texts::ScriptLocalization::Get;

void RSStatsGridWidget::Setup(ComparisonStat const& target, std::optional<float> value, bool hasTarget)
{
    auto const format = target.IsRate ? "P0" : "N0";
    auto const text = [&](float number) {
        return target.IsRate ? Format::Number(number * 100, "0") + "%" : Format::Number(number, format);
    };
    bool const isWorse = value && hasTarget && !target.IsInputBetterThanRoundedTarget(*value, format);
    auto const color = ColorManager::GetColor(isWorse ? "STATS_ORANGE" : "CVGREEN");

    _gauge->SetActive(target.IsRate);
    _fill->SetFillAmount(0);
    _growth = Stage::Tweens::Value(0.f, value.value_or(0), 0.24f, [this](float amount) {
        _fill->SetFillAmount(amount);
    })->SetOwner(this);
    _fill->SetColor(color);
    _marker->SetActive(hasTarget);
    _marker->SetRotation(90 - 180 * target.Average);
    _value->SetText(value ? text(*value) : "-");
    _value->SetColor(!value               ? ColorManager::GetColor("RS_EMPTY_STAT")
            : target.IsRate || !hasTarget ? ColorManager::GetColor("INK_DEFAULT")
                                          : color);

    auto const norm = text(target.Average);
    if (!hasTarget)
        _target->SetText("");
    else
        _target->SetText(target.IsSmallBetter ? Get("Stats_Target_Max", "Target max {0}", norm)
                                              : Get("Stats_Target", "Target {0}", norm));
}

MemberTable const& RSStatsGridWidget::Members()
{
    static auto const table = MemberTable::Of<RSStatsGridWidget>({
        Field<&RSStatsGridWidget::_gauge>(),
        Field<&RSStatsGridWidget::_fill>(),
        Field<&RSStatsGridWidget::_marker>(),
        Field<&RSStatsGridWidget::_value>(),
        Field<&RSStatsGridWidget::_target>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RSStatsGridWidget>("RSStatsGridWidget");

}
