/*
 * Checks how rounds and groups get their start times, with clubs in different time zones and on
 * days when clocks change. Start times are held in UTC and converted to the club's zone for
 * display, so a test often compares both readings of one moment. The current time comes from the
 * fixture's clock, which tests set by hand before they call code that depends on it. Moving a
 * round moves its groups, and a time of day given without a date is placed on the right day at the
 * club.
 */
#include <doctest/doctest.h>

#include "Lark/Game/GameFixture.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"

using namespace Lark;
using namespace Lark::Game;

namespace {

// Helsinki is three hours ahead of UTC in June and two in December. Sydney is ten ahead in June,
// so its morning falls on the previous UTC day.
Timezone const Helsinki{"Europe/Helsinki", 200};
Timezone const Sydney{"Australia/Sydney", 1000};

// A game whose round starts on 6 June 2026 at 08:00 by the clock of a club in the given zone,
// which is 05:00 UTC for Helsinki.
struct Times : GameFixture {
    explicit Times(Timezone zone = Helsinki)
    {
        Game->SetCourse(Round, MakeCourse(13, zone));
        // Comes after the course, because setting a course can itself shift the start of the
        // round.
        Round->SetStartTime(TimezoneUtils::WithZone({2026, 6, 6, 8}, zone));
    }

    RoundGroupPtr AddGroupAt(DateTime time)
    {
        auto const group = AddGroup();
        group->SetStartTime(time);
        return group;
    }
};

// Cuts the text down to month, day, hour and minute, as in "06-06T10:30". It converts nothing, so
// a stored start shows its UTC hour and an adjusted one the club's.
std::string Clock(DateTime time) { return time.ToText().substr(5, 11); }

}

TEST_CASE("A round that is moved takes its groups along, on the club's clock")
{
    Times times;
    auto const start = times.Round->StartTime();
    // The later group is added first, so that the check of the front group below proves the
    // sorting.
    auto const second = times.AddGroupAt(start.AddMinutes(10));
    auto const first = times.AddGroupAt(start);
    auto const unset = times.AddGroupAt({});

    auto const moved = GameTimeUtils::SetTimeForRound(*times.Game, times.Round, TimeSpan(10, 30, 0));
    CHECK(Clock(moved) == "06-06T10:30");
    CHECK(Clock(GameTimeUtils::GetAdjustedTimeForGroup(*times.Game, first)) == "06-06T10:30");
    CHECK(Clock(GameTimeUtils::GetAdjustedTimeForGroup(*times.Game, second)) == "06-06T10:40");
    // A group without a time is put one interval behind the last one, here ten minutes after
    // 10:40.
    CHECK(Clock(GameTimeUtils::GetAdjustedTimeForGroup(*times.Game, unset)) == "06-06T10:50");
    CHECK(times.Game->Groups.front() == first);
    CHECK(times.Game->StartTime() == times.Round->StartTime());

    GameTimeUtils::SetDateForRound(*times.Game, times.Round, DateTime(2026, 12, 24)); // Winter time there.
    CHECK(Clock(GameTimeUtils::GetAdjustedTimeForRound(*times.Game, times.Round)) == "12-24T10:30");
    // The club's clock still says 10:30, but in winter that is 08:30 UTC, where it was 07:30 in
    // June. Moving the date by whole days of 24 hours would miss this hour.
    CHECK(Clock(first->StartTime()) == "12-24T08:30");
}

TEST_CASE("A new course keeps the time of the club's clock")
{
    Times times;
    times.Game->SetCourse(times.Round, GameFixture::MakeCourse(14, {"America/New_York", -500}));
    CHECK(Clock(GameTimeUtils::GetAdjustedTimeForRound(*times.Game, times.Round)) == "06-06T08:00");
    // 08:00 in New York in June is 12:00 UTC. The moment moves so that the hour on the club's
    // clock can stay.
    CHECK(times.Round->StartTime().Hour() == 12);
}

TEST_CASE("A new round that begins now does so on a course abroad, too")
{
    Times times;
    // Nine minutes after the start, the round still counts as beginning now. The moment 05:00 UTC
    // is then kept, which is 01:00 in New York, and not the hour of the clock as in the case
    // above.
    times.GameFixture::Clock->Now = times.Round->StartTime().AddMinutes(9);
    times.Game->SetCourse(times.Round, GameFixture::MakeCourse(14, {"America/New_York", -500}));
    CHECK(Clock(GameTimeUtils::GetAdjustedTimeForRound(*times.Game, times.Round)) == "06-06T01:00");
}

TEST_CASE("Groups follow each other in the round's interval, from the earliest start")
{
    Times times;
    auto const start = times.Round->StartTime();
    for (int const minutes : {0, 30, -10})
        times.AddGroupAt(start.AddMinutes(minutes));
    // An interval of 0 would put the groups on top of each other, so steps of ten minutes are used
    // instead.
    times.Round->GenericConfig.StartTimeInterval = 0;
    GameTimeUtils::RecalculateStartTimesForGroups(*times.Game, times.Round);
    // The earliest group, at -10, sets the beginning and the others close up behind it: -10, 0 and
    // 10. The one at 30 moves forward to 10.
    for (size_t i = 0; i < 3; ++i)
        CHECK(times.Game->Groups[i]->StartTime() == start.AddMinutes(10 * double(i) - 10));

    times.Round->SetStartTime({}); // As a round that another program has made may be.
    GameTimeUtils::RecalculateStartTimesForGroups(*times.Game, times.Round);
    // The times hold without a start of the round, as they are counted from the earliest group.
    CHECK(times.Game->Groups.back()->StartTime() == start.AddMinutes(10));
}

TEST_CASE("Tee times after midnight are on the next day")
{
    Times times;
    // 08:00 plus 15:50 is 23:50, so the first group starts before midnight and the next ones after
    // it.
    times.Round->SetStartTime(times.Round->StartTime() + TimeSpan(15, 50, 0));
    for (auto const* time : {"06-06T23:50", "06-07T00:00", "06-07T00:10"}) {
        auto const start = GameTimeUtils::GetStartTimeForNewGroup(*times.Game, times.Round);
        CHECK(Clock(start) == time);
        times.AddGroupAt(start);
    }
    auto const& last = times.Game->Groups.back();
    for (auto const& [time, shown] : {std::pair(TimeSpan(23, 55, 0), "06-06T23:55"),
             {TimeSpan(0, 20, 0), "06-07T00:20"}, {TimeSpan(12, 0, 0), "06-06T12:00"}}) {
        // Only a time of day is passed, so the day has to be worked out. 00:20 belongs to the
        // night after the late start, while 12:00 stays on the round's own day although it is
        // before that start.
        GameTimeUtils::SetStartTimeForGroup(*times.Game, last, time);
        CHECK(Clock(GameTimeUtils::GetAdjustedTimeForGroup(*times.Game, last)) == shown);
    }
}

TEST_CASE("A new round starts now by the club's clock, and can be moved, on the days when clocks change too")
{
    // Now and AtNoon are in UTC, Start is by the club's clock. AtNoon is the stored start once the
    // round is moved to 12:00 at the club.
    struct Case {
        char const* Zone;
        DateTime Now;
        char const* Start;
        char const* AtNoon;
    };
    for (Case const& test : {
             // Summer time began that night, so 07:05 UTC is 09:05 at the club and is cut to
             // 09:00. Noon is 10:00 UTC, against 11:00 UTC in the October case.
             Case{"Europe/Stockholm", {2027, 3, 28, 7, 5}, "03-28T09:00", "03-28T10:00"},
             Case{"Europe/Stockholm", {2027, 10, 31, 8, 5}, "10-31T09:00", "10-31T11:00"},
             Case{"Australia/Melbourne", {2026, 12, 31, 21, 9}, "01-01T08:00", "01-01T01:00"},
             Case{"America/Los_Angeles", {2027, 1, 1, 0, 15}, "12-31T16:10", "12-31T20:00"},
             Case{"America/Los_Angeles", {2027, 3, 14, 16}, "03-14T09:00", "03-14T19:00"},
         }) {
        CAPTURE(test.Start);
        // The offset is given as 0 for these zones, so the expected hours can only come from the
        // zone's name.
        Times times(Timezone{test.Zone, 0});
        times.GameFixture::Clock->Now = test.Now;
        Courses::Course course;
        course.ClubTimezone.Name = test.Zone;
        times.Round->SetStartTime(GameTimeUtils::GetNextStartTimeForNewGame(&course));
        CHECK(Clock(GameTimeUtils::GetAdjustedTimeForRound(*times.Game, times.Round)) == test.Start);
        CHECK(GameTimeUtils::IsRoundOpen(*times.Game, times.Round));

        GameTimeUtils::SetTimeForRound(*times.Game, times.Round, TimeSpan(12, 0, 0));
        CHECK(Clock(times.Round->StartTime()) == test.AtNoon);
        GameTimeUtils::SetDateForRound(*times.Game, times.Round, DateTime(2028, 7, 1));
        // Noon at the club survives the move to another year and season. The round is no longer
        // open, as its day lies ahead.
        CHECK(Clock(GameTimeUtils::GetAdjustedTimeForRound(*times.Game, times.Round)) == "07-01T12:00");
        CHECK_FALSE(GameTimeUtils::IsRoundOpen(*times.Game, times.Round));
    }
}

TEST_CASE("A group's tee time is on the club's day, also where it is tomorrow already")
{
    Times times(Sydney);
    auto const group = times.AddGroupAt(times.Round->StartTime());
    GameTimeUtils::SetStartTimeForGroup(*times.Game, group, TimeSpan(8, 20, 0));
    // The round starts at 22:00 UTC on 5 June. Taking the day from UTC would put the group a full
    // day away instead of 20 minutes later.
    CHECK(group->StartTime() - times.Round->StartTime() == TimeSpan(0, 20, 0));
}

TEST_CASE("A round is open from the beginning of its day at the club")
{
    Times times(Sydney);
    auto const isOpenAt = [&](DateTime now) {
        times.GameFixture::Clock->Now = now;
        return GameTimeUtils::IsGameOpen(*times.Game);
    };
    // Midnight in Sydney on 6 June is 14:00 UTC on 5 June, so one minute earlier it is still the
    // day before. The round then stays open, even months later.
    CHECK_FALSE(isOpenAt(DateTime(2026, 6, 5, 13, 59)));
    CHECK(isOpenAt(DateTime(2026, 6, 5, 14, 0)));
    CHECK(isOpenAt(DateTime(2027, 1, 1)));
}

TEST_CASE("The days until a round are the club's, on the night before its clock changes too")
{
    Times times(Timezone{"Europe/Stockholm", 0});
    times.Round->SetStartTime(DateTime(2027, 3, 28, 7));
    // At 22:30 UTC it is 23:30 at the club, the day before the round. With the summer offset of
    // the round's own day it would already be 00:30 and the answer 0.
    for (auto const& [now, days] : {std::pair(DateTime(2027, 3, 27, 22, 30), 1), {DateTime(2027, 3, 27, 23, 30), 0}}) {
        times.GameFixture::Clock->Now = now;
        CHECK(GameTimeUtils::DaysUntil(*times.Game, times.Round) == days);
    }
}

TEST_CASE("New games begin at the last full ten minutes")
{
    GameFixture fixture;
    fixture.Clock->Now = DateTime(2026, 5, 1, 14, 37, 20);
    // Only the minutes are cut, from 37 to 30, and the 20 seconds remain. Without a course the
    // time is not converted to a club's zone.
    CHECK(GameTimeUtils::GetNextStartTimeForNewGame(nullptr) == DateTime(2026, 5, 1, 14, 30, 20));
}

TEST_CASE("Tournaments can be moved to yesterday, single games ten years back")
{
    GameFixture fixture;
    CHECK(GameTimeUtils::GetStartTimeLimitForGame(*fixture.Game) == DateTime(2016, 1, 1));
    fixture.Game->TournamentType = "user";
    CHECK(GameTimeUtils::GetStartTimeLimitForGame(*fixture.Game) == DateTime(2026, 4, 30));
    fixture.Game->SetStartTime(DateTime(2026, 4, 28, 9));
    // The tournament already starts before yesterday, so the limit becomes the day before that
    // start instead of 30 April.
    CHECK(GameTimeUtils::GetStartTimeLimitForGame(*fixture.Game) == DateTime(2026, 4, 27));
}
