/*
 * Sends requests built with APIRequest to a scripted HTTP server and checks both directions: the
 * target, headers and body that arrive there, and the data or error that comes back. A case starts
 * an ApiFixture with a table of answers or a handler, lets Run finish the task, and then reads the
 * result, Server.Requests() or LogText. The fixture's Token decides whether a request carries an
 * authorization header, so setting it between two requests changes who is asking. The chosen
 * server is static state of APIRequest, which Init sets up.
 */
#include <doctest/doctest.h>

#include "Core/MemberTable.h"
#include "Device/Clock.h"
#include "Lark/Api/ApiFixture.h"

using namespace Lark;
using namespace Lark::Api;
using Lark::ServerTime::Time;
using Lark::Testing::ApiFixture;
using Lark::Testing::ReceivedRequest;
using Connection = Lark::Testing::ScriptedServer::Connection;

namespace {

// Read from answers and also written as a request body. The cases below show that a lower-case
// "number" and a number in quotes are accepted when reading.
struct Hole {
    int Number = 0;
    std::string Name;

    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<Hole>({Field<&Hole::Number>(), Field<&Hole::Name>()});
        return table;
    }
};

}

TEST_CASE("A request says who is asking, and its values arrive as they were set")
{
    ApiFixture api(ApiFixture::Answers(
        {{"GET /api/2/users", R"({"Success":true,"Data":[]})"}, {"POST /api/3/login", R"({"success":true})"}}));

    auto request = APIRequest::Get("users", 2);
    // The second limit replaces the first, so 20 is sent and 5 is not.
    request.SetQuery("search", "Søren & co=#1+2").SetQuery("isFriend", true).SetQuery("limit", 5).SetQuery("limit", 20);
    // An empty optional, an empty string and a blank name leave no trace in the target, while the
    // enum is sent by its name.
    request.SetQuery("none", std::optional<int>())
        .SetQuery("empty", "")
        .SetQuery(" ", 1)
        .SetQuery("server", ServerType::RC);
    CHECK(!ApiFixture::Run(request.Do<std::vector<int>>()).HasError());
    auto received = api.Server.Requests().back();
    // Escaping works on UTF-8 bytes, so ø becomes %C3%B8. A space becomes %20, which keeps it
    // apart from a real plus sign, sent as %2B.
    CHECK(received.Target == "/api/2/users?search=S%C3%B8ren%20%26%20co%3D%231%2B2&isFriend=True&limit=20&server=RC");
    CHECK(received.Header("app-version") == "1.2.3");
    CHECK(received.Header("authorization") == "");

    api.Token = "secret-token";
    // Once fields are set, a later SetBody has no effect: the form is sent, with its own content
    // type.
    CHECK(!ApiFixture::Run(APIRequest::Post("login", 3)
            .SetField("account", "a b")
            .SetField("password", "pass&word")
            .SetBody("text/plain", "dropped")
            .DoError()));
    received = api.Server.Requests().back();
    CHECK(received.Body == "account=a%20b&password=pass%26word");
    CHECK(received.Header("content-type") == "application/x-www-form-urlencoded");
    CHECK(received.Header("authorization") == "Bearer secret-token");

    // Here the JSON body comes first and the later field is not sent. The script has no answer for
    // this path, hence "Not found", but the server has recorded the body all the same.
    CHECK(ApiFixture::Run(APIRequest::Post("hole", 2).SetBodyJSON(Hole{7, "Long"}, true).SetField("a", 1).DoError())
              ->Message
        == "Not found");
    CHECK(api.Server.Requests().back().Body == R"({"Number":7,"Name":"Long"})");

    // Everything is logged here, and no secret with it.
    CHECK(api.LogText.find("account=a%20b") != std::string::npos);
    CHECK(api.LogText.find("RequestWrapperTests.cpp:") != std::string::npos); // Who has sent it.
    CHECK(api.LogText.find("secret-token") == std::string::npos);
    // Searched for in its escaped form, because a search for the plain password would succeed even
    // if the encoded body had been logged.
    CHECK(api.LogText.find("pass%26word") == std::string::npos);
}

// The script knows only user/7, so data comes back only if "me" is replaced by the session's user
// id before the request is sent.
TEST_CASE("Golfers ask for their own data by their id, and nobody asks without a session")
{
    ApiFixture api(ApiFixture::Answers({{"GET /api/2/user/7/scores", R"({"Success":true,"Data":[4,5]})"}}));
    // Builds a new request for each call, since a request that has been answered is not sent
    // again.
    auto const fetch = [] { return ApiFixture::Run(APIRequest::Get("user/me/scores", 2).Do<std::vector<int>>()); };

    CHECK(fetch().Error() == Error::InvalidSession());
    CHECK(api.Server.Requests().empty());
    api.Token = "T1";
    CHECK(fetch().Value() == std::vector{4, 5});
}

TEST_CASE("Every answer becomes data or an error that knows the request")
{
    // One answer of the server and the result expected for it. An empty Message means that the
    // error's text is not compared.
    struct Case {
        int Status;
        char const* ContentType;
        char const* Body;
        int Code; // -1000 for success.
        int SubCode = -1;
        int StatusCode = -1;
        char const* Message = "";
    };
    // Body, status and content type decide together. With status 200, Success false gives the
    // envelope's own ErrorCode, {} gives code 0 and broken JSON gives 10001. An empty 204 or a
    // bare null also gives 10001, but StatusCode stays -1. With status 400 the HTTP status wins
    // over the StatusCode 1 in the body.
    std::vector<Case> const cases{
        {200, "application/json", R"({"Success":true,"Data":{"Number":7,"unknown":[1],"Name":null}})", -1000},
        {200, "text/html", R"({"success":true,"data":{"number":"7"}})", -1000},
        {200, "application/json", R"({"Success":false,"ErrorCode":400,"ErrorMessage":"No such hole"})", 400, -1, 200,
            "RequestWrapper::Do<T>: (anonymous namespace)::Hole No such hole"},
        {200, "application/json", "{}", 0, -1, 200, "RequestWrapper::Do<T>: (anonymous namespace)::Hole "},
        {200, "application/json", R"({"Success":true,"Data":{"Number":7)", 10001, -1, 200},
        {200, "application/json", "<html>", 10001, -1, 200},
        {204, "application/json", "", 10001, -1, -1},
        {200, "application/json", "null", 10001, -1, -1},
        {400, "application/json; charset=utf-8",
            R"({"Error":{"Message":"Full","Code":400,"SubCode":1204,"StatusCode":1}})", 400, 1204, 400, "Full"},
        {400, "application/json", R"({"Error":{"Code":400,"SubCode":1204}})", 400, 1204, 400,
            "RequestWrapper::CreateErrorResult: Empty"},
        {500, "application/json", "{}", 10001, -1, 500, "RequestWrapper::CreateErrorResult: Missing error object"},
        {500, "application/json", "oops", 10001, -1, 500},
        {404, "text/html", "oops", 404, -1, 404, "Not found"},
        {401, "text/html", "", 10001, -1, 401, "Unauthorized"},
    };
    // The handler holds this index by reference and answers from the case the loop is at. Run
    // finishes each request before the index moves on.
    std::size_t current = 0;
    ApiFixture api([&](Connection& connection, ReceivedRequest const&) {
        auto const& answer = cases[current];
        connection.Answer(
            answer.Status, answer.Body, "Request-Id: r7\r\nContent-Type: " + std::string(answer.ContentType) + "\r\n");
    });

    for (; current < cases.size(); ++current) {
        auto const& wanted = cases[current];
        CAPTURE(wanted.Status);
        CAPTURE(wanted.Body);
        auto const request = APIRequest::Get("hole", 2).SetActor("WHS");
        auto const result = ApiFixture::Run(request.Do<Hole>());
        if (wanted.Code == -1000) {
            CHECK(!result.HasError());
            CHECK(result.Value().Number == 7);
            CHECK(result.StatusCode() == 200);
        } else {
            REQUIRE(result.HasError());
            auto const& error = *result.Error();
            CHECK(error.Code == wanted.Code);
            CHECK(error.SubCode == wanted.SubCode);
            CHECK(error.StatusCode == wanted.StatusCode);
            CHECK(error.Source == api.Server.Url("/api/2/hole"));
            // Comes from the Request-Id header that the handler adds to its answers.
            CHECK(error.RequestId == "r7");
            CHECK(error.Actor == "WHS");
            CHECK(error.GetMetadata<std::string>("http_method") == "GET");
            if (*wanted.Message)
                CHECK(error.Message == wanted.Message);
        }
        // Answered once, it isn't sent again.
        auto const count = api.Server.Requests().size();
        // Errors made from a complete answer are kept as well. The next test shows the other side:
        // a request that got no complete answer can be sent again.
        CHECK(ApiFixture::Run(request.Do<Hole>()).HasError() == result.HasError());
        CHECK(api.Server.Requests().size() == count);
    }
}

TEST_CASE("A server that answers slowly, wrongly or not at all gives an error, and the next try a new chance")
{
    // Atomic, so that the handler may read it on another thread than the one that sets it.
    std::atomic<bool> isWell = false;
    ApiFixture api([&](Connection& connection, ReceivedRequest const& request) {
        if (isWell) {
            connection.Answer(200, R"({"Success":true,"Data":5})");
            return;
        }
        if (request.Target == "/api/2/silent")
            connection.Wait(std::chrono::seconds(10));
        else if (request.Target == "/api/2/cut")
            connection.Send("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\n{\"Success\":true,");
        else if (request.Target == "/api/2/slow")
            for (int i = 0; i < 100; ++i) {
                // Sends the headers and then a space every 20 ms: 100 rounds take 2 s and give 99
                // of the 100 bytes announced. Data keeps trickling in, so the 150 ms limit is hit
                // only if it covers the whole request and not the pause between two bytes.
                connection.Send(i == 0 ? "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\n" : " ");
                connection.Wait(std::chrono::milliseconds(20));
            }
        // For "closed" this is the whole answer. For "cut" it ends the body after 16 of the 100
        // bytes announced.
        connection.Close();
    });
    for (auto const path : {"silent", "cut", "slow", "closed"}) {
        CAPTURE(path);
        isWell = false;
        // The paths are char pointers, so one side is made a std::string to compare text and not
        // addresses.
        bool const isTimeOut = path == std::string("silent") || path == std::string("slow");
        auto request = APIRequest::Get(path, 2);
        // The paths that stall get the short limit. The other two must fail through the broken
        // connection, well before 60 s, and so have no timeout_type.
        request.SetTimeout(isTimeOut ? TimeSpan::FromMilliseconds(150) : TimeSpan::FromSeconds(60));
        auto const error = ApiFixture::Run(request.Do<int>()).Error();
        REQUIRE(error);
        CHECK(error->Code == 10001);
        CHECK(error->HasMetadata("elapsed_ms"));
        CHECK(error->GetMetadata<std::string>("timeout_type") == (isTimeOut ? "request" : ""));
        // Both kinds of failure carry code 10001, so CompareTo has to look at more than the code
        // to tell a timeout from a broken connection.
        CHECK(error->CompareTo(Error::RequestTimedOut()) == isTimeOut);

        // The same request object is used again, so the failure must not have been kept as its
        // result.
        isWell = true;
        request.SetTimeout(TimeSpan::FromSeconds(60));
        CHECK(ApiFixture::Run(request.Do<int>()).Value() == 5);
    }

    CancellationSource source;
    auto const cancelled = APIRequest::Get("late", 2).SetCancellationToken(source.GetToken()).Do<int>();
    // Cancelled after Do has returned its task and before Run waits for it.
    source.Cancel();
    CHECK(ApiFixture::Run(cancelled).Error() == Error::RequestAborted());

    ServerTypeExtensions::SetLocalAPIServerUrl("nowhere");
    auto const error = ApiFixture::Run(APIRequest::Get("users", 2).DoError());
    CHECK(error->Code == 10001);
    CHECK(error->Source == "");
}

TEST_CASE("The clock follows the server and never goes back")
{
    Device::StandIn<Device::SimulatedClock> clock;
    std::string header;
    std::string body;
    ApiFixture api([&](Connection& connection, ReceivedRequest const&) { connection.Answer(200, body, header); });
    // Sends one request whose answer carries the given header and body, then returns Lark's time
    // in whole seconds. The handler holds both strings by reference, so they are set before the
    // request goes out.
    auto const ask = [&](std::string const& newHeader, std::string const& newBody) {
        header = newHeader.empty() ? "" : "X-Server-Timestamp: " + newHeader + "\r\n";
        body = newBody;
        ApiFixture::Run(APIRequest::Get("time", 2).DoError());
        return int64_t(Time().UnixSeconds());
    };
    auto const own = clock->Now.UnixMilliseconds() / 1000;

    CHECK(ask("", R"({"Success":true})") == own); // No time at all.
    // "soon" is no number, so the Timestamp in the body counts.
    CHECK(ask("soon", R"({"Success":true,"Timestamp":5000})") == 5000);
    // When both can be read the header wins over the body, 7000 over 6000.
    CHECK(ask("7000", R"({"Success":true,"Timestamp":6000})") == 7000);
    // 6999 lies behind the 7000 already reached and is ignored.
    CHECK(ask("6999", R"({"Success":true})") == 7000);
    // The 30 s that pass are added, 7000 + 30 = 7030, but the new date set afterwards changes
    // nothing. Server time runs on elapsed time, not on the device's date.
    clock->Advance(TimeSpan::FromSeconds(30));
    clock->Now = DateTime(2000, 1, 1); // Somebody sets the device's clock.
    CHECK(Time().UnixSeconds() == 7030);
}

TEST_CASE("The gateway has its own address and envelope")
{
    // These answers have no Success flag. An Error object means failure even next to Data, and
    // paging has its own object, whose Cursor becomes Next and whose PreviousUrl becomes Previous.
    ApiFixture api(ApiFixture::Answers({
        {"GET /gateway/ads/v1/serve", R"({"Data":[3,4],"Paging":{"Cursor":"c","PreviousUrl":"p","TotalCount":40}})"},
        {"GET /gateway/bad", R"({"Data":[3],"Error":{"Title":"No","TypeData":{"a":"b"}}})"},
        {"GET /gateway/plain", R"({"Data":[3]})"},
    }));
    auto const page = ApiFixture::Run(APIRequest::GetPG("ads/v1/serve").DoPage<std::vector<int>>());
    CHECK(page.Value().Data == std::vector<int>{3, 4});
    CHECK(page.Value().Paging.Next == "c");
    CHECK(page.Value().Paging.Previous == "p");
    CHECK(page.Value().TotalCount == 40);

    auto const failed = ApiFixture::Run(APIRequest::GetPG("bad").Do<std::vector<int>>());
    CHECK(failed.Error()->Code == 10001);
    CHECK(failed.Error()->StatusCode == 200);
    // The error has a title but no message, and N/A stands in for it.
    CHECK(failed.Error()->Message.ends_with(" N/A"));
    CHECK(ApiFixture::Run(APIRequest::GetPG("bad").DoError())->Message == "RequestWrapper::DoError: N/A");
    CHECK(!ApiFixture::Run(APIRequest::GetPG("plain").DoError()));
    // DoError accepts this same answer, but DoPage needs the Paging object and fails with 10001
    // without it.
    CHECK(ApiFixture::Run(APIRequest::GetPG("plain").DoPage<std::vector<int>>()).Error()->Code == 10001);
}

TEST_CASE("Only the environments of the build can be chosen, and a choice is kept")
{
    ApiFixture api(ApiFixture::Answers({}));
    std::vector<ServerType> saved;
    std::vector<ServerType> told;
    // Local is the default but not in the supported list. It can be chosen all the same, while
    // Production is refused.
    APIRequest::Init({
        .DefaultServer = ServerType::Local,
        .SupportedServers = {ServerType::Sandbox},
        .SetSavedOverride = [&saved](ServerType server) { saved.push_back(server); },
    });
    auto const listener = APIRequest::OnServerChanged().Add([&told](ServerType server) { told.push_back(server); });

    CHECK(!APIRequest::TrySetOverrideServer(ServerType::Production));
    CHECK(APIRequest::TrySetOverrideServer(ServerType::Local)); // Already in use.
    CHECK(told.empty());
    CHECK(APIRequest::TrySetOverrideServer(ServerType::Sandbox));
    CHECK(APIRequest::GetServer() == ServerType::Sandbox);
    CHECK(APIRequest::TrySetOverrideServer(ServerType::Local));
    // Two real changes, to Sandbox and back. Choosing the server already in use returned true but
    // was neither announced nor saved, or there would be a third entry.
    CHECK(told == std::vector{ServerType::Sandbox, ServerType::Local});
    CHECK(saved == told);
}
