#pragma once

#include "Core/Timezone.h"
#include "Lark/Courses/Model/Course.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/SuperGameEvent.h"

// Dates and times of games. Start times are stored as instants, but shown and chosen in the club's local time: a round
// belongs to the day, month and year that its club's clock shows.
namespace Lark::Game::GameTimeUtils {

inline constexpr int MinTeeTimeInterval = 60; // Seconds from group to group.
inline constexpr int DefaultTeeTimeInterval = 600;
inline constexpr int MaxTeeTimeInterval = 1800;

// Start times in the club's local time. Without a round, the current time.
DateTime GetAdjustedTimeForRound(GameEvent const& game, EventRoundPtr const& round);
DateTime GetAdjustedTimeForRound(DateTime startTime, Timezone const& clubTimezone);
DateTime GetAdjustedTimeForRound(RelatedRound const& round);
DateTime GetAdjustedTimeForGroup(GameEvent const& game, RoundGroupPtr const& group);
DateTime GetAdjustedTimeForGame(GameEvent const& game);
DateTime GetAdjustedTimeForSuperGame(SuperGameEvent const& game);
DateTime GetAdjustedTimeForRelatedGame(RelatedGame const& game);
DateTime GetFirstRoundStartTime(SuperGameEvent const& game);

// On the day of the round, or after midnight when that is more than half a day before the round starts.
void SetStartTimeForGroup(GameEvent& game, RoundGroupPtr const& group, TimeSpan teeTime);
// Gives the groups of a round their times one after another, from the first one's or from that of the round if that is
// earlier. Groups without a time come last.
void RecalculateStartTimesForGroups(GameEvent& game, EventRoundPtr const& round);
// These move the round and its groups, and return the round's new start on the club's clock.
DateTime SetDateForRound(GameEvent& game, EventRoundPtr const& round, DateTime newDate);
DateTime SetTimeForRound(GameEvent& game, EventRoundPtr const& round, TimeSpan newTime);
// Keeps the time of the club's clock, but not that of a new round that begins now.
DateTime ChangeRoundStartTimeToNewZone(GameEvent& game, EventRoundPtr const& round, Timezone const& newTz);
void SetStartTimeIntervalForRound(GameEvent& game, EventRoundPtr const& round, int interval); // Seconds.
// An event begins with its first round.
void RefreshStartTime(GameEvent& game);
void RefreshStartTime(SuperGameEvent& game);

// After the last group of the round.
DateTime GetStartTimeForNewGroup(GameEvent const& game, EventRoundPtr const& round);
DateTime GetNextStartTimeForNewGame(Courses::Course const* course); // The last full ten minutes.

// A round is open from the beginning of its day at the club, for ever. One that has been moved while it was being played
// stays open.
bool IsRoundOpen(DateTime oldStartTime, Timezone const& clubTimezone);
bool IsRoundOpen(GameEvent const& game, EventRoundPtr const& round);
bool IsGameOpen(GameEvent const& game);
// Days from today to that of the start, both by the calendar at the club.
int DaysUntil(GameEvent const& game, EventRoundPtr const& round);
int DaysUntil(GameEvent const& game);
int DaysUntil(SuperGameEvent const& game);
// Many organisers forget to end a round. Two days after its last start or change the server counts it as over, and so do
// all boards. A round that has been moved on this phone doesn't wait for the server.
bool IsForgotten(EventRound const& round);

// The earliest date that can be chosen for a round, as its first moment on this device.
DateTime GetStartTimeLimitForGame(GameEvent const& game);
DateTime GetStartTimeLimitForSuperGame(SuperGameEvent const& game);

}
