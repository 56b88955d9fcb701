/*
 * Draws values as arcs that follow one another round a circle, and turns their caps and labels to
 * match. SetValues has to come first: it stores the values with the total that ShareOf divides by,
 * and shows them at once through SetGraphValues. SetGraphValuesAnimated replays the stored values
 * one segment at a time. Both add up the angles in degrees and place segments through Turn, so a
 * segment ends up in the same position either way.
 */
#include "Lark/Controls/Charts/PieChart.h"

#include <cmath>
#include <numeric>

#include <fmt/format.h>

#include "Stage/Drawing/Arc.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

// Takes a fraction: 0.256 gives 26%.
std::string Percent(float share) { return fmt::format("{:.0f}%", std::nearbyint(share * 100)); }

}

void PieChartSegmentCap::RotateSegmentCap(float rotation, float fillAmount)
{
    if (!_capSceneNode)
        return;
    // Neither an empty segment nor a full circle has an end to mark. The tolerance allows for
    // rounding, so 0.99999 counts as whole.
    bool const isWhole = std::abs(fillAmount) < 0.0001f || std::abs(fillAmount - 1) < 0.0001f;
    _capSceneNode->SetActive(!_disableHandleIfZeroOrOne || !isWhole);
    // PieChart passes the end as a negative angle: an end at 90 degrees arrives as -90, which is
    // used as it is, or as 90 with _clockWise.
    _capSceneNode->SetRotation(_clockWise ? -rotation : rotation);
}

void PieChart::SetValues(std::vector<float> newValues)
{
    values = std::move(newValues);
    // Drops values that have no segment, so that the loops below can index chartObjects by value.
    // Dropped values do not count in the total either.
    values.resize(std::min(values.size(), chartObjects.size()));
    totalValue = std::accumulate(values.begin(), values.end(), 0.f);
    SetGraphValues();
}

// A total of 0 gives a share of 0 instead of a division by zero.
float PieChart::ShareOf(std::size_t index) const { return totalValue > 0 ? values[index] / totalValue : 0; }

void PieChart::Turn(PieChartObject const& segment, float rotation, float share) const
{
    if (segment.chartImage)
        segment.chartImage->GetNode()->SetRotation(-rotation);
    // Half of the segment's share * 360 degrees, added to its start. A quarter that starts at 90
    // has its middle at 135, so this is -135.
    auto const middle = -(rotation + share * 180);
    if (!segment.textBase)
        return; // Its text stands in a legend.
    segment.textBase->SetRotation(middle);
    if (segment.text)
        segment.text->GetNode()->SetRotation(-middle); // Upright.
}

void PieChart::SetGraphValues()
{
    float rotation = 0;
    for (std::size_t i = 0; i < values.size(); ++i) {
        auto const& segment = chartObjects[i];
        auto const share = ShareOf(i);
        Turn(segment, rotation, share);
        if (segment.chartImage)
            segment.chartImage->SetFillAmount(share);
        if (segment.text) {
            // Undoes the transparency that SetGraphValuesAnimated starts with.
            segment.text->SetAlpha(1);
            // The threshold is in percent: with 4, a share of 0.03 stays blank and 0.05 shows 5%.
            // The first test keeps 0% away even with a threshold of 0.
            segment.text->SetText(share > 0 && share * 100 >= _showValueThreshold ? Percent(share) : "");
        }
        // Advanced between Turn and the cap, as Turn needs the start of the segment and the cap
        // its end.
        rotation += share * 360;
        if (segment.segmentCap)
            segment.segmentCap->RotateSegmentCap(-rotation, share);
        SceneNodeExtensions::SetActiveIfNeeded(segment.segmentChip, share > 0);
    }
}

Routine PieChart::SetGraphValuesAnimated()
{
    // Empties all segments before the first wait, so that the later ones do not show before their
    // turn.
    for (auto const& segment : chartObjects) {
        if (segment.chartImage)
            segment.chartImage->SetFillAmount(0);
        if (segment.text)
            segment.text->SetAlpha(0);
    }
    float rotation = 0;
    for (std::size_t i = 0; i < values.size(); ++i) {
        auto const& segment = chartObjects[i];
        auto const share = ShareOf(i);
        Turn(segment, rotation, share);
        rotation += share * 360;
        // The fill goes on while this routine waits, so the callback holds its own handle and
        // checks that the image still exists.
        if (segment.chartImage)
            Tweens::Value(0, share, animationTime, [image = segment.chartImage](float fill) {
                if (image)
                    image->SetFillAmount(fill);
            })->SetOwner(this);
        if (segment.text) {
            segment.text->SetText(std::nearbyint(share * 100) > 3 ? Percent(share) : "");
            if (values[i] >= 6)
                Tweens::Fade(segment.text.Get(), 1, animationTime);
        }
        // The next segment starts 0.05 seconds after this fill has ended, so four segments of one
        // second take 4.2 seconds. Segments with a share of 0 take their time, too.
        co_await WaitGameSeconds(animationTime + 0.05f);
    }
}

void PieChart::ClearUI(std::string_view emptyString)
{
    for (auto const& segment : chartObjects) {
        if (segment.text)
            segment.text->SetText(emptyString);
        // Brings back the chips that SetGraphValues hid for a share of 0.
        SceneNodeExtensions::SetActiveIfNeeded(segment.segmentChip, true);
    }
}

MemberTable const& PieChartSegmentCap::Members()
{
    static auto const table = MemberTable::Of<PieChartSegmentCap>({
        Field<&PieChartSegmentCap::_capSceneNode>(),
        Field<&PieChartSegmentCap::_disableHandleIfZeroOrOne>(),
        Field<&PieChartSegmentCap::_clockWise>(),
    });
    return table;
}

MemberTable const& PieChart::PieChartObject::Members()
{
    // A segment may lack any of its parts, for example the turned label when its text stands in a
    // legend. Hence the tests before the handles are used.
    static auto const table = MemberTable::Of<PieChartObject>({
        Field<&PieChartObject::chartImage>().Optional(),
        Field<&PieChartObject::textBase>().Optional(),
        Field<&PieChartObject::segmentCap>().Optional(),
        Field<&PieChartObject::text>().Optional(),
        Field<&PieChartObject::segmentChip>().Optional(),
    });
    return table;
}

MemberTable const& PieChart::Members()
{
    static auto const table = MemberTable::Of<PieChart>({
        Field<&PieChart::chartObjects>(),
        Field<&PieChart::_showValueThreshold>(),
        Field<&PieChart::animationTime>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<PieChartSegmentCap>("PieChartSegmentCap"),
    ComponentType::Add<PieChart>("PieChart"),
};

}
