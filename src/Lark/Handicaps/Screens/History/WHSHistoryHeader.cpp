/*
 * Fills the header with the current index and its change over the last year, both taken from the
 * provider manager. Setup reads them once, so it has to be called again when the rounds change.
 */
#include "Lark/Handicaps/Screens/History/WHSHistoryHeader.h"

#include "Core/Format.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Handicaps/Model/HandicapHistory.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using namespace Stage;

void WHSHistoryHeader::Setup()
{
    auto const& manager = Whs().Manager;
    auto const delta = HandicapHistory::ChangeInLastYear(manager.RoundHistory(), ServerTime::Time());
    _currentHandicap->SetText(manager.Hcp());
    // The three formats are for positive, negative and zero: 1.2 gives "+1.2" and -0.5 gives
    // "-0.5". A lone "-" means that no change is known.
    _handicapDelta->SetText(delta ? Format::Number(*delta, "+0.0;-0.0;0.0") : "-");
    // A falling index is the good direction, so -0.5 shows the positive icon. Zero or no value
    // shows neither.
    _positiveTrendIcon->SetActive(delta && *delta < 0);
    _negativeTrendIcon->SetActive(delta && *delta > 0);
}

MemberTable const& WHSHistoryHeader::Members()
{
    static auto const table = MemberTable::Of<WHSHistoryHeader>({
        Field<&WHSHistoryHeader::_currentHandicap>(),
        Field<&WHSHistoryHeader::_handicapDelta>(),
        Field<&WHSHistoryHeader::_positiveTrendIcon>(),
        Field<&WHSHistoryHeader::_negativeTrendIcon>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<WHSHistoryHeader>("WHSHistoryHeader");

}
