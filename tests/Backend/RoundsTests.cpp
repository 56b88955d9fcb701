#include <set>

#include <doctest/doctest.h>
#include <fmt/format.h>

#include "Backend/Server.h"
#include "Backend/SteeredClock.h"
#include "Backend/TestServer.h"
#include "Backend/Time.h"

using namespace Lark::Backend;

namespace {

struct OpenRound {
    char const* Name = "Open";
    int64_t Start = 0;
    bool HasGroup = true;
    int HolesPlayed = 0;
};

void AddRound(TestClient const& golfer, OpenRound const& round)
{
    static int s_localId = -1000;
    s_localId -= 3;
    std::string const group = fmt::format(
        R"({{"Id":{},"RoundId":{},"Players":[{{"UserId":{}}}]}})", s_localId - 2, s_localId - 1, golfer.UserId);
    TestAnswer const answer = golfer.Send("PATCH", fmt::format("3/game/{}", s_localId),
        fmt::format(R"({{"Name":"{}","Players":[{{"UserId":{}}}],"Groups":[{}],
            "Rounds":[{{"Id":{},"CourseId":1001,"StartTime":"{}"}}]}})",
            round.Name, golfer.UserId, round.HasGroup ? group : "", s_localId - 1, ToIso(round.Start)));
    REQUIRE(answer.Status == 200);
    std::string const path = fmt::format("3/game/{}/playedholes", Integer(answer.Data, "Id"));
    for (int hole = 1; hole <= round.HolesPlayed; ++hole) {
        std::string const score = fmt::format(R"([{{"RoundId":{},"HoleNumber":{},"UserId":{},"Strokes":4}}])",
            Integer(List(answer.Data, "Rounds").at(0), "Id"), hole, golfer.UserId);
        REQUIRE(golfer.Send("PATCH", path, score).Status == 200);
    }
}

}

TEST_CASE("The known golfer has rounds, which come page by page, newest first")
{
    Server& server = SharedServer();
    TestClient const nora(server, server.KnownAccount(), server.KnownPassword());
    std::set<int64_t> ids;
    std::string last = "9999";
    std::string cursor;
    do {
        TestAnswer const page = nora.Get("2/user/me/rounds?limit=7" + (cursor.empty() ? "" : "&cursor=" + cursor));
        REQUIRE(page.Status == 200);
        for (Json const& round : page.Data.as_array()) {
            CHECK(ids.insert(Integer(round, "RoundId")).second);
            CHECK(Text(round, "StartTime") <= last);
            last = Text(round, "StartTime");
        }
        cursor = Text(page.Paging, "Next");
    } while (!cursor.empty());
    CHECK(ids.size() >= 20);

    Json const stats = nora.Get("2/user/me/gamestats").Data;
    CHECK(Integer(stats, "TotalRoundsPlayed") >= 20);
    CHECK(!Member(stats, "Seasonal").as_object().empty());
    Json const extra = nora.Get("2/user/me/extra").Data;
    CHECK(Integer(extra, "PlayedCourseCount") == Integer(stats, "CoursesPlayed"));
    CHECK(Integer(extra, "RoundCount") == Integer(stats, "TotalRoundsPlayed"));

    Json const withFriend = nora.Get("2/user/me/rounds?filter=MAJA").Data;
    CHECK(!withFriend.as_array().empty());
    CHECK(withFriend.as_array().size() < ids.size());
    CHECK(!nora.Get("3/user/me/rounds/playedwith").Data.as_array().empty());
    for (auto const& [flag, count] :
        {std::pair("hcpOnly", "HCPRoundsPlayed"), {"simulationOnly", "SimulatorRoundsPlayed"}}) {
        CHECK(Integer(stats, count) > 0);
        CHECK(nora.Get(fmt::format("2/user/me/rounds?{}=True", flag)).Data.as_array().size() == Integer(stats, count));
    }
}

TEST_CASE("A round that was only set up is never counted as played")
{
    TestClient const ann = NewGolfer();
    AddRound(ann, {.Start = UnixNow() - 3 * 86400});
    SteerClock([now = UnixNow()] { return now + 2 * 86400; }); // Nobody has come.
    CHECK(ann.Get("2/user/me/rounds").Data.as_array().empty());
    CHECK(ann.Get("2/user/me/courses").Data.as_array().empty());
    Json const extra = ann.Get("2/user/me/extra").Data;
    for (char const* count : {"RoundCount", "PlayedCourseCount", "PlayedCountryCount"})
        CHECK_MESSAGE(Integer(extra, count, -1) == 0, std::string(count));
    SteerClock({});

    ann.Send("PUT", "2/user/me/course/1002/tag/played"); // She says so herself.
    CHECK(Integer(ann.Get("2/user/me/extra").Data, "PlayedCourseCount") == 1);
    CHECK(Integer(ann.Get("2/user/me/gamestats").Data, "CoursesPlayed") == 1);
}

TEST_CASE("Of several open rounds, the next one in which the golfer has a group and holes to play comes first")
{
    TestClient const ann = NewGolfer();
    int64_t const now = UnixNow();
    AddRound(ann, {.Name = "Ungrouped", .Start = now, .HasGroup = false});
    AddRound(ann, {.Name = "Singles", .Start = now + 4 * 3600});
    AddRound(ann, {.Name = "Four-ball", .Start = now - 600});
    AddRound(ann, {.Name = "Yesterday", .Start = now - 20 * 3600});
    AddRound(ann, {.Name = "Tomorrow", .Start = now + 25 * 3600});
    AddRound(ann, {.Name = "Postponed", .Start = now + 26 * 3600, .HolesPlayed = 1});
    AddRound(ann, {.Name = "Morning", .Start = now - 5 * 3600, .HolesPlayed = 18}); // Nobody has ended it.
    std::string names;
    for (Json const rounds = ann.Get("2/user/me/ongoingrounds").Data; Json const& round : rounds.as_array())
        names += Text(round, "Name") + " ";
    CHECK(names == "Four-ball Singles Postponed Yesterday Morning Ungrouped ");
}

TEST_CASE("In the morning a golfer finds the round of this evening, each by the start of the own group")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    int64_t const morning = (UnixNow() / 86400 + 1) * 86400 + 4 * 3600;
    SteerClock([morning] { return morning; });
    int64_t const evening = morning + 14 * 3600;
    std::string const game = fmt::format(R"({{"Name":"Two days","Players":[{{"UserId":{0}}},{{"UserId":{1}}}],
        "Rounds":[{{"Id":-2,"CourseId":1001,"StartTime":"{2}"}}],
        "Groups":[{{"Id":-3,"RoundId":-2,"StartTime":"{2}","Players":[{{"UserId":{0}}}]}},
            {{"Id":-4,"RoundId":-2,"StartTime":"{3}","Players":[{{"UserId":{1}}}]}}]}})",
        ann.UserId, bo.UserId, ToIso(evening), ToIso(evening + 86400));
    CHECK(ann.Send("PATCH", "3/game/-1", game).Status == 200);
    auto const ongoing = [](TestClient const& who) { return who.Get("2/user/me/ongoingrounds").Data.as_array(); };
    auto const day = [](JsonArray const& rounds) {
        return rounds.empty() ? "none" : Text(rounds.at(0), "StartTime").substr(0, 10);
    };
    CHECK(day(ongoing(ann)) == ToIso(evening).substr(0, 10));
    CHECK(day(ongoing(bo)) == "none");
    SteerClock([morning] { return morning + 86400; });
    CHECK(day(ongoing(bo)) == ToIso(evening + 86400).substr(0, 10));
    SteerClock({});
}

TEST_CASE(
    "Who keeps the scores of an own round without playing finds it until it is over, and its guests next week too")
{
    TestClient const ann = NewGolfer();
    std::string const email = fmt::format("gus{}@guest.example", ann.UserId);
    Json const made = ann.Send("PATCH", "3/game/-1",
                             fmt::format(R"({{"Name":"Kids","Rounds":[{{"Id":-2,"CourseId":1001,"StartTime":"{}"}}],
        "Players":[{{"UserId":-5,"FirstName":"Gus","Email":"{}"}}],
        "PlayedHoles":[{{"RoundId":-2,"HoleNumber":1,"UserId":-5,"Strokes":5}}],
        "Groups":[{{"Id":-3,"RoundId":-2,"Players":[{{"UserId":-5,"Hcp":-500}}]}}]}})",
                                 ToIso(UnixNow() - 60), email))
                          .Data;
    CHECK(Text(ann.Get("3/user/me/rounds/playedwith").Data.at(0), "FirstName") == "Gus");
    CHECK(Real(ann.Get("2/user/email:" + email).Data, "Hcp") == -54);
    auto const ongoing = [&] { return ann.Get("2/user/me/ongoingrounds").Data.as_array(); };
    REQUIRE(ongoing().size() == 1);
    CHECK(Integer(ongoing().at(0), "RoundId") == Integer(List(made, "Rounds").at(0), "Id"));
    CHECK(Text(ongoing().at(0), "Name") == "Kids");
    CHECK(Text(List(ongoing().at(0), "WithPlayers").at(0), "FirstName") == "Gus");
    CHECK(!Text(Member(ongoing().at(0), "ClubTimezone"), "Name").empty());

    Json closed = made;
    closed.at("Groups").at(0).as_object()["Status"] = "closed";
    CHECK(
        ann.Send("PATCH", fmt::format("3/game/{}", Integer(made, "Id")), boost::json::serialize(closed)).Status == 200);
    CHECK(ongoing().empty());

    // Planned, and nobody has been asked yet.
    ann.Send("PATCH", "3/game/-10",
        fmt::format(R"({{"Name":"Friends","Rounds":[{{"Id":-12,"CourseId":1001,"StartTime":"{}"}}]}})",
            ToIso(UnixNow() + 7 * 86400)));
    auto const names = [&] {
        std::string list;
        for (Json const rounds = ann.Get("2/user/me/rounds").Data; Json const& round : rounds.as_array())
            list += Text(round, "Name") + (Flag(round, "GameCompleted") ? " is over " : " ");
        return list;
    };
    CHECK(names() == "Friends Kids is over ");
    ann.Send("DELETE", fmt::format("2/user/me/round/{}", Integer(List(made, "Rounds").at(0), "Id")));
    CHECK(names() == "Friends ");
}

TEST_CASE("A private round shows in nobody else's view, and ends with its group")
{
    TestClient const ann = NewGolfer();
    std::string const game = fmt::format(R"({{"Name":"Evening","IsPrivate":true,"Players":[{{"UserId":{0}}}],
        "Rounds":[{{"Id":-2,"CourseId":1001,"StartTime":"2999-01-01T10:00:00+00:00"}}],
        "Groups":[{{"Id":-3,"RoundId":-2,"Players":[{{"UserId":{0}}}]}}],
        "PlayedHoles":[{{"RoundId":-2,"HoleNumber":1,"UserId":{0},"Strokes":4}}]}})",
        ann.UserId);
    Json const made = ann.Send("PATCH", "3/game/-1", game).Data;
    std::string const rounds = "2/user/" + std::to_string(ann.UserId) + "/rounds";
    REQUIRE(ann.Get(rounds).Data.as_array().size() == 1);
    CHECK(!Flag(ann.Get(rounds).Data.at(0), "GameCompleted"));
    CHECK(NewFriendOf({ann}).Get(rounds).Data.as_array().empty());

    std::string const close = fmt::format("3/game/{}/round/{}/group/{}/close", Integer(made, "Id"),
        Integer(List(made, "Rounds").at(0), "Id"), Integer(List(made, "Groups").at(0), "Id"));
    CHECK(ann.Send("POST", close).Status == 200);
    CHECK(Flag(ann.Get(rounds).Data.at(0), "GameCompleted"));
    CHECK(ann.Send("DELETE", "3/user/me/game/" + std::to_string(Integer(made, "Id"))).Status == 200);
    CHECK(ann.Get(rounds).Data.as_array().empty());
}

TEST_CASE("Who removes a round and plays on after all has it in the history again, but not for a friend's scores")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    Json const made = ann.Send("PATCH", "3/game/-1",
                             fmt::format(R"({{"Name":"Friday","Players":[{{"UserId":{0}}},{{"UserId":{1}}}],
        "Rounds":[{{"Id":-2,"CourseId":1001,"StartTime":"{2}"}}],
        "Groups":[{{"Id":-3,"RoundId":-2,"Players":[{{"UserId":{0}}},{{"UserId":{1}}}]}}]}})",
                                 ann.UserId, bo.UserId, ToIso(UnixNow() - 60)))
                          .Data;
    auto const score = [&](TestClient const& player, int hole) {
        CHECK(ann.Send("PATCH", fmt::format("3/game/{}/playedholes", Integer(made, "Id")),
                     fmt::format(R"([{{"RoundId":{},"HoleNumber":{},"UserId":{},"Strokes":4}}])",
                         Integer(List(made, "Rounds").at(0), "Id"), hole, player.UserId))
                  .Status
            == 200);
        return ann.Get("2/user/me/rounds").Data.as_array().size();
    };
    CHECK(score(ann, 1) == 1);
    CHECK(ann.Send("DELETE", fmt::format("3/user/me/game/{}?newCreatorId={}", Integer(made, "Id"), bo.UserId)).Status
        == 200);
    CHECK(score(bo, 1) == 0);
    CHECK(score(ann, 2) == 1);
}

TEST_CASE("Golfers have played together only once their round has begun")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    int64_t id = -10;
    for (auto const& [year, count] : {std::pair(2999, 0), {2024, 1}}) {
        ann.Send("PATCH", fmt::format("3/game/{}", id),
            fmt::format(R"({{"Name":"Friday","Players":[{{"UserId":{0}}},{{"UserId":{1}}}],
            "Rounds":[{{"Id":{2},"CourseId":1001,"StartTime":"{4}-01-01T10:00:00+00:00","PrimaryConfig":{{"Id":2}}}}],
            "Groups":[{{"Id":{3},"RoundId":{2},"Players":[{{"UserId":{0}}},{{"UserId":{1}}}]}}]}})",
                ann.UserId, bo.UserId, id - 1, id - 2, year));
        CHECK(int(ann.Get("3/user/me/rounds/playedwith").Data.as_array().size()) == count);
        id -= 10;
    }
}

TEST_CASE("Who goes home after three holes has no place in the finished round, but still the result of those")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    std::string scores;
    for (int hole = 1; hole <= 9; ++hole) {
        scores += fmt::format(R"({{"RoundId":-2,"HoleNumber":{},"UserId":{},"Strokes":7}},)", hole, ann.UserId);
        if (hole <= 3)
            scores += fmt::format(R"({{"RoundId":-2,"HoleNumber":{},"UserId":{},"Strokes":2}},)", hole, bo.UserId);
    }
    scores.pop_back();
    std::string const game = fmt::format(R"({{"Name":"Friday","Players":[{{"UserId":{0}}},{{"UserId":{1}}}],
        "Rounds":[{{"Id":-2,"CourseId":1001,"StartTime":"2999-01-01T10:00:00+00:00",
            "PrimaryConfig":{{"Id":2,"UseHandicaps":true,"HandicapPercentage":100}},"GenericConfig":{{"HolesToPlay":"f9"}}}}],
        "Groups":[{{"Id":-3,"RoundId":-2,"Players":[{{"UserId":{0}}},{{"UserId":{1},"Hcp":-36.0}}]}}],"PlayedHoles":[{2}]}})",
        ann.UserId, bo.UserId, scores);
    Json const made = ann.Send("PATCH", "3/game/-1", game).Data;
    auto const listed = [](TestClient const& who) {
        return who.Get(fmt::format("2/user/{}/rounds", who.UserId)).Data.at(0);
    };
    auto const resultOf = [&](TestClient const& who) { return Integer(listed(who), "Result"); };
    std::string const toParOfBo = Text(listed(bo), "ToPar");
    CHECK(resultOf(ann) == 0); // While they play, nobody has a place.

    std::string const path = "3/game/" + std::to_string(Integer(made, "Id"));
    CHECK(ann.Send("POST",
                 fmt::format("{}/round/{}/group/{}/close", path, Integer(List(made, "Rounds").at(0), "Id"),
                     Integer(List(made, "Groups").at(0), "Id")))
              .Status
        == 200);
    CHECK(resultOf(ann) == 1);
    CHECK(resultOf(bo) == 0);
    CHECK(Text(listed(bo), "Score") == "WD");
    CHECK(Text(listed(bo), "ToPar") == toParOfBo);
    for (Json const& result : List(ann.Get(path + "?roundResults=true").Data, "PlayerRoundResults"))
        CHECK((Text(result, "PrimaryToPar") == "-") == (Integer(result, "PlayerId") == bo.UserId));

    // Nor has anybody a place as long as the last holes are a secret, and others don't see the result.
    TestClient const watcher = NewFriendOf({ann});
    auto const countShownTo = [&](TestClient const& who) {
        Json const post = who.Get(fmt::format("3/user/{}/feed", ann.UserId)).Data.at(0);
        Json const round = who.Get(fmt::format("2/user/{}/rounds", ann.UserId)).Data.at(0);
        Json const statistics =
            who.Get(fmt::format("2/user/{}/round/{}/stats", ann.UserId, Integer(round, "RoundId"))).Data.at(0);
        return !Text(post, "Title").empty() + !Text(round, "Score").empty() + !Text(round, "ToPar").empty()
            + (Integer(statistics, "HolesPlayed") > 0);
    };
    for (bool const isEnded : {false, true}) {
        Json changed = ann.Get(path).Data;
        JsonObject& round = EditList(changed.as_object(), "Rounds").at(0).as_object();
        round["IsCompleted"] = isEnded;
        round["GenericConfig"].as_object()["HideFinalHoles"] = 3;
        CHECK(ann.Send("PATCH", path, boost::json::serialize(changed)).Status == 200);
        CHECK(resultOf(ann) == int(isEnded));
        CHECK(countShownTo(watcher) == (isEnded ? 4 : 0));
        CHECK(countShownTo(ann) == 4);
    }

    CHECK(ann.Send("DELETE", path).Status == 200);
    Json const news = bo.Get("2/user/me/notifications").Data;
    for (Json const& item : ToList(news))
        CHECK(Text(item, "Body") != "has called off: Friday"); // It has been played.
}

TEST_CASE("A round is open until nobody has started, scored or changed anything in it for two days")
{
    int64_t const today = UnixNow() / 60 * 60;
    struct Step {
        double Day = 0;
        char const* What = ""; // "score", "date N" for the round, "reopen" it; "" only looks.
        bool IsOpen = true;
    };
    struct Case {
        char const* Name = "";
        double Start = 0, LastStart = 0; // Of the first and the last group, in days from today.
        std::vector<Step> Steps;
    };
    for (auto const& [name, start, lastStart, steps] :
        {
            Case{"Last week's card", -7, -7, {{0}, {0.1, "score"}, {1.9}, {2.2, "", false}}},
            Case{"A corrected date", 0, 0, {{0.1, "score"}, {0.2, "date -5"}, {2.1}, {2.3, "", false}}},
            Case{"A card entered on four evenings", -7, -7,
                {{0.1, "score"}, {1.5, "score"}, {3, "score"}, {4.5, "score"}, {6.6, "", false}}},
            Case{"Friday to Sunday", 0, 2, {{0.1, "score"}, {2.2, "score"}, {3.9}, {4.3, "", false}}},
            Case{"Corrected after its end", 0, 0, {{0.1, "score"}, {3, "score", false}, {3.1, "date -1", false}}},
            Case{"Opened again next week", 0, 0, {{0.1, "score"}, {7, "reopen"}, {8.9}, {9.1, "", false}}},
            Case{"Postponed after it was rained off", 0, 0, {{3, "", false}, {3.1, "date 7"}, {8.9}, {9.1, "", false}}},
        }) {
        CAPTURE(std::string(name));
        TestClient const ann = NewGolfer();
        TestClient const bo = NewGolfer();
        auto const dateOf = [&](double day) { return ToIso(today + int64_t(day * 86400)); };
        auto const setDay = [&](double day) { SteerClock([=] { return today + int64_t(day * 86400); }); };
        setDay(0);
        Json game = ann.Send("PATCH", "3/game/-1",
                           fmt::format(R"({{"Name":"Open","Players":[{{"UserId":{0}}},{{"UserId":{1}}}],
            "Rounds":[{{"Id":-2,"CourseId":1001,"StartTime":"{2}"}}],"Groups":[
            {{"Id":-3,"RoundId":-2,"StartTime":"{2}","Players":[{{"UserId":{0}}}]}},
            {{"Id":-4,"RoundId":-2,"StartTime":"{3}","Players":[{{"UserId":{1}}}]}}]}})",
                               ann.UserId, bo.UserId, dateOf(start), dateOf(lastStart)))
                        .Data;
        std::string const path = fmt::format("3/game/{}", Integer(game, "Id"));
        int64_t const roundId = Integer(List(game, "Rounds").at(0), "Id");
        int hole = 0;
        for (auto const& [day, what, isOpen] : steps) {
            CAPTURE(day);
            setDay(day);
            std::string const action = what;
            if (action == "score") {
                std::string const score = fmt::format(
                    R"([{{"RoundId":{},"HoleNumber":{},"UserId":{},"Strokes":4}}])", roundId, ++hole, bo.UserId);
                CHECK(bo.Send("PATCH", path + "/playedholes", score).Status == 200);
            } else if (action == "reopen") {
                for (bool const isOver : {true, false}) {
                    game = ann.Get(path).Data;
                    game.at("Rounds").at(0).as_object()["IsCompleted"] = isOver;
                    CHECK(ann.Send("PATCH", path, boost::json::serialize(game)).Status == 200);
                }
            } else if (action.starts_with("date")) {
                game = ann.Get(path).Data;
                std::string const date = dateOf(std::stod(action.substr(5)));
                game.at("Rounds").at(0).as_object()["StartTime"] = date;
                for (Json& group : game.at("Groups").as_array())
                    group.as_object()["StartTime"] = date;
                CHECK(ann.Send("PATCH", path, boost::json::serialize(game)).Status == 200);
            }
            game = bo.Get(path).Data;
            CHECK(Flag(game, "IsCompleted") != isOpen);
            // As phones tell it that have no network.
            CHECK((Text(List(game, "Rounds").at(0), "OpenUntil") > dateOf(day)) == isOpen);
            if (hole > 0)
                CHECK(Flag(bo.Get("2/user/me/rounds").Data.at(0), "GameCompleted") != isOpen);
        }
    }
    SteerClock({});
}

TEST_CASE("A round that a partner has ended stays ongoing for whoever has still to send its handicap card")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    std::string const game = fmt::format(R"({{"Name":"Medal","Players":[{{"UserId":{0}}},{{"UserId":{1}}}],
        "Rounds":[{{"Id":-2,"CourseId":1001,"StartTime":"{2}"}}],
        "Groups":[{{"Id":-3,"RoundId":-2,"Players":[{{"UserId":{0}}},{{"UserId":{1},"HcpStatus":"MARKED"}}]}}],
        "PlayedHoles":[{{"RoundId":-2,"HoleNumber":1,"UserId":{0},"Strokes":4}},
            {{"RoundId":-2,"HoleNumber":1,"UserId":{1},"Strokes":4}}]}})",
        ann.UserId, bo.UserId, ToIso(UnixNow()));
    Json const made = ann.Send("PATCH", "3/game/-1", game).Data;
    std::string const close = fmt::format("3/game/{}/round/{}/group/{}/close", Integer(made, "Id"),
        Integer(List(made, "Rounds").at(0), "Id"), Integer(List(made, "Groups").at(0), "Id"));
    REQUIRE(ann.Send("POST", close).Status == 200);
    CHECK(ann.Get("2/user/me/ongoingrounds").Data.as_array().empty());
    CHECK(bo.Get("2/user/me/ongoingrounds").Data.as_array().size() == 1);
    SteerClock([now = UnixNow()] { return now + 3 * 86400; });
    CHECK(bo.Get("2/user/me/ongoingrounds").Data.as_array().empty());
    SteerClock({});
}

TEST_CASE("Who organises an event or belongs to it finds it without playing, once its rounds are over in the history")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    TestClient const cy = NewGolfer();
    int64_t const now = UnixNow();
    std::string const game = fmt::format(R"({{"Name":"Cup","TournamentType":"user",
        "Players":[{{"UserId":{0}}},{{"UserId":{1}}}],"Rounds":[{{"Id":-2,"CourseId":1001,"StartTime":"{2}"}}],
        "Groups":[{{"Id":-3,"RoundId":-2,"Players":[{{"UserId":{0}}}]}}],
        "PlayedHoles":[{{"RoundId":-2,"HoleNumber":1,"UserId":{0},"Strokes":5}}]}})",
        bo.UserId, cy.UserId, ToIso(now - 5 * 86400));
    REQUIRE(ann.Send("PATCH", "3/game/-1", game).Status == 200);
    auto const count = [](TestClient const& golfer, char const* list) {
        return golfer.Get(std::string("2/user/me/") + list).Data.as_array().size();
    };
    CHECK(count(ann, "ongoingrounds") == 1);
    CHECK(count(ann, "rounds") == 0);
    SteerClock([now] { return now + 3 * 86400; });
    CHECK(count(ann, "ongoingrounds") == 0);
    for (TestClient const& golfer : {ann, bo, cy})
        CHECK(count(golfer, "rounds") == 1);
    SteerClock({});
}

TEST_CASE("When a round that nobody ends is over by itself, who went home early has no place any more")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    int64_t const now = UnixNow();
    std::string scores;
    for (int hole = 1; hole <= 9; ++hole)
        scores += fmt::format(R"({{"RoundId":-2,"HoleNumber":{},"UserId":{},"Strokes":7}},)", hole, ann.UserId);
    std::string const game = fmt::format(R"({{"Name":"Forgotten","Players":[{{"UserId":{0}}},{{"UserId":{1}}}],
        "Rounds":[{{"Id":-2,"CourseId":1001,"StartTime":"{3}","PrimaryConfig":{{"Id":2}},"GenericConfig":{{"HolesToPlay":"f9"}}}}],
        "Groups":[{{"Id":-3,"RoundId":-2,"Players":[{{"UserId":{0}}},{{"UserId":{1}}}]}}],
        "PlayedHoles":[{2}{{"RoundId":-2,"HoleNumber":1,"UserId":{1},"Strokes":2}}]}})",
        ann.UserId, bo.UserId, scores, ToIso(now));
    REQUIRE(ann.Send("PATCH", "3/game/-1", game).Status == 200);

    auto const listed = [](TestClient const& who) { return who.Get("2/user/me/rounds").Data.at(0); };
    CHECK_FALSE(Flag(listed(ann), "GameCompleted"));
    SteerClock([now] { return now + 3 * 86400; });
    CHECK(Integer(listed(ann), "Result") == 1);
    CHECK(Integer(listed(bo), "Result", -1) == 0);
    SteerClock({});
}

TEST_CASE("A partner has played the holes of a shared ball, but none when only the other one came")
{
    constexpr int BetterBall = 4;
    constexpr int Foursome = 19;
    for (int const format : {BetterBall, Foursome}) {
        CAPTURE(format);
        TestClient const ann = NewGolfer();
        TestClient const bo = NewGolfer();
        std::string const game = fmt::format(R"({{"Name":"Pairs","Teams":[{{"Id":-4}}],
            "Players":[{{"UserId":{0},"Team":{{"Id":-4}}}},{{"UserId":{1},"Team":{{"Id":-4}}}}],
            "Rounds":[{{"Id":-2,"CourseId":1001,"StartTime":"{2}","PrimaryConfig":{{"Id":{3}}}}}],
            "Groups":[{{"Id":-3,"RoundId":-2,"Status":"closed","Players":[{{"UserId":{0}}},{{"UserId":{1}}}]}}],
            "PlayedHoles":[{{"RoundId":-2,"HoleNumber":1,"UserId":{4},"Strokes":4}}]}})",
            ann.UserId, bo.UserId, ToIso(UnixNow()), format, format == Foursome ? -4 : ann.UserId);
        REQUIRE(ann.Send("PATCH", "3/game/-1", game).Status == 200);
        auto const listed = [](TestClient const& who) { return who.Get("2/user/me/rounds").Data.as_array().size(); };
        CHECK(listed(ann) == 1);
        CHECK(listed(bo) == (format == Foursome ? 1 : 0));
    }
}

TEST_CASE("The best score of every hole is kept, with what a round has improved")
{
    TestClient const client = NewGolfer();
    auto const play = [&](int localId, char const* day, int strokes) {
        std::string const game = fmt::format(R"({{"Name":"Practice","Players":[{{"UserId":{0}}}],
            "Rounds":[{{"Id":{1},"CourseId":1001,"StartTime":"{2}T10:00:00+00:00"}}],
            "Groups":[{{"Id":{4},"RoundId":{1},"StartTime":"{2}T10:20:00+00:00","Players":[{{"UserId":{0}}}]}}],
            "PlayedHoles":[{{"RoundId":{1},"HoleNumber":1,"UserId":{0},"Strokes":{3}}}]}})",
            client.UserId, localId, day, strokes, localId - 2);
        Json const made = client.Send("PATCH", "3/game/" + std::to_string(localId - 1), game).Data;
        return std::to_string(Integer(List(made, "Rounds").at(0), "Id"));
    };
    std::string const first = play(-10, "2025-05-01", 6);
    std::string const second = play(-20, "2025-06-01", 4);
    std::string const third = play(-30, "2025-07-01", 7);

    auto const firstHole = [&](std::string const& path) {
        return client.Get("2/user/me/" + path + "/eclectic").Data.at(0);
    };
    CHECK(Text(firstHole("course/1001"), "Strokes") == "4");
    CHECK(Text(firstHole("round/" + first), "Strokes") == "6");
    CHECK(Integer(firstHole("round/" + second), "RoundDelta") == -2);
    CHECK(Integer(firstHole("round/" + third), "RoundDelta") == 0);
}

TEST_CASE("Friends read the strokes of a round that was broken off, and no figure after a ball picked up")
{
    constexpr int StrokePlay = 2;
    constexpr int Skins = 13;
    for (auto const& [format, lastStrokes] :
        {std::pair(StrokePlay, 6), std::pair(StrokePlay, 0), std::pair(Skins, 6), std::pair(Skins, 0)}) {
        CAPTURE(format);
        CAPTURE(lastStrokes);
        TestClient const ann = NewGolfer();
        TestClient const bo = NewFriendOf({ann});
        std::string const game = fmt::format(R"({{"Name":"Rain","Players":[{{"UserId":{0}}},{{"UserId":{1}}}],
            "Rounds":[{{"Id":-2,"CourseId":1001,"StartTime":"{2}","PrimaryConfig":{{"Id":{3}}}}}],
            "Groups":[{{"Id":-3,"RoundId":-2,"Status":"closed","Players":[{{"UserId":{0}}},{{"UserId":{1}}}]}}],
            "PlayedHoles":[{{"RoundId":-2,"HoleNumber":1,"UserId":{0},"Strokes":5}},
                {{"RoundId":-2,"HoleNumber":2,"UserId":{0},"Strokes":{4}}}]}})",
            ann.UserId, bo.UserId, ToIso(UnixNow()), format, lastStrokes);
        REQUIRE(ann.Send("PATCH", "3/game/-1", game).Status == 200);
        std::string const title = Text(bo.Get(fmt::format("3/user/{}/feed", ann.UserId)).Data.at(0), "Title");
        Json const activity = bo.Get("2/user/me/community/activity").Data.at(0);
        if (lastStrokes > 0) {
            CHECK(title.starts_with("11 ("));
        } else {
            CHECK(title.empty());
            CHECK(Text(activity, "Score") == "-");
            CHECK(Text(activity, "ScoreBackgroundColor") != "#D0021B"); // That of a result under par.
        }
    }
}
