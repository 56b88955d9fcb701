#include <algorithm>
#include <chrono>
#include <sstream>

#include <fmt/format.h>

#include "Backend/Games/Games.h"
#include "Backend/Statistics/Tally.h"
#include "Backend/Time.h"
#include "Backend/Users/UserRights.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

using Rounds = Tally::Rounds;

constexpr size_t LastRounds = 10;
constexpr int ListedMonths = 12;

std::chrono::year_month MonthOf(int64_t time)
{
    using namespace std::chrono;
    year_month_day const date(floor<days>(sys_seconds(seconds(time))));
    return date.year() / date.month();
}

int YearOf(PlayedRound const& round) { return int(MonthOf(round.StartTime).year()); }

// The first run of rounds that pass the test. Rounds are in order, so those of one year or month stand together.
Rounds Those(Rounds rounds, auto const& test)
{
    auto const first = std::ranges::find_if(rounds, test);
    return {first, std::find_if_not(first, rounds.end(), test)};
}

Rounds OfYear(Rounds rounds, int year)
{
    return Those(rounds, [&](PlayedRound const& round) { return YearOf(round) == year; });
}

void Add(
    JsonArray& list, JsonObject record, char const* type, std::string const& group = {}, std::string const& path = {})
{
    record["Type"] = type;
    if (!group.empty())
        record["Group"] = group;
    if (!path.empty())
        record["Path"] = path;
    list.push_back(std::move(record));
}

// Clients take the first record of a type, so these come before those of single holes.
JsonArray ShowOverview(Rounds rounds)
{
    JsonArray list;
    Add(list, Tally::OfRounds(rounds), "all");
    Add(list, Tally::OfRounds(rounds.first(std::min(rounds.size(), LastRounds))), "last", std::to_string(LastRounds));
    for (Rounds rest = rounds; !rest.empty();) {
        Rounds const season = OfYear(rest, YearOf(rest.front()));
        Add(list, Tally::OfRounds(season), "season", std::to_string(YearOf(rest.front())));
        rest = rest.subspan(season.size());
    }
    return list;
}

// "course_id:123 take:20 hole_count:9 date_min:2023-01-01 date_max:2024-01-01". The last day doesn't count.
RoundFilter ReadFilter(std::string text)
{
    RoundFilter filter;
    std::ranges::replace(text, '+', ' ');
    std::istringstream parts(text);
    for (std::string part; parts >> part;) {
        std::string const name = part.substr(0, part.find(':'));
        std::string const value = part.substr(std::min(name.size() + 1, part.size()));
        auto const number = name.starts_with("date_") ? FromIso(value + "T00:00:00+00:00") : ToNumber(value);
        if (number && name == "course_id")
            filter.CourseId = *number;
        else if (number > 0 && name == "take")
            filter.Most = *number;
        else if ((number == 9 || number == 18) && name == "hole_count")
            filter.HoleCount = int(*number);
        else if (number && name == "date_min")
            filter.From = *number;
        else if (number && name == "date_max")
            filter.Before = *number;
        else
            throw Refusal::BadInput("Wrong filter: " + part);
    }
    return filter;
}

Answer GetUserStats(Request& request)
{
    return ShowOverview(
        ReadFinishedRounds(request.Db, GolferWithOpenProfile(request), ReadFilter(request.QueryText("all"))));
}

// Also of a round that is still being played.
Answer GetRoundStats(Request& request)
{
    int64_t const roundId = request.Id("round");
    ReadGameOfRound(request, roundId, GameRight::See);
    JsonArray list;
    Add(list, Tally::OfRounds(ReadPermittedRound(request.Db, request.Golfer("user"), roundId)), "all");
    return list;
}

Answer GetCourseStats(Request& request)
{
    auto const rounds =
        ReadFinishedRounds(request.Db, GolferWithOpenProfile(request), {.CourseId = request.Id("course")});
    int const year = int(MonthOf(UnixNow()).year());
    JsonArray list = ShowOverview(rounds);
    auto const addHoles = [&](Rounds played, char const* type, std::string const& group) {
        for (int hole = 1; hole <= 18; ++hole) {
            if (JsonObject record = Tally::OfHole(played, hole); Integer(record, "RoundsPlayed") > 0)
                Add(list, std::move(record), type, group, fmt::format("hole/{}", hole));
        }
    };
    addHoles(rounds, "all", "");
    addHoles(OfYear(rounds, year), "season", std::to_string(year));
    return list;
}

// This month first. Months without a round are there too.
Answer GetMonthlyStats(Request& request)
{
    int64_t const now = UnixNow();
    auto const rounds =
        ReadFinishedRounds(request.Db, GolferWithOpenProfile(request), {.From = now - ListedMonths * 31 * 86400});
    JsonArray list;
    for (int back = 0; back < ListedMonths; ++back) {
        auto const month = MonthOf(now) - std::chrono::months(back);
        Rounds const played =
            Those(rounds, [&](PlayedRound const& round) { return MonthOf(round.StartTime) == month; });
        Add(list, Tally::OfRounds(played), "month", fmt::format("{:02}", unsigned(month.month())));
    }
    return list;
}

void AddCalls(Api& api)
{
    api.Add("GET", "2/user/{user}/stats", Access::SignedIn, GetUserStats);
    api.Add("GET", "3/user/{user}/stats", Access::SignedIn, GetUserStats);
    api.Add("GET", "2/user/{user}/stats/monthly", Access::SignedIn, GetMonthlyStats);
    api.Add("GET", "2/user/{user}/round/{round}/stats", Access::SignedIn, GetRoundStats);
    api.Add("GET", "2/user/{user}/course/{course}/stats", Access::SignedIn, GetCourseStats);
}

}

extern Feature const GolfStatistics{"Statistics", "", AddCalls, nullptr};

}
