/*
 * Lays out one shot on the screen: a line between two circles and a label with the distance. Show
 * puts the label back at the middle, so SlideLabelIntoView has to come after it. The points' local
 * positions are used unchanged for line and label, so all of them need the same frame of
 * reference.
 */
#include "Lark/Maps/Screens/Hole/PlannerSegment.h"

#include "Lark/Maps/Model/SegmentLabel.h"
#include "Lark/Maps/Screens/MapUtils.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Maps {

using namespace Stage;

void PlannerSegment::Show(Node const& from, Node const& to, double metres)
{
    auto const start = from.LocalPosition();
    auto const end = to.LocalPosition();
    auto const length = (end - start).Length();
    // The widths are the circles' diameters. With 40 and 60 the line needs a length above 50; at
    // 200 it runs from 20 / 200 = 10% to 85% of the way. The test also keeps a length of 0 out of
    // the divisions.
    _line->SetActive(length > (from.Width() + to.Width()) / 2);
    if (_line->IsSelfActive())
        MapUtils::StretchLine(
            *_line, Lerp(start, end, from.Width() / 2 / length), Lerp(end, start, to.Width() / 2 / length));
    _mid->SetLocalPosition(Lerp(start, end, 0.5f));
    _midText->SetText(MapUtils::DistanceText(metres));
}

void PlannerSegment::SlideLabelIntoView(Node const& from, Node const& to, float zoom)
{
    _mid->SetLocalPosition(LabelPosition(from.LocalPosition(), to.LocalPosition(), GetNode()->LocalRect(), zoom));
}

MemberTable const& PlannerSegment::Members()
{
    static auto const table = MemberTable::Of<PlannerSegment>({
        Field<&PlannerSegment::_line>(),
        Field<&PlannerSegment::_mid>(),
        Field<&PlannerSegment::_midText>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<PlannerSegment>("PlannerSegment");

}
