/*
 * Sizes, colours and labels chart elements that a template supplies through the Members tables.
 * Both SetValues overloads of BarChart store the values and their total, then go through
 * SetGraphValues, which derives each bar's size and texts from its percentage of that total. The
 * options of one overload stay in force when the other is called. BarImageFiller moves anchors, at
 * once or through a tween, while ProgressBar moves offsets; both limit the fraction to 0 to 1
 * first.
 */
#include "Lark/Controls/Charts/BarChart.h"

#include <algorithm>
#include <cmath>

#include <fmt/format.h>

#include "Core/EnumNames.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Stage/GraphicExtensions.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/TweenHelpers.h"

namespace Lark::Controls {

using namespace Stage;

EnumNames const& NamesOf(BarChart::ChartDirection)
{
    static EnumNames const names{
        {"Horizontal", BarChart::ChartDirection::Horizontal}, {"Vertical", BarChart::ChartDirection::Vertical}};
    return names;
}

EnumNames const& NamesOf(BarAxis)
{
    static EnumNames const names{{"Horizontal", BarAxis::Horizontal}, {"Vertical", BarAxis::Vertical}};
    return names;
}

// ---- BarChart

void BarChart::SetValues(
    std::vector<float> newValues, bool smallIsGood, float goodBadThreshold, bool hasPlusSign, bool hasPercentSign)
{
    values = std::move(newValues);
    _changeColors = true;
    _smallIsGood = smallIsGood;
    _goodBadTreshold = goodBadThreshold;
    _hasPlusSign = hasPlusSign;
    _hasPercentSign = hasPercentSign;
    // The total adds magnitudes, so that negative values do not cancel positive ones: 3 and -1
    // give 4, hence 75 and -25 percent.
    _totalValue = 0;
    for (auto const value : values)
        _totalValue += std::abs(value);
    SetGraphValues();
}

void BarChart::SetValues(std::vector<float> newValues, bool hideZero, bool extraNumbers, bool skipNormalize)
{
    values = std::move(newValues);
    _hideZero = hideZero;
    _extraNumbers = extraNumbers;
    _totalValue = 0;
    // Without normalising the total stays 0, which SetGraphValues replaces by 1. A value of 0.4
    // then becomes 40 percent.
    for (auto const value : values)
        _totalValue += skipNormalize ? 0 : std::abs(value);
    SetGraphValues();
}

Vec2 BarChart::CalculateSize(float value) const
{
    // _zeroBarSize comes on top of the share, so that a zero still has a bar. With a full height
    // of 200 and a zero bar of 4, 25 percent gives 54.
    auto const share = value / 100;
    return direction == ChartDirection::Vertical ? Vec2{_maxSize.X, share * _maxSize.Y + _zeroBarSize}
                                                 : Vec2{std::abs(share * _maxSize.X + _zeroBarSize), _maxSize.Y};
}

void BarChart::SetGraphValues()
{
    // Also reached when all values are zero or there are none. Dividing by 0 below would give
    // sizes that are not numbers.
    if (_totalValue == 0)
        _totalValue = 1;
    // The two lists may differ in length. Values without a bar are passed over, and bars without a
    // value keep what they showed before.
    for (std::size_t i = 0; i < std::min(values.size(), chartObjects.size()); ++i) {
        auto const value = values[i];
        auto const& bar = chartObjects[i];
        if (!bar)
            continue;
        if (auto const column = bar->GetNode()->Parent())
            column->SetActive(value > 0 || !_hideZero);
        // Has to be read before the first SetSize below, which overwrites the bar's original size.
        // All bars share the size found here, and later calls keep it.
        if (_maxSize == Vec2{})
            _maxSize = bar->GetNode()->Size();
        auto const percent = value / _totalValue * 100;
        bar->GetNode()->SetSize(CalculateSize(percent));
        if (_changeColors) {
            // With a threshold of 0 and small values good, -1.2 is green and 0.5 red. A value
            // equal to the threshold counts as large: red here, green when large is good.
            bool const isGood = (value < _goodBadTreshold) == _smallIsGood;
            bar->SetColor(Shell::ColorManager::GetColor(isGood ? "CHART_GREEN" : "CHART_RED"));
        }
        bool const showsTexts = value != 0 || !_hideZero;
        if (i < topTextObjects.size() && topTextObjects[i]) {
            topTextObjects[i]->SetText(TopText(value, percent));
            topTextObjects[i]->GetNode()->SetActive(showsTexts);
        }
        if (i < bottomTextObjects.size() && bottomTextObjects[i]) {
            // Without extra numbers the label keeps its text, and only its visibility changes.
            if (_extraNumbers)
                bottomTextObjects[i]->SetText(fmt::format("{:.0f}", value));
            bottomTextObjects[i]->GetNode()->SetActive(showsTexts);
        }
    }
}

std::string BarChart::TopText(float value, float percent) const
{
    // Percentages win over the plus sign. As _hasPercentSign starts as true, plain numbers appear
    // only after the first SetValues overload has turned it off.
    if (_extraNumbers || _hasPercentSign)
        return fmt::format("{:.0f}%", std::nearbyint(percent));
    // What would round to zero gets its own text, as the format would print +0.00 or -0.00. So
    // 0.004 gives ±0.00 and 0.25 gives +0.25.
    if (_hasPlusSign)
        return std::abs(value) < 0.005f ? "±0.00" : fmt::format("{:+.2f}", value);
    return fmt::format("{:.2f}", value);
}

void BarChart::ClearUI(std::string_view emptyString)
{
    // The list copies the vectors, but the copied handles still reach the same labels.
    // Descriptions stay as they are.
    for (auto const& texts : {topTextObjects, bottomTextObjects}) {
        for (auto const& text : texts) {
            if (text)
                text->SetText(emptyString);
        }
    }
}

void BarChart::SetDescriptions(std::vector<std::string> const& texts)
{
    for (std::size_t i = 0; i < std::min(texts.size(), descriptionTextObjects.size()); ++i) {
        if (descriptionTextObjects[i])
            descriptionTextObjects[i]->SetText(texts[i]);
    }
}

// ---- BarImageFiller

// The bar keeps its share when the container gets another width.
void BarImageFiller::Show(float fill)
{
    if (!_barImage)
        return;
    // The bar reaches from the container's left edge to the fraction: 0.3 covers 30 percent of any
    // width. The vertical anchors are kept.
    _barImage->SetAnchors({0, _barImage->AnchorMin().Y}, {fill, _barImage->AnchorMax().Y});
    // Horizontal offsets of 0 put the edges exactly on the anchors. Otherwise margins from the
    // template would change the filled width.
    _barImage->SetOffsetMin({0, _barImage->OffsetMin().Y});
    _barImage->SetOffsetMax({0, _barImage->OffsetMax().Y});
}

void BarImageFiller::SetFill(float fill)
{
    // A running AnimateFill would write its own fill over this one in its next step, so it has to
    // end first.
    TweenHelpers::Kill(GetNode());
    Show(std::clamp(fill, 0.f, 1.f));
}

void BarImageFiller::AnimateFill(float from, float to, float overrideDuration)
{
    // An override of 0 or less means the duration from the template.
    TweenHelpers::To(
        std::clamp(from, 0.f, 1.f), std::clamp(to, 0.f, 1.f),
        overrideDuration > 0 ? overrideDuration : _animationDuration, 0,
        [this](float fill, bool) {
            Show(fill);
            // The colour depends on the fill and not on the elapsed time: an animation from 0.5 to
            // 1 starts halfway between the two colours.
            if (_animateBarColor)
                GraphicExtensions::SetColor(_barColorImage.Get(), Lerp(_barStartColor, _barEndColor, fill));
        },
        GetNode(), _animationEase);
}

TweenPtr BarImageFiller::GetAsTween(float from, float to, float overrideDuration)
{
    return Tweens::Value(std::clamp(from, 0.f, 1.f), std::clamp(to, 0.f, 1.f),
        overrideDuration > 0 ? overrideDuration : _animationDuration,
        [this](float fill) {
            Show(fill);
            if (_animateBarColor)
                GraphicExtensions::SetColor(_barColorImage.Get(), Lerp(_barStartColor, _barEndColor, fill));
        })
        ->SetOwner(this);
}

// ---- ProgressBar

void ProgressBar::SetProgress(float progress)
{
    if (!_background || !_foreground)
        return;
    auto const share = std::clamp(progress, 0.f, 1.f);
    // Index into a Vec2, 0 for X and 1 for Y, so that the same arithmetic serves both directions.
    int const axis = _axis == BarAxis::Horizontal ? 0 : 1;
    auto const length = _background->Size()[axis];
    Vec2 min;
    Vec2 max;
    // For a foreground stretched over the background, one edge moves in and the other stays. With
    // a length of 200 and progress 0.25, the far edge moves in by 150 and leaves 50; flipped, the
    // near edge moves in by 50 and leaves 150.
    if (_flipProgress)
        min[axis] = share * length;
    else
        max[axis] = -(1 - share) * length;
    // Both offsets are written each time, so the edge that does not move returns to 0, as do the
    // offsets on the other axis.
    _foreground->SetOffsetMin(min);
    _foreground->SetOffsetMax(max);
}

MemberTable const& BarChart::Members()
{
    static auto const table = MemberTable::Of<BarChart>({
        Field<&BarChart::chartObjects>(),
        Field<&BarChart::topTextObjects>(),
        Field<&BarChart::bottomTextObjects>(),
        Field<&BarChart::descriptionTextObjects>(),
        Field<&BarChart::direction>(),
        Field<&BarChart::_zeroBarSize>(),
        Field<&BarChart::_maxSize>(),
    });
    return table;
}

MemberTable const& BarImageFiller::Members()
{
    // The colour image may be missing, as it is used only when _animateBarColor is set.
    static auto const table = MemberTable::Of<BarImageFiller>({
        Field<&BarImageFiller::_barImage>(),
        Field<&BarImageFiller::_barColorImage>().Optional(),
        Field<&BarImageFiller::_animationDuration>(),
        Field<&BarImageFiller::_animationEase>(),
        Field<&BarImageFiller::_animateBarColor>(),
        Field<&BarImageFiller::_barStartColor>(),
        Field<&BarImageFiller::_barEndColor>(),
    });
    return table;
}

MemberTable const& ProgressBar::Members()
{
    static auto const table = MemberTable::Of<ProgressBar>({
        Field<&ProgressBar::_background>(),
        Field<&ProgressBar::_foreground>(),
        Field<&ProgressBar::_axis>(),
        Field<&ProgressBar::_flipProgress>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<BarChart>("BarChart"),
    ComponentType::Add<BarImageFiller>("BarImageFiller"),
    ComponentType::Add<ProgressBar>("ProgressBar"),
};

}
