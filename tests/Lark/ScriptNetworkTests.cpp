/*
 * Turns a simulated network off and on again while the client is using it. Turning it off closes
 * an open event stream with an error text, and a slow connection makes the next request time out.
 */
#include "App/Scripting/Network.h"

#include <doctest/doctest.h>

#include "Core/Deadline.h"
#include "Core/MainLoop.h"
#include "Core/SteeredLoop.h"
#include "Device/EventStream.h"
#include "Device/ScriptedServer.h"

using namespace Lark;
using namespace Lark::Device;
using namespace Lark::Testing;
using namespace std::chrono_literals;

TEST_CASE("A script's network cuts an open stream, and makes a request time out when it is too slow")
{
    ScriptedServer const server([](ScriptedServer::Connection& connection, ReceivedRequest const&) {
        connection.Send("HTTP/1.1 200 OK\r\nContent-Type: text/event-stream\r\n\r\n");
        // Silence for up to 600 seconds keeps the server from ending the stream first, so only the
        // network can close it.
        connection.Wait(600s);
    });
    StandIn<App::Network> network;
    SteeredLoop const loop(0.001);
    auto const stream = EventStreams::Get().Open(server.Url("/events"), {});
    std::string problem;
    auto const failing = stream->OnError.Add([&](std::string const& text) { problem = text; });
    REQUIRE(Eventually([&] { return stream->GetState() == EventStream::State::Open; }, MainLoop::StepFrame));

    network->Disconnect();
    REQUIRE(Eventually([&] { return stream->GetState() == EventStream::State::Closed; }, MainLoop::StepFrame));
    CHECK(problem == "The network is off");

    // The 2 seconds given here exceed the request's timeout of 1 second.
    network->Connect(2s);
    auto const result = MainLoop::RunUntilEnd(network->Send({.Url = server.Url("/late"), .Timeout = 1s}, {}));
    CHECK(result.State == HttpState::TimedOut);
    // The one request is the stream's own; "/late" ended before it reached the server.
    CHECK(server.Requests().size() == 1);
}
