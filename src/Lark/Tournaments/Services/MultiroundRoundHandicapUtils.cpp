/*
 * Remembers one handicap for each player id, where a later one replaces the former. An unknown id
 * gives nullopt, so a stored 0 still counts as a handicap.
 */
#include "Lark/Tournaments/Services/MultiroundRoundHandicapUtils.h"

#include <map>

#include "Lark/Base/PerUser.h"

namespace Lark::Tournaments::MultiroundRoundHandicapUtils {

static PerUser<std::map<int64_t, double>> s_hcpData;

void UpdateHcp(int64_t userId, double hcp) { s_hcpData->insert_or_assign(userId, hcp); }

std::optional<double> GetHcp(int64_t userId)
{
    auto const found = s_hcpData->find(userId);
    return found == s_hcpData->end() ? std::nullopt : std::optional(found->second);
}

void Clear() { s_hcpData.Reset(); }

}
