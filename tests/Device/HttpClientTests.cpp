/*
 * Sends requests through the shared HTTP client to a scripted local server and checks both ends:
 * what the server received, and which state, response and error came back. Send turns the main
 * loop until the request's task has ended; tests that cancel or overlap requests keep the task and
 * turn the loop themselves. As the client outlives a single test, a test that changes its limits
 * has to put them back.
 */
#include <doctest/doctest.h>

#include <cstdio>
#include <fstream>

#include "Core/IOUtils.h"
#include "Core/MainLoop.h"
#include "Device/HttpClient.h"
#include "Device/ScriptedServer.h"

using namespace Lark;
using namespace Lark::Device;
using namespace std::chrono_literals;
using Lark::Testing::ReceivedRequest;
using Lark::Testing::ScriptedServer;

namespace {

using Connection = ScriptedServer::Connection;

// Turns the main loop until the task has ended, so that a test reads as if the request blocked.
HttpResult Send(HttpRequest request, CancellationToken token = {})
{
    return MainLoop::RunUntilEnd(HttpClient::Get().Send(std::move(request), token));
}

// Holds the content on disk for as long as it lives. The path depends on the process id alone, so
// two of them at once would share one file.
class TemporaryFile {
public:
    // The stream is a temporary and closes at the end of the statement, so the content is written
    // before a test uses the path.
    explicit TemporaryFile(std::string const& content) { std::ofstream(Path, std::ios::binary) << content; }
    ~TemporaryFile() { std::remove(Path.c_str()); }

    // Its initializer runs before the constructor's body, which already needs it.
    std::string const Path = "/tmp/lark-http-test-" + std::to_string(getpid());
};

}

TEST_CASE("A request arrives as it was made, and its answer comes back whole")
{
    ScriptedServer server([](Connection& connection, ReceivedRequest const& request) {
        // These headers take the place of Answer's default ones, so this answer names no content
        // type.
        connection.Answer(request.Target == "/missing" ? 404 : 200, "got " + request.Body, "Request-Id: r1\r\n");
    });

    struct Case {
        HTTPMethod Method;
        std::optional<std::string> Body;
        // Empty where the request must come without a Content-Length.
        std::string SentLength;
    };
    // A zero byte inside a body counts like any other, so "a\0b" has length 3. A POST without a
    // body still states a length of 0, while GET and DELETE state none.
    for (auto const& [method, body, sentLength] : {
             Case{HTTPMethod::GET, std::nullopt, ""},
             Case{HTTPMethod::POST, std::string("a\0b", 3), "3"},
             Case{HTTPMethod::POST, std::nullopt, "0"},
             Case{HTTPMethod::PUT, "text", "4"},
             Case{HTTPMethod::PATCH, "text", "4"},
             Case{HTTPMethod::DELETE, std::nullopt, ""},
         }) {
        CAPTURE(ToString(method));
        auto const result = Send({.Method = method,
            .Url = server.Url("/a?b=c%20d"),
            .Headers = {{"X-Test", "yes"}, {"X-Empty", ""}},
            .Body = body});

        auto const received = server.Requests().back();
        CHECK(received.Method == ToString(method));
        CHECK(received.Target == "/a?b=c%20d");
        CHECK(received.Header("x-test") == "yes");
        CHECK(received.Header("content-length") == sentLength);
        // The test gave no type, so the client may not add one of its own.
        CHECK(received.Header("content-type") == "");
        CHECK(received.Body == body.value_or(""));
        REQUIRE(result.State == HttpState::Finished);
        CHECK(result.Response->StatusCode == 200);
        CHECK(result.Response->Headers.Get("request-id") == "r1");
        CHECK(result.Response->Body == "got " + body.value_or(""));
    }

    // An error status is still an answer and comes with its response.
    CHECK(Send({.Url = server.Url("/missing")}).Response->StatusCode == 404);
    CHECK(server.ConnectionCount() == 1); // Kept alive.
}

TEST_CASE("Each way in which a request can end is told apart")
{
    ScriptedServer server([](Connection& connection, ReceivedRequest const& request) {
        if (request.Target == "/silent")
            connection.Wait(10s);
        else if (request.Target == "/half")
            connection.Send("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nonly this");
        else if (request.Target == "/garbage")
            connection.Send("\x01\x02 what?\r\n\r\n");
        else if (request.Target == "/long")
            connection.Answer(200, std::string(2000, 'x'));
        // For a path without a branch, such as /closed, the client sees the connection end without
        // a single byte.
        connection.Close();
    });

    // The server would wait 10 s, so it is the client's own limit of 100 ms that ends this.
    auto const timedOut = Send({.Url = server.Url("/silent"), .Timeout = 100ms});
    CHECK(timedOut.State == HttpState::TimedOut);
    CHECK(!timedOut.Response);

    // The connection ends after nothing, after 9 of the 100 promised bytes, and after bytes that
    // are no HTTP. Half an answer is an error and isn't handed over as a response.
    for (auto const path : {"/closed", "/half", "/garbage"}) {
        CAPTURE(path);
        auto const result = Send({.Url = server.Url(path)});
        CHECK(result.State == HttpState::Error);
        CHECK(!result.ErrorMessage.empty());
        CHECK(!result.Response);
    }
    // The body is 2000 bytes long, one more than the limit.
    CHECK(Send({.Url = server.Url("/long"), .MaxBodyLength = 1999}).State == HttpState::Error);
    // A file URL ends in an error instead of reading from the disk.
    CHECK(Send({.Url = "file:///etc/hostname"}).State == HttpState::Error);
    CHECK(Send({.Url = ""}).State == HttpState::Error);
    // The line break would start a second header, so such a value is refused.
    CHECK(Send({.Url = server.Url(), .Headers = {{"X-Name", "a\r\nX-Other: b"}}}).State == HttpState::Error);

    CancellationSource source;
    auto const task = HttpClient::Get().Send({.Url = server.Url("/silent")}, source.GetToken());
    // Cancelling has to hit a request that is under way, so this waits until the server has it.
    // The requests before it have filled the list, which back() needs.
    MainLoop::RunUntil([&server] { return server.Requests().back().Target == "/silent"; });
    source.Cancel();
    CHECK(MainLoop::RunUntilEnd(task).State == HttpState::Aborted);
    // This token was cancelled before the request began, and the result is the same.
    CHECK(Send({.Url = server.Url()}, source.GetToken()).State == HttpState::Aborted);
}

TEST_CASE("A server that accepts nobody is a connection that timed out")
{
    // A full queue of connections that nobody accepts: further ones get no answer.
    int const listener = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    // The port is still 0, which lets the system choose a free one; getsockname then tells which.
    bind(listener, reinterpret_cast<sockaddr*>(&address), sizeof(address));
    socklen_t size = sizeof(address);
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    listen(listener, 0);
    // Even a queue of length 0 takes a connection on Linux, so several clients are needed to fill
    // it.
    std::vector<int> clients;
    for (int i = 0; i < 4; ++i) {
        // Non-blocking, as a connect that gets no answer would hold up the test itself.
        clients.push_back(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0));
        connect(clients.back(), reinterpret_cast<sockaddr*>(&address), sizeof(address));
    }

    auto const url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    // The limit that runs out decides the state: ConnectTimeout gives ConnectionTimedOut, while
    // the limit for the whole request gives TimedOut even if it is still connecting.
    CHECK(Send({.Url = url, .ConnectTimeout = 100ms}).State == HttpState::ConnectionTimedOut);
    CHECK(Send({.Url = url, .Timeout = 100ms}).State == HttpState::TimedOut);

    for (int const client : clients)
        close(client);
    close(listener);
}

TEST_CASE("A request without an answer is sent again as often as asked")
{
    // Atomic, as the script runs on the connections' threads.
    std::atomic<int> count = 0;
    ScriptedServer server([&count](Connection& connection, ReceivedRequest const&) {
        // Each third request is answered; the others see the connection close.
        if (++count % 3 == 0)
            connection.Answer(500, "tired");
        connection.Close();
    });

    // One retry makes two attempts, numbers 1 and 2, and neither is answered.
    CHECK(Send({.Url = server.Url(), .MaxRetries = 1}).State == HttpState::Error);
    // Counting starts anew: attempts 1 and 2 are closed and 3 gets the 500, so three of the six
    // allowed attempts aren't needed.
    count = 0;
    auto const result = Send({.Method = HTTPMethod::POST, .Url = server.Url(), .Body = "body", .MaxRetries = 5});
    CHECK(result.Response->StatusCode == 500); // An answer, so that was that.
    CHECK(count == 3);
    // The last attempt must carry the body again, in full.
    CHECK(server.Requests().back().Body == "body");
}

TEST_CASE("Files go out alone or in a form, with progress")
{
    ScriptedServer server([](Connection& connection, ReceivedRequest const&) { connection.Answer(200, "{}"); });
    std::string const content(3'000'000, 'p');
    TemporaryFile const file(content);

    int64_t sent = 0;
    int64_t total = 0;
    auto const result = Send({
        .Method = HTTPMethod::PUT,
        .Url = server.Url(),
        .Headers = {{"Content-Type", "image/jpeg"}},
        .UploadPath = file.Path,
        .OnUploadProgress =
            [&](int64_t nowSent, int64_t nowTotal) {
                // Progress may repeat a number but must not go back.
                CHECK(nowSent >= sent);
                sent = nowSent;
                total = nowTotal;
            },
    });
    CHECK(result.State == HttpState::Finished);
    CHECK(server.Requests().back().Method == "PUT");
    CHECK(server.Requests().back().Header("content-type") == "image/jpeg");
    // The second pair of parentheses hands doctest a plain bool, so a failure doesn't print 3 MB
    // of text.
    CHECK((server.Requests().back().Body == content));
    CHECK(sent == 3'000'000);
    CHECK(total == 3'000'000);

    Send({
        .Method = HTTPMethod::POST,
        .Url = server.Url(),
        .Form = {{.Name = "title", .Value = "Hole 7"},
            {.Name = "photo", .FilePath = file.Path, .FileName = "seven.jpg", .ContentType = "image/jpeg"}},
    });
    auto const form = server.Requests().back();
    // The client chooses the boundary itself, so just the start can be compared.
    CHECK(form.Header("content-type").starts_with("multipart/form-data; boundary="));
    // A plain value has no type of its own: the empty line follows right after its name.
    CHECK(form.Body.find("name=\"title\"\r\n\r\nHole 7\r\n") != std::string::npos);
    CHECK(
        form.Body.find("name=\"photo\"; filename=\"seven.jpg\"\r\nContent-Type: image/jpeg\r\n") != std::string::npos);
    CHECK(form.Body.size() > content.size());

    // A missing file is an error of the request, not an empty upload.
    CHECK(Send({.Method = HTTPMethod::PUT, .Url = server.Url(), .UploadPath = "/tmp/no such file"}).State
        == HttpState::Error);
}

TEST_CASE("A download goes into its file, but neither a refusal nor what is too long")
{
    std::string const film(3'000'000, 'f');
    ScriptedServer server([&](Connection& connection, ReceivedRequest const& request) {
        connection.Answer(request.Target == "/film" ? 200 : 404, request.Target == "/film" ? film : "no");
    });
    TemporaryFile const file("");
    // All loads share one file, so each meets what the one before has left there.
    auto const load = [&](char const* path, int64_t limit) {
        return Send({.Url = server.Url(path), .MaxBodyLength = limit, .DownloadPath = file.Path});
    };
    // The body is empty because it went into the file. The limit is inclusive: exactly 3'000'000
    // bytes still pass.
    CHECK(load("/film", 3'000'000).Response->Body.empty());
    CHECK((IOUtils::FileRead(file.Path) == film));
    CHECK(load("/film", 2'999'999).State == HttpState::Error);
    // The text of a refusal goes into the response, where the caller can read it, and not into the
    // file.
    CHECK(load("/missing", 10).Response->Body == "no");
    // Nothing may be left of the film either, neither from the full load nor from the one that
    // broke its limit.
    CHECK(IOUtils::FileSize(file.Path) == 0);
}

TEST_CASE("A stream is handed over as it comes, until it is cancelled")
{
    ScriptedServer server([](Connection& connection, ReceivedRequest const& request) {
        if (request.Target == "/refused") {
            connection.Answer(401, "no");
            return;
        }
        connection.Send("HTTP/1.1 200 OK\r\nContent-Type: text/event-stream\r\n\r\n");
        for (int i = 0; i < 1000; ++i) {
            connection.Send("data: " + std::to_string(i) + "\n\n");
            // Events 0 to 2 are followed by 5 ms each and event 3 by 10 s, so the client holds
            // exactly four events when it is cancelled.
            connection.Wait(i < 3 ? 5ms : 10s);
        }
    });

    CancellationSource source;
    int status = 0;
    std::string events;
    // A Timeout of 0 must not end the request at once, as a stream has no time by which it should
    // be done.
    auto const task =
        HttpClient::Get().Send({
                                   .Url = server.Url("/events"),
                                   .Timeout = 0ms,
                                   .OnResponse = [&](HttpResponse const& response) { status = response.StatusCode; },
                                   .OnData =
                                       [&](std::string_view data) {
                                           // OnResponse has to come before the first data, so the
                                           // status is known here.
                                           CHECK(status == 200);
                                           events += data;
                                       },
                               },
            source.GetToken());
    // Data may come joined or cut, so the text as a whole is compared and not the number of calls.
    MainLoop::RunUntil([&events] { return events == "data: 0\n\ndata: 1\n\ndata: 2\n\ndata: 3\n\n"; });
    CHECK(!task.IsCompleted());
    source.Cancel();
    CHECK(MainLoop::RunUntilEnd(task).State == HttpState::Aborted);

    // With an error status OnData stays uncalled, and the body is gathered in the response as
    // usual.
    auto const refused = Send(
        {.Url = server.Url("/refused"), .OnData = [](std::string_view) { FAIL("An error is no part of the stream"); }});
    CHECK(refused.Response->Body == "no");
}

TEST_CASE("Ending the client ends what is still under way")
{
    ScriptedServer server([](Connection& connection, ReceivedRequest const&) { connection.Wait(10s); });
    auto const task = HttpClient::Get().Send({.Url = server.Url()});
    // The request has to be under way at the server before the client is ended.
    MainLoop::RunUntil([&server] { return !server.Requests().empty(); });
    HttpClient::Reset();
    // Gives a late completion the chance to show. The task must stay unfinished, not even aborted,
    // so that code awaiting it isn't continued.
    MainLoop::StepFrame();
    CHECK(!task.IsCompleted());
}

TEST_CASE("Waiting for a free connection costs a request none of its time")
{
    ScriptedServer server([](Connection& connection, ReceivedRequest const& request) {
        connection.Wait(request.Target == "/long" ? 5s : 0s);
        connection.Answer(200, "");
    });
    // With one connection, the first request blocks the others for 5 s. Their limits are 4 s, so
    // they would time out if the waiting counted.
    HttpClient::Get().Configure({.MaxConnectionsPerServer = 1});
    std::vector tasks = {HttpClient::Get().Send({.Url = server.Url("/long")})};
    for (int i = 0; i < 3; ++i)
        tasks.push_back(HttpClient::Get().Send({.Url = server.Url(), .ConnectTimeout = 4s, .Timeout = 4s}));
    CancellationSource source;
    auto const cancelled = HttpClient::Get().Send({.Url = server.Url("/cancelled")}, source.GetToken());
    source.Cancel();
    CHECK(MainLoop::RunUntilEnd(cancelled).State == HttpState::Aborted);
    for (auto const& task : tasks)
        CHECK(MainLoop::RunUntilEnd(task).State == HttpState::Finished);
    // The cancelled request was still waiting for the connection and never reached the server,
    // which makes four and not five.
    CHECK(server.Requests().size() == 4);
    CHECK(server.ConnectionCount() == 1);
    // Puts the default limits back for the tests that follow.
    HttpClient::Get().Configure({});
}
