/*
 * Numbers the sessions and writes the number into errors, so that a late failure can be told from
 * one of the current session.
 */
#include "Lark/Base/SessionErrors.h"

#include <algorithm>

#include "Lark/Base/PerUser.h"

namespace Lark::SessionErrors {

namespace {

constexpr char NumberKey[] = "session_number";
constexpr int Former = 0;

int s_lastNumber = Former;
struct Session {
    // The first session gets 1, so Former never equals a real one.
    int Number = ++s_lastNumber;
};
PerUser<Session> s_session;

}

int CurrentNumber() { return s_session->Number; }

ErrorPtr Mark(ErrorPtr error, int sessionNumber) { return error->SetMetadata(NumberKey, sessionNumber); }

bool IsOfFormerSession(Error const& error)
{
    // A link without a number counts as current.
    return std::ranges::any_of(error.GetErrorChain(),
        [current = CurrentNumber()](Error const* link) { return link->GetMetadata(NumberKey, current) != current; });
}

ErrorPtr Ended() { return Mark(Error::InvalidSession(), Former); }

}
