/*
 * Fills a row of the round history with the club, date and score of one round. Club and score are
 * texts from the server and pass through Texts::Outside.
 */
#include "Lark/Example/RoundRow.h"

#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Example {

void RoundRow::Setup(Results::LegacyRoundObject const& round)
{
    _club->SetText(Texts::Outside(round.ClubName));
    _date->SetText(Texts::Globalization::ToLocalizedDate(round.StartTime, "d"));
    _score->SetText(Texts::Outside(round.Score));
}

MemberTable const& RoundRow::Members()
{
    static auto const table = MemberTable::Of<RoundRow>({
        Field<&RoundRow::_club>(),
        Field<&RoundRow::_date>(),
        Field<&RoundRow::_score>(),
    });
    return table;
}

// Templates use this name, which has a prefix that the class lacks.
static auto const Registered = Stage::ComponentType::Add<RoundRow>("Example.RoundRow");

}
