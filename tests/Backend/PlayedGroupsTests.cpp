#include <random>
#include <set>

#include <doctest/doctest.h>
#include <fmt/format.h>

#include "Backend/Games/GameRecord.h"
#include "Backend/Server.h"
#include "Backend/TestServer.h"

using namespace Lark::Backend;

namespace {

constexpr int Seeds = 12;
constexpr int Steps = 12;

// Four golfers have played two holes of an event's first round, and a fifth one waits for a place. The changes are those
// that phones make: to the event as it is, or to the copy that they have had since before the first score.
struct PlayedEvent {
    std::vector<TestClient> Golfers{NewGolfer(), NewGolfer(), NewGolfer(), NewGolfer(), NewGolfer()};
    TestClient const& Organiser = Golfers[0];
    std::string Path; // Of the game that has the groups.
    Json Before; // Without scores.
    std::mt19937 Random;
    int LocalId = 0; // The phone gives each of its own only once.

    int64_t Id(size_t golfer) const { return Golfers[golfer].UserId; }
    size_t Pick(size_t count) { return Random() % count; }

    // Every phone sends what it has changed in its own copy, so an old copy comes from one that has sent nothing yet.
    Json Send(std::string const& path, Json const& record) const
    {
        TestAnswer const answer =
            AnotherPhoneOf(Organiser).Send("PATCH", path + "?roundResults=True", boost::json::serialize(record));
        REQUIRE(answer.Status == 200);
        return answer.Data;
    }

    void Make(std::string const& path, char const* method, std::string const& type, int format,
        std::initializer_list<int> handicaps)
    {
        LocalId -= 10;
        JsonArray players, places;
        for (int const handicap : handicaps) {
            auto const index = int(players.size());
            players.push_back(JsonObject{{"UserId", Id(size_t(index))}, {"Hcp", -handicap},
                {"SuperTeam", JsonObject{{"Id", index % 2 + 1}, {"Order", index / 2 + 1}}},
                {"Team", JsonObject{{"Id", LocalId - (index < 2 ? 5 : 6)}, {"Order", index % 2 + 1}}}});
            places.push_back(JsonObject{{"UserId", Id(size_t(index))}, {"Hcp", -handicap}, {"Order", index + 1}});
        }
        JsonObject const config{{"Id", format}, {"UseHandicaps", true}, {"HandicapPercentage", 100}};
        auto const round = [&](int id) {
            return JsonObject{{"Id", LocalId - id}, {"CourseId", 1001}, {"StartTime", "2999-06-01T06:00:00+00:00"},
                {"PrimaryConfig", config}};
        };
        auto const group = [&](int id, int roundId) {
            return JsonObject{{"Id", LocalId - id}, {"RoundId", LocalId - roundId}, {"Players", places}};
        };
        JsonObject game{{"Id", LocalId - 1}, {"Name", "Autumn Cup"}, {"TournamentType", type},
            {"Rounds", JsonArray{round(2)}}, {"Groups", JsonArray{group(3, 2)}},
            {"Teams", JsonArray{JsonObject{{"Id", LocalId - 5}}, JsonObject{{"Id", LocalId - 6}}}},
            {"Players", players}};
        if (type == "user") {
            EditList(game, "Rounds").push_back(round(7));
            EditList(game, "Groups").push_back(group(8, 7));
        }
        TestAnswer const answer = Organiser.Send(method, path, boost::json::serialize(game));
        CAPTURE(answer.Body);
        REQUIRE(answer.Status == 200);
        Before = answer.Data;
        Path = "3/game/" + std::to_string(Integer(Before, "Id"));
    }

    int64_t RoundId() const { return Integer(List(Before, "Rounds").at(0), "Id"); }

    // Strokes over par, hole after hole.
    void Score(std::initializer_list<std::array<int, 2>> cards) const
    {
        JsonArray scores;
        size_t golfer = 0;
        for (auto const& card : cards) {
            for (size_t hole = 0; hole < card.size(); ++hole) {
                int64_t const par = Integer(List(List(Before, "Courses").at(0), "Holes").at(hole), "Par");
                scores.push_back(JsonObject{{"RoundId", RoundId()}, {"UserId", Id(golfer)}, {"HoleNumber", hole + 1},
                    {"Strokes", par + card[hole]}});
            }
            ++golfer;
        }
        REQUIRE(Organiser.Send("PATCH", Path + "/playedholes", boost::json::serialize(scores)).Status == 200);
    }

    // Out of every group, as a phone does that knows no scores.
    static void TakeOut(Json& game, int64_t userId)
    {
        for (Json& group : EditList(game.as_object(), "Groups")) {
            if (Json* const place = FindItem(EditList(group.as_object(), "Players"), "UserId", userId))
                place->as_object()["IsDeleted"] = true;
        }
    }

    // Whoever has stood in the group takes the old place, and others come with today's handicap.
    static void PutIn(Json& game, int64_t userId)
    {
        for (Json& group : EditList(game.as_object(), "Groups")) {
            JsonArray& places = EditList(group.as_object(), "Players");
            if (Json* const known = FindItem(places, "UserId", userId))
                known->as_object()["IsDeleted"] = false;
            else
                places.push_back(JsonObject{{"UserId", userId}, {"Hcp", -3}, {"Order", 1}});
        }
    }

    static JsonObject& Player(Json& game, int64_t userId)
    {
        JsonArray& players = EditList(game.as_object(), "Players");
        Json* const known = FindItem(players, "UserId", userId);
        return (known ? *known : players.emplace_back(JsonObject{{"UserId", userId}, {"Hcp", -3}})).as_object();
    }

    // Replaces, moves, removes or puts back somebody.
    std::string ChangeSomething(std::string const& path, Json game, char const* membership)
    {
        size_t const who = Pick(Golfers.size()), other = Pick(Golfers.size());
        JsonObject& player = Player(game, Id(who));
        JsonArray const& teams = List(game, "Teams");
        int64_t const teamId =
            std::string_view(membership) == "Team" ? Integer(teams.at(Pick(teams.size())), "Id") : int(Pick(2)) + 1;
        Json const team = JsonObject{{"Id", teamId}, {"Order", 1}};
        std::string done;
        switch (Pick(4)) {
        case 0:
            done = fmt::format("replace {} by {}", who, other);
            player[membership] = JsonObject{{"Id", 0}, {"Order", 0}};
            TakeOut(game, Id(who));
            Player(game, Id(other))[membership] = team;
            Player(game, Id(other))["IsDeleted"] = false;
            PutIn(game, Id(other));
            break;
        case 1:
            done = fmt::format("move {} to {}", who, teamId);
            player[membership] = team;
            break;
        case 2:
            done = fmt::format("remove {}", who);
            player[membership] = JsonObject{{"Id", 0}, {"Order", 0}};
            player["IsDeleted"] = true;
            TakeOut(game, Id(who));
            break;
        default:
            done = fmt::format("put {} back", who);
            player["IsDeleted"] = player["HasLeft"] = false;
            player["Hcp"] = -3;
            player[membership] = team;
            PutIn(game, Id(who));
        }
        Send(path, game);
        return done;
    }

    // Somebody else than the organiser leaves, or deletes the round from their history.
    std::string Go(std::string const& eventPath)
    {
        size_t const who = 1 + Pick(Golfers.size() - 1);
        if (Pick(2) == 0) {
            Golfers[who].Send("DELETE", fmt::format("2/user/me/round/{}", RoundId()));
            return fmt::format("{} deletes the round", who);
        }
        Golfers[who].Send("DELETE", "3/user/me/" + eventPath.substr(2));
        return fmt::format("{} leaves", who);
    }

    // The rounds in the golfer's lists, by their places in the game.
    std::string History(size_t golfer) const
    {
        Json const shown = Golfers[golfer].Get("2/user/me/rounds").Data;
        std::string text;
        for (size_t i = 0; i < List(Before, "Rounds").size(); ++i) {
            if (FindItem(ToList(shown), "RoundId", Integer(List(Before, "Rounds").at(i), "Id")))
                text += std::to_string(i + 1);
        }
        return text;
    }
};

}

TEST_CASE_FIXTURE(PlayedEvent, "The standing of a tournament's finished round outlives every change of its players")
{
    for (int seed = 1; seed <= Seeds; ++seed) {
        CAPTURE(seed);
        Random.seed(unsigned(seed));
        // Better ball, net. A player with 18 gets a stroke on each hole.
        Make(fmt::format("3/game/{}", LocalId - 11), "PATCH", "user", 4, {18, 0, 18, 0});
        Score({{0, 0}, {1, 1}, {2, 1}, {0, 1}});
        Json ended = Before;
        EditList(ended.as_object(), "Rounds").at(0).as_object()["IsCompleted"] = true;
        Send(Path, ended);
        auto const standing = [&] {
            Json const game = Organiser.Get(Path + "?roundResults=True").Data;
            std::string text;
            for (Json const& team : List(Before, "Teams")) {
                for (Json const& result : List(game, "PlayerRoundResults")) {
                    if (Integer(result, "RoundId") == RoundId() && Integer(result, "PlayerId") == Integer(team, "Id"))
                        text += Text(result, "PrimaryToPar") + " ";
                }
            }
            return text;
        };
        std::string steps;
        CAPTURE(steps);
        REQUIRE(standing() == "-2 E ");
        for (int step = 0; step < Steps; ++step) {
            steps += (Pick(4) == 0 ? Go(Path)
                                   : ChangeSomething(Path, Pick(3) == 0 ? Before : Organiser.Get(Path).Data, "Team"))
                + ", ";
            REQUIRE(standing() == "-2 E ");
        }
    }
}

TEST_CASE_FIXTURE(
    PlayedEvent, "A round of a tournament is missed without a place in it, or without a score when it is over")
{
    constexpr int strokePlay = 2;
    Make(fmt::format("3/game/{}", LocalId - 11), "PATCH", "user", strokePlay, {0, 0, 0, 0});
    Json game = Before;
    JsonArray& groups = EditList(game.as_object(), "Groups");
    EditList(groups.at(0).as_object(), "Players").at(3).as_object()["IsDeleted"] = true;
    Player(game, Id(4));
    groups.push_back(JsonObject{{"Id", LocalId - 9}, {"RoundId", RoundId()},
        {"Players", JsonArray{JsonObject{{"UserId", Id(4)}, {"Order", 1}}}}});
    Send(Path, game);
    auto const findMissing = [&] {
        std::set<int64_t> missing;
        for (Json const& result : List(Organiser.Get(Path + "?roundResults=True").Data, "PlayerRoundResults")) {
            if (Integer(result, "HolesPlayed") == 0)
                missing.insert(Integer(result, "PlayerId"));
        }
        return missing;
    };
    CHECK(findMissing().empty());
    Score({{0, 0}, {1, 1}});
    CHECK(findMissing() == std::set{Id(3)});
    game = Organiser.Get(Path).Data;
    EditList(game.as_object(), "Groups").at(0).as_object()["Status"] = "closed";
    Send(Path, game);
    CHECK(findMissing() == std::set{Id(2), Id(3)}); // The other group is still out.
    EditList(game.as_object(), "Rounds").at(0).as_object()["IsCompleted"] = true;
    Send(Path, game);
    CHECK(findMissing() == std::set{Id(2), Id(3), Id(4)});
}

TEST_CASE_FIXTURE(PlayedEvent,
    "A tournament takes any format and loses no score by it, until groups have finished that it doesn't fit")
{
    constexpr int strokePlay = 2, stableford = 3, betterBall = 4;
    struct Case {
        int Format = 0;
        bool DropsGroups = false; // As the phone does for a format in pairs.
        bool HasScores = false, HasEnded = false;
        bool IsTaken = false;
        bool HasLeaver = false; // Who would get new partners in the old team.
    };
    for (auto const& [format, dropsGroups, hasScores, hasEnded, isTaken, hasLeaver] : {
             Case{betterBall, true, false, false, true}, Case{betterBall, true, true, false, true},
             Case{betterBall, true, true, false, true, /*HasLeaver=*/true}, Case{betterBall, true, true, true, false},
             Case{stableford, false, true, false, true}, Case{stableford, false, true, true, false},
             Case{stableford, false, false, true, true}, // It was rained off.
         }) {
        CAPTURE(format);
        CAPTURE(hasScores);
        CAPTURE(hasEnded);
        Make(fmt::format("3/game/{}", LocalId - 11), "PATCH", "user", strokePlay, {0, 0, 0, 0});
        auto const choose = [](Json& game, int formatId) {
            JsonObject const config{{"Id", formatId}};
            JsonObject& formats = game.as_object()["RoundTemplate"].as_object();
            formats["Version"] = Integer(formats, "Version") + 1;
            formats["PrimaryGame"] = formatId;
            formats["PrimaryConfig"] = config;
            for (Json& round : EditList(game.as_object(), "Rounds")) {
                round.as_object()["PrimaryGame"] = formatId;
                round.as_object()["PrimaryConfig"] = config;
            }
        };
        Json game = Before;
        game.as_object()["RoundTemplate"] = JsonObject{{"Id", LocalId - 9}};
        choose(game, strokePlay);
        game = Send(Path, game);
        if (hasScores)
            Score({{0, 0}, {1, 1}});
        if (hasLeaver)
            REQUIRE(Golfers[1].Send("DELETE", "3/user/me/" + Path.substr(2)).Status == 200);
        Json const stale = game; // The phone that chooses doesn't know of the scores.
        if (hasEnded) {
            EditList(game.as_object(), "Groups").at(0).as_object()["Status"] = "closed";
            Send(Path, game);
        }
        game = stale;
        choose(game, format);
        if (dropsGroups) {
            for (char const* list : {"Groups", "Teams"}) {
                for (Json& item : EditList(game.as_object(), list))
                    item.as_object()["IsDeleted"] = true;
            }
            for (Json& player : EditList(game.as_object(), "Players"))
                player.as_object()["Team"] = JsonObject{{"Id", 0}, {"Order", 0}};
        }
        game = Send(Path, game);
        CHECK(Integer(Member(game, "RoundTemplate"), "PrimaryGame") == (isTaken ? format : strokePlay));
        CHECK(Integer(List(game, "Rounds").at(1), "PrimaryGame") == (isTaken ? format : strokePlay));
        auto const countIn = [&](char const* list) {
            return std::ranges::count_if(List(game, list), [](Json const& item) { return !Flag(item, "IsDeleted"); });
        };
        CHECK(countIn("Groups") == (dropsGroups && isTaken ? 0 : 2));
        CHECK(countIn("Teams") == (dropsGroups && isTaken ? 0 : 2));
        CHECK(List(Organiser.Get(Path + "?playedHoles=True").Data, "PlayedHoles").size() == (hasScores ? 4 : 0));
    }
}

TEST_CASE_FIXTURE(
    PlayedEvent, "A free place in a group that plays takes a golfer who comes late, until the group has ended")
{
    Make(fmt::format("3/game/{}", LocalId - 11), "PATCH", "user", /*format=*/2, {0, 0});
    Score({{0, 0}, {1, 1}});
    auto const countPlaces = [&](Json const& game) {
        return std::ranges::count_if(
            List(List(game, "Groups").at(0), "Players"), [](Json const& place) { return !Flag(place, "IsDeleted"); });
    };
    for (size_t const golfer : {2, 3}) {
        Json game = Organiser.Get(Path).Data;
        Player(game, Id(golfer));
        EditList(EditList(game.as_object(), "Groups").at(0).as_object(), "Players")
            .push_back(JsonObject{{"UserId", Id(golfer)}, {"Order", golfer + 1}});
        game = Send(Path, game);
        CHECK(countPlaces(game) == 3);
        EditList(game.as_object(), "Groups").at(0).as_object()["Status"] = "closed";
        Send(Path, game);
    }
}

TEST_CASE_FIXTURE(
    PlayedEvent, "Who leaves a tournament during a round plays it to its end, however the others are rearranged")
{
    for (bool const isReplaced : {false, true}) {
        CAPTURE(isReplaced);
        Make(fmt::format("3/game/{}", LocalId - 11), "PATCH", "user", /*format=*/2, {0, 0});
        Score({{0, 0}, {1, 1}});
        REQUIRE(Golfers[1].Send("DELETE", "3/user/me/" + Path.substr(2)).Status == 200);
        Json game = Organiser.Get(Path).Data;
        if (isReplaced) {
            Player(game, Id(2));
            TakeOut(game, Id(1));
            PutIn(game, Id(2));
        } else {
            for (Json& group : EditList(game.as_object(), "Groups"))
                group.as_object()["IsDeleted"] = true;
        }
        game = Send(Path, game);
        CHECK(KnownGame(game.as_object()).HasPlace(RoundId(), Id(0)) == isReplaced);
        CHECK(KnownGame(game.as_object()).HasPlace(RoundId(), Id(2)) == isReplaced);
        std::string const score =
            fmt::format(R"([{{"RoundId":{},"UserId":{},"HoleNumber":3,"Strokes":4}}])", RoundId(), Id(1));
        CHECK(Golfers[1].Send("PATCH", Path + "/playedholes", score).Status == 200);
        CHECK(History(1) == "1");
    }
}

TEST_CASE_FIXTURE(PlayedEvent, "Hidden final holes count for other groups once the organiser has ended the round")
{
    constexpr int strokePlay = 2;
    Make(fmt::format("3/game/{}", LocalId - 11), "PATCH", "user", strokePlay, {0, 0});
    Json game = Before;
    JsonObject& round = EditList(game.as_object(), "Rounds").at(0).as_object();
    round["GenericConfig"] = JsonObject{{"HideFinalHoles", 17}, {"HolesToPlay", "18"}};
    Send(Path, game);
    Score({{0, 3}});
    auto const seenBy = [&](TestClient const& golfer) {
        Json const shown = golfer.Get(Path + "?roundResults=True").Data;
        return Text(Find(List(shown, "PlayerRoundResults"), "PlayerId", Organiser.UserId), "PrimaryToPar");
    };
    CHECK(seenBy(Golfers[1]) == "+3");
    CHECK(seenBy(Golfers[4]) == "E");
    round["IsCompleted"] = true;
    Send(Path, game);
    CHECK(seenBy(Golfers[4]) == "+3");
}

TEST_CASE_FIXTURE(PlayedEvent, "Who has a place in a round hears that it is removed, unless it is over")
{
    Make(fmt::format("3/game/{}", LocalId - 11), "PATCH", "user", /*format=*/2, {0, 0, 0, 0});
    for (char const* change : {"IsConfigured", "IsCompleted", "IsDeleted"}) {
        Json game = Organiser.Get(Path).Data;
        (std::string_view(change) == "IsConfigured" ? game : EditList(game.as_object(), "Rounds").at(0))
            .as_object()[change] = true;
        Send(Path, game);
    }
    auto const countNews = [&](char const* text) {
        Json const news = Golfers[1].Get("2/user/me/notifications").Data;
        return std::ranges::count(
            ToList(news), text + std::string("Autumn Cup"), [](Json const& item) { return Text(item, "Body"); });
    };
    CHECK(countNews("has called off a round of: ") == 0);
    Json game = Organiser.Get(Path).Data;
    for (Json& round : EditList(game.as_object(), "Rounds"))
        round.as_object()["IsDeleted"] = true;
    Send(Path, game);
    CHECK(countNews("has called off a round of: ") == 1);
    REQUIRE(Organiser.Send("DELETE", Path).Status == 200);
    CHECK(countNews("has called off: ") == 1); // Its other rounds were still to come.
}

TEST_CASE_FIXTURE(PlayedEvent, "The standing of a Red-vs-Blue event outlives every change of its players")
{
    for (int seed = 1; seed <= Seeds; ++seed) {
        CAPTURE(seed);
        Random.seed(unsigned(seed));
        JsonArray players;
        for (size_t i = 0; i < 4; ++i)
            players.push_back(
                JsonObject{{"UserId", Id(i)}, {"Hcp", 0}, {"SuperTeam", JsonObject{{"Id", i % 2 + 1}, {"Order", 1}}}});
        Json const event = Send(fmt::format("3/game/{}", LocalId - 9),
            JsonObject{{"Id", LocalId - 9}, {"Name", "Cup"}, {"TournamentType", "rvb"},
                {"SuperTeams", JsonArray{JsonObject{{"Id", 1}}, JsonObject{{"Id", 2}}}}, {"Players", players}});
        std::string const eventPath = "3/game/" + std::to_string(Integer(event, "Id"));
        // Two singles: red leads in the first, the second is tied.
        Make(eventPath + "/children", "POST", "rvb", 23, {0, 0, 0, 0});
        Score({{0, 0}, {1, 1}, {0, 1}, {1, 0}});
        Json ended = Before;
        EditList(ended.as_object(), "Rounds").at(0).as_object()["IsCompleted"] = true;
        Send(Path, ended);
        auto const standing = [&] {
            std::string text;
            for (Json const& side : List(Organiser.Get(eventPath + "/rvb/result").Data, "Results"))
                text += fmt::format("{} ", Real(side, "Score"));
            return text;
        };
        std::string steps;
        CAPTURE(steps);
        REQUIRE(standing() == "1.5 0.5 ");
        for (int step = 0; step < Steps; ++step) {
            size_t const kind = Pick(4);
            steps +=
                (kind == 0 ? Go(eventPath)
                        : kind == 1
                        ? ChangeSomething(Path, Pick(3) == 0 ? Before : Organiser.Get(Path).Data, "Team")
                        : ChangeSomething(eventPath, Pick(3) == 0 ? event : Organiser.Get(eventPath).Data, "SuperTeam"))
                + ", ";
            REQUIRE(standing() == "1.5 0.5 ");
        }
    }
}

TEST_CASE_FIXTURE(PlayedEvent, "A new format dissolves the matches of a Red-vs-Blue round, unless it is over")
{
    JsonArray players;
    for (size_t i = 0; i < 4; ++i)
        players.push_back(JsonObject{{"UserId", Id(i)}, {"SuperTeam", JsonObject{{"Id", i % 2 + 1}, {"Order", 1}}}});
    Json const event = Send("3/game/-9",
        JsonObject{{"Id", -9}, {"Name", "Cup"}, {"TournamentType", "rvb"},
            {"SuperTeams", JsonArray{JsonObject{{"Id", 1}}, JsonObject{{"Id", 2}}}}, {"Players", players}});
    Make(fmt::format("3/game/{}/children", Integer(event, "Id")), "POST", "rvb", 23, {0, 0, 0, 0});
    for (bool const isOver : {true, false}) {
        if (!isOver)
            Make(fmt::format("3/game/{}/children", Integer(event, "Id")), "POST", "rvb", 23, {0, 0, 0, 0});
        Score({{0, 0}, {1, 1}, {0, 1}, {1, 0}});
        Json ended = Before;
        if (isOver)
            EditList(ended.as_object(), "Groups").at(0).as_object()["Status"] = "closed";
        Send(Path, ended);
        Json chosen = Before;
        JsonObject& round = EditList(chosen.as_object(), "Rounds").at(0).as_object();
        round["PrimaryGame"] = 24;
        round["PrimaryConfig"] = JsonObject{{"Id", 24}};
        EditList(chosen.as_object(), "Groups").at(0).as_object()["IsDeleted"] = true;
        Json const game = Send(Path, chosen);
        CHECK(IsDeleted(List(game, "Groups").at(0)) == !isOver);
        CHECK(Integer(Member(List(game, "Rounds").at(0), "PrimaryConfig"), "Id") == (isOver ? 23 : 24));
    }
}

TEST_CASE_FIXTURE(PlayedEvent, "A round with scores is deleted from one's own history alone")
{
    SUBCASE("of a tournament")
    {
        Make("3/game/-11", "PATCH", "user", 2, {18, 0});
        Score({{0, 0}, {1, 1}});
        REQUIRE(Golfers[1].Send("DELETE", fmt::format("2/user/me/round/{}", RoundId())).Status == 200);
        CHECK(History(0) == "12");
        CHECK(History(1) == "2");
    }
    SUBCASE("of a tournament that the golfer leaves: only the round to come")
    {
        Make("3/game/-11", "PATCH", "user", 2, {18, 0});
        Score({{0, 0}, {1, 1}});
        REQUIRE(Golfers[1].Send("DELETE", "3/user/me/" + Path.substr(2)).Status == 200);
        CHECK(History(0) == "12");
        CHECK(History(1) == "1");
        Json const left = Organiser.Get(Path).Data;
        CHECK(Integer(Member(*FindItem(List(left, "Players"), "UserId", Id(1)), "Team"), "Id") == 0);
        Json const news = Golfers[0].Get("2/user/me/notifications").Data;
        CHECK(boost::json::serialize(news).find("no longer plays in: Autumn Cup") != std::string::npos);
    }
    SUBCASE("with friends, also by who has made it")
    {
        Make("3/game/-11", "PATCH", "", 2, {18, 0});
        Score({{0, 0}, {1, 1}});
        REQUIRE(Organiser.Send("DELETE", "3/user/me/" + Path.substr(2)).Status == 200);
        CHECK(History(0) == "");
        CHECK(History(1) == "1");
        Json const game = Golfers[1].Get(Path + "?playedHoles=True").Data;
        CHECK(List(game, "PlayedHoles").size() == 4);
        CHECK(Integer(game, "CreatorId") == Id(1));
        REQUIRE(Golfers[1].Send("DELETE", "3/user/me/" + Path.substr(2)).Status == 200);
        CHECK(Golfers[1].Get(Path).Status == 404); // Nobody has it any more.
    }
    SUBCASE("with friends, whose scores somebody keeps without playing")
    {
        Make("3/game/-11", "PATCH", "", 2, {18, 0});
        Json others = Before;
        Player(others, Id(0))["IsDeleted"] = true;
        TakeOut(others, Id(0));
        Send(Path, others);
        std::string const score =
            fmt::format(R"([{{"RoundId":{},"UserId":{},"HoleNumber":1,"Strokes":4}}])", RoundId(), Id(1));
        REQUIRE(Organiser.Send("PATCH", Path + "/playedholes", score).Status == 200);
        REQUIRE(Golfers[1].Send("DELETE", "3/user/me/" + Path.substr(2)).Status == 200);
        CHECK(List(Organiser.Get(Path + "?playedHoles=True").Data, "PlayedHoles").size() == 1);
    }
}

TEST_CASE_FIXTURE(
    PlayedEvent, "A tournament whose organiser deletes the account goes on with another one, and a free place")
{
    Make("3/game/-11", "PATCH", "user", 2, {18, 0});
    Score({{0, 0}, {1, 1}});
    REQUIRE(Organiser.Send("DELETE", "2/user/me").Status == 200);

    Json const game = Golfers[1].Get(Path).Data;
    CHECK(Integer(game, "CreatorId") == Id(1));
    JsonArray const& rounds = List(game, "Rounds");
    CHECK(KnownGame(game.as_object()).HasPlace(Integer(rounds.at(0), "Id"), Id(0))); // As it was played.
    CHECK(!KnownGame(game.as_object()).HasPlace(Integer(rounds.at(1), "Id"), Id(0)));
    std::string const news = boost::json::serialize(Golfers[1].Get("2/user/me/notifications").Data);
    CHECK(news.find("made you the organiser of: Autumn Cup") != std::string::npos);
}

TEST_CASE_FIXTURE(PlayedEvent, "Whoever made a game deletes the account after its rounds, and another player can go on")
{
    for (char const* type : {"user", ""}) {
        CAPTURE(type);
        Golfers[0] = NewGolfer();
        Make(fmt::format("3/game/{}", LocalId - 11), "PATCH", type, 2, {18, 0});
        for (Json& round : EditList(Before.as_object(), "Rounds"))
            round.as_object()["StartTime"] = "2026-01-03T06:00:00+00:00";
        Send(Path, Before);
        REQUIRE(Organiser.Send("DELETE", "2/user/me").Status == 200);

        Json const game = Golfers[1].Get(Path).Data;
        CHECK(Integer(game, "CreatorId") == Id(1));
        CHECK(KnownGame(game.as_object()).HasPlace(RoundId(), Id(0)));
    }
    for (TestClient const& golfer : Golfers)
        golfer.Send("DELETE", "2/user/me");
    Database db(SharedDataFolder() + "/lark.db");
    CHECK(!db.Exists("SELECT 1 FROM Games WHERE '3/game/' || Id = ?", Path)); // Nobody has it any more.
}
