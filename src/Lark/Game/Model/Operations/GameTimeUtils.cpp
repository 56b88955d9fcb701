/*
 * Translates between stored start instants and the clock at the club, and moves rounds together
 * with their groups. The setters for date and time change the local time, read the result in the
 * club's zone and hand it to MoveRound, which shifts and spaces the groups, settles the order of
 * the rounds and updates the start of the game. ToZone shows the same instant on another clock,
 * while WithZone keeps the clock reading and so yields another instant. Whole games take their
 * zone from the first round.
 */
#include "Lark/Game/Model/Operations/GameTimeUtils.h"

#include <algorithm>

#include "Core/DateTimeExtensions.h"
#include "Device/Clock.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Base/TimeService.h"

namespace Lark::Game::GameTimeUtils {

using DateTimeExtensions::DaysBetween;
using TimezoneUtils::GetCurrentTimeInZone;
using TimezoneUtils::ToZone;
using TimezoneUtils::WithZone;

namespace {

// The empty one, which is UTC, when anything is missing.
Timezone ZoneOf(Courses::GameCoursePtr const& course) { return course ? course->ClubTimezone : Timezone(); }

Timezone GetTimeZoneForGame(GameEvent const& game)
{
    return game.Rounds.empty() ? Timezone() : ZoneOf(game.GetCourseById(game.Rounds.front()->CourseId()));
}

Timezone GetTimeZoneForParent(SuperGameEvent const& game)
{
    auto const child =
        std::ranges::find_if(game.Children, [](RelatedGame const& child) { return !child.Rounds.empty(); });
    return child == game.Children.end() ? Timezone() : child->Rounds.front().Course.ClubTimezone;
}

TimeSpan GetInterval(EventRound const& round)
{
    int const interval = round.GenericConfig.StartTimeInterval;
    // An interval below 1, such as 0, counts as the default of 600 seconds.
    return TimeSpan::FromSeconds(interval < 1 ? DefaultTeeTimeInterval : interval);
}

std::vector<RoundGroupPtr> SortByStartTime(std::vector<RoundGroupPtr> groups)
{
    std::ranges::stable_sort(groups, [](RoundGroupPtr const& left, RoundGroupPtr const& right) {
        auto const a = left->StartTime();
        auto const b = right->StartTime();
        // A group with a time comes before one without, and two without a time are equal. This
        // keeps the ordering consistent, as the sort requires, and leaves groups without a time in
        // their old order.
        return a.IsDefault() || b.IsDefault() ? !a.IsDefault() && b.IsDefault() : a < b;
    });
    return groups;
}

DateTime MoveRound(GameEvent& game, EventRoundPtr const& round, DateTime newStartTime)
{
    auto const oldStartTime = round->StartTime();
    round->SetStartTime(newStartTime);
    if (!oldStartTime.IsDefault()) {
        // The groups must move before they are recalculated, because that starts from the first
        // group if it is earlier than the round. When a round goes from 8:00 to 9:00, groups left
        // at 8:00 and 8:10 would stay there. Shifted by the hour, they begin at 9:00.
        auto const step = round->StartTime() - oldStartTime;
        for (auto const& group : game.GetGroups(round->Id())) {
            if (!group->StartTime().IsDefault())
                group->SetStartTime(group->StartTime() + step);
        }
    }
    RecalculateStartTimesForGroups(game, round);
    game.ResolveRoundOrder();
    // Reads the front round, so it has to follow the call that settles the order.
    RefreshStartTime(game);
    return GetAdjustedTimeForRound(game, round);
}

// As a new round is proposed: its golfer is about to play, wherever the course is.
bool BeginsNow(GameEvent const& game, EventRound const& round)
{
    // Negative for a start in the future. Only a start less than an hour ago passes the test
    // below.
    auto const sinceStart = ServerTime::Time() - round.StartTime();
    return game.GetGameEventType() == GameEventType::Single && !game.IsConfigured() && sinceStart >= TimeSpan()
        && sinceStart < TimeSpan::FromHours(1);
}

int DaysUntil(DateTime start, Timezone const& zone)
{
    return DaysBetween(GetCurrentTimeInZone(zone), ToZone(start, zone));
}

// The day before the event starts, but not after yesterday.
DateTime GetStartTimeLimit(DateTime start, DateTime today)
{
    // A start on a later day than today is replaced by today: with today the 10th, a start on the
    // 15th counts as the 10th, but one on the 5th stays.
    auto const day = DaysBetween(start, today) < 0 ? today : start;
    return WithZone(DateTime(day.Year(), day.Month(), day.Day() - 1), TimezoneUtils::DeviceZone());
}

}

DateTime GetAdjustedTimeForRound(GameEvent const& game, EventRoundPtr const& round)
{
    if (!round)
        return Device::Clock::Get().LocalNow();
    return ToZone(round->StartTime(), ZoneOf(game.GetCourseById(round->CourseId())));
}

DateTime GetAdjustedTimeForRound(DateTime startTime, Timezone const& clubTimezone)
{
    return ToZone(startTime, clubTimezone);
}

DateTime GetAdjustedTimeForRound(RelatedRound const& round)
{
    return ToZone(round.StartTime, round.Course.ClubTimezone);
}

DateTime GetAdjustedTimeForGroup(GameEvent const& game, RoundGroupPtr const& group)
{
    return group ? ToZone(group->StartTime(), ZoneOf(game.GetCourseByRoundId(group->RoundId()))) : DateTime();
}

DateTime GetAdjustedTimeForGame(GameEvent const& game) { return ToZone(game.StartTime(), GetTimeZoneForGame(game)); }

DateTime GetAdjustedTimeForSuperGame(SuperGameEvent const& game)
{
    return ToZone(game.StartTime(), GetTimeZoneForParent(game));
}

DateTime GetAdjustedTimeForRelatedGame(RelatedGame const& game)
{
    return game.Rounds.empty() ? DateTime() : GetAdjustedTimeForRound(game.Rounds.front());
}

DateTime GetFirstRoundStartTime(SuperGameEvent const& game)
{
    if (game.Children.empty())
        return GetAdjustedTimeForSuperGame(game);
    auto first = GetAdjustedTimeForRelatedGame(game.Children.front());
    for (auto const& child : game.Children)
        first = std::min(first, GetAdjustedTimeForRelatedGame(child));
    return first;
}

void SetStartTimeForGroup(GameEvent& game, RoundGroupPtr const& group, TimeSpan teeTime)
{
    auto const course = group ? game.GetCourseByRoundId(group->RoundId()) : nullptr;
    // A group that has no time yet is left without one.
    if (!course || group->StartTime().IsDefault())
        return;
    auto const round = game.GetRoundById(group->RoundId());
    // The round gives the day. The group's own time stands in when the round has none.
    auto const start =
        ToZone(round->StartTime().IsDefault() ? group->StartTime() : round->StartTime(), course->ClubTimezone);
    // With a round at 22:00, a tee time of 0:30 is 21.5 hours earlier on the clock and so belongs
    // to the next day. With a round at 8:00, a tee time of 7:30 is only half an hour earlier and
    // stays on the same day.
    bool const isAfterMidnight = start.TimeOfDay() - teeTime > TimeSpan::FromHours(12);
    auto const day = isAfterMidnight ? start.AddDays(1) : start;
    group->SetStartTime(WithZone(DateTimeOffsetUtils::ChangeTime(day, teeTime), course->ClubTimezone));
}

void RecalculateStartTimesForGroups(GameEvent& game, EventRoundPtr const& round)
{
    if (!round)
        return;
    auto const groups = SortByStartTime(game.GetGroups(round->Id()));
    if (groups.empty())
        return;
    auto time = round->StartTime();
    auto const first = groups.front()->StartTime();
    // With a round at 8:00, a first group at 7:50 and the default interval, the groups get 7:50,
    // 8:00 and 8:10. Uneven gaps between them are lost.
    if (!first.IsDefault() && (time.IsDefault() || first < time))
        time = first;
    // Neither the round nor a group has a time to count from.
    if (time.IsDefault())
        return;
    for (auto const& group : groups) {
        group->SetStartTime(time);
        time += GetInterval(*round);
    }

    // Works on the list that includes removed groups, so these are kept. The groups of this round
    // move to the front in order of their start, and those of other rounds follow in their old
    // order.
    auto& all = game.Groups.WithRemoved();
    auto const others =
        std::ranges::stable_partition(all, [&](RoundGroupPtr const& group) { return group->RoundId() == round->Id(); });
    std::ranges::stable_sort(all.begin(), others.begin(), {}, &RoundGroup::StartTime);
}

DateTime SetDateForRound(GameEvent& game, EventRoundPtr const& round, DateTime newDate)
{
    auto const current = GetAdjustedTimeForRound(game, round);
    auto const course = round ? game.GetCourseById(round->CourseId()) : nullptr;
    // Without a course there is no zone in which to read the new date, so nothing changes.
    if (!course)
        return current;
    return MoveRound(game, round, WithZone(DateTimeOffsetUtils::ChangeDate(current, newDate), course->ClubTimezone));
}

DateTime SetTimeForRound(GameEvent& game, EventRoundPtr const& round, TimeSpan newTime)
{
    auto const current = GetAdjustedTimeForRound(game, round);
    auto const course = round ? game.GetCourseById(round->CourseId()) : nullptr;
    if (!course)
        return current;
    return MoveRound(game, round, WithZone(DateTimeOffsetUtils::ChangeTime(current, newTime), course->ClubTimezone));
}

DateTime ChangeRoundStartTimeToNewZone(GameEvent& game, EventRoundPtr const& round, Timezone const& newTz)
{
    auto const current = GetAdjustedTimeForRound(game, round);
    if (!round)
        return current;
    // A round that begins now keeps its instant, and just the returned time is shown in the new
    // zone. Any other round moves: 9:00 at the old club becomes 9:00 at the new one.
    return BeginsNow(game, *round) ? ToZone(current, newTz) : MoveRound(game, round, WithZone(current, newTz));
}

void SetStartTimeIntervalForRound(GameEvent& game, EventRoundPtr const& round, int interval)
{
    if (!round || round->GenericConfig.StartTimeInterval == interval)
        return;
    round->GenericConfig.StartTimeInterval = interval;
    // The step is zero here, so the call serves to space the groups by the new interval.
    MoveRound(game, round, round->StartTime());
}

void RefreshStartTime(GameEvent& game)
{
    // A game without rounds keeps the start time it has.
    if (!game.Rounds.empty())
        game.SetStartTime(game.Rounds.front()->StartTime());
}

void RefreshStartTime(SuperGameEvent& game) { game.SetStartTime(GetFirstRoundStartTime(game)); }

DateTime GetStartTimeForNewGroup(GameEvent const& game, EventRoundPtr const& round)
{
    if (!round)
        return Device::Clock::Get().LocalNow();
    DateTime latest;
    for (auto const& group : game.GetGroups(round->Id()))
        latest = std::max(latest, group->StartTime());
    // No group has a time, so the new one starts with the round.
    if (latest.IsDefault())
        return GetAdjustedTimeForRound(game, round);
    // If the latest group starts at 8:20 and the interval is 600 seconds, the new one gets 8:30.
    return ToZone(latest + GetInterval(*round), ZoneOf(game.GetCourseById(round->CourseId())));
}

DateTime GetNextStartTimeForNewGame(Courses::Course const* course)
{
    auto const now = GetCurrentTimeInZone(course ? course->ClubTimezone : Timezone());
    // At 14:37 this takes off 7 minutes and gives 14:30.
    return now.AddMinutes(-(now.Minute() % 10));
}

bool IsRoundOpen(DateTime oldStartTime, Timezone const& clubTimezone)
{
    // Compares calendar days, not hours: a round at 18:00 is open from midnight of that day.
    return DaysUntil(oldStartTime, clubTimezone) <= 0;
}

bool IsRoundOpen(GameEvent const& game, EventRoundPtr const& round)
{
    auto const isOfRound = [&](auto const& score) { return score->RoundId == round->Id() && score->IsPlayed(); };
    // The null test must come first, since the lambda reads the round's id. A single played score
    // opens the round even if its start lies on a later day.
    return round
        && (IsRoundOpen(round->StartTime(), ZoneOf(game.GetCourseById(round->CourseId())))
            || std::ranges::any_of(game.PlayedHoles, isOfRound));
}

bool IsGameOpen(GameEvent const& game) { return !game.Rounds.empty() && IsRoundOpen(game, game.Rounds.front()); }

// The round must not be null here, unlike in IsRoundOpen.
int DaysUntil(GameEvent const& game, EventRoundPtr const& round)
{
    return DaysUntil(round->StartTime(), ZoneOf(game.GetCourseById(round->CourseId())));
}

int DaysUntil(GameEvent const& game) { return DaysUntil(game.StartTime(), GetTimeZoneForGame(game)); }

int DaysUntil(SuperGameEvent const& game)
{
    return DaysUntil(GetFirstRoundStartTime(game), GetTimeZoneForParent(game));
}

bool IsForgotten(EventRound const& round)
{
    // The later of the two limits counts. A round that started on the 1st and has an OpenUntil on
    // the 2nd is forgotten from the same hour of the 3rd.
    return !round.StartTime().IsDefault()
        && ServerTime::Time() > std::max(round.OpenUntil, round.StartTime() + TimeSpan::FromDays(2));
}

DateTime GetStartTimeLimitForGame(GameEvent const& game)
{
    auto const today = GetCurrentTimeInZone(GetTimeZoneForGame(game));
    auto const type = game.GetGameEventType();
    // Other types of game can be dated back to 1 January ten years ago.
    if (type != GameEventType::UserTournament && type != GameEventType::RedsVsBlue)
        return WithZone(DateTime(today.Year() - 10, 1, 1), TimezoneUtils::DeviceZone());
    return GetStartTimeLimit(GetAdjustedTimeForGame(game), today);
}

DateTime GetStartTimeLimitForSuperGame(SuperGameEvent const& game)
{
    auto const first = GetFirstRoundStartTime(game);
    // Without a first start there is no limit to derive, and the empty time is passed on.
    return first.IsDefault() ? first : GetStartTimeLimit(first, GetCurrentTimeInZone(GetTimeZoneForParent(game)));
}

}
