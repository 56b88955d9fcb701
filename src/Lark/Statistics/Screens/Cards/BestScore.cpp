/*
 * Shows a record's lowest score and keeps the id of its round, so that the link is active only
 * when there is a round to go to.
 */
#include "Lark/Statistics/Screens/Cards/BestScore.h"

#include "Lark/Statistics/Screens/StatText.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Statistics {

using namespace Stage;

void BestScore::Setup(StatsObject const& record)
{
    // A score that is 0 or missing drops the id as well, even if the record has one.
    _roundId = record.StrokesLow > 0 ? record.StrokesLow_RoundId.value_or(0) : 0;
    _value->SetText(StatText(record.StrokesLow));
    _link->SetActive(_roundId > 0);
}

void BestScore::SetCaption(std::string_view term) { _caption->SetTerm(term); }

MemberTable const& BestScore::Members()
{
    static auto const table = MemberTable::Of<BestScore>({
        Field<&BestScore::_value>(),
        Field<&BestScore::_caption>(),
        Field<&BestScore::_link>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<BestScore>("BestScore");

}
