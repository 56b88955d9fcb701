/*
 * Gives the tests one running server and signed-in HTTP clients for it. SharedServer starts the
 * server on first use; NewGolfer registers an account and keeps the returned token and user id in
 * the client, from where Send attaches the token to later requests. NewFriendOf and AnotherPhoneOf
 * build on such clients and need golfers who live on the shared server. A refused sign-up or login
 * ends the running test case.
 */
#include "Backend/TestServer.h"

#include <atomic>
#include <filesystem>

#include <doctest/doctest.h>
#include <httplib.h>
#include <unistd.h>

#include "Backend/Server.h"
#include "Core/Log.h"

namespace Lark::Backend {

TestClient::TestClient(std::string apiRoot) : ApiRoot(std::move(apiRoot)) {}

TestClient::TestClient(Server const& server, std::string const& account, std::string const& password)
    : ApiRoot(server.ApiRoot())
{
    TestAnswer const answer = Send("POST", "2/login", "account=" + account + "&password=" + password);
    REQUIRE(answer.Status == 200);
    Token = Text(answer.Data, "AccessToken");
    UserId = Integer(answer.Data, "UserId");
}

TestAnswer TestClient::Send(std::string const& method, std::string const& path, std::string const& body) const
{
    std::string const address = path.starts_with("http") ? path : ApiRoot + path;
    // Index 8 lies past both slashes of the scheme, with http as with https, so the slash found
    // ends the host. An address without one makes the substr for the path throw.
    size_t const slash = address.find('/', 8);
    httplib::Client client(address.substr(0, slash));
    client.set_read_timeout(30);
    httplib::Request request;
    request.method = method;
    request.path = address.substr(slash);
    request.body = body;
    if (!Token.empty())
        request.set_header("Authorization", "Bearer " + Token);
    // A zero byte marks binary data such as a picture, which must not be labelled as form fields.
    if (body.find('\0') != body.npos)
        request.set_header("Content-Type", "application/octet-stream");
    else if (!body.empty())
        request.set_header(
            "Content-Type", body.find_first_of("{[") == 0 ? "application/json" : "application/x-www-form-urlencoded");
    httplib::Result const result = client.send(request);
    // Without a reply the status stays 0, which fails checks for 200 and for 4xx alike.
    if (!result)
        return {};

    TestAnswer answer{.Status = result->status, .Body = result->body};
    if (result->get_header_value("Content-Type") != "application/json")
        return answer;
    Json const envelope = Parse(result->body);
    answer.Data = Member(envelope, "Data");
    answer.Paging = Member(envelope, "Paging");
    if (Json const error = Member(envelope, "Error"); error.is_object())
        answer.Code = std::to_string(Integer(error, "Code")) + "/" + std::to_string(Integer(error, "SubCode"));
    return answer;
}

std::string SharedDataFolder()
{
    // The process id keeps test programs that run at the same time out of each other's data.
    return std::filesystem::temp_directory_path() / ("lark-backend-test-" + std::to_string(getpid()));
}

Server& SharedServer()
{
    static struct Shared {
        Shared()
        {
            Log::SetSink([](LogLevel, std::string_view) {});
            Running = std::make_unique<Server>(ServerOptions{.DataFolder = SharedDataFolder(), .PortBase = 0});
        }
        ~Shared()
        {
            // The server has to go before its folder does, since it works on the files in there.
            Running.reset();
            std::filesystem::remove_all(SharedDataFolder());
        }
        std::unique_ptr<Server> Running;
    } shared;
    return *shared.Running;
}

TestClient NewGolfer(Server const& server)
{
    static std::atomic<int> count = 0;
    std::string const email = "golfer" + std::to_string(++count) + "@test.example";
    TestClient client(server.ApiRoot());
    TestAnswer const answer = client.Send("POST", "2/register",
        "email=" + email
            + "&password=secret-1&firstName=Test&lastName=Golfer&countryId=204&birthday=1990-05-17&gender=other&hcp=-"
              "18.5");
    REQUIRE(answer.Status == 200);
    client.Token = Text(answer.Data, "AccessToken");
    client.UserId = Integer(answer.Data, "UserId");
    return client;
}

TestClient AnotherPhoneOf(TestClient const& golfer)
{
    // Golfers find the e-mail address only in their own record, hence the request with this
    // golfer's token. The login then relies on the password that NewGolfer signs up with.
    Json const user = golfer.Get("2/users?ids=" + std::to_string(golfer.UserId)).Data.at(0);
    return {SharedServer(), Text(user, "Email"), "secret-1"};
}

TestClient NewFriendOf(std::initializer_list<TestClient> golfers)
{
    TestClient const client = NewGolfer();
    std::string const path = "2/user/me/relationship/";
    for (TestClient const& golfer : golfers) {
        // The new golfer has to ask first, as there is nothing to accept before that.
        REQUIRE(client.Send("POST", path + std::to_string(golfer.UserId) + "/request").Status == 200);
        REQUIRE(golfer.Send("POST", path + std::to_string(client.UserId) + "/accept").Status == 200);
    }
    return client;
}

}
