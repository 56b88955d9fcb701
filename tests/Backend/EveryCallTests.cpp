#include <algorithm>
#include <map>
#include <set>

#include <doctest/doctest.h>

#include "Backend/Api.h"
#include "Backend/Secrets.h"
#include "Backend/Server.h"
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
    ~Callers() { Lark::Log::SetSink(FormerSink); }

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
    Db.Execute("INSERT INTO Uploads VALUES ('users/1/avatar', ?, 'Lindqvist')", Digest("secret"));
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
