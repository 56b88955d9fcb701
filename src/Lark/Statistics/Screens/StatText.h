/*
 * Helps the statistics screens to show figures that may be absent and to find a record without
 * null checks.
 */
#pragma once

#include "Core/Format.h"
#include "Lark/Statistics/Model/StatsList.h"
#include "Lark/Statistics/Model/StatsObject.h"

#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Lark::Statistics {

inline constexpr char EmptyStatString[] = "<color=#BBBBBD>-</color>";
// The sections are for numbers above, below and at zero: 1.5 gives +1.50 and 0 gives ±0.00.
inline constexpr char ToParFormat[] = "+0.00;-0.00;±0.00";

// A value of 0 is formatted like any other; only an empty optional gives the missing text.
template<typename T>
std::string StatText(std::optional<T> const& value, std::string_view format = {}, char const* missing = EmptyStatString)
{
    return value ? Format::Number(*value, format) : missing;
}

std::string HcpText(std::optional<float> storedHcp); // "-" without one.
std::string RoundCountToReadableString(int rounds); // Of a filter: "Last 20".

// For charts: a missing number counts as 0.
std::vector<float> Amounts(std::initializer_list<std::optional<float>> values);
bool IsAnyPositive(std::vector<float> const& values);

// The list's record, or one without numbers.
StatsObject const& RecordOf(
    StatsListPtr const& stats, StatsListType type = StatsListType::All, std::string_view group = {});
// The record found belongs to the list, so keep the list for as long as the reference is used.
StatsObject const& ThisSeason(StatsListPtr const& stats);

}
