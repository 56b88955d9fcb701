/*
 * Places a marker on a horizontal scale and tints it by how good the value is, with the value and
 * the average as text. Setup stores the statistic and starts tweens for the average and the
 * marker, while the value's text and the colours change at once. SetAverageValue records each
 * number it shows, so a later Setup counts on from there. Reset stops both tweens and returns to a
 * neutral middle.
 */
#include "Lark/Statistics/Screens/Charts/StatRangeChart.h"

#include "Core/Format.h"
#include "Core/MathUtils.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"

#include <cmath>

namespace Lark::Statistics {

using namespace Stage;

void StatRangeChart::Setup(ComparisonStat const& stat, std::optional<float> value)
{
    // Has to come first, as ToText reads the percent and decimals settings from _stat, also on
    // later tween steps.
    _stat = stat;
    _myValue->SetText(value ? ToText(*value) : "N/A");
    // The first average after a Reset appears at once, as there is no shown number to count from.
    if (_currentAverage) {
        _averageTween = Tweens::Value(
            *_currentAverage, stat.Average, _tweenTime, [this](float average) { SetAverageValue(average); })
                            ->SetEase(Ease::Linear)
                            ->SetOwner(this);
    } else {
        SetAverageValue(stat.Average);
    }

    float const scale = MathUtils::ScaleByAverage(stat.Min, stat.Max, stat.Average, value);
    // Mirrored where small values are better: a scale of 0.2 becomes 0.8.
    float const position = stat.IsSmallBetter ? 1 - scale : scale;
    _positionTween =
        Tweens::Value(_marker->GetNode()->AnchorMin().X, position, _tweenTime, [this](float x) { SetPosition(x); })
            ->SetEase(Ease::Linear)
            ->SetOwner(this);
    SetColors(position);
}

void StatRangeChart::Reset()
{
    // Both tweens have to stop first, or their next step would overwrite what is set below.
    _averageTween.Kill();
    _positionTween.Kill();
    _currentAverage.reset();
    _myValue->SetText("N/A");
    _averageValue->SetText("-");
    SetPosition(0.5f);
    SetColors(0.5f);
}

void StatRangeChart::SetAverageValue(float average)
{
    _currentAverage = average;
    _averageValue->SetText(ToText(average));
}

void StatRangeChart::SetPosition(float position) { _marker->GetNode()->SetAnchors({position, 0.5f}, {position, 0.5f}); }

void StatRangeChart::SetColors(float position)
{
    // The weight is 0 in the middle and 1 at either end: position 0.75 gives 0.5, halfway from
    // neutral to good, and 0.25 gives halfway to bad.
    auto const color = Lerp(_neutralColor, position < 0.5f ? _badColor : _goodColor, std::abs(2 * position - 1));
    _marker->SetColor(color);
    _myValue->SetColor(color);
}

std::string StatRangeChart::ToText(float value) const
{
    auto const format = _stat.ShowDecimals ? "N1" : "N0";
    return _stat.IsRate ? Format::Number(value * 100, format) + "%" : Format::Number(value, format);
}

MemberTable const& StatRangeChart::Members()
{
    static auto const table = MemberTable::Of<StatRangeChart>({
        Field<&StatRangeChart::_averageValue>(),
        Field<&StatRangeChart::_myValue>(),
        Field<&StatRangeChart::_marker>(),
        Field<&StatRangeChart::_badColor>(),
        Field<&StatRangeChart::_neutralColor>(),
        Field<&StatRangeChart::_goodColor>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatRangeChart>("StatRangeChart");

}
