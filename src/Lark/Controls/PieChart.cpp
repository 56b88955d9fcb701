/*
 * Turns a list of values into slices by stacking filled images, each rotated to where the one
 * before ended. One pass over the values keeps the running angle in degrees and derives from it
 * the rotation of the image, the label and the cap. Values are weighed against their sum, so they
 * needn't add up to 1 or 100.
 */
#include "Lark/Controls/PieChart.h"

#include <cmath>

#include <fmt/format.h>

#include "Stage/Drawing/Arc.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

void PieChartSegmentCap::RotateSegmentCap(float rotation, float fillAmount)
{
    if (!_capSceneNode)
        return;
    // An empty slice and a full circle both have no visible end to put a cap on. The margin
    // absorbs float error in the shares.
    bool const isWhole = std::abs(fillAmount) < 0.0001f || std::abs(fillAmount - 1) < 0.0001f;
    _capSceneNode->SetActive(!_disableHandleIfZeroOrOne || !isWhole);
    _capSceneNode->SetRotation(_clockWise ? -rotation : rotation);
}

void PieChart::SetValues(std::vector<float> newValues)
{
    float total = 0;
    for (auto const value : newValues)
        total += value;
    float rotation = 0;
    // Values without a segment still count in the total; segments without a value keep what they
    // showed.
    for (std::size_t i = 0; i < std::min(newValues.size(), chartObjects.size()); ++i) {
        auto const& segment = chartObjects[i];
        auto const share = total > 0 ? newValues[i] / total : 0;
        if (segment.chartImage) {
            segment.chartImage->GetNode()->SetRotation(-rotation);
            segment.chartImage->SetFillAmount(share);
        }
        // The middle lies half a share further on, hence 180 and not 360. Values 1 and 3 give
        // middles of -45 and -225, with the second image starting at -90.
        auto const middle = -(rotation + share * 180);
        rotation += share * 360;
        if (segment.textBase)
            segment.textBase->SetRotation(middle);
        if (segment.text) {
            segment.text->SetAlpha(1);
            segment.text->GetNode()->SetRotation(-middle); // Upright.
            // The threshold is in percent: at 5, a share of 0.04 stays unlabelled. Each percentage
            // is rounded by itself, so three equal slices read 33% each.
            bool const hasText = share > 0 && share * 100 >= _showValueThreshold;
            segment.text->SetText(hasText ? fmt::format("{:.0f}%", std::nearbyint(share * 100)) : "");
        }
        // The angle already includes this share, so the cap lands at the slice's end.
        if (segment.segmentCap)
            segment.segmentCap->RotateSegmentCap(-rotation, share);
        SceneNodeExtensions::SetActiveIfNeeded(segment.segmentChip, share > 0);
    }
}

void PieChart::ClearUI(std::string_view emptyString)
{
    // Only labels and chips are touched; the slices keep their last fill.
    for (auto const& segment : chartObjects) {
        if (segment.text)
            segment.text->SetText(emptyString);
        SceneNodeExtensions::SetActiveIfNeeded(segment.segmentChip, true);
    }
}

MemberTable const& PieChartSegmentCap::Members()
{
    static auto const table = MemberTable::Of<PieChartSegmentCap>({
        Field<&PieChartSegmentCap::_capSceneNode>("_capSceneNode"),
        Field<&PieChartSegmentCap::_disableHandleIfZeroOrOne>("_disableHandleIfZeroOrOne"),
        Field<&PieChartSegmentCap::_clockWise>("_clockWise"),
    });
    return table;
}

MemberTable const& PieChart::PieChartObject::Members()
{
    static auto const table = MemberTable::Of<PieChartObject>({
        Field<&PieChartObject::chartImage>("chartImage"),
        Field<&PieChartObject::textBase>("textBase"),
        Field<&PieChartObject::segmentCap>("segmentCap"),
        Field<&PieChartObject::text>("text"),
        Field<&PieChartObject::segmentChip>("segmentChip"),
    });
    return table;
}

MemberTable const& PieChart::Members()
{
    static auto const table = MemberTable::Of<PieChart>({
        Field<&PieChart::chartObjects>("chartObjects"),
        Field<&PieChart::_showValueThreshold>("_showValueThreshold"),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<PieChartSegmentCap>("PieChartSegmentCap"),
    ComponentType::Add<PieChart>("PieChart"),
};

}
