#pragma once

#include <cstdint>
#include <optional>

// The handicap that each player last had in the round whose groups are being edited, so that one who is moved out of a
// group and back keeps it. The screens clear it when they open and close.
namespace Lark::Tournaments::MultiroundRoundHandicapUtils {

void UpdateHcp(int64_t userId, double hcp);
std::optional<double> GetHcp(int64_t userId);
void Clear();

}
