#include "Lark/Handicaps/Screens/History/WHSStatRow.h"

#include "Core/Format.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using namespace Stage;

void WHSStatRow::Setup(WHSRound const& round, int number)
{
    _backGround->SetActive(number % 2 == 0);
    _numberCircle->SetActive(round.IsUsedInCalculation);
    _number->SetText(Format::Text("{0}.", number));
    _number->SetColor(round.IsUsedInCalculation ? Color::White() : Shell::ColorManager::GetColor("CV_TEXT_GRAY"));
    _name->SetText(Texts::Outside(round.Course.Name));
    _date->SetText(Format::Date(round.TeeTime.Time, "dd.MM.yyyy"));
    _score->SetText(std::to_string(Whs().UsePoints() ? round.Points : round.Score));
    _scoreDiff->SetText(round.ScoreDifferentialFormatted());
    _handicap->SetText(round.HandicapAfterRoundFormatted());
}

Controls::RowList WHSStatRow::MakeRows(HandicapHistory::Rounds rounds, Handle<Node> const& divider,
    std::function<void(Controls::RowList&, WHSRound const&, int)> const& addRow)
{
    Controls::RowList rows;
    for (std::size_t index = 0; index < rounds.size(); ++index) {
        if (index == HandicapHistory::FullRecord)
            rows.Add(divider);
        addRow(rows, rounds[index], int(index) + 1);
    }
    return rows;
}

MemberTable const& WHSStatRow::Members()
{
    static auto const table = MemberTable::Of<WHSStatRow>({
        Field<&WHSStatRow::_score>(),
        Field<&WHSStatRow::_backGround>(),
        Field<&WHSStatRow::_numberCircle>(),
        Field<&WHSStatRow::_number>(),
        Field<&WHSStatRow::_name>(),
        Field<&WHSStatRow::_date>(),
        Field<&WHSStatRow::_scoreDiff>(),
        Field<&WHSStatRow::_handicap>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<WHSStatRow>("WHSStatRow");

}
