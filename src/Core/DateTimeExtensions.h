#pragma once

#include <cstdint>
#include <optional>

#include "Core/DateTime.h"

// Either end of a period may be missing. Times are compared as instants, regardless of their offsets.
namespace Lark::DateTimeExtensions {

// The full minute, in UTC: start times of games go to the server like this.
DateTime NormalizeForBackend(DateTime time);

// From the day that one time shows to the day that the other shows, whatever their offsets.
int DaysBetween(DateTime from, DateTime to);

// Seconds since 1970, cut to whole ones and to the range of the type.
int32_t ToIntTimestamp(DateTime time);

// Excludes both ends.
bool IsBetween(DateTime time, std::optional<DateTime> start, std::optional<DateTime> end);
// How much of the period has passed, from 0 to 1. An open or reversed one is over.
float GetProgress(DateTime time, std::optional<DateTime> start, std::optional<DateTime> end);
// Nullopt for an open period, 0 for a reversed one.
std::optional<TimeSpan> GetDuration(std::optional<DateTime> start, std::optional<DateTime> end);

}
