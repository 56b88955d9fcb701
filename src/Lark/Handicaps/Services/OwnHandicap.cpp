/*
 * Writes the new handicap into the profile at once and puts the former one back if the patch
 * fails.
 */
#include "Lark/Handicaps/Services/OwnHandicap.h"

#include "Lark/Shell/CurrentUser.h"

#include <utility>

namespace Lark::Handicaps {

Task<ErrorPtr> SaveOwnHandicap(Shell::CurrentUser& currentUser, float newHcp)
{
    // The user or the value can change during the request, so both are compared before the old
    // value returns.
    auto const userId = currentUser.User()->UserId;
    float const oldHcp = std::exchange(currentUser.User()->Hcp, newHcp);
    auto const saved = co_await currentUser.TryPatch();
    if (!saved.HasError())
        co_return nullptr;

    // With the old value back, the next attempt finds the difference again.
    if (auto const user = currentUser.User(); user && user->UserId == userId && user->Hcp == newHcp)
        currentUser.Withdraw("Hcp", oldHcp);
    co_return saved.Error();
}

}
