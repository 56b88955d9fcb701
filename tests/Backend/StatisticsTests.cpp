/*
 * Plays rounds through the API and checks the figures that the server makes of them: averages,
 * records, seasons, leaderboards, achievements and match results. Golfer is the fixture for most
 * of this: its Play sends a complete game with chosen oddities, and Overall reads the statistics
 * back. FiguresOf gathers in one text where a golfer's rounds show up for a given reader, so that
 * her own view and a friend's can be compared. Expected values are reckoned from the pars of
 * course 1001. Some tests steer the clock, which the whole process shares, and a small guard puts
 * it back at the end.
 */
#include <doctest/doctest.h>
#include <fmt/format.h>

#include "Backend/Server.h"
#include "Backend/Statistics/Tally.h"
#include "Backend/SteeredClock.h"
#include "Backend/TestServer.h"
#include "Backend/Time.h"

using namespace Lark::Backend;

namespace {

// A golfer of her own, who plays alone on one course.
struct Golfer {
    TestClient Client = NewGolfer();
    // Client must stay declared above, because members are initialized in that order and this one
    // already sends a request.
    JsonArray Holes = List(Member(Client.Get("2/course/1001?scorecard=True").Data, "Scorecard"), "Holes");
    // Counts down by four with each game. Negative ids stand for things that the server has yet to
    // number.
    int64_t LocalId = 0;

    struct Round {
        std::string Start = ToIso(UnixNow() - 60);
        int HoleCount = 18;
        int HolesPlayed = 18; // At most.
        int OverPar = 0; // On the first hole. All others are par with two putts.
        // Merged over the first hole's score, so it can replace strokes and putts or add further
        // entries.
        JsonObject FirstHole{};
        char const* Status = "closed";
        bool IsPrivate = false;
        int64_t CourseId = 1001;
        bool IsSimulator = false;
        bool IsScramble = false; // Of a team of one.
        char const* TournamentType = "";
    };

    // Sends the whole game in one request and returns the server's answer, from which callers take
    // the final ids.
    Json Play(Round const& round)
    {
        // The first game is -4, with round -5, group -6 and team -7. The next begins at -8, so no
        // id comes twice.
        int64_t const roundId = (LocalId -= 4) - 1;
        int64_t const teamId = roundId - 2;
        JsonArray scores;
        for (int i = 0; i < std::min(round.HoleCount, round.HolesPlayed); ++i) {
            // In a scramble the ball belongs to the team, so the score carries the team's id
            // instead of the golfer's.
            JsonObject score{{"RoundId", roundId}, {"HoleNumber", i + 1},
                {"UserId", round.IsScramble ? teamId : Client.UserId}, {"Putts", 2},
                {"Strokes", Integer(Holes.at(size_t(i)), "Par") + (i == 0 ? round.OverPar : 0)}};
            // This comes after the defaults, so strokes given here win over OverPar.
            if (i == 0)
                Merge(score, round.FirstHole);
            scores.push_back(std::move(score));
        }
        // The numbers in braces pick the arguments behind the text, and doubled braces are those
        // of the JSON. Flags are written as true and false, which JSON takes as they are.
        TestAnswer const answer = Client.Send("PATCH", fmt::format("3/game/{}", LocalId),
            fmt::format(
                R"({{"Name":"Test","IsPrivate":{6},"TournamentType":"{12}","Players":[{{"UserId":{0}{9}}}],"PlayedHoles":{5},
                "Rounds":[{{"Id":{1},"CourseId":{8},"StartTime":"{2}","PrimaryConfig":{{"Id":{10}}},
                    "GenericConfig":{{"HolesToPlay":"{3}","IsSimulator":{11}}}}}],
                "Teams":[{{"Id":{13}}}],
                "Groups":[{{"Id":{7},"RoundId":{1},"Status":"{4}","Players":[{{"UserId":{0}}}]}}]}})",
                Client.UserId, roundId, round.Start, round.HoleCount == 9 ? "f9" : "18", round.Status,
                boost::json::serialize(scores), round.IsPrivate, roundId - 1, round.CourseId,
                round.IsScramble ? fmt::format(R"(,"Team":{{"Id":{}}})", teamId) : "", round.IsScramble ? 8 : 2,
                round.IsSimulator, round.TournamentType, teamId));
        REQUIRE(answer.Status == 200);
        return answer.Data;
    }

    // Gives the first course whose club lies in the time zone, and fails the test if there is
    // none.
    int64_t CourseIn(std::string const& zone) const
    {
        Json const courses = Client.Get("2/courses?limit=10000").Data;
        auto const found = std::ranges::find(
            courses.as_array(), zone, [](Json const& course) { return Text(Member(course, "ClubTimezone"), "Name"); });
        REQUIRE(found != courses.as_array().end());
        return Integer(*found, "CourseId");
    }

    int64_t Par(size_t holeCount) const
    {
        int64_t par = 0;
        for (size_t i = 0; i < holeCount; ++i)
            par += Integer(Holes.at(i), "Par");
        return par;
    }

    // The filter is a chain of conditions that each end with a plus sign, such as
    // "take:2+hole_count:18+". Empty means all rounds.
    Json Overall(std::string const& filter = {}) const
    {
        return Client.Get("3/user/me/stats?all=" + filter).Data.at(0);
    }
};

// In which figures of the golfer the reader finds rounds.
std::string FiguresOf(int64_t userId, TestClient const& reader)
{
    auto const find = [](Json const& list, char const* type) {
        return Json(*std::ranges::find(
            ToList(list), type, [](Json const& item) { return Text(item, "Type"); })); // They are always there.
    };
    // An entry with a score of 0 doesn't count, so merely being on the board isn't enough.
    auto const isListed = [&](Json const& board) {
        return std::ranges::any_of(List(board, "Entries"), [&](Json const& entry) {
            return Integer(Member(entry, "User"), "UserId") == userId && Integer(entry, "Score") > 0;
        });
    };
    std::string const path = fmt::format("2/user/{}/", userId);
    Json const statistics = reader.Get(path + "stats").Data.at(0);
    // Dropping the leading 2 of the path and putting a 3 before it asks the other version of the
    // interface for the same golfer.
    Json const ofDuel = reader.Get("3" + path.substr(1) + "stats?all=take:20+without:private+").Data.at(0);
    Json const achievements =
        reader.Get(fmt::format("{}achievements/v1/user_achievements/{}", SharedServer().GatewayRoot(), userId)).Data;
    Json const firstRound = find(List(achievements, "Achievements"), "ACHIEVEMENT_TYPE_TOTAL_ROUNDS_PLAYED");
    Json const boards = reader.Get("2/user/me/community/leaderboards").Data;
    std::string figures;
    // Names are added in this order, each with a blank behind it. The expected texts are compared
    // as a whole and have to keep both. For the rankings, the golfer must be on both boards.
    for (auto const& [name, counts] :
        {std::pair("history", Integer(reader.Get(path + "gamestats").Data, "TotalRoundsPlayed") > 0),
            {"holes", Integer(statistics, "HolesPlayed") > 0}, {"scores", Integer(statistics, "StrokesLow") > 0},
            {"duels", Integer(ofDuel, "HolesPlayed") > 0},
            {"achievements", Integer(List(firstRound, "Levels").at(0), "Progress") > 0},
            {"challenges", isListed(reader.Get("2/challenge/1/leaderboards").Data.at(0))},
            {"rankings", isListed(find(boards, "strokes")) && isListed(find(boards, "putts"))}})
        figures += counts ? std::string(name) + " " : "";
    return figures;
}

int64_t RoundIdOf(Json const& game) { return Integer(List(game, "Rounds").at(0), "Id"); }

}

TEST_CASE_FIXTURE(Golfer, "Averages are of whole rounds of one length, and filters choose the rounds")
{
    // The two whole rounds of eighteen are one under and three over, so their average is one over
    // par: (-1 + 3) / 2 = 1.
    Json const best = Play({.Start = "2023-12-31T10:00:00+00:00", .OverPar = -1});
    Play({.Start = "2024-01-01T10:00:00+00:00", .OverPar = 3});
    Play({.Start = "2024-05-01T10:00:00+00:00", .HoleCount = 9});
    Play({.Start = "2024-06-01T10:00:00+00:00", .FirstHole = {{"Strokes", 0}, {"Putts", -1}}}); // Picked up.

    Json const all = Overall();
    CHECK(Integer(all, "RoundsPlayed") == 4);
    // Neither the nine holes nor the round with a hole picked up can be averaged with the whole
    // eighteens, though all four count as played.
    CHECK(Integer(all, "ValidRoundsPlayed") == 2);
    CHECK(Real(all, "StrokesPerRound") == Par(18) + 1);
    CHECK(Integer(all, "StrokesLow") == Par(18) - 1);
    CHECK(Integer(all, "StrokesLow_RoundId") == RoundIdOf(best));
    CHECK(Real(all, "PuttsPerRound") == 36);
    // 17 + 17 + 9 + 17: every round but the one of nine holes misses par on its first hole.
    CHECK(Integer(all, "Pars") == 60);
    // The hole at three over is the one missed green. The birdie with two putts hit it, and the
    // hole picked up tells nothing about the green.
    for (char const* once : {"Birdies", "TripleBogeysOrWorse", "NoResults", "NoGIRs"})
        CHECK_MESSAGE(Integer(all, once) == 1, std::string(once));
    // No tee shot was entered, so there is no rate, which is something else than a rate of 0.
    CHECK(Member(all, "FairwayHitRate").is_null());

    CHECK(Real(Overall("hole_count:9+"), "StrokesPerRound") == Par(9));
    // date_max itself is left out: the round of 2024-01-01 doesn't count, which leaves one. The
    // default of -1 tells an absent figure from a real 0.
    for (auto const& [filter, rounds] : {std::pair("take:3+", 3), {"date_min:2023-01-01+date_max:2024-01-01+", 1},
             {"take:2+hole_count:18+", 2}, {"course_id:1002+", 0}})
        CHECK_MESSAGE(Integer(Overall(filter), "RoundsPlayed", -1) == rounds, std::string(filter));
    CHECK(Client.Get("3/user/me/stats?all=take:x").Status == 400);

    std::string records;
    // The list is declared inside the loop head so that it lives as long as the loop. A reference
    // into a temporary answer would dangle.
    for (Json const list = Client.Get("2/user/me/stats").Data; Json const& record : list.as_array())
        records +=
            fmt::format("{} {}: {}, ", Text(record, "Type"), Text(record, "Group"), Integer(record, "RoundsPlayed"));
    CHECK(records == "all : 4, last 10: 4, season 2024: 3, season 2023: 1, ");
}

TEST_CASE_FIXTURE(Golfer, "Who plays nine holes keeps her average when she breaks off a round of eighteen")
{
    Play({.HoleCount = 9});
    Play({.HoleCount = 9, .OverPar = 2});
    // This round has no total, so it must not make eighteen holes the length that is averaged.
    Play({.FirstHole = {{"Strokes", 0}, {"Putts", -1}}}); // Picked up.
    Json const all = Overall();
    // The two rounds of nine are at par and two over, on average one over.
    CHECK(Real(all, "StrokesPerRound") == Par(9) + 1);
    CHECK(Integer(all, "StrokesLow") == Par(9));
    CHECK(Real(all, "PuttsPerRound") == 18);
    CHECK(Integer(all, "RoundsPlayed") == 3);

    // The first complete eighteen takes over: from here on the average is of that length, and the
    // nines no longer count in it.
    Play({});
    CHECK(Real(Overall(), "StrokesPerRound") == Par(18));
}

TEST_CASE("The score of a par-3 course is no record beside those of other courses")
{
    // Builds a round with one stroke over par on every hole, so the totals are easy to reckon: 18
    // * 4 = 72, 9 * 5 = 45 and 18 * 5 = 90.
    auto const play = [](int holes, int par) {
        PlayedRound round{.HoleCount = holes};
        for (int hole = 1; hole <= holes; ++hole)
            round.Holes.push_back({.Number = hole, .Par = par, .Strokes = par + 1});
        return round;
    };
    std::vector<PlayedRound> rounds{play(18, 3)};
    auto const best = [&] { return Integer(Tally::OfRounds(rounds), "StrokesLow"); };
    CHECK(best() == 72);
    // Has no holes of its own and must not change which kind of round is scored.
    rounds.push_back({.HoleCount = 18}); // With a team's one ball.
    CHECK(Tally::FindScoredKind(rounds).IsOnShortCourse);
    // Even nine holes on an ordinary course go before eighteen on a short one.
    rounds.push_back(play(9, 4));
    CHECK_FALSE(Tally::FindScoredKind(rounds).IsOnShortCourse);
    CHECK(best() == 45);
    rounds.push_back(play(18, 4));
    // 72 and 45 are lower, but the ordinary eighteen is now the kind that counts, and the record
    // is taken from that alone.
    CHECK(best() == 90);
}

TEST_CASE("Each kind of round counts in the same figures for its golfer and for a friend, if the friend sees it")
{
    struct Kind {
        char const* Name;
        Golfer::Round Round;
        std::string Figures;
    };
    // Each row changes one thing about an ordinary round. Its figures must be named in the order
    // of FiguresOf.
    for (auto const& [name, round, figures] : {
             Kind{"eighteen holes", {}, "history holes scores duels achievements challenges rankings "},
             {"in a tournament", {.TournamentType = "user"},
                 "history holes scores duels achievements challenges rankings "},
             {"nine holes", {.HoleCount = 9}, "history holes scores duels achievements challenges "},
             {"a ball picked up", {.FirstHole = {{"Strokes", 0}, {"Putts", -1}}},
                 "history holes duels achievements challenges "},
             {"a team's one ball", {.IsScramble = true}, "history achievements challenges "},
             {"in a simulator", {.IsSimulator = true}, "history holes scores duels "},
             {"private", {.IsPrivate = true}, "history holes scores achievements "},
         }) {
        CAPTURE(name);
        // A new golfer for each kind, so that what is found can come from this one round only.
        Golfer golfer;
        TestClient const friendOfHers = NewFriendOf({golfer.Client});
        // She joins the challenge before she plays, as its board is among the figures.
        golfer.Client.Send("PUT", "2/user/me/challenge/1/subscription");
        golfer.Play(round);
        CHECK(FiguresOf(golfer.Client.UserId, golfer.Client) == figures);
        // A private round leaves a friend nothing to see, while every other kind shows the same to
        // both.
        CHECK(FiguresOf(golfer.Client.UserId, friendOfHers) == (round.IsPrivate ? "" : figures));
    }
}

TEST_CASE_FIXTURE(Golfer, "A single hole says nothing about a round, and half a round is reckoned up")
{
    // Plays only the first holes of an eighteen, with one putt on the first and two on the others,
    // and returns the figures of that round alone.
    auto const playHoles = [&](int count) {
        Json const game = Play({.HolesPlayed = count, .FirstHole = {{"Putts", 1}}});
        return Client.Get(fmt::format("2/user/me/round/{}/stats", RoundIdOf(game))).Data.at(0);
    };
    CHECK(Real(playHoles(1), "PuttsPerRound") == 1); // Of the round itself it is what was entered.
    // With one hole entered there is too little to reckon up eighteen from, so the overall figure
    // stays empty.
    CHECK(Member(Overall(), "PuttsPerRound").is_null());
    // 1 + 11 * 2 = 23, again as entered and not reckoned up.
    CHECK(Real(playHoles(12), "PuttsPerRound") == 23);
    // Both rounds go in now: 1 + 23 = 24 putts on 1 + 12 = 13 holes, which makes about 33.2 on
    // eighteen.
    CHECK(Real(Overall(), "PuttsPerRound") == doctest::Approx(18 * 24.0 / 13));
    CHECK(FiguresOf(Client.UserId, Client) == "history holes duels achievements ");
}

TEST_CASE_FIXTURE(Golfer, "A round counts for the year that its club's clock shows")
{
    int64_t const melbourne = CourseIn("Australia/Melbourne");
    // A quarter past midnight in UTC is still 16:15 on December 31 in Los Angeles, so this round
    // belongs to 2023.
    Play({.Start = "2024-01-01T00:15:00+00:00", .CourseId = CourseIn("America/Los_Angeles")});
    // In Melbourne it is already eight in the morning of January 1, so this one belongs to 2024.
    Play({.Start = "2023-12-31T21:00:00+00:00", .CourseId = melbourne});
    Play({.Start = "2024-03-01T00:00:00+00:00", .CourseId = melbourne});

    for (auto const& [number, rounds] : {std::pair(2023, 1), {2024, 2}}) {
        std::string const year = std::to_string(number);
        CAPTURE(year);
        Json const list = Client.Get("2/user/me/stats").Data;
        auto const season =
            std::ranges::find(list.as_array(), year, [](Json const& record) { return Text(record, "Group"); });
        REQUIRE(season != list.as_array().end());
        CHECK(Integer(*season, "RoundsPlayed") == rounds);
        // The season, the date filter and the game statistics have to agree on the year.
        CHECK(Integer(Overall(fmt::format("date_min:{}-01-01+date_max:{}-01-01+", number, number + 1)), "RoundsPlayed")
            == rounds);
        Json const stats = Client.Get("2/user/me/gamestats").Data;
        CHECK(Integer(Member(Member(stats, "Seasonal"), year), "TotalRoundsPlayed") == rounds);
    }
    // The list goes by the moment of play, newest first. By the dates on the clubs' clocks,
    // Melbourne's January 1 would stand here before this December 31. The time is given with the
    // offset of the club.
    CHECK(Text(Client.Get("2/user/me/rounds").Data.at(1), "StartTime") == "2023-12-31T16:15:00-08:00");
    Json const achievement =
        Client
            .Get(fmt::format("{}achievements/v1/user_achievements/{}/type/{}", SharedServer().GatewayRoot(),
                Client.UserId, "ACHIEVEMENT_TYPE_TOTAL_ROUNDS_PLAYED_WITHIN_YEAR"))
            .Data;
    // The two rounds of 2024; the one that was still in 2023 isn't added.
    CHECK(Integer(List(Member(achievement, "Achievement"), "Levels").at(0), "Progress") == 2);
}

TEST_CASE_FIXTURE(Golfer, "The list of months begins with that of the round just played, at home and far from it")
{
    // Puts the real clock back even when a REQUIRE ends the test early.
    struct SteeredClock {
        ~SteeredClock() { SteerClock({}); }
    } const clock;
    // By the club's clock these are January 31 at 19:00, March 1 at 7:00 and April 1 at 7:00. In
    // UTC each of them would fall into a neighboring month.
    for (auto const& [time, zone, hasHomeClub, month] :
        {std::tuple("2027-02-01T03:00:00+00:00", "America/Los_Angeles", false, std::string("01")),
            {"2027-02-28T20:00:00+00:00", "Australia/Melbourne", false, "03"},
            {"2027-03-31T20:00:00+00:00", "Australia/Melbourne", true, "04"}}) {
        CAPTURE(month);
        // The time is worked out once and kept in the lambda, so the clock stands still.
        SteerClock([now = FromIso(time).value()] { return now; });
        if (hasHomeClub)
            REQUIRE(Client.Send("PATCH", "2/user/me", R"({"HomeClubId":101})").Status == 200);
        Play({.CourseId = CourseIn(zone)});
        Json const first = Client.Get("2/user/me/stats/monthly").Data.at(0);
        CHECK(Text(first, "Group") == month);
        // The month must hold the round and not just be listed.
        CHECK(Integer(first, "HolesPlayed") > 0);
    }
}

TEST_CASE_FIXTURE(Golfer, "A round that is over before the day that was planned belongs to the day of play")
{
    struct SteeredClock {
        ~SteeredClock() { SteerClock({}); }
    } const clock;
    auto const goTo = [](std::string const& time) { SteerClock([now = FromIso(time).value()] { return now; }); };
    // The first ten characters of the time are the date.
    auto const day = [&] { return Text(Client.Get("2/user/me/rounds").Data.at(0), "StartTime").substr(0, 10); };
    goTo("2027-01-30T15:00:00+00:00");
    // Planned for February 1 but closed on January 30. One hole stays open so that it can be added
    // later.
    Json const game = Play({.Start = "2027-02-01T09:00:00+00:00", .HolesPlayed = 17});
    CHECK(day() == "2027-01-30");
    CHECK(Text(Client.Get("2/user/me/stats/monthly").Data.at(0), "Group") == "01");
    // By now the planned day has passed, too. The late entry must move the round neither to that
    // day nor to this one.
    goTo("2027-02-02T15:00:00+00:00");
    Client.Send("PATCH", fmt::format("3/game/{}/playedholes", Integer(game, "Id")),
        fmt::format(R"([{{"RoundId":{},"HoleNumber":18,"UserId":{},"Strokes":4}}])", RoundIdOf(game), Client.UserId));
    CHECK(day() == "2027-01-30");
}

TEST_CASE_FIXTURE(Golfer, "A hole that is added after the end doesn't make the round longer")
{
    struct SteeredClock {
        ~SteeredClock() { SteerClock({}); }
    } const clock;
    int64_t const start = UnixNow() - 20 * 3600;
    // The clock keeps copies, because hours is gone as soon as this call returns.
    auto const goTo = [&](int hours) { SteerClock([=] { return start + hours * 3600; }); };
    goTo(4);
    Json const game = Play({.Start = ToIso(start), .HolesPlayed = 17});
    // From the start to the moment when the 17 holes came in and the round was closed.
    CHECK(Integer(Overall(), "TimePlayed") == 4 * 3600);
    goTo(8);
    Client.Send("PATCH", fmt::format("3/game/{}/playedholes", Integer(game, "Id")),
        fmt::format(R"([{{"RoundId":{},"HoleNumber":18,"UserId":{},"Strokes":4}}])", RoundIdOf(game), Client.UserId));
    // The late hole did arrive, so the unchanged time below isn't due to a lost entry.
    CHECK(Integer(Overall(), "HolesPlayed") == 18);
    CHECK(Integer(Overall(), "TimePlayed") == 4 * 3600);
}

TEST_CASE_FIXTURE(Golfer, "A course has the figures of each hole")
{
    // Two over par, with the fairway missed to the left, the green short, three putts and a
    // penalty.
    Play({.OverPar = 2,
        .FirstHole = {
            {"InitialStroke", "left"}, {"GreenHit", "short"}, {"Putts", 3}, {"FirstPuttLength", 5}, {"Penalties", 1}}});
    // Par in spite of a missed green, saved with one chip and one putt.
    Play({.FirstHole = {{"InitialStroke", "fairway"}, {"GreenHit", "left"}, {"Putts", 1}, {"FirstPuttLength", 1},
              {"Penalties", 0}, {"Chips", 1}, {"UpAndDown", true}}});
    // The match was decided before this hole was played, so it must not count in any of the
    // figures below.
    Play({.FirstHole = {{"Strokes", 0}, {"Putts", -1}, {"Unplayed", "decided"}}}); // By a match.

    JsonArray const list = Client.Get("2/user/me/course/1001/stats").Data.as_array();
    // The first record has no path and is that of the whole course. Those of the holes follow.
    CHECK(Text(list.at(0), "Path").empty());
    auto const hole = std::ranges::find(list, "hole/1", [](Json const& record) { return Text(record, "Path"); });
    REQUIRE(hole != list.end());
    // Two rounds count for the hole, so what happened once gives 0.5, and the average is (2 + 0) /
    // 2 = 1 over par. FairwayMissToPar has the first round alone, FairwayHitToPar the second. The
    // default of -99 tells an absent figure from a real 0.
    for (auto const& [name, value] : {std::pair("RoundsPlayed", 2.0), {"StrokesLow", double(Par(1))},
             {"ToParPerHole", 1}, {"FairwayHitRate", 0.5}, {"FairwayMissLefts", 1}, {"FairwayMissToPar", 2},
             {"FairwayHitToPar", 0}, {"GIRRate", 0}, {"GreenMissShortRate", 0.5}, {"GreenMissRightRate", 0},
             {"Range5ThreePuttRate", 1}, {"Range1OnePuttRate", 1}, {"Range1GreenMissRate", 0.5}, {"ScrambleRate", 0.5},
             {"UpAndDownRate", 1}, {"PenaltiesPerRound", 0.5}})
        CHECK_MESSAGE(Real(*hole, name, -99) == value, std::string(name));
}

TEST_CASE_FIXTURE(
    Golfer, "Statistics follow a round that is closed, corrected and deleted, and keep a private one private")
{
    Json const game = Play({.Status = "play", .IsPrivate = true});
    int64_t const gameId = Integer(game, "Id");
    std::string const ofRound = fmt::format("2/user/{}/round/{}/stats", Client.UserId, RoundIdOf(game));
    // A round that is still being played is left out of the overall figures, though its own
    // statistics already show all 18 holes.
    CHECK(Integer(Overall(), "RoundsPlayed") == 0);
    CHECK(Integer(Client.Get(ofRound).Data.at(0), "HolesPlayed") == 18);

    Client.Send("POST",
        fmt::format(
            "3/game/{}/round/{}/group/{}/close", gameId, RoundIdOf(game), Integer(List(game, "Groups").at(0), "Id")));
    CHECK(Integer(Overall(), "StrokesLow") == Par(18));
    // The round began a minute ago, perhaps just before the month changed, so the two latest
    // months are added up.
    Json const months = Client.Get("2/user/me/stats/monthly").Data;
    CHECK(Integer(months.at(0), "HolesPlayed") + Integer(months.at(1), "HolesPlayed") == 18);

    // Corrects the first hole to a single stroke after the round was closed. The statistics have
    // to follow.
    Client.Send("PATCH", fmt::format("3/game/{}/playedholes", gameId),
        fmt::format(R"([{{"RoundId":{},"HoleNumber":1,"UserId":{},"Strokes":1}}])", RoundIdOf(game), Client.UserId));
    CHECK(Integer(Overall(), "HoleInOnes") == 1);

    // A friend, but the round is private: the overall figures leave it out, and asking for the
    // round itself is refused.
    TestClient const outsider = NewFriendOf({Client});
    CHECK(Integer(outsider.Get(fmt::format("2/user/{}/stats", Client.UserId)).Data.at(0), "RoundsPlayed") == 0);
    CHECK(outsider.Get(ofRound).Status == 403);

    Client.Send("DELETE", fmt::format("3/game/{}", gameId));
    CHECK(Integer(Overall(), "RoundsPlayed") == 0);
}

TEST_CASE_FIXTURE(
    Golfer, "Friends see the same rate of greens as the statistics, and who has played all holes as finished")
{
    TestClient const friendOfHers = NewFriendOf({Client});
    auto const start = ToIso(UnixNow() - 5 * 3600);
    // The group's status still says that they play, but all 18 holes have scores, and that makes
    // the round complete.
    Play({.Start = start, .OverPar = 1, .Status = "play"}); // She forgets to end it.
    Json const played = friendOfHers.Get("2/user/me/community/activity").Data;
    REQUIRE(ToList(played).size() == 1);
    CHECK(Flag(played.at(0), "IsCompleted"));

    Play({.Start = start, .HoleCount = 9, .Status = "play"});
    Json const playing = friendOfHers.Get("2/user/me/community/activity").Data;
    CHECK(ToList(playing).size() == 1); // Nobody plays two rounds at once.
    // Blocking takes her off the list at once, and unblocking brings her back.
    for (auto const& [action, count] : {std::pair("block", 0), std::pair("unblock", 1)}) {
        friendOfHers.Send("POST", fmt::format("2/user/me/relationship/{}/{}", Client.UserId, action));
        CHECK(int(ToList(friendOfHers.Get("2/user/me/community/activity").Data).size()) == count);
    }

    Play({.OverPar = 1});
    Json const boards = friendOfHers.Get("2/user/me/community/leaderboards").Data;
    auto const list = ToList(boards);
    auto const greens = std::ranges::find(list, "girs", [](Json const& board) { return Text(board, "Type"); });
    REQUIRE(greens != list.end());
    // One over with two putts means that the first green was missed. 17 of 18 is 94.4 percent.
    CHECK(Text(List(*greens, "Entries").at(0), "ScoreString") == "94%");
}

TEST_CASE("Places and results of rounds come from the format, with handicaps")
{
    TestClient const ann = NewGolfer();
    // The pars are needed to enter scores relative to them.
    Json const holes = Member(Member(ann.Get("2/course/1001?scorecard=True").Data, "Scorecard"), "Holes");
    // The guest needs a stroke less, but Ann receives two on every hole.
    Json const game =
        ann.Send("PATCH", "3/game/-1?roundResults=True",
               fmt::format(R"({{"Name":"Net","Players":[{{"UserId":{0}}},{{"UserId":-4,"FirstName":"Guest"}}],
            "Rounds":[{{"Id":-2,"CourseId":1001,"StartTime":"2024-01-01T10:00:00+00:00","IsCompleted":true,
                "PrimaryConfig":{{"Id":3,"UseHandicaps":true,"HandicapPercentage":100}},"SecondaryConfig":{{"Id":2}}}}],
            "Groups":[{{"Id":-3,"RoundId":-2,"Players":[{{"UserId":{0},"Hcp":-36.0}},{{"UserId":-4,"Hcp":0}}]}}],
            "PlayedHoles":[{{"RoundId":-2,"HoleNumber":1,"UserId":{0},"Strokes":{1}}},
                {{"RoundId":-2,"HoleNumber":1,"UserId":-4,"Strokes":{2}}}]}})",
                   ann.UserId, Integer(holes.at(0), "Par") + 1, Integer(holes.at(0), "Par")))
            .Data;
    Json const& result = List(game, "PlayerRoundResults").at(0);
    // Ann took one over par and receives two strokes, which makes one under. The secondary format
    // doesn't use handicaps and shows the plain +1.
    CHECK(Text(result, "PrimaryResult") == "3");
    CHECK(Text(result, "PrimaryToPar") == "-1");
    CHECK(Text(result, "SecondaryToPar") == "+1");
    Json const listed = ann.Get("2/user/me/rounds").Data.at(0);
    // The guest is at par, so Ann comes first with her one under.
    CHECK(Integer(listed, "Result") == 1);
    CHECK(Text(listed, "Score") == "-1");
}

TEST_CASE("Friends read how a match stands for the golfer, also once it is over")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    struct Case {
        int Holes; // That Bo has won.
        char const* Ann;
        char const* Bo;
    };
    // The match goes over nine holes. Five wins in a row leave four to play, so it is over at 5&4,
    // which reads the same for both. Two wins leave it open, and each side has its own view of it.
    for (auto const& [holes, ofAnn, ofBo] : {Case{0, "AS", "AS"}, Case{2, "2D", "2U"}, Case{5, "5&4", "5&4"}}) {
        CAPTURE(holes);
        std::string scores;
        // With no hole won, one is still played and halved, as a match without a score wouldn't
        // have begun.
        for (int hole = 1; hole <= std::max(holes, 1); ++hole) {
            // Ann gets 0 strokes on the holes that she loses, and Bo always gets 4.
            for (TestClient const* player : {&ann, &bo})
                scores += fmt::format(R"({{"RoundId":-2,"HoleNumber":{},"UserId":{},"Strokes":{}}},)", hole,
                    player->UserId, player == &ann && holes > 0 ? 0 : 4);
        }
        // Takes off the last comma, which JSON doesn't allow.
        scores.pop_back();
        // The date depends on the case, January 1, 3 and 6, so the newest match comes first in the
        // list that is read below.
        ann.Send("PATCH", "3/game/-1",
            fmt::format(
                R"({{"Name":"Match","Players":[{{"UserId":{0},"Team":{{"Id":-4}}}},{{"UserId":{1},"Team":{{"Id":-4}}}}],
            "Teams":[{{"Id":-4}}],"Rounds":[{{"Id":-2,"CourseId":1001,"StartTime":"2024-01-0{2}T10:00:00+00:00","IsCompleted":true,
                "PrimaryConfig":{{"Id":23}},"GenericConfig":{{"HolesToPlay":"f9"}}}}],
            "Groups":[{{"Id":-3,"RoundId":-2,"Players":[{{"UserId":{0}}},{{"UserId":{1}}}]}}],"PlayedHoles":[{3}]}})",
                ann.UserId, bo.UserId, holes + 1, scores));
        auto const listedFor = [](TestClient const& golfer) { return golfer.Get("2/user/me/rounds").Data.at(0); };
        CHECK(Text(listedFor(ann), "Score") == ofAnn);
        CHECK(Text(listedFor(bo), "Score") == ofBo);
        // Ann is second once Bo leads. While the match is level, she shares the first place.
        CHECK(Integer(listedFor(ann), "Result") == (holes > 0 ? 2 : 1));
    }
}

TEST_CASE("The known golfer has seasons with all kinds of figures, and a goal that is hers alone")
{
    Server& server = SharedServer();
    TestClient const nora(server, server.KnownAccount(), server.KnownPassword());
    Json const list = nora.Get("2/user/me/stats").Data;
    // All rounds and the last ten are two of the records, so at least two seasons are needed.
    CHECK(list.as_array().size() >= 4);
    for (char const* name : {"StrokesPerRound", "FairwayHitRate", "GIRRate", "UpAndDownRate", "BunkerSaveRate",
             "PenaltiesPerRound", "LongestDrive", "TimePlayedPerValidRound", "Range2OnePuttRate", "Range5TwoPuttRate"})
        CHECK_MESSAGE(Real(list.at(0), name) > 0, std::string(name));

    Json const goal = nora.Get("3/user/me/milestones?type=HCP_GOAL").Data.at(0);
    // The goal is under way: some progress has been made, but the target isn't reached.
    CHECK(Real(goal, "StartProgress") < Real(goal, "BestProgress"));
    CHECK(Real(goal, "BestProgress") < Real(goal, "CustomTargetValue"));
    TestClient const stranger = NewGolfer();
    std::string const path = fmt::format("3/usermilestone/{}", Integer(goal, "Id"));
    // The goal is sent back just as it was read, so its content can't be the reason for the
    // refusal. To a stranger it looks as if there were no such goal.
    CHECK(stranger.Send("PUT", path, boost::json::serialize(goal)).Status == 404);
    CHECK(stranger.Send("DELETE", path).Status == 404);
    CHECK(stranger.Get(fmt::format("3/user/{}/milestones", nora.UserId)).Status == 403);
}
