/*
 * Drives the event service against simulated streams and a steered clock, with the test in the
 * part of the server. Listeners at one endpoint share a stream that the service opens a little
 * later, so the tests add listeners, let time pass with Wait and then open, feed or close the
 * stream by hand. They follow a stream through delivery, loss, a changed address, another session,
 * a return to the app and the end of the program.
 */
#include "Lark/ServerEvents/EventService.h"

#include <stdexcept>

#include <doctest/doctest.h>

#include "Core/MainLoop.h"
#include "Core/UnhandledExceptions.h"
#include "Device/Clock.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/SessionFixture.h"
#include "Lark/ServerEvents/Message.h"
#include "Lark/Shell/FocusManager.h"

using namespace Lark;
using namespace Lark::ServerEvents;

namespace {

struct Note {
    std::string Text;

    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<Note>({Field<&Note::Text>()});
        return table;
    }
};

// Signing in happens in this base, so the session is in use before the members of EventFixture are
// built, among them the service that takes it.
struct SignedInFixture : Testing::SessionFixture {
    SignedInFixture() : SessionFixture(Answers({})) { SignIn(); }
};

// Golfer 7 is signed in, and the test is the event server.
struct EventFixture : SignedInFixture {
    EventFixture()
    {
        ServerTypeExtensions::SetLocalEventServerUrl("http://events.example/");
        MainLoop::SteerClock(0.05);
    }
    // The clock is steered for the whole program, so it has to be given back or later tests would
    // run on it.
    ~EventFixture() { MainLoop::SteerClock(0); }

    void Wait(double seconds)
    {
        // Time passes frame by frame, which gives the service the chance to do its delayed work on
        // the way.
        for (auto const end = MainLoop::Now() + seconds; MainLoop::Now() < end;)
            MainLoop::StepFrame();
    }

    // Stands before Events, so the simulated streams are in place before the service is built and
    // go only after it has been destroyed.
    Device::StandIn<Device::SimulatedEventStreams> Streams;
    Shell::FocusManager Focus;
    EventService Events{*Session, Focus, true};
};

}

TEST_CASE_FIXTURE(EventFixture, "All who listen at one endpoint share a stream and its events")
{
    std::string told;
    std::shared_ptr<Note> first;
    auto one = Events.AddEventListener("sse/user/7", "note", [&](Message const& message) {
        first = message.TryGetData<Note>();
        told += first ? "one:" + first->Text + " " : "one:nothing ";
    });
    auto two = Events.AddEventListener("sse/user/7", "note", [&](Message const& message) {
        told += "two ";
        // Compares pointers, not texts: both listeners get the same decoded object. For the
        // message that is no JSON both pointers are null, and the listeners are called all the
        // same.
        CHECK(message.TryGetData<Note>() == first);
    });
    auto const other = Events.AddEventListener("sse/user/7", "other", [&](Message const&) { told += "other "; });
    // Nothing is open after 0.4 seconds and one stream after 0.7, so listeners added together are
    // gathered before the service connects.
    Wait(0.4);
    CHECK(Streams->Streams.empty());
    Wait(0.3);
    REQUIRE(Streams->Streams.size() == 1);
    auto& stream = *Streams->Streams[0];
    CHECK(stream.Url == "http://events.example/sse/user/7");
    CHECK(stream.Headers.Get("Authorization") == "Bearer T0");
    stream.Open();
    stream.OnMessage({"1", "note", R"({"data":{"text":"hi"}})"});
    stream.OnMessage({"2", "note", "no JSON"});
    stream.OnMessage({"3", "unknown", "{}"});
    CHECK(told == "one:hi two one:nothing two ");
    told.clear();
    two.End();
    // The names in the JSON may be capitalised or not: "data" and "text" were read above, "Data"
    // and "Text" are read here.
    stream.OnMessage({"4", "note", R"({"Data":{"Text":"ho"}})"});
    CHECK(told == "one:ho ");
}

TEST_CASE_FIXTURE(EventFixture, "A stream is opened again whenever it was lost, and closed when nobody wants it")
{
    std::string opened;
    auto const listen = [&](char const* endpoint) {
        return Events.AddEventListener(endpoint, "note", [](Message const&) {});
    };
    auto listener = listen("sse/user/7?a=1");
    // Leaves out the query and still hears of the stream with "?a=1", as the query doesn't tell
    // endpoints apart.
    auto openings =
        Events.AddConnectionOpenedListener("sse/user/7", [&](bool isRetry) { opened += isRetry ? "again " : "open "; });
    Wait(0.6);
    REQUIRE(Streams->Streams.size() == 1);
    Streams->Streams[0]->Open();
    Streams->Streams[0]->Open(); // It came back by itself.
    CHECK(opened == "open again ");

    // A lost stream is dropped and replaced after a pause. The new one has never been open, so its
    // first opening is told as "open", not "again".
    Streams->Streams[0]->Close();
    CHECK(Streams->Streams.empty());
    Wait(2.6);
    REQUIRE(Streams->Streams.size() == 1);
    Streams->Streams[0]->Open();
    CHECK(opened == "open again open ");

    Device::StandIn<Device::SimulatedClock> clock;
    // After 40 seconds away the stream is kept, after 50 it is dropped on return, and the wait
    // below brings a new one.
    for (auto const& [seconds, count] : {std::pair(40, 1), std::pair(50, 0)}) {
        Focus.OnFocus(false);
        clock->Advance(TimeSpan::FromSeconds(seconds));
        Focus.OnFocus(true);
        CHECK(Streams->Streams.size() == std::size_t(count)); // The phone may have slept.
    }
    Wait(2.6);
    REQUIRE(Streams->Streams.size() == 1);

    auto same = listen("sse/user/7?a=1");
    CHECK(Streams->Streams.size() == 1);
    // Another query at the same endpoint changes the address for all its listeners: the stream
    // closes at once, and a single one comes back with "?a=2".
    auto changed = listen("sse/user/7?a=2");
    CHECK(Streams->Streams.empty());
    Wait(2.6);
    REQUIRE(Streams->Streams.size() == 1);
    CHECK(Streams->Streams[0]->Url == "http://events.example/sse/user/7?a=2");
    Streams->Streams[0]->Open();

    Api::APIRequest::SetOverrideServer(ServerType::Sandbox); // Nobody is signed in there.
    Wait(5.1);
    CHECK(Streams->Streams.empty());
    // Nobody tells the service about this session. It finds the stored data by itself during the
    // wait, and uses the new server and token.
    AppData->Set("LoginResponse", Api::SessionData{.UserId = 7, .AccessToken = "T1"});
    Wait(2.6);
    REQUIRE(Streams->Streams.size() == 1);
    CHECK(Streams->Streams[0]->Url.starts_with(ServerTypeExtensions::ToEventServer(ServerType::Sandbox)));
    CHECK(Streams->Streams[0]->Headers.Get("Authorization") == "Bearer T1");
    // Counts every stream opened so far, so the last check would also notice one that was opened
    // and closed again during the wait.
    auto const count = Streams->OpenedCount;
    listener.End();
    same.End();
    changed.End();
    CHECK(Streams->Streams.empty());
    Wait(5.1);
    CHECK(Streams->OpenedCount == count);
}

TEST_CASE_FIXTURE(EventFixture, "A stream that opens anew tells that the network is back, also after a lost request")
{
    int timesBack = 0;
    auto const back = Api::Connection::OnBack().Add([&timesBack] { ++timesBack; });
    auto const listener = Events.AddEventListener("sse/user/7", "note", [](Message const&) {});
    auto const reopen = [&] {
        Wait(2.6);
        // A stream that is open already is left alone, so the count rises only if the service has
        // made a new one.
        if (!Streams->Streams.empty() && Streams->Streams[0]->Now != Device::EventStream::State::Open)
            Streams->Streams[0]->Open();
        return timesBack;
    };
    CHECK(reopen() == 1);
    Streams->Streams[0]->OnOpen(); // It came back by itself, without a gap.
    CHECK(timesBack == 1);
    Streams->Streams[0]->Close();
    CHECK(reopen() == 2);

    // A failed request makes the service replace a stream that still looks open, to find out
    // whether the network is there.
    Api::Connection::OnFailed()();
    CHECK(reopen() == 3);
    Api::Connection::OnFailed()(); // A call that always fails isn't worth a new stream each time.
    CHECK(reopen() == 3);
    // The second failure was only put off: after a minute it leads to a new stream without a
    // further failure.
    Wait(60);
    CHECK(reopen() == 4);

    Focus.OnFocus(false);
    CHECK(timesBack == 4);
    // The return itself tells that the network is back, before any stream has opened anew.
    Focus.OnFocus(true);
    CHECK(timesBack == 5);
}

TEST_CASE_FIXTURE(EventFixture, "Streams end with the program")
{
    auto const listener = Events.AddEventListener("sse/user/7", "note", [](Message const&) {});
    Wait(0.6);
    CHECK(Streams->Streams.size() == 1);
    // The listener is still there, so it is the quitting alone that closes the stream and keeps
    // another from being opened.
    Focus.OnQuit();
    CHECK(Streams->Streams.empty());
    Wait(5);
    CHECK(Streams->OpenedCount == 1);
}

TEST_CASE_FIXTURE(EventFixture, "A listener that fails doesn't keep an event from the others")
{
    int logged = 0;
    int heard = 0;
    auto const log = OnExceptionLogged().Add([&](std::string const&) { ++logged; });
    // Added before the sound listener, so that one hears the event only if the exception is caught
    // for each listener separately.
    auto const faulty =
        Events.AddEventListener("sse/user/7", "note", [](Message const&) { throw std::runtime_error("Shanked"); });
    auto const sound = Events.AddEventListener("sse/user/7", "note", [&](Message const&) { ++heard; });
    Wait(0.7);
    Streams->Streams.at(0)->Open();
    Streams->Streams.at(0)->OnMessage({"1", "note", "{}"});
    CHECK(heard == 1);
    CHECK(logged == 1);
}
