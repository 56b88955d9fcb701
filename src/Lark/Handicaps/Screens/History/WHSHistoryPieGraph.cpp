#include "Lark/Handicaps/Screens/History/WHSHistoryPieGraph.h"

#include <cmath>

#include "Core/Format.h"
#include "Lark/Controls/Charts/PieChart.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using namespace Stage;

void WHSHistoryPieGraph::Setup(HandicapHistory::Rounds rounds)
{
    auto const total = float(rounds.size());
    auto const better = float(HandicapHistory::CountPlayedToHandicap(rounds));
    auto const percent = int(std::round(100 * better / total));
    _pieChart->SetValues({better, total - better});
    _totalRounds->SetText(std::to_string(rounds.size()));
    _roundsCaption->SetTerm(rounds.size() == 1 ? "WHSHistory_Round" : "WHSHistory_Rounds");
    _better->SetText(Format::Text("{0}%", percent));
    _worse->SetText(Format::Text("{0}%", 100 - percent));
}

MemberTable const& WHSHistoryPieGraph::Members()
{
    static auto const table = MemberTable::Of<WHSHistoryPieGraph>({
        Field<&WHSHistoryPieGraph::_pieChart>(),
        Field<&WHSHistoryPieGraph::_totalRounds>(),
        Field<&WHSHistoryPieGraph::_roundsCaption>(),
        Field<&WHSHistoryPieGraph::_better>(),
        Field<&WHSHistoryPieGraph::_worse>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<WHSHistoryPieGraph>("WHSHistoryPieGraph");

}
