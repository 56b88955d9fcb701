/*
 * Tests how rounds and groups get, keep and change their times in the time zone of the club. Times
 * extends GameFixture with a course in a chosen zone and a round at eight in the morning there.
 * The cases compare what the club's clock shows, through the GetAdjustedTime functions, or the
 * stored start times themselves.
 */
#include <doctest/doctest.h>

#include "Lark/Game/GameFixture.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"

using namespace Lark;
using namespace Lark::Game;

namespace {

// The number is the fixed offset, written as hours and minutes: 200 is two hours. In summer the
// named zone is three hours ahead instead.
Timezone const Helsinki{"Europe/Helsinki", 200};
Timezone const Sydney{"Australia/Sydney", 1000};

struct Times : GameFixture {
    explicit Times(Timezone zone = Helsinki)
    {
        Game->SetCourse(Round, MakeCourse(13, zone));
        // The offset is that of the day of play, so the round starts at eight by the club's clock:
        // in Helsinki at 05:00 universal time.
        Round->SetStartTime(DateTime(2026, 6, 6, 8, 0, 0, GameTimeUtils::GetOffsetForZone(DateTime(2026, 6, 6), zone)));
    }

    RoundGroupPtr AddGroupAt(DateTime time)
    {
        auto const group = AddGroup();
        group->SetStartTime(time);
        return group;
    }
};

// Cuts out month, day, hour and minute: "2026-06-06T10:30:00" gives "06-06T10:30".
std::string Clock(DateTime time) { return time.ToText().substr(5, 11); }

}

TEST_CASE("A round that is moved takes its groups along, on the club's clock")
{
    Times times;
    auto const start = times.Round->StartTime();
    // The later group is added first, so the check of Groups.front() shows that the list gets
    // sorted.
    auto const second = times.AddGroupAt(start.AddMinutes(10));
    auto const first = times.AddGroupAt(start);
    auto const unset = times.AddGroupAt({});

    auto const moved = GameTimeUtils::SetTimeForRound(*times.Game, times.Round, TimeSpan(10, 30, 0));
    CHECK(Clock(moved) == "06-06T10:30");
    CHECK(Clock(GameTimeUtils::GetAdjustedTimeForGroup(*times.Game, first)) == "06-06T10:30");
    CHECK(Clock(GameTimeUtils::GetAdjustedTimeForGroup(*times.Game, second)) == "06-06T10:40");
    // A group without a time follows ten minutes after the last one, which is at 10:40.
    CHECK(Clock(GameTimeUtils::GetAdjustedTimeForGroup(*times.Game, unset)) == "06-06T10:50");
    CHECK(times.Game->Groups.front() == first);
    CHECK(times.Game->StartTime() == times.Round->StartTime());

    GameTimeUtils::SetDateForRound(*times.Game, times.Round, DateTime(2026, 12, 24)); // Winter time there.
    CHECK(Clock(GameTimeUtils::GetAdjustedTimeForRound(*times.Game, times.Round)) == "12-24T10:30");
    // The stored time is universal: Helsinki is two hours ahead in December, so 10:30 there is
    // 08:30.
    CHECK(Clock(first->StartTime()) == "12-24T08:30");
}

TEST_CASE("A new course keeps the time of the club's clock")
{
    Times times;
    times.Game->SetCourse(times.Round, GameFixture::MakeCourse(14, {"America/New_York", -500}));
    CHECK(Clock(GameTimeUtils::GetAdjustedTimeForRound(*times.Game, times.Round)) == "06-06T08:00");
    // Eight in New York is 12 in universal time, because summer time puts it four hours behind.
    // The fixed offset of five hours would give 13.
    CHECK(times.Round->StartTime().Hour() == 12);
}

TEST_CASE("Groups follow each other in the round's interval, from the earliest start")
{
    Times times;
    auto const start = times.Round->StartTime();
    for (int const minutes : {0, 30, -10})
        times.AddGroupAt(start.AddMinutes(minutes));
    times.Round->GenericConfig.StartTimeInterval = 0;
    GameTimeUtils::RecalculateStartTimesForGroups(*times.Game, times.Round);
    // An interval of 0 counts as ten minutes. The starts 0, 30 and -10 become -10, 0 and 10,
    // counted from the earliest.
    for (size_t i = 0; i < 3; ++i)
        CHECK(times.Game->Groups[i]->StartTime() == start.AddMinutes(10 * double(i) - 10));

    times.Round->SetStartTime({}); // As a round that another program has made may be.
    GameTimeUtils::RecalculateStartTimesForGroups(*times.Game, times.Round);
    // Without a start of the round, the groups' own earliest start is the base, so nothing moves.
    CHECK(times.Game->Groups.back()->StartTime() == start.AddMinutes(10));
    times.Round->SetStartTime(start);

    // 8:00 and 15:55 hours make 23:55. Ten minutes later it is 00:05, but the date stays that of
    // the round.
    times.Game->Groups.back()->SetStartTime(start.AddMinutes(15 * 60 + 55));
    CHECK(Clock(GameTimeUtils::GetStartTimeForNewGroup(*times.Game, times.Round)) == "06-06T00:05");
}

TEST_CASE("A group's tee time is on the club's day, also where it is tomorrow already")
{
    // Eight in Sydney on June 6 is 22:00 on June 5 in universal time. A day taken from that would
    // put the group a day too early.
    Times times(Sydney);
    auto const group = times.AddGroupAt(times.Round->StartTime());
    GameTimeUtils::SetStartTimeForGroup(*times.Game, group, TimeSpan(8, 20, 0));
    CHECK(group->StartTime() - times.Round->StartTime() == TimeSpan(0, 20, 0));
}

TEST_CASE("A round is open from the beginning of its day at the club")
{
    Times times(Sydney);
    auto const isOpenAt = [&](DateTime now) {
        times.GameFixture::Clock->Now = now;
        return GameTimeUtils::IsGameOpen(*times.Game);
    };
    // June 6 begins in Sydney at 14:00 universal time on June 5, ten hours ahead.
    CHECK_FALSE(isOpenAt(DateTime(2026, 6, 5, 13, 59)));
    CHECK(isOpenAt(DateTime(2026, 6, 5, 14, 0)));
    CHECK(isOpenAt(DateTime(2027, 1, 1)));
}

TEST_CASE("New games begin at the last full ten minutes, zones without a name at their fixed offset")
{
    GameFixture fixture;
    fixture.Clock->Now = DateTime(2026, 5, 1, 14, 37, 20);
    // Only the minutes are rounded down, from 37 to 30; the 20 seconds stay.
    CHECK(GameTimeUtils::GetNextStartTimeForNewGame(nullptr) == DateTime(2026, 5, 1, 14, 30, 20));
    CHECK(GameTimeUtils::GetOffsetForZone(fixture.Clock->Now, {"Nowhere/Land", -330}) == -TimeSpan(3, 30, 0));
    CHECK(GameTimeUtils::GetOffsetForZone(fixture.Clock->Now, {"", 200}) == TimeSpan());
}

TEST_CASE("Tournaments can be moved to yesterday, single games ten years back")
{
    GameFixture fixture;
    // The limit is the first day of the year, ten years before 2026.
    CHECK(GameTimeUtils::GetStartTimeLimitForGame(*fixture.Game) == DateTime(2016, 1, 1));
    fixture.Game->TournamentType = "user";
    CHECK(GameTimeUtils::GetStartTimeLimitForGame(*fixture.Game) == DateTime(2026, 4, 30));
    // The start is now before yesterday, so the limit goes to one day before that start, at the
    // same time of day.
    fixture.Game->SetStartTime(DateTime(2026, 4, 28, 9));
    CHECK(GameTimeUtils::GetStartTimeLimitForGame(*fixture.Game) == DateTime(2026, 4, 27, 9));
}
