/*
 * Switches between two nodes, one for leaving a challenge and one for opting out, so that one of
 * them is active and the other is not. Setup sets both on each call, so it can be repeated with
 * another value without leaving both visible.
 */
#include "Lark/Achievements/Screens/Challenges/Details/LeaveChallengeButton.h"

#include "Stage/Templates/ComponentType.h"

namespace Lark::Achievements {

using namespace Stage;

void LeaveChallengeButton::Setup(bool useOptOutUI)
{
    _optOut->SetActive(useOptOutUI);
    _leaveChallenge->SetActive(!useOptOutUI);
}

MemberTable const& LeaveChallengeButton::Members()
{
    static auto const table = MemberTable::Of<LeaveChallengeButton>({
        Field<&LeaveChallengeButton::_leaveChallenge>(),
        Field<&LeaveChallengeButton::_optOut>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<LeaveChallengeButton>("LeaveChallengeButton");

}
