#include "Lark/Controls/Lists/CardRow.h"

#include "Stage/Drawing/Box.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

void CardRow::Shape(bool isFirst, bool isLast)
{
    constexpr float Radius = 40;
    float const top = isFirst ? Radius : 0;
    float const bottom = isLast ? Radius : 0;
    Corners const corners{{top, top, bottom, bottom}};
    auto const plate = _plate ? _plate.Get() : GetComponent<Box>();
    plate->SetCorners(corners);
    if (auto const mark = plate->GetNode()->Find("Selected"); mark && mark->GetComponent<Box>())
        mark->GetComponent<Box>()->SetCorners(corners);
    if (auto const above = plate->GetNode()->Find("Line"))
        above->SetActive(!isFirst);
    if (auto const below = plate->GetNode()->Find("Divider"))
        below->SetActive(!isLast);
}

MemberTable const& CardRow::Members()
{
    static auto const table = MemberTable::Of<CardRow>({Field<&CardRow::_plate>().Optional()});
    return table;
}

static ComponentType const Registered = ComponentType::Add<CardRow>("CardRow");

}
