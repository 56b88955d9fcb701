#include "Lark/Game/Model/Operations/GameTimeUtils.h"

#include <algorithm>

#include "Device/Clock.h"
#include "Lark/Base/TimeService.h"

namespace Lark::Game::GameTimeUtils {

namespace {

// The first moment of the calendar day that the time shows, by the clock of this device.
DateTime DateInstant(DateTime time)
{
    if (time.IsDefault())
        return time;
    Timezone const device{Device::Clock::Get().TimeZone()};
    DateTime const midnight(time.Year(), time.Month(), time.Day());
    auto const nearby = midnight.WithOffset(GetOffsetForZone(midnight, device));
    return midnight.WithOffset(GetOffsetForZone(nearby, device));
}

// Times that are not set stay so.
DateTime Show(DateTime time, TimeSpan offset) { return time.IsDefault() ? time : time.ToOffset(offset); }

TimeSpan GetOffsetForDay(DateTime time, Timezone const& timezone)
{
    return GetOffsetForZone(DateInstant(time), timezone);
}

bool IsOnOrBefore(DateTime left, DateTime right) // By the dates that they show.
{
    auto const date = [](DateTime time) { return DateTime(time.Year(), time.Month(), time.Day()); };
    return date(left) <= date(right);
}

TimeSpan GetInterval(EventRound const& round)
{
    int const interval = round.GenericConfig.StartTimeInterval;
    return TimeSpan::FromSeconds(interval < 1 ? DefaultTeeTimeInterval : interval);
}

std::vector<RoundGroupPtr> SortByStartTime(std::vector<RoundGroupPtr> groups)
{
    std::ranges::stable_sort(groups, [](RoundGroupPtr const& left, RoundGroupPtr const& right) {
        auto const a = left->StartTime();
        auto const b = right->StartTime();
        return a.IsDefault() || b.IsDefault() ? !a.IsDefault() && b.IsDefault() : a < b;
    });
    return groups;
}

DateTime MoveRound(GameEvent& game, EventRoundPtr const& round, DateTime newStartTime)
{
    auto const oldStartTime = round->StartTime();
    round->SetStartTime(newStartTime);
    if (!oldStartTime.IsDefault()) {
        auto const step = round->StartTime() - oldStartTime;
        for (auto const& group : game.GetGroups(round->Id())) {
            if (!group->StartTime().IsDefault())
                group->SetStartTime(group->StartTime() + step);
        }
    }
    RecalculateStartTimesForGroups(game, round);
    game.ResolveRoundOrder();
    RefreshStartTime(game);
    return GetAdjustedTimeForRound(game, round);
}

DateTime Yesterday() { return DateInstant(Device::Clock::Get().UtcNow()).AddDays(-1); }

}

TimeSpan GetOffsetForZone(DateTime date, Timezone const& timezone)
{
    return TimezoneUtils::GetOffsetForZone(date, timezone);
}

DateTime ChangeTime(DateTime curDto, TimeSpan newTime, std::optional<TimeSpan> optionalOffset)
{
    return DateTimeOffsetUtils::ChangeTime(curDto, newTime, optionalOffset);
}

DateTime ChangeDate(DateTime curDto, DateTime newDate, std::optional<TimeSpan> offset)
{
    return DateTimeOffsetUtils::ChangeDate(curDto, newDate, offset);
}

DateTime GetCurrentTimeInZone(Timezone const& timezone) { return TimezoneUtils::GetCurrentTimeInZone(timezone); }

Timezone GetTimeZoneForGame(GameEvent const& game)
{
    auto const course = game.Rounds.empty() ? nullptr : game.GetCourseById(game.Rounds.front()->CourseId());
    return course ? course->ClubTimezone : Timezone();
}

Timezone GetTimeZoneForParent(SuperGameEvent const& game)
{
    auto const child =
        std::ranges::find_if(game.Children, [](RelatedGame const& child) { return !child.Rounds.empty(); });
    return child == game.Children.end() ? Timezone() : child->Rounds.front().Course.ClubTimezone;
}

TimeSpan GetOffsetForRound(GameEvent const& game, EventRoundPtr const& round)
{
    auto const course = round ? game.GetCourseById(round->CourseId()) : nullptr;
    return course ? GetOffsetForDay(round->StartTime(), course->ClubTimezone) : TimeSpan();
}

DateTime GetAdjustedTimeForRound(GameEvent const& game, EventRoundPtr const& round)
{
    if (!round)
        return Device::Clock::Get().LocalNow();
    return Show(round->StartTime(), GetOffsetForRound(game, round));
}

DateTime GetAdjustedTimeForRound(DateTime startTime, Timezone const& clubTimezone)
{
    return Show(startTime, GetOffsetForDay(startTime, clubTimezone));
}

DateTime GetAdjustedTimeForRound(RelatedRound const& round)
{
    return GetAdjustedTimeForRound(round.StartTime, round.Course.ClubTimezone);
}

DateTime GetAdjustedTimeForGroup(GameEvent const& game, RoundGroupPtr const& group)
{
    if (!group)
        return {};
    auto const course = game.GetCourseByRoundId(group->RoundId());
    if (!course || group->StartTime().IsDefault())
        return group->StartTime();
    return GetAdjustedTimeForRound(group->StartTime(), course->ClubTimezone);
}

DateTime GetAdjustedTimeForGame(GameEvent const& game)
{
    return Show(game.StartTime(), GetOffsetForZone(game.StartTime(), GetTimeZoneForGame(game)));
}

DateTime GetAdjustedTimeForSuperGame(SuperGameEvent const& game)
{
    return Show(game.StartTime(), GetOffsetForZone(game.StartTime(), GetTimeZoneForParent(game)));
}

DateTime GetAdjustedTimeForRelatedGame(RelatedGame const& game)
{
    if (game.Rounds.empty())
        return {};
    auto const& round = game.Rounds.front();
    return Show(round.StartTime, GetOffsetForZone(round.StartTime, round.Course.ClubTimezone));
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
    if (!course || group->StartTime().IsDefault())
        return;
    auto const current = GetAdjustedTimeForGroup(game, group);
    group->SetStartTime(ChangeTime(current, teeTime));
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
    if (!first.IsDefault() && (time.IsDefault() || first < time))
        time = first;
    if (time.IsDefault())
        return;
    for (auto const& group : groups) {
        group->SetStartTime(time);
        time += GetInterval(*round);
    }

    auto& all = game.Groups.WithRemoved();
    auto const others =
        std::ranges::stable_partition(all, [&](RoundGroupPtr const& group) { return group->RoundId() == round->Id(); });
    std::ranges::stable_sort(all.begin(), others.begin(), {}, &RoundGroup::StartTime);
}

DateTime SetDateForRound(GameEvent& game, EventRoundPtr const& round, DateTime newDate)
{
    auto const current = GetAdjustedTimeForRound(game, round);
    auto const course = round ? game.GetCourseById(round->CourseId()) : nullptr;
    if (!course)
        return current;
    return MoveRound(game, round, ChangeDate(current, newDate, GetOffsetForDay(newDate, course->ClubTimezone)));
}

DateTime SetTimeForRound(GameEvent& game, EventRoundPtr const& round, TimeSpan newTime)
{
    auto const current = GetAdjustedTimeForRound(game, round);
    auto const course = round ? game.GetCourseById(round->CourseId()) : nullptr;
    if (!course)
        return current;
    return MoveRound(game, round, ChangeTime(current, newTime, GetOffsetForDay(current, course->ClubTimezone)));
}

DateTime ChangeRoundStartTimeToNewZone(GameEvent& game, EventRoundPtr const& round, Timezone const& newTz)
{
    auto const current = GetAdjustedTimeForRound(game, round);
    if (!round)
        return current;
    return MoveRound(game, round, current.WithOffset(GetOffsetForZone(current, newTz)));
}

void SetStartTimeIntervalForRound(GameEvent& game, EventRoundPtr const& round, int interval)
{
    if (!round || round->GenericConfig.StartTimeInterval == interval)
        return;
    round->GenericConfig.StartTimeInterval = interval;
    MoveRound(game, round, round->StartTime());
}

void RefreshStartTime(GameEvent& game)
{
    if (!game.Rounds.empty())
        game.SetStartTime(game.Rounds.front()->StartTime());
}

void RefreshStartTime(SuperGameEvent& game) { game.SetStartTime(GetFirstRoundStartTime(game)); }

DateTime GetStartTimeForNewGroup(GameEvent const& game, EventRoundPtr const& round)
{
    if (!round)
        return Device::Clock::Get().LocalNow();
    auto const roundStart = GetAdjustedTimeForRound(game, round);
    auto time = roundStart;
    RoundGroupPtr latest;
    for (auto const& group : game.GetGroups(round->Id())) {
        if (!group->StartTime().IsDefault() && (!latest || group->StartTime() > latest->StartTime()))
            latest = group;
    }
    if (latest)
        time = GetAdjustedTimeForGroup(game, latest) + GetInterval(*round);
    return ChangeTime(roundStart, time.TimeOfDay());
}

DateTime GetNextStartTimeForNewGame(Courses::Course const* course)
{
    auto const now = GetCurrentTimeInZone(course ? course->ClubTimezone : Timezone());
    return now.AddMinutes(-(now.Minute() % 10));
}

bool IsRoundOpen(DateTime oldStartTime, Timezone const& clubTimezone)
{
    auto const offset = GetOffsetForDay(oldStartTime, clubTimezone);
    return IsOnOrBefore(Show(oldStartTime, offset), Device::Clock::Get().UtcNow().ToOffset(offset));
}

bool IsRoundOpen(GameEvent const& game, EventRoundPtr const& round)
{
    if (!round)
        return false;
    auto const now = Device::Clock::Get().UtcNow().ToOffset(GetOffsetForRound(game, round));
    return IsOnOrBefore(GetAdjustedTimeForRound(game, round), now);
}

bool IsGameOpen(GameEvent const& game) { return !game.Rounds.empty() && IsRoundOpen(game, game.Rounds.front()); }

DateTime GetStartTimeLimitForGame(GameEvent const& game)
{
    auto const now = Device::Clock::Get().UtcNow();
    auto const type = game.GetGameEventType();
    if (type != GameEventType::UserTournament && type != GameEventType::RedsVsBlue)
        return DateInstant(DateTime(now.Year() - 10, 1, 1));
    auto const start = GetAdjustedTimeForGame(game);
    return IsOnOrBefore(start, now) ? start.AddDays(-1) : Yesterday();
}

DateTime GetStartTimeLimitForSuperGame(SuperGameEvent const& game)
{
    auto const first = GetFirstRoundStartTime(game);
    if (!IsOnOrBefore(first, Device::Clock::Get().UtcNow()))
        return Yesterday();
    return first.IsDefault() ? first : first.AddDays(-1);
}

}
