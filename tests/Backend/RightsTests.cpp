/*
 * Tests what golfers may read and change on the server, by sending it the requests a phone would
 * send. Most tests start from a PlayedGame, which signs up an organiser and saves a game with one
 * round. Other golfers then try changes through their own TestClient, and the tests check the
 * status, the error code or the game as the organiser reads it afterwards. Some forbidden changes
 * are answered with 403, others with 200 and then left out, so a status alone doesn't prove that
 * something was saved. The test of tournament support uses its own database and Api instead,
 * because it writes sessions and privileges straight into the tables.
 */
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>

#include <doctest/doctest.h>
#include <fmt/format.h>

#include "Backend/Games/Games.h"
#include "Backend/Secrets.h"
#include "Backend/Server.h"
#include "Backend/SteeredClock.h"
#include "Backend/TestServer.h"
#include "Backend/Time.h"
#include "Backend/World.h"
#include "Core/Log.h"
#include "Core/TemporaryFolder.h"

using namespace Lark::Backend;

namespace {

// A golfer's game of one round, left open long ago, with three strokes on the first hole.
struct PlayedGame {
    // Members are initialised before this body runs, so Owner exists and can send the request. The
    // game, its round and its team go out under negative numbers, the phone's own. The answer
    // carries the server's ids, and Path and RoundId are read from it.
    explicit PlayedGame(char const* visibility)
    {
        // The round starts at 06:00 and the clock says 09:00, so the game is saved three hours
        // into play.
        SteerClock([] { return FromIso("2020-06-01T09:00:00+00:00").value(); });
        Record =
            Owner
                .Send("PATCH", "3/game/-1",
                    fmt::format(
                        R"({{"Id":-1,"IsPrivate":{1},"Rounds":[{{"Id":-2,"CourseId":1001,"StartTime":"2020-06-01T06:00:00+00:00"}}],
            "Teams":[{{"Id":-3}}],"Players":[{{"UserId":{0}}}],
            "PlayedHoles":[{{"RoundId":-2,"HoleNumber":1,"UserId":{0},"Strokes":3}}]}})",
                        Owner.UserId, std::string_view(visibility) == "private"))
                .Data;
        // Everything after this runs on the real clock again, which makes the round of 2020 long
        // past in the tests.
        SteerClock({});
        Path = fmt::format("3/game/{}", Integer(Record, "Id"));
        RoundId = Integer(List(Record, "Rounds").at(0), "Id");
    }

    // Reads the game first, to send the version that the server holds now. Several changes can so
    // follow each other in a test without any of them working from an old version. Changes are
    // always sent as the organiser.
    TestAnswer Change(JsonObject changes) const
    {
        changes["ConfigVersion"] = Member(Json(Owner.Get(Path).Data), "ConfigVersion");
        return Owner.Send("PATCH", Path, boost::json::serialize(changes));
    }
    // The list replaces the former one, so the organiser has to be named in it too. Leaving out
    // somebody who was in the game takes them out, which the test of possible scores uses.
    TestAnswer AddPlayer(int64_t userId) const
    {
        return Change({{"Players", JsonArray{JsonObject{{"UserId", Owner.UserId}}, JsonObject{{"UserId", userId}}}}});
    }
    // Takes the values as raw JSON text, so that tests can also send numbers out of range and
    // values of the wrong kind. The userId may be a team's id as well.
    int Score(int64_t userId, std::string const& values = R"("Strokes":4)") const
    {
        // With round 7 and user 5, the default values give
        // [{"RoundId":7,"HoleNumber":2,"UserId":5,"Strokes":4}]. Hole 2 is used because the game
        // already has a score on hole 1.
        return Owner
            .Send("PATCH", Path + "/playedholes",
                fmt::format(R"([{{"RoundId":{},"HoleNumber":2,"UserId":{},{}}}])", RoundId, userId, values))
            .Status;
    }

    TestClient Owner = NewGolfer();
    // The answer to the first save. It isn't refreshed by Change, so use it for ids and read the
    // game again for anything that may have changed.
    Json Record;
    std::string Path;
    int64_t RoundId = 0;
};

// Asks for a reset link and takes its token from the mail.
std::string MailedToken(TestClient const& client, std::string const& email)
{
    std::string const folder = SharedDataFolder() + "/mail";
    // Older mails have to go first, because the first file found in the folder is taken for the
    // new one.
    std::filesystem::remove_all(folder);
    REQUIRE(client.Send("POST", "2/resetpassword", "email=" + email).Status == 200);
    std::ifstream file(std::filesystem::directory_iterator(folder)->path());
    std::string const mail(std::istreambuf_iterator<char>(file), {});
    std::filesystem::remove_all(folder);
    // The 6 is the length of "token=". In a line that ends with "token=abc", the token starts
    // right after the equals sign and runs to the line break, which gives "abc".
    size_t const start = mail.find("token=") + 6;
    return mail.substr(start, mail.find('\n', start) - start);
}

}

// A positive id that the game doesn't have is refused, whether it lies just past the game's own
// round, belongs to a round of another game or is the number of a user. Otherwise a phone could
// claim a number before the server gives it, or point at something of another game.
TEST_CASE("Only the server gives the ids of rounds, groups and teams")
{
    PlayedGame const other("public");
    PlayedGame const game("public");
    for (char const* list : {"Rounds", "Groups", "Teams"}) {
        for (int64_t const id : {game.RoundId + 2, game.RoundId + 3, other.RoundId, other.Owner.UserId}) {
            CAPTURE(std::string(list));
            CHECK(game.Change({{list, JsonArray{JsonObject{{"Id", id}}}}}).Code == "400/1011");
        }
    }
    // Nor does a phone's own number lead there, by naming a team first and a round later.
    CHECK(game.Change({{"Rounds", JsonArray{JsonObject{{"Id", -3}}}}}).Code == "400/1011");
    // After all the refused ids, a new game still gets a higher round id than this one.
    CHECK(PlayedGame("public").RoundId > game.RoundId);
}

// A score needs a number of strokes within bounds and an id that belongs to the game: a player, a
// former player or a team. The same holds for those whose scores are to be verified.
TEST_CASE("Scores are possible ones, of somebody who is or was in the game")
{
    PlayedGame const game("public");
    int64_t const ownId = game.Owner.UserId;
    // Too large for a score, too large for any integer, a text, and a negative number. The putts
    // are 2 to the power of 32, which would turn into 0 if they were cut to 32 bits before the
    // check.
    for (char const* values : {R"("Strokes":2147483647)", R"("Strokes":1e300)", R"("Strokes":"4")", R"("Strokes":-2)",
             R"("Strokes":4,"Putts":4294967296)"}) {
        CAPTURE(std::string(values));
        CHECK(game.Score(ownId, values) == 400);
    }
    // -1 is accepted where -2 is refused, so a check for negative numbers must leave room for it.
    CHECK(game.Score(ownId, R"("Strokes":-1)") == 200);
    CHECK(game.Score(Integer(List(game.Record, "Teams").at(0), "Id")) == 200);

    int64_t const otherId = NewGolfer().UserId;
    CHECK(game.Score(otherId) == 400);
    CHECK(game.Owner
              .Send("POST", fmt::format("3/round/{}/verify-scores", game.RoundId),
                  fmt::format(R"({{"PlayerIds":[{}]}})", otherId))
              .Status
        == 400);
    REQUIRE(game.AddPlayer(otherId).Status == 200);
    // A list without the other player takes them out of the game again. Their score is accepted
    // below all the same, although it was refused before they ever joined.
    REQUIRE(game.Change({{"Players", JsonArray{JsonObject{{"UserId", ownId}}}}}).Status == 200);
    CHECK(game.Score(otherId) == 200); // From a phone that hasn't heard of the removal.
}

// One such value would keep the phones of all players from reading the game.
TEST_CASE("A game and its scores take no values of another kind than phones read")
{
    PlayedGame const game("public");
    // Sends the text as it is and without a ConfigVersion, so a wrong value has to be refused with
    // 400 even then.
    auto const patch = [&](std::string const& part) { return game.Owner.Send("PATCH", game.Path, part).Status; };
    std::string const id = fmt::format(R"("Id":{})", game.RoundId);
    // Includes a fraction, a number above 2147483647, the largest of 32 bits, and a null in place
    // of a player. The key "gender" in small letters shows that a wrong value can't slip past the
    // check by another spelling of its name.
    for (std::string const& part :
        {R"("Description":[1])", R"("StartTime":"soon")", R"("PlayerLimit":1.5)", R"("PlayerLimit":3000000000)",
            R"("Players":{})", R"("Players":[null])", R"("Players":[{"Gender":"golfer"}])",
            R"("Players":[{"gender":[]}])", R"("Competition":{"Players":[{"Status":{}}]})"}) {
        CAPTURE(part);
        CHECK(patch("{" + part + "}") == 400);
    }
    for (char const* part : {R"("Contests":{"LongestDrive":["9"]})", R"("PrimaryConfig":{"CustomHcpPercentages":7})",
             R"("DefaultTeeboxId":{"Men":"1"})", R"("Order":[])"}) {
        CAPTURE(std::string(part));
        // The id makes this a change of the round that exists. With round 7 and the last part, the
        // text is {"Rounds":[{"Id":7,"Order":[]}]}.
        CHECK(patch(fmt::format(R"({{"Rounds":[{{{},{}}}]}})", id, part)) == 400);
    }
    // The third one has a good "Strokes" and a bad "strokes" next to it. Both have to be looked
    // at, or the bad one would be stored with the score.
    for (char const* values : {R"("Strokes":4,"InitialStroke":[7])", R"("Strokes":4,"GreenHit":"lake")",
             R"("Strokes":4,"strokes":{})", R"("Strokes":4,"UpAndDown":"yes")"}) {
        CAPTURE(std::string(values));
        CHECK(game.Score(game.Owner.UserId, values) == 400);
    }
    // The counterpart to the refusals above: a known word, a null and a list under Weather are all
    // taken, so the check mustn't be made stricter than this.
    CHECK(game.Score(game.Owner.UserId, R"("Strokes":4,"InitialStroke":"left","UpAndDown":null,"Weather":["wet"])")
        == 200);
}

// The organiser is in the first group and the player in the second. The calls for the organiser's
// scores and group are refused first, then the same calls for the player's own are let through.
TEST_CASE("Players of an organiser's game keep the scores of their own group, and change nothing else")
{
    PlayedGame const game("public");
    TestClient const player = NewGolfer();
    int64_t const ownId = game.Owner.UserId;
    auto const group = [&](int id, int64_t userId) {
        return fmt::format(R"({{"Id":{},"RoundId":{},"Players":[{{"UserId":{}}}]}})", id, game.RoundId, userId);
    };
    Json const saved = game.Owner
                           .Send("PATCH", game.Path,
                               fmt::format(R"({{"TournamentType":"org","Players":[{{"UserId":{}}},{{"UserId":{}}}],
                                   "Groups":[{},{}]}})",
                                   ownId, player.UserId, group(-11, ownId), group(-12, player.UserId)))
                           .Data;
    REQUIRE(List(saved, "Groups").size() == 2);

    // The index is the place in the saved list, 0 for the organiser's group and 1 for the
    // player's. The groups were sent under -11 and -12, so the server's ids have to be taken from
    // the answer.
    auto const close = [&](size_t index) {
        return player
            .Send("POST",
                fmt::format("{}/round/{}/group/{}/close", game.Path, game.RoundId,
                    Integer(List(saved, "Groups").at(index), "Id")))
            .Status;
    };
    auto const score = [&](int64_t userId) {
        return player
            .Send("PATCH", game.Path + "/playedholes",
                fmt::format(R"([{{"RoundId":{},"HoleNumber":3,"UserId":{},"Strokes":12}}])", game.RoundId, userId))
            .Status;
    };
    // The value is a query, such as "?hcp=-54" to set a handicap, or nothing to have the server
    // work it out.
    auto const refresh = [&](int64_t userId, char const* value) {
        return player
            .Send("POST", fmt::format("2/game/{}/user/{}/refreshhcps{}", Integer(game.Record, "Id"), userId, value))
            .Status;
    };
    auto const verify = [&](int64_t userId) {
        return player
            .Send("POST", fmt::format("3/round/{}/verify-scores", game.RoundId),
                fmt::format(R"({{"PlayerIds":[{}]}})", userId))
            .Status;
    };
    CHECK(score(ownId) == 403);
    CHECK(verify(ownId) == 403);
    CHECK(close(0) == 403);
    CHECK(refresh(ownId, "") == 403);
    // Players may have their own handicap refreshed, as checked further down, but not choose its
    // value.
    CHECK(refresh(player.UserId, "?hcp=-54") == 403);
    CHECK(player.Send("POST", fmt::format("2/game/{}/refreshhcps", Integer(game.Record, "Id"))).Status == 403);
    // With the whole game, a phone also sends the scores that it has from others.
    Json const answer =
        player
            .Send("PATCH", game.Path + "?playedHoles=True",
                fmt::format(
                    R"({{"Name":"Mine","PlayedHoles":[{{"RoundId":{},"HoleNumber":4,"UserId":{},"Strokes":12}}]}})",
                    game.RoundId, ownId))
            .Data;
    CHECK(Text(answer, "Name") != "Mine");
    // The one score left is that of hole 1 from the start. The score for hole 4 was dropped
    // without an error, and the refused one for hole 3 wasn't stored either.
    CHECK(List(answer, "PlayedHoles").size() == 1);

    CHECK(score(player.UserId) == 200);
    CHECK(verify(player.UserId) == 200);
    CHECK(refresh(player.UserId, "") == 200);
    CHECK(close(1) == 200);

    // Without a network, their phone may have scored before the organiser moved somebody to another group.
    Json moved = game.Owner.Get(game.Path).Data;
    // A place marked as deleted is what tells the server that the organiser was once in the
    // player's group. That is enough for the last check, which sends the very score that was
    // refused with 403 at the beginning.
    EditList(EditList(moved.as_object(), "Groups").at(1).as_object(), "Players")
        .push_back(JsonObject{{"UserId", ownId}, {"IsDeleted", true}});
    REQUIRE(game.Owner.Send("PATCH", game.Path, boost::json::serialize(moved)).Status == 200);
    CHECK(score(ownId) == 200);
}

// A player sends each change to a fresh private game. The server answers 200 and keeps the game as
// it was, so the proof lies in comparing what the organiser reads before and after.
TEST_CASE("Players leave the rounds of a game, its kind and who sees it to its organiser")
{
    // Type becomes the game's TournamentType, Change is the piece of JSON that the player sends,
    // and IsOver decides whether the round is saved as completed beforehand.
    struct Case {
        char const* Type;
        char const* Change;
        bool IsOver = false;
    } constexpr cases[] = {
        {"", R"("Rounds":[])"},
        {"", R"("Rounds":null)"},
        {"", R"("Rounds":[{"Id":ROUND,"CourseId":1001,"StartTime":"2020-06-01T06:00:00+00:00","IsDeleted":true}])"},
        {"", R"("Rounds":[{"Id":ROUND,"CourseId":1001,"StartTime":"2020-06-01T06:00:00+00:00","IsCompleted":true}])"},
        {"", R"("Rounds":[{"Id":ROUND,"CourseId":1002,"StartTime":"2020-06-01T06:00:00+00:00"}])"},
        {"", R"("IsPrivate":false)"},
        {"", R"("TournamentType":"org")"},
        {"", R"("Players":[],"Groups":[])", /*IsOver=*/true},
        {"user", R"("Players":[],"Groups":[],"Teams":[])"},
        {"user", R"("Name":"Mine")"},
    };
    for (auto const& [type, change, isOver] : cases) {
        PlayedGame const game("private");
        TestClient const player = NewGolfer();
        auto const set = fmt::format(
            R"({{"Name":"Cup","TournamentType":"{0}","Players":[{{"UserId":{1}}},{{"UserId":{2}}}],
                "Rounds":[{{"Id":{3},"CourseId":1001,"StartTime":"2020-06-01T06:00:00+00:00","IsCompleted":{4}}}],
                "Groups":[{{"Id":-7,"RoundId":{3},"Players":[{{"UserId":{1}}},{{"UserId":{2}}}]}}]}})",
            type, game.Owner.UserId, player.UserId, game.RoundId, isOver);
        REQUIRE(game.Owner.Send("PATCH", game.Path, set).Status == 200);

        // Puts what must stay the same into one text, so that a single comparison covers it and a
        // failure shows which value moved. The flags of the round are part of it because a deleted
        // round may still be in the list.
        auto const read = [&] {
            Json const now = game.Owner.Get(game.Path).Data;
            REQUIRE(List(now, "Rounds").size() == 1);
            Json const& round = List(now, "Rounds").at(0);
            return fmt::format("{} {} {} {} {} {} {} {}", Text(now, "Name"), Text(now, "TournamentType"),
                Flag(now, "IsPrivate"), Flag(round, "IsDeleted"), Flag(round, "IsCompleted"),
                Integer(round, "CourseId"), List(now, "Players").size(), List(now, "Groups").size());
        };
        std::string const before = read();
        std::string sent = fmt::format(
            R"({{"ConfigVersion":{},{}}})", Integer(game.Owner.Get(game.Path).Data, "ConfigVersion"), change);
        // The id is known only once the game exists, so the table holds a placeholder. The search
        // minds capitals and therefore passes over the key "Rounds". With round 42, "Id":ROUND
        // becomes "Id":42.
        if (size_t const id = sent.find("ROUND"); id != std::string::npos)
            sent.replace(id, 5, std::to_string(game.RoundId));
        CAPTURE(sent);
        CHECK(player.Send("PATCH", game.Path, sent).Status == 200);
        CHECK(read() == before);
    }
}

// It would go from the others' histories.
TEST_CASE("Once a round with friends is over, only its organiser takes others out of it")
{
    // A round counts as over when its group is closed, even if it starts in the future, or when
    // its start is long past, even if the group is still open.
    struct Case {
        char const* StartTime;
        char const* Status;
        bool IsOver;
    } constexpr cases[] = {
        {"2999-06-01T06:00:00+00:00", "open", false},
        {"2999-06-01T06:00:00+00:00", "closed", true},
        {"2020-06-01T06:00:00+00:00", "open", true},
    };
    for (auto const& [startTime, status, isOver] : cases) {
        CAPTURE(std::string(startTime) + status);
        PlayedGame const game("public");
        TestClient const player = NewGolfer();
        TestClient const other = NewGolfer();
        auto const users = [](std::initializer_list<int64_t> ids) {
            JsonArray list;
            for (int64_t const id : ids)
                list.push_back(JsonObject{{"UserId", id}});
            return list;
        };
        auto const group = [&](int64_t id, char const* state, JsonArray places) {
            return JsonObject{{"Id", id}, {"RoundId", game.RoundId}, {"Status", state}, {"Players", std::move(places)}};
        };
        auto const round = [&](char const* start) {
            return JsonArray{JsonObject{{"Id", game.RoundId}, {"CourseId", 1001}, {"StartTime", start}}};
        };
        auto const all = users({game.Owner.UserId, player.UserId, other.UserId});
        Json const saved =
            game.Change({{"Players", all}, {"Rounds", round(startTime)}, {"Groups", JsonArray{group(-7, status, all)}}})
                .Data;
        int64_t const groupId = Integer(List(saved, "Groups").at(0), "Id");
        // Reads the version as the sender sees it and insists on 200. A forbidden removal isn't
        // refused but left out, so plays has to tell what became of it.
        auto const send = [&](TestClient const& who, JsonObject changes) {
            changes["ConfigVersion"] = Member(Json(who.Get(game.Path).Data), "ConfigVersion");
            REQUIRE(who.Send("PATCH", game.Path, boost::json::serialize(changes)).Status == 200);
        };
        // Playing takes both a place in some group and one in the list of players. Losing either
        // counts as being taken out.
        auto const plays = [&](TestClient const& who) {
            Json const now = game.Owner.Get(game.Path).Data;
            return std::ranges::any_of(List(now, "Groups"), [&](Json const& places) {
                return !Find(List(places, "Players"), "UserId", who.UserId).is_null();
            }) && !Find(List(now, "Players"), "UserId", who.UserId).is_null();
        };

        // A detour changes nothing: another date, or a group that still plays.
        send(player,
            {{"Rounds", round("2999-06-02T06:00:00+00:00")},
                {"Groups",
                    JsonArray{group(groupId, status, users({game.Owner.UserId, player.UserId})),
                        group(-8, "open", users({other.UserId}))}}});
        CHECK(plays(other));
        // Had the server believed the changes just sent, the round would now start in 2999 and the
        // other golfer would be in an open group. This removal would then go through in the cases
        // where the round is over.
        send(player, {{"Players", users({player.UserId})}, {"Groups", JsonArray()}});
        CHECK(plays(other) == isOver);
        CHECK(plays(game.Owner) == isOver);
        // In a round that isn't over, the others are gone by now, and there is nobody left for the
        // checks below.
        if (!isOver)
            continue;

        // Players may still take themselves out when the round is over, and the organiser may take
        // out anybody.
        send(other, {{"Players", users({game.Owner.UserId, player.UserId})}});
        CHECK(!plays(other));
        send(game.Owner, {{"Players", users({game.Owner.UserId})}});
        CHECK(!plays(player));
    }
}

// Both copies carry the phone's number -7, so the server has to see them as the same new group and
// not give each an id. The player must keep the place when the two become one.
TEST_CASE("A group that is sent twice is one group")
{
    PlayedGame const game("public");
    JsonObject const group{
        {"Id", -7}, {"RoundId", game.RoundId}, {"Players", JsonArray{JsonObject{{"UserId", game.Owner.UserId}}}}};
    Json const saved = game.Change({{"Groups", JsonArray{group, group}}}).Data;
    REQUIRE(List(saved, "Groups").size() == 1);
    CHECK(!Find(List(List(saved, "Groups").at(0), "Players"), "UserId", game.Owner.UserId).is_null());
}

TEST_CASE("Players of a tournament end the round of their group, and correct a tee")
{
    PlayedGame const game("public");
    TestClient const player = NewGolfer();
    auto const send = [&](TestClient const& who, char const* status, int tee) {
        return who
            .Send("PATCH", game.Path,
                fmt::format(R"({{"TournamentType":"user","Players":[{{"UserId":{0}}},{{"UserId":{1}}}],
                    "Groups":[{{"Id":-7,"RoundId":{2},"Status":"{3}","Players":[{{"UserId":{1},"TeeboxId":{4}}}]}}]}})",
                    game.Owner.UserId, player.UserId, game.RoundId, status, tee))
            .Data;
    };
    // The player sends back the whole game as the organiser got it, with two values changed. The
    // server has to pick out what a player may change and mustn't refuse the rest for being there.
    Json played = send(game.Owner, "open", 10011);
    JsonObject& group = EditList(played.as_object(), "Groups").at(0).as_object();
    group["Status"] = "closed";
    EditList(group, "Players").at(0).as_object()["TeeboxId"] = 10012;
    Json const saved = player.Send("PATCH", game.Path, boost::json::serialize(played)).Data;
    Json const& now = List(saved, "Groups").at(0);
    CHECK(Text(now, "Status") == "closed");
    CHECK(Integer(List(now, "Players").at(0), "TeeboxId") == 10012);
    CHECK(player.Send("POST", fmt::format("2/game/{}/user/{}/refreshhcps?hcp=-54", Integer(saved, "Id"), player.UserId))
              .Status
        == 403);
}

// The player belongs to the second group, and the marker isn't in the game at all. Both ways to
// end a round are tried, the close call and a save of the whole game.
TEST_CASE("In every kind of event players end the round of their own group only, and whoever keeps scores that of any")
{
    for (char const* type : {"org", "user", "rvb"}) {
        CAPTURE(std::string(type));
        PlayedGame const game("public");
        TestClient const player = NewGolfer();
        TestClient const marker = NewGolfer();
        auto const group = [&](int64_t id, int64_t userId) {
            return JsonObject{
                {"Id", id}, {"RoundId", game.RoundId}, {"Players", JsonArray{JsonObject{{"UserId", userId}}}}};
        };
        Json const saved =
            game
                .Change({{"TournamentType", type},
                    {"Players",
                        JsonArray{JsonObject{{"UserId", game.Owner.UserId}}, JsonObject{{"UserId", player.UserId}}}},
                    {"Groups", JsonArray{group(-11, game.Owner.UserId), group(-12, player.UserId)}}})
                .Data;
        REQUIRE(List(saved, "Groups").size() == 2);
        auto const close = [&](TestClient const& who, size_t index) {
            return who
                .Send("POST",
                    fmt::format("{}/round/{}/group/{}/close", game.Path, game.RoundId,
                        Integer(List(saved, "Groups").at(index), "Id")))
                .Status;
        };
        auto const isClosed = [&](size_t index) {
            return Text(List(game.Owner.Get(game.Path).Data, "Groups").at(index), "Status") == "closed";
        };
        CHECK(close(player, 0) == 403);
        // The player marks both groups as closed. The save succeeds, but the organiser's group has
        // to stay open.
        Json ended = player.Get(game.Path).Data;
        for (Json& each : EditList(ended.as_object(), "Groups"))
            each.as_object()["Status"] = "closed";
        CHECK(player.Send("PATCH", game.Path, boost::json::serialize(ended)).Status == 200);
        CHECK(!isClosed(0));
        CHECK(close(player, 1) == 200);
        CHECK(isClosed(1));

        auto const score = [&] {
            return marker
                .Send("PATCH", game.Path + "/playedholes",
                    fmt::format(R"([{{"RoundId":{},"HoleNumber":3,"UserId":{},"Strokes":5}}])", game.RoundId,
                        game.Owner.UserId))
                .Status;
        };
        CHECK(score() == 403);
        CHECK(close(marker, 0) == 403);
        // Reading the game by its code is what gives the marker the right to keep scores. The same
        // two calls are refused before it and accepted after it, here even for a group the marker
        // has no place in.
        REQUIRE(marker.Get("3/game/code:" + Text(saved, "GameCode")).Status == 200);
        CHECK(score() == 200);
        CHECK(close(marker, 0) == 200);
    }
}

// The answers to the two calls don't matter and aren't checked. What counts is that the handicap
// of -10 is still there after a refresh of the whole game and after an attempt to set -54.
TEST_CASE("Once the organiser has ended a round, no call changes its handicaps")
{
    PlayedGame const game("public");
    TestClient const player = NewGolfer();
    REQUIRE(game.AddPlayer(player.UserId).Status == 200);
    auto const places = JsonArray{JsonObject{{"UserId", player.UserId}, {"Hcp", -10.0}}};
    game.Change({{"Groups", JsonArray{JsonObject{{"Id", -7}, {"RoundId", game.RoundId}, {"Players", places}}}},
        {"Rounds", JsonArray{JsonObject{{"Id", game.RoundId}, {"CourseId", 1001}, {"IsCompleted", true}}}}});
    int64_t const gameId = Integer(game.Record, "Id");
    for (std::string const& call : {fmt::format("2/game/{}/refreshhcps", gameId),
             fmt::format("2/game/{}/user/{}/refreshhcps?hcp=-54", gameId, player.UserId)}) {
        player.Send("POST", call);
        Json const now = game.Owner.Get(game.Path).Data;
        CHECK(Real(List(List(now, "Groups").at(0), "Players").at(0), "Hcp") == -10);
    }
}

TEST_CASE("Tournament support edits the tournaments of others, but not what friends play")
{
    // SetSink hands back the former sink, which is put back at the end so that later tests log as
    // before.
    auto const formerSink = Lark::Log::SetSink([](Lark::LogLevel, std::string_view) {});
    // The folder is declared before the database and so is destroyed after it, when the file in it
    // is no longer in use.
    Lark::Testing::TemporaryFolder const folder;
    Database db(folder.Path + "/server.db");
    Api calls(db, {.DataFolder = folder.Path, .ResourceFolder = FindWorldFolder()}, [](auto const&...) {});
    PrepareWorld(db, FindWorldFolder());
    AddAllCalls(calls);
    int64_t const callum = db.SelectInt("SELECT Id FROM Users WHERE Email = 'callum.strachan@lark.example'");
    // The table holds the digest of the session's token, while the calls below send the token
    // itself.
    db.Execute("INSERT INTO Sessions VALUES (?, ?, '')", Digest("his"), callum);
    auto const rename = [&](std::string const& type) {
        // Looks for a public game that the user neither created nor plays in, so that no other
        // right can explain a success. A missing TournamentType has to pass through ifnull, since
        // a comparison with NULL would find no game.
        int64_t const game = db.SelectInt("SELECT Id FROM Games WHERE NOT IsPrivate AND ifnull(Record ->> "
                                          "'TournamentType', '') = ?1 AND CreatorId <> "
                                          "?2 AND Id NOT IN (SELECT GameId FROM GamePlayers WHERE UserId = ?2)",
            type, callum);
        REQUIRE(game != 0);
        return calls
            .Handle({"PATCH", fmt::format("3/game/{}", game), "application/json", "his", R"({"Name":"Supported"})"})
            .Status;
    };
    for (char const* type : {"user", "rvb", ""})
        CHECK(rename(type) == 403);
    // The privilege is written straight into the user's record, and the calls that follow must
    // heed it without a new session.
    db.Execute("UPDATE Users SET Record = json_set(Record, '$.Privileges', "
               "json_array(json_object('name', 'USER_TOURNAMENT_SUPPORT'))) WHERE Id = ?",
        callum);
    CHECK(rename("user") == 200);
    CHECK(rename("rvb") == 200);
    CHECK(rename("") == 403);
    // One game of kind "user" and one of kind "rvb". A third would mean that a refused change was
    // stored after all.
    CHECK(db.SelectInt("SELECT count(*) FROM Games WHERE Record ->> 'Name' = 'Supported'") == 2);
    Lark::Log::SetSink(formerSink);
}

TEST_CASE("Nobody gets a place in a group who isn't in the game")
{
    PlayedGame const game("public");
    TestClient const stranger = NewGolfer();
    Json const saved = game.Change({{"Groups",
                                       JsonArray{JsonObject{{"Id", -7}, {"RoundId", game.RoundId},
                                           {"Players", JsonArray{JsonObject{{"UserId", stranger.UserId}}}}}}}})
                           .Data;
    // The save isn't refused. The stranger's place is kept but marked as deleted, so code that
    // goes through the places of a group has to look at this flag.
    CHECK(Flag(List(List(saved, "Groups").at(0), "Players").at(0), "IsDeleted"));
}

// All players' phones load it, and everybody waits for the server to score it.
TEST_CASE("A game and its scores have a size that everybody can bear")
{
    PlayedGame const game("public");
    // Fills a list with copies of one item, numbered -1, -2 and so on as a phone numbers new
    // things. Players are told apart by UserId, the others by Id.
    auto const add = [&](char const* list, int count, JsonObject item) {
        JsonArray items;
        for (int id = 1; id <= count; ++id) {
            item[std::string_view(list) == "Players" ? "UserId" : "Id"] = -id;
            items.push_back(item);
        }
        return game.Owner.Send("PATCH", game.Path, boost::json::serialize(JsonObject{{list, items}})).Code;
    };
    CHECK(add("Players", 501, {}) == "400/1000");
    // 100 groups with 101 places each make 10,100 places. The round brackets matter:
    // JsonArray(101, item) repeats the item, while curly ones would make a list of two.
    CHECK(add("Groups", 100, {{"Players", JsonArray(101, JsonObject{{"UserId", 1}})}}) == "400/1000");
    CHECK(add("Groups", 1, {{"Weather", std::string(2'000'000, 'x')}}) == "400/1000");
    CHECK(game.Score(game.Owner.UserId, fmt::format(R"("Strokes":4,"Weather":"{}")", std::string(4000, 'x'))) == 400);
}

// The idle golfer has played nothing and serves as the measure. A friend outside the game must get
// the same answer about both golfers, since any difference would give the private game away.
TEST_CASE("A private game leaves no trace in what a friend reads about its player")
{
    PlayedGame const game("private");
    TestClient const idle = NewGolfer();
    TestClient const outsider = NewFriendOf({game.Owner, idle});
    TestClient const partner = NewFriendOf({game.Owner, idle});
    REQUIRE(game.AddPlayer(partner.UserId).Status == 200);
    for (char const* call : {"course/1001/eclectic", "rounds", "course/1001/rounds", "gamestats", "courses", "extra"}) {
        CAPTURE(std::string(call));
        auto const read = [&](TestClient const& reader, int64_t userId) {
            TestAnswer const answer = reader.Get(fmt::format("2/user/{}/{}", userId, call));
            REQUIRE(answer.Status == 200);
            return answer.Data;
        };
        CHECK(read(outsider, game.Owner.UserId) == read(outsider, idle.UserId));
        // The partner is in the game and does see a difference. Without this check, the one above
        // would also pass if the calls told nobody anything.
        CHECK(read(partner, game.Owner.UserId) != read(partner, idle.UserId));
    }
    CHECK(outsider.Get(fmt::format("2/user/{}/round/{}/eclectic", game.Owner.UserId, game.RoundId)).Status == 403);
}

TEST_CASE("A golfer's history and statistics are for friends, those of a star for everybody")
{
    PlayedGame const game("public");
    TestClient const stranger = NewGolfer();
    TestClient const buddy = NewFriendOf({game.Owner});
    int64_t const starId = Integer(stranger.Get("2/user/email:callum.strachan@lark.example").Data, "UserId");
    for (char const* call : {"stats", "stats/monthly", "course/1001/stats", "course/1001/eclectic", "rounds",
             "course/1001/rounds", "ongoingrounds", "gamestats"}) {
        CAPTURE(std::string(call));
        CHECK(stranger.Get(fmt::format("2/user/{}/{}", game.Owner.UserId, call)).Status == 403);
        CHECK(buddy.Get(fmt::format("2/user/{}/{}", game.Owner.UserId, call)).Status == 200);
        CHECK(stranger.Get(fmt::format("2/user/{}/{}", starId, call)).Status == 200);
    }
    // Whoever may see a round may see its figures.
    CHECK(stranger.Get(fmt::format("2/user/{}/round/{}/stats", game.Owner.UserId, game.RoundId)).Status == 200);
}

TEST_CASE("Which statistics a player collects is told only to those who keep the scores")
{
    PlayedGame const game("public");
    TestClient const other = NewGolfer();
    // Searches the raw answer for the word, so it finds such a field at any depth of the game.
    auto const isTold = [&] { return other.Get(game.Path).Body.find("Collect") != std::string::npos; };
    CHECK(!isTold());
    REQUIRE(game.AddPlayer(other.UserId).Status == 200);
    CHECK(isTold());
}

// Covers games, friendship, conversations and the search by address. Some calls are refused
// openly, while conversations leave the blocker out and still succeed.
TEST_CASE("A blocked golfer reaches the blocker in no way")
{
    PlayedGame const game("public");
    TestClient const blocker = NewGolfer();
    REQUIRE(blocker.Send("POST", fmt::format("2/user/me/relationship/{}/block", game.Owner.UserId)).Status == 200);
    CHECK(game.AddPlayer(blocker.UserId).Status == 403);
    for (char const* action : {"request", "follow"})
        CHECK(
            game.Owner.Send("POST", fmt::format("2/user/me/relationship/{}/{}", blocker.UserId, action)).Status == 403);
    // A group is made without them, and without a word.
    TestClient const other = NewGolfer();
    auto const chat = game.Owner.Send("POST", "3/user/me/conversations",
        fmt::format(R"({{"Type":"group","MemberRefs":[{{"Id":{}}},{{"Id":{}}}]}})", blocker.UserId, other.UserId));
    // The two are the organiser and the other golfer. The later call names the blocker again, and
    // the list then has three members, the newcomer being the third.
    CHECK(Integer(chat.Data, "MemberCount") == 2);
    std::string const members = fmt::format("3/conversation/{}/members", Text(chat.Data, "Id"));
    TestClient const newcomer = NewGolfer();
    CHECK(game.Owner.Send("PUT", members, fmt::format(R"([{{"Id":{}}},{{"Id":{}}}])", blocker.UserId, newcomer.UserId))
              .Status
        == 200);
    CHECK(ToList(game.Owner.Get(members).Data).size() == 3);
    CHECK(ToList(blocker.Get("3/user/me/conversations").Data).empty());
    // An empty change alters nothing but is answered with the golfer's own record, which includes
    // the address.
    std::string const address = Text(blocker.Send("PATCH", "2/user/me", "{}").Data, "Email");
    CHECK(other.Get("2/user/email:" + address).Status == 200);
    // Another golfer finds the same address, so the 404 is meant for the blocked one, who is told
    // the same as if there were no such account.
    CHECK(game.Owner.Get("2/user/email:" + address).Status == 404);
}

TEST_CASE("A friend who is blocked learns nothing of the blocker's rounds")
{
    PlayedGame const game("public");
    TestClient const other = NewFriendOf({game.Owner});
    std::string const path = fmt::format("2/user/{}/", game.Owner.UserId);
    auto const tells = [&](std::string const& call) { return other.Get(call).Status == 200; };
    std::string const calls[] = {path + "rounds", path + "ongoingrounds", path + "stats", game.Path,
        fmt::format("3/game/round:{}", game.RoundId)};
    // All calls have to work while the two are friends. Otherwise a mistyped path would pass the
    // second round of checks as if the block had closed it.
    for (std::string const& call : calls)
        CHECK_MESSAGE(tells(call), call);
    REQUIRE(game.Owner.Send("POST", fmt::format("2/user/me/relationship/{}/block", other.UserId)).Status == 200);
    for (std::string const& call : calls)
        CHECK_MESSAGE(!tells(call), call);
}

TEST_CASE("A reset link ends with the password, the address or the account that it was sent for")
{
    // The first three fields are a request that the golfer sends after asking for the link. Status
    // is what the link then answers: 200 if it still works, 403 if the request has ended it.
    struct {
        char const* Method;
        char const* Path;
        char const* Body;
        int Status;
    } const cases[] = {
        {"PATCH", "2/user/me", R"({"Description":"Nothing that matters"})", 200},
        {"POST", "2/user/me/changepassword", R"({"OldPassword":"secret-1","NewPassword":"secret-2"})", 403},
        {"PATCH", "2/user/me", R"({"Email":"moved@test.example"})", 200}, // Not confirmed yet.
        {"PATCH", "2/user/me", R"({"Email":"moved@test.example","IsEmailVerified":true})", 403},
        {"DELETE", "2/user/me", "", 403},
    };
    for (auto const& [method, path, body, status] : cases) {
        CAPTURE(std::string(body));
        TestClient const client = NewGolfer();
        std::string const token =
            MailedToken(client, Text(client.Get(fmt::format("2/users?ids={}", client.UserId)).Data.at(0), "Email"));
        // The change itself has to succeed, or the status of the link would say nothing about it.
        // For the change of password, the old one in the table must be the one that NewGolfer
        // sets.
        REQUIRE(client.Send(method, path, body).Status == 200);
        // The link is used from a new client that knows just the address of the server, as the
        // token alone has to be enough for somebody who can't sign in.
        CHECK(TestClient(client.ApiRoot)
                  .Send("POST", SharedServer().StaticRoot() + "resetpassword", "password=stolen-1&token=" + token)
                  .Status
            == status);
    }
}
