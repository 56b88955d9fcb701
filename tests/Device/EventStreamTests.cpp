/*
 * Runs event streams against a scripted server and compares what their listeners hear, written
 * down as text, with what is expected. Read opens a stream and turns the main loop until OnClosed
 * has fired. The server feeds it events in odd pieces, refusals, endless data or silence.
 */
#include "Device/EventStream.h"

#include <doctest/doctest.h>

#include "Core/MainLoop.h"
#include "Device/ScriptedServer.h"

using namespace Lark;
using namespace Lark::Device;
using Lark::Testing::ReceivedRequest;
using Lark::Testing::ScriptedServer;

namespace {

// Everything that the stream tells until it closes.
std::string Read(std::string const& url)
{
    std::string told;
    auto const stream = EventStreams::Get().Open(url, {{"Authorization", "Bearer T"}});
    // Listeners are added after Open, so the stream must tell nothing before the main loop turns.
    CHECK(stream->GetState() == EventStream::State::Connecting);
    auto const open = stream->OnOpen.Add([&] { told += "open\n"; });
    auto const error = stream->OnError.Add([&](auto const&) { told += "error\n"; });
    auto const message = stream->OnMessage.Add(
        [&](ServerEvent const& event) { told += event.Id + "|" + event.Name + "|" + event.Data + "\n"; });
    bool isClosed = false;
    auto const closed = stream->OnClosed.Add([&] { isClosed = true; });
    MainLoop::RunUntil([&] { return isClosed; });
    CHECK(stream->GetState() == EventStream::State::Closed);
    return told;
}

}

TEST_CASE("Events are read from a stream however it is cut into pieces")
{
    ScriptedServer const server([](ScriptedServer::Connection& connection, ReceivedRequest const& request) {
        // A 200 whose content type is JSON and not an event stream: an error, without ever being
        // open.
        if (request.Target == "/none")
            return connection.Answer(200, "{}");
        if (request.Target == "/silent")
            return connection.Wait(std::chrono::seconds(20));
        if (request.Target == "/refused")
            return connection.Answer(401, "{}");
        if (request.Target == "/endless") {
            connection.Send("HTTP/1.1 200 OK\r\nContent-Type: text/event-stream\r\n\r\ndata: ");
            // A single line of 11 MiB without an end: the stream opens, then gives up instead of
            // gathering it for ever.
            connection.Send(std::string(11 << 20, 'x'));
            return connection.Wait(std::chrono::seconds(20));
        }
        connection.Send("HTTP/1.1 200 OK\r\nContent-Type: text/event-stream; charset=utf-8\r\n\r\n");
        // The cuts fall inside an event's name, inside its data and between \r and \n. Lines end
        // in \n, \r or \r\n.
        for (char const* part : {": open\n\nid: 4\nevent: conv", "ersation\ndata: {\"Data\"", ":1}\r\n\r",
                 "\ndata:one\rdata: två\r\r", "event: empty\n\nid\ndata:\n\n", "data: never ended"}) {
            connection.Send(part);
            connection.Wait(std::chrono::milliseconds(5));
        }
        connection.Close();
    });
    // The second event keeps id 4 and gets the default name. The event without data isn't told,
    // the bare id clears the id, and the last event is dropped as no empty line ended it.
    CHECK(Read(server.Url("/events")) == "open\n4|conversation|{\"Data\":1}\n4|message|one\ntvå\n|message|\n");
    CHECK(server.Requests().back().Header("authorization") == "Bearer T");
    CHECK(Read(server.Url("/none")) == "error\n");
    CHECK(Read(server.Url("/endless")) == "open\nerror\n");
    CHECK(Read(server.Url("/refused")) == "error\n");
    CHECK(Read("http://127.0.0.1:1/") == "error\n");
    MainLoop::SteerClock(1);
    CHECK(Read(server.Url("/silent")) == "error\n");
    MainLoop::SteerClock(0);
}

TEST_CASE("A stream that was opened keeps nobody waiting, and may go while it tells something")
{
    ScriptedServer const server([](ScriptedServer::Connection& connection, ReceivedRequest const&) {
        connection.Send("HTTP/1.1 200 OK\r\nContent-Type: text/event-stream\r\n\r\ndata: 1\n\ndata: 2\n\n");
        connection.Wait(std::chrono::seconds(20));
    });
    auto stream = EventStreams::Get().Open(server.Url("/"), {});
    CHECK(MainLoop::HasOutsideWork());
    int messages = 0;
    auto const listener = stream->OnMessage.Add([&](ServerEvent const&) {
        // Only a stream that is still connecting counts as outside work.
        CHECK_FALSE(MainLoop::HasOutsideWork());
        ++messages;
        // Destroys the stream from within its own listener. The second event, sent in the same
        // piece, must then stay untold.
        stream.reset();
    });
    MainLoop::RunUntil([&] { return messages > 0; });
    // Turns the loop for a while longer, to give a second message the chance to come.
    MainLoop::RunUntilEnd(MainLoop::Delay(20));
    CHECK(messages == 1);
}
