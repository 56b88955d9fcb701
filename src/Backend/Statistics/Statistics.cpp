/*
 * Answers with lists of statistics records for a golfer: over all rounds, one round, one course or
 * the last months. Each handler checks who may look, reads the rounds, cuts them into spans of a
 * period and lets Tally add up each span. Add then labels the record with its type, group and
 * path. The rounds must come newest first, as the last ten, the seasons and the months are all cut
 * from that order.
 */
#include <algorithm>
#include <sstream>

#include <fmt/format.h>

#include "Backend/Courses/Courses.h"
#include "Backend/Games/Games.h"
#include "Backend/Statistics/Tally.h"
#include "Backend/Time.h"
#include "Backend/Users/UserRights.h"
#include "Backend/World.h"
#include "Core/DateTime.h"

namespace Lark::Backend {

namespace {

using Rounds = Tally::Rounds;

constexpr size_t LastRounds = 10;
constexpr int ListedMonths = 12;

std::string YearOf(std::string const& clubTime) { return clubTime.substr(0, 4); }

// Those of a year or month: "2027" or "2027-01". Rounds are in order, so they stand together.
Rounds OfPeriod(Rounds rounds, std::string const& period)
{
    // Compares beginnings of texts, so "2027-01" takes "2027-01-31T09:00:00" and "2027" takes the
    // whole year.
    auto const isInside = [&](PlayedRound const& round) { return round.ClubTime.starts_with(period); };
    auto const first = std::ranges::find_if(rounds, isInside);
    // Ends at the first round outside the period; later matches would be missed if the rounds
    // weren't in order. Without a match both ends are rounds.end(), which gives an empty span.
    return {first, std::find_if_not(first, rounds.end(), isInside)};
}

// An empty group or path leaves its member out of the record altogether.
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
    // The newest stand first, so the first ten are the last played. With fewer rounds the limit is
    // their number, as first() mustn't reach beyond the span.
    Add(list, Tally::OfRounds(rounds.first(std::min(rounds.size(), LastRounds))), "last", std::to_string(LastRounds));
    // Each pass takes the year of the newest round left and cuts that year's rounds off. Rounds of
    // 2027, 2027 and 2026 give "2027" with two, then "2026" with one. The front round always
    // matches its own year, so every pass removes something and the loop ends. Years without
    // rounds get no record.
    for (Rounds rest = rounds; !rest.empty();) {
        std::string const year = YearOf(rest.front().ClubTime);
        Rounds const season = OfPeriod(rest, year);
        Add(list, Tally::OfRounds(season), "season", year);
        rest = rest.subspan(season.size());
    }
    return list;
}

// "course_id:123 take:20 hole_count:9 date_min:2023-01-01 date_max:2024-01-01 without:private". The last day doesn't
// count.
RoundFilter ReadFilter(std::string text)
{
    RoundFilter filter{.Without = Figures::FromStatistics};
    // A query may carry its spaces as '+'.
    std::ranges::replace(text, '+', ' ');
    std::istringstream parts(text);
    for (std::string part; parts >> part;) {
        std::string const name = part.substr(0, part.find(':'));
        // For "take:20" this is "20". A part without a colon, such as "take", has its start held
        // at 4, the end of the text, and gives an empty value; substr would throw for 5.
        std::string const value = part.substr(std::min(name.size() + 1, part.size()));
        // Days are read as midnight UTC and cut back to their first ten characters below, so what
        // reaches the filter is a real date in one spelling. An empty optional fails each test
        // below, and the part is refused.
        auto const number = name.starts_with("date_") ? FromIso(value + "T00:00:00+00:00") : ToNumber(value);
        if (part == "without:private")
            filter.Without = Figures::FromDuels;
        else if (number && name == "course_id")
            filter.CourseId = *number;
        else if (number > 0 && name == "take")
            filter.Most = *number;
        else if ((number == 9 || number == 18) && name == "hole_count")
            filter.HoleCount = int(*number);
        else if (number && name == "date_min")
            filter.FirstDay = ToIso(*number).substr(0, 10);
        else if (number && name == "date_max")
            filter.EndDay = ToIso(*number).substr(0, 10);
        else
            throw Refusal::BadInput("Wrong filter: " + part);
    }
    return filter;
}

// The filter is sent in a query parameter that is itself called "all". It narrows the rounds
// before they are split, so the last ten and the seasons come from the filtered ones.
Answer GetUserStats(Request& request)
{
    return ShowOverview(
        ReadFinishedRounds(request.Db, GolferWithOpenProfile(request), ReadFilter(request.QueryText("all"))));
}

// Also of a round that is still being played.
Answer GetRoundStats(Request& request)
{
    int64_t const roundId = request.Id("round");
    int64_t const userId = request.Golfer("user");
    // The game itself isn't used: the call is there to demand the right to see it.
    ReadGameOfRound(request, roundId, GameRight::See);
    auto rounds = ReadPermittedRound(request.Db, userId, roundId);
    // Others don't get a result that is hidden. The list is then empty, and OfRound still makes a
    // record, of no rounds.
    if (userId != request.UserId)
        std::erase_if(rounds, [](PlayedRound const& round) { return round.HidesResult; });
    JsonArray list;
    Add(list, Tally::OfRound(rounds), "all");
    return list;
}

Answer GetCourseStats(Request& request)
{
    auto const rounds = ReadFinishedRounds(request.Db, GolferWithOpenProfile(request),
        {.CourseId = request.Id("course"), .Without = Figures::FromStatistics});
    Json const course = ShowCourse(request.Db, request.Id("course"), CourseDetail::Summary);
    // The present season goes by the clock at the club: at 23:30 UTC on 31 December a club at
    // +01:00 is in the new year already.
    std::string const year = YearOf(ToClubTime(Member(course, "ClubTimezone"), UnixNow()));
    JsonArray list = ShowOverview(rounds);
    auto const addHoles = [&](Rounds played, char const* type, std::string const& group) {
        // Holes that were never played get no record. The others have a path such as "hole/7".
        for (int hole = 1; hole <= 18; ++hole) {
            if (JsonObject record = Tally::OfHole(played, hole); Integer(record, "RoundsPlayed") > 0)
                Add(list, std::move(record), type, group, fmt::format("hole/{}", hole));
        }
    };
    addHoles(rounds, "all", "");
    addHoles(OfPeriod(rounds, year), "season", year);
    return list;
}

// This month first. Months without a round are there too. Whoever plays far from home may be in the next month already.
Answer GetMonthlyStats(Request& request)
{
    int64_t const userId = GolferWithOpenProfile(request);
    auto const rounds =
        ReadFinishedRounds(request.Db, userId, {.Before = UnixNow() + 24 * 3600, .Without = Figures::FromStatistics});
    std::string const lastStart = rounds.empty() ? "" : rounds.front().ClubTime;
    // Both texts begin with the year, month and day, so the greater text is the later time. With
    // 2027-01-31 at home and a last round on 2027-02-01 at the club, the list starts with
    // February. Without rounds the empty text loses to the local time.
    DateTime const now = DateTime::Parse(std::max(ShowLocalTime(request.Db, userId), lastStart)).value();
    JsonArray list;
    for (int back = 0; back < ListedMonths; ++back) {
        // "2027-01" picks the rounds, and "01" alone becomes the group. That stays unambiguous
        // because twelve months in a row hold each number once.
        std::string const month = now.AddMonths(-back).ToText().substr(0, 7);
        Add(list, Tally::OfRounds(OfPeriod(rounds, month)), "month", month.substr(5));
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
