#include "Lark/Handicaps/Screens/History/WHSStatRowHorizontal.h"

#include "Core/Format.h"
#include "Lark/Handicaps/Model/HandicapHistory.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using namespace Stage;

void WHSStatRowHorizontal::Setup(WHSRound const& round, int number, std::function<void()> openScorecard)
{
    WHSStatRow::Setup(round, number);
    _openScorecard = std::move(openScorecard);
    auto const orDash = [](int value) { return value == 0 ? "-" : std::to_string(value); };
    int adjustment = 0;
    for (auto const& item : round.Adjustments)
        adjustment += item.Adjustment;

    _holes->SetText(orDash(round.HolesPlayed));
    _crAndSlope->SetText(Format::Text("{0:#.#}/{1}", round.TeeBox.Rating, round.TeeBox.Slope));
    _courseHCP->SetText(round.PlayingHandicapFormatted());
    _strokes->SetText(orDash(HandicapHistory::SumOfStrokes(round)));
    _strokes->GetNode()->SetActive(Whs().UsePoints());
    _pcc->SetText(std::to_string(round.Pcc));
    _pcc->GetNode()->SetActive(Whs().UsePCC());
    _adjustment->SetText(std::to_string(adjustment));
}

MemberTable const& WHSStatRowHorizontal::Members()
{
    static auto const table = MemberTable::Of<WHSStatRowHorizontal, WHSStatRow>({
        Field<&WHSStatRowHorizontal::_holes>(),
        Field<&WHSStatRowHorizontal::_crAndSlope>(),
        Field<&WHSStatRowHorizontal::_courseHCP>(),
        Field<&WHSStatRowHorizontal::_strokes>(),
        Field<&WHSStatRowHorizontal::_pcc>(),
        Field<&WHSStatRowHorizontal::_adjustment>(),
        Handler<&WHSStatRowHorizontal::OnClick_ViewGame>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<WHSStatRowHorizontal>("WHSStatRowHorizontal");

}
