#include <algorithm>
#include <map>
#include <set>

#include <doctest/doctest.h>

#include "Backend/Api.h"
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
            continue; // Files and pages for a browser, which has no token.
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
