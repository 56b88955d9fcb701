#pragma once

#include <optional>
#include <string>

#include "Backend/Api.h"

// The national federations, which this server plays itself.
namespace Lark::Backend {

struct PlayedRound;

// The sub-codes of the federations' refusals.
enum class FederationError {
    ExpiredToken = 1,
    InactiveMember = 3,
    Unreachable = 4,
    NotAccepted = 5,
    LinkedToAnother = 6,
    ConflictingTeeTimes = 7,
    RoundTooOld = 8,
    NotLinked = 12,
    RoundTooSoon = 14,
};

inline Refusal FederationRefusal(int status, FederationError error, std::string const& message)
{
    return {status, 1400, int(error), message};
}

// The caller's membership at the federation in the path, as the Id in FederationMembers. Refuses who hasn't linked one.
int64_t ReadOwnMembership(Request const& request);

// Adds the round to the member's record as its newest, and works out the index after it.
void AddFederationScore(Database& database, int64_t member, PlayedRound const& round);

}
