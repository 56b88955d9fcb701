#pragma once

#include <optional>

#include "Core/DateTime.h"
#include "Lark/Courses/Model/Course.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/SuperGameEvent.h"

// Dates and times of games. Start times are stored as instants, but shown and chosen in the club's local time.
//
// The offset of a club holds for a whole calendar day: it is that of the day's first moment on this device.
namespace Lark::Game::GameTimeUtils {

inline constexpr int MinTeeTimeInterval = 60; // Seconds from group to group.
inline constexpr int DefaultTeeTimeInterval = 600;
inline constexpr int MaxTeeTimeInterval = 1800;

TimeSpan GetOffsetForZone(DateTime date, Timezone const& timezone);
// The date of one time with the hour and minute of another, at the offset or else that of the first.
DateTime ChangeTime(DateTime curDto, TimeSpan newTime, std::optional<TimeSpan> optionalOffset = {});
DateTime ChangeDate(DateTime curDto, DateTime newDate, std::optional<TimeSpan> offset = {});
DateTime GetCurrentTimeInZone(Timezone const& timezone);

// That of the first round's course. The empty one, which is UTC, when anything is missing.
Timezone GetTimeZoneForGame(GameEvent const& game);
Timezone GetTimeZoneForParent(SuperGameEvent const& game);
TimeSpan GetOffsetForRound(GameEvent const& game, EventRoundPtr const& round);

// Start times in the club's local time. Without a round, the current time.
DateTime GetAdjustedTimeForRound(GameEvent const& game, EventRoundPtr const& round);
DateTime GetAdjustedTimeForRound(DateTime startTime, Timezone const& clubTimezone);
DateTime GetAdjustedTimeForRound(RelatedRound const& round);
DateTime GetAdjustedTimeForGroup(GameEvent const& game, RoundGroupPtr const& group);
DateTime GetAdjustedTimeForGame(GameEvent const& game);
DateTime GetAdjustedTimeForSuperGame(SuperGameEvent const& game);
DateTime GetAdjustedTimeForRelatedGame(RelatedGame const& game);
DateTime GetFirstRoundStartTime(SuperGameEvent const& game);

void SetStartTimeForGroup(GameEvent& game, RoundGroupPtr const& group, TimeSpan teeTime);
// Gives the groups of a round their times one after another, from the first one's or from that of the round if that is
// earlier. Groups without a time come last.
void RecalculateStartTimesForGroups(GameEvent& game, EventRoundPtr const& round);
// These move the round and its groups, and return the round's new start on the club's clock.
DateTime SetDateForRound(GameEvent& game, EventRoundPtr const& round, DateTime newDate);
DateTime SetTimeForRound(GameEvent& game, EventRoundPtr const& round, TimeSpan newTime);
DateTime ChangeRoundStartTimeToNewZone(GameEvent& game, EventRoundPtr const& round, Timezone const& newTz);
void SetStartTimeIntervalForRound(GameEvent& game, EventRoundPtr const& round, int interval); // Seconds.
// An event begins with its first round.
void RefreshStartTime(GameEvent& game);
void RefreshStartTime(SuperGameEvent& game);

// After the last group of the round, always on the date of the round.
DateTime GetStartTimeForNewGroup(GameEvent const& game, EventRoundPtr const& round);
DateTime GetNextStartTimeForNewGame(Courses::Course const* course); // The last full ten minutes.

// A round is open from the beginning of its day at the club, for ever.
bool IsRoundOpen(DateTime oldStartTime, Timezone const& clubTimezone);
bool IsRoundOpen(GameEvent const& game, EventRoundPtr const& round);
bool IsGameOpen(GameEvent const& game);

// The earliest date that can be chosen for a round.
DateTime GetStartTimeLimitForGame(GameEvent const& game);
DateTime GetStartTimeLimitForSuperGame(SuperGameEvent const& game);

}
