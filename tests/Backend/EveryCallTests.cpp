#include <algorithm>
#include <map>
#include <set>

#include <doctest/doctest.h>
#include <fmt/format.h>

#include "Backend/Api.h"
#include "Backend/Secrets.h"
#include "Backend/Server.h"
#include "Backend/SteeredClock.h"
#include "Backend/Time.h"
#include "Backend/World.h"
#include "Core/Log.h"
#include "Core/TemporaryFolder.h"

using namespace Lark::Backend;

namespace {

// All that needs no login. A new call belongs here only on purpose.
std::set<std::string> const OpenCalls = {"GET 2/settings", "GET 2/countries", "GET 2/courses", "GET 2/course/{course}",
    "GET 2/clubs", "GET 2/club/{club}", "POST 2/login", "POST 2/login/{provider}", "POST 2/register",
    "POST 2/register/{provider}", "POST 2/validateemail", "POST 2/resetpassword", "GET gateway/meta/v1/ping",
    "POST v2/requests.json"};

// The whole server without its ports, and what Nora keeps to herself in it.
struct Callers {
    Callers()
    {
        PrepareWorld(Db, FindWorldFolder());
        AddAllCalls(Calls);
    }
    ~Callers()
    {
        SteerClock({});
        Lark::Log::SetSink(FormerSink);
    }

    HttpAnswer Send(std::string call, std::string const& token, std::string const& body = "{}")
    {
        for (size_t start; (start = call.find('{')) != call.npos;) {
            size_t const length = call.find('}', start) + 1 - start;
            std::string const name = call.substr(start, length);
            call.replace(start, length,
                Private.contains(name)      ? Private[name]
                    : Public.contains(name) ? Public[name]
                                            : "1");
        }
        size_t const space = call.find(' ');
        bool const isJson = body.find_first_of("{[") == 0;
        return Calls.Handle({call.substr(0, space), call.substr(space + 1),
            isJson ? "application/json" : "application/x-www-form-urlencoded", token, body});
    }

    Json Do(std::string const& call, std::string const& token, std::string const& body)
    {
        HttpAnswer const answer = Send(call, token, body);
        REQUIRE_MESSAGE(answer.Status == 200, answer.Body);
        return Member(Parse(answer.Body), "Data");
    }

    Json SignIn(std::string const& golfer)
    {
        std::string const password = Text(ReadWorldFile(FindWorldFolder(), "world.json"), "Password");
        return Do("POST 2/login", "", "account=" + golfer + "@lark.example&password=" + password);
    }

    Lark::Log::Sink FormerSink = Lark::Log::SetSink([](Lark::LogLevel, std::string_view) {});
    Lark::Testing::TemporaryFolder Folder;
    Database Db{Folder.Path + "/server.db"};
    Api Calls{Db, {.DataFolder = Folder.Path, .ResourceFolder = FindWorldFolder()}, [](auto const&...) {}};
    std::map<std::string, std::string> Private;
    std::map<std::string, std::string> Public;
};

int64_t IdOfPlayer(Json const& player) { return Integer(player, "UserId"); }

}

TEST_CASE_FIXTURE(Callers, "Every call needs a login, and keeps a stranger from what is private")
{
    Json const nora = SignIn("nora.lindqvist");
    int64_t const noraId = Integer(nora, "UserId");
    std::string const token = Text(SignIn("mikko.rantanen"), "AccessToken"); // He is linked to a federation.

    Row const round = Db.SelectOne(
        "SELECT GameId, RoundId FROM GameRounds JOIN Games ON Id = GameId WHERE IsPrivate AND CreatorId = ?", noraId);
    Row const message = Db.SelectOne("SELECT Id, ConversationId FROM Messages WHERE SenderId = ?", noraId);
    REQUIRE((round && message));
    Private = {{"{game}", round.Text("GameId")}, {"{round}", round.Text("RoundId")}, {"{message}", message.Text("Id")},
        {"{conversation}", message.Text("ConversationId")},
        {"{goal}", Db.SelectText("SELECT Id FROM Goals WHERE UserId = ?", noraId)}};
    Do("POST 3/round/{round}/feed", Text(nora, "AccessToken"), R"({"Body":"Between us"})");
    Private["{post}"] = Db.SelectText("SELECT Id FROM Posts WHERE Body = 'Between us'");
    Public = {{"{user}", std::to_string(noraId)}, {"{course}", "1001"}, {"{provider}", "uhs"}};

    for (std::string const& call : Calls.ListCalls()) {
        if (call.find(" static/") != call.npos)
            continue; // See the next test.
        CAPTURE(call);
        auto const names = [&](std::string const& value) { return call.find(value) != call.npos; };

        Public["{me}"] = std::to_string(noraId);
        HttpAnswer const ofNobody = Send(call, "");
        CHECK((ofNobody.Body.find("Invalid session") == std::string::npos) == OpenCalls.contains(call));
        if (names("{me}"))
            CHECK(Send(call, token).Status == 403);

        Public["{me}"] = "me";
        if (std::ranges::any_of(Private, [&](auto const& value) { return names(value.first); })) {
            HttpAnswer const answer = Send(call, token);
            CHECK_MESSAGE(
                (answer.Status == 403 || answer.Status == 404), answer.Status, " ", answer.Body.substr(0, 200));
        }
    }
}

TEST_CASE_FIXTURE(Callers, "Every call survives records whose members are of another kind")
{
    Json const nora = SignIn("nora.lindqvist");
    std::string const token = Text(nora, "AccessToken");
    Row const round =
        Db.SelectOne("SELECT GameId, RoundId FROM GameRounds JOIN Games ON Id = GameId WHERE CreatorId = ?",
            Integer(nora, "UserId"));
    Row const message =
        Db.SelectOne("SELECT Id, ConversationId FROM Messages WHERE SenderId = ?", Integer(nora, "UserId"));
    Private = {{"{game}", round.Text("GameId")}, {"{round}", round.Text("RoundId")}, {"{message}", message.Text("Id")},
        {"{conversation}", message.Text("ConversationId")},
        {"{goal}", Db.SelectText("SELECT Id FROM Goals WHERE UserId = ?", Integer(nora, "UserId"))}};
    Public = {{"{user}", "1002"}, {"{course}", "1001"}, {"{provider}", "uhs"}, {"{me}", "me"}, {"{type}", "User"}};

    std::vector<std::string> bodies{"[7]", "[null]", "[[]]", "{}"};
    for (char const* odd :
        {"7", "[7]", "[null]", R"({"Id":[]})", R"("odd")", "null", "1e300", "18446744073709551615"}) {
        std::string& body = bodies.emplace_back("{");
        for (char const* name : {"Id", "Name", "Type", "Body", "Title", "Note", "Reason", "Action", "MemberRefs",
                 "Players", "PlayerIds", "Rounds", "Groups", "Teams", "PlayedHoles", "ContestResults", "Token",
                 "Ratings", "Chips", "Comment", "Overall", "StartProgress", "StartedAt", "context", "achievementTypes",
                 "courseId", "startTime", "Distance", "ReplyToId", "Deeplink", "OldPassword", "NewPassword",
                 "ConfigVersion", "firstName", "Hcp", "NotificationSettings"})
            body += std::string(body.size() > 1 ? "," : "") + '"' + name + "\":" + odd;
        bodies.push_back("[" + (body += "}") + "]");
    }
    for (std::string const& call : Calls.ListCalls()) {
        if (call.starts_with("GET") || call.starts_with("DELETE") || call.ends_with("logout"))
            continue;
        for (std::string const& body : bodies) {
            CAPTURE(call);
            CAPTURE(body.substr(0, 40));
            CHECK(Send(call, token, body).Status < 500);
        }
    }
    CHECK(Send("GET 2/sessioninfo", token).Status == 200);
}

TEST_CASE_FIXTURE(Callers, "No call lets a player of an organiser's game change what isn't theirs in it")
{
    std::string const player = Text(SignIn("nora.lindqvist"), "AccessToken");
    std::string const organiser = Text(SignIn("harbour.golfweek"), "AccessToken");
    int64_t const playerId = Calls.UserOf(player);
    int64_t const gameId = Db.SelectInt("SELECT Id FROM Games WHERE json_extract(Record, '$.Name') = 'Harbour Open'");
    Json const game = Parse(Db.SelectText("SELECT Record FROM Games WHERE Id = ?", gameId));
    int64_t const roundId = Integer(List(game, "Rounds").at(0), "Id");
    Json otherGroup;
    for (Json const& group : List(game, "Groups")) {
        if (std::ranges::count(List(group, "Players"), playerId, IdOfPlayer) == 0)
            otherGroup = group;
    }
    int64_t const otherId = IdOfPlayer(List(otherGroup, "Players").at(0));
    Public = {{"{me}", "me"}, {"{game}", std::to_string(gameId)}, {"{round}", std::to_string(roundId)},
        {"{group}", std::to_string(Integer(otherGroup, "Id"))}, {"{user}", std::to_string(otherId)},
        {"{provider}", "uhs"}};

    // What the game has of the others.
    auto const others = [&] {
        std::string const stored = Db.SelectText("SELECT Record FROM Games WHERE Id = ?", gameId);
        if (stored.empty())
            return stored;
        Json record = Parse(stored);
        record.as_object().erase("ConfigVersion");
        auto const forget = [&](JsonObject& holder) {
            JsonArray players;
            for (Json const& entry : List(holder, "Players")) {
                if (IdOfPlayer(entry) != playerId)
                    players.push_back(entry);
            }
            holder["Players"] = players;
        };
        forget(record.as_object());
        for (Json& group : EditList(record.as_object(), "Groups"))
            forget(group.as_object());
        return boost::json::serialize(record)
            + Db.SelectText(
                "SELECT group_concat(Record) FROM GameResults WHERE GameId = ? AND UserId <> ?", gameId, playerId)
            + Db.SelectText("SELECT group_concat(PlayerId) FROM Verifications WHERE RoundId = ?", roundId);
    };

    auto const result = [&](int hole) {
        return fmt::format(R"([{{"RoundId":{},"HoleNumber":{},"UserId":{},"PlayerId":{},"Strokes":9,"Value":9}}])",
            roundId, hole, otherId, otherId);
    };
    struct Attempt {
        char const* Call;
        std::string Body = "{}";
        char const* Query = "";
    };
    // The organiser can do all this.
    std::vector<Attempt> const attempts = {
        {"PATCH 3/game/{game}", R"({"Name":"Mine"})"},
        {"PATCH 3/game/{game}", R"({"PlayedHoles":)" + result(1) + "}"},
        {"PATCH 3/game/{game}/playedholes", result(2)},
        {"PATCH 2/game/{game}/contestresults", result(1)},
        {"POST 3/round/{round}/verify-scores", fmt::format(R"({{"PlayerIds":[{}]}})", otherId)},
        {"POST 2/game/{game}/user/{user}/refreshhcps", "{}", "?hcp=-54"},
        {"POST 2/game/{game}/refreshhcps"},
        {"POST 3/game/{game}/round/{round}/group/{group}/close"},
        {"DELETE 3/game/{game}"},
    };
    // These are about the caller, or about what is said of the game.
    std::set<std::string> const ownCalls = {"DELETE 2/user/{me}/round/{round}",
        "PUT 2/user/{me}/round/{round}/hcp/status/{provider}", "DELETE 2/user/{me}/round/{round}/hcp/status",
        "POST 2/user/{me}/round/{round}/hcp/submit/{provider}", "POST 2/user/{me}/game/{game}/measure",
        "POST 3/round/{round}/feed", "PUT 3/game/{game}/conversation", "PUT 3/game/{game}/conversation/join/{me}",
        "POST 3/game/{game}/children", "DELETE 3/user/{me}/game/{game}"};

    std::string const before = others();
    for (Attempt const& attempt : attempts) {
        CAPTURE(std::string(attempt.Call));
        Send(std::string(attempt.Call) + attempt.Query, player, attempt.Body);
        CHECK(others() == before);
    }
    for (std::string const& call : Calls.ListCalls()) {
        bool const isInside = call.find("{game}") != call.npos || call.find("{round}") != call.npos;
        if (!isInside || call.starts_with("GET") || std::ranges::count(attempts, call, &Attempt::Call) > 0)
            continue;
        CAPTURE(call);
        CHECK(ownCalls.contains(call));
        if (!call.starts_with("DELETE 3/user"))
            Send(call, player);
        CHECK(others() == before);
    }
    Send("DELETE 3/user/{me}/game/{game}", player);
    CHECK(others() == before);
    for (Attempt const& attempt : attempts) {
        CAPTURE(std::string(attempt.Call));
        std::string const former = others();
        Send(std::string(attempt.Call) + attempt.Query, organiser, attempt.Body);
        CHECK(others() != former);
    }
}

// Whatever the blocker does, the answers to the blocked golfer stay the same.
TEST_CASE_FIXTURE(Callers, "No call tells a blocked friend what the blocker does")
{
    std::string const blocker = Text(SignIn("nora.lindqvist"), "AccessToken");
    int64_t const blockerId = Calls.UserOf(blocker);
    std::string const blocked = Text(SignIn("henrik.sandell"), "AccessToken");
    SteerClock([now = UnixNow()] { return now; }); // Answers tell the time.
    Do("POST 2/user/me/relationship/" + std::to_string(Calls.UserOf(blocked)) + "/block", blocker, "{}");

    auto const play = [&](char const* name, int hoursAgo) {
        Json const game = Do("PATCH 3/game/-1", blocker,
            fmt::format(R"({{"Id":-1,"Name":"{}","Rounds":[{{"Id":-2,"CourseId":1001,"StartTime":"{}"}}],
                "Players":[{{"UserId":{}}}],"Groups":[{{"Id":-3,"RoundId":-2,"Players":[{{"UserId":{}}}]}}]}})",
                name, ToIso(UnixNow() - hoursAgo * 3600), blockerId, blockerId));
        int64_t const roundId = Integer(List(game, "Rounds").at(0), "Id");
        JsonArray holes;
        for (int hole = 1; hole <= 18; ++hole)
            holes.push_back(
                JsonObject{{"RoundId", roundId}, {"HoleNumber", hole}, {"UserId", blockerId}, {"Strokes", 3}});
        Do(fmt::format("PATCH 3/game/{}/playedholes", Integer(game, "Id")), blocker, boost::json::serialize(holes));
        return std::pair(Integer(game, "Id"), roundId);
    };
    auto const [gameId, roundId] = play("First secret", 1);
    Do(fmt::format("POST 3/round/{}/feed", roundId), blocker, R"({"Body":"Second secret"})");
    Do("POST 3/user/me/feed", blocker, R"({"Body":"Third secret"})");

    Private = {{"{game}", std::to_string(gameId)}, {"{round}", std::to_string(roundId)},
        {"{post}", Db.SelectText("SELECT Id FROM Posts WHERE Body = 'Second secret'")}};
    Public = {{"{me}", "me"}, {"{user}", std::to_string(blockerId)}, {"{other}", std::to_string(blockerId)},
        {"{target}", std::to_string(blockerId)}, {"{course}", "1001"}, {"{provider}", "uhs"}};
    auto const ask = [&] {
        std::map<std::string, std::string> answers;
        for (std::string const& call : Calls.ListCalls()) {
            if (!call.starts_with("GET"))
                continue;
            std::string const body = Send(call, blocked).Body;
            answers[call] = body.substr(0, body.find("RequestId"));
        }
        return answers;
    };
    auto const before = ask();
    play("Fourth secret", 1);
    play("A finished secret", 72);
    Do("POST 3/user/me/feed", blocker, R"({"Body":"Fifth secret"})");
    auto const after = ask();
    for (auto const& [call, answer] : after) {
        CAPTURE(call);
        CHECK(answer.find("secret") == std::string::npos);
        CHECK(answer == before.at(call));
    }
    for (std::string const& call : Calls.ListCalls()) {
        if (std::ranges::any_of(Private, [&](auto const& value) { return call.find(value.first) != call.npos; })) {
            CAPTURE(call);
            CHECK(Send(call, blocked).Status >= 400);
        }
    }
}

// These are for a browser or play another company's server, so a login counts for nothing with them.
TEST_CASE_FIXTURE(Callers, "Every static call gives nobody and a stranger only what is public")
{
    struct Attempt {
        std::string Target;
        int Status;
        std::string Body = {};
        std::string Lacks = "Lindqvist"; // In the answer.
    };
    std::string const signInPage =
        "static/golfbox/connect/authorize?response_type=code&client_id=lark&country_iso_code=IS"
        "&code_challenge_method=S256&code_challenge="
        + std::string(43, 'a') + "&redirect_uri=";
    std::string const competition = Db.SelectText("SELECT CompetitionId FROM CompetitionRounds");
    std::string const member = Db.SelectText("SELECT Number FROM FederationMembers WHERE Provider = 'gsi'");
    std::map<std::string, std::vector<Attempt>> const attempts = {
        {"GET static/{file...}",
            {{"static/defaults/film.jpg", 200}, {"static/../golfers.json", 404}, {"static/%2e%2e%2fworld.json", 404},
                {"static/" + FindWorldFolder() + "/world.json", 404}, {"static/users/1/avatar", 404}}},
        {"GET static/portraits/{file}",
            {{"static/portraits/7.png", 200}, {"static/portraits/..%2f..%2fworld.json", 404}}},
        {"PUT static/upload/{target...}",
            {{"static/upload/users/1/avatar", 403, "mine"},
                {"static/upload/users/1/avatar?signature=guess", 403, "mine"},
                {"static/upload/defaults/film.jpg?signature=secret", 403, "mine"}}},
        {"GET static/tiles/{kind}/{z}/{x}/{y}",
            {{"static/tiles/aerial/2/4/0", 404}, {"static/tiles/..%2f/0/0/0", 404}}},
        {"GET static/configuration/{source}",
            {{"static/configuration/prod", 200}, {"static/configuration/x'%20OR%20'1'='1", 404}}},
        {"GET static/tracking/{ad}/{interaction}",
            {{"static/tracking/1/INTERACTION_TYPE_CLICKED", 200}, {"static/tracking/1/Clicks=0", 400}}},
        {"GET static/competitions/{competition}", {{"static/competitions/" + competition, 200, "", "<li>"}}},
        {"GET static/golfbox/connect/authorize", {{signInPage + "https://stranger.example", 400}}},
        {"POST static/golfbox/connect/authorize",
            {{signInPage + "corvelapp://golfbox", 200, "number=" + member + "&password=guess", "code="},
                {signInPage + "https://stranger.example", 400, "number=" + member}}},
        // The accounts of the simulated providers are open to all on purpose, but only those.
        {"GET static/identities/{provider}", {{"static/identities/google", 200, "", "Token"}}},
        {"POST static/identities/{provider}", {{"static/identities/google", 404, "user=mikko"}}},
        {"GET static/resetpassword", {{"static/resetpassword?token=%3Cscript%3E", 200, "", "<script"}}},
        {"POST static/resetpassword",
            {{"static/resetpassword", 403, "token=&password=taken-over"},
                {"static/resetpassword", 403, "token=guess&password=taken-over"}}},
    };

    // Nora has an upload and a new password under way, and all attempts in the competition become private.
    Db.Execute("INSERT INTO Uploads VALUES ('users/1/avatar', ?)", Digest("secret"));
    Do("POST 2/resetpassword", "", "email=nora.lindqvist@lark.example");
    REQUIRE(Send("GET static/competitions/" + competition, "").Body.find("<li>") != std::string::npos);
    Db.Execute("UPDATE Games SET Record = json_set(Record, '$.IsPrivate', json('true')) "
               "WHERE Id IN (SELECT GameId FROM CompetitionRounds)");

    std::string const stranger = Text(SignIn("mikko.rantanen"), "AccessToken");
    for (std::string const& call : Calls.ListCalls()) {
        if (call.find(" static/") == call.npos)
            continue;
        REQUIRE_MESSAGE(attempts.contains(call), call);
        for (Attempt const& attempt : attempts.at(call)) {
            CAPTURE(attempt.Target);
            for (std::string const& token : {std::string(), stranger}) {
                HttpAnswer const answer =
                    Send(call.substr(0, call.find(' ') + 1) + attempt.Target, token, attempt.Body);
                CHECK(answer.Status == attempt.Status);
                CHECK(answer.Body.find(attempt.Lacks) == std::string::npos);
            }
        }
    }
}
