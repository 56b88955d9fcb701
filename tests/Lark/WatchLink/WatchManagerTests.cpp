/*
 * Plays the watch's side of its link with the phone. A test raises events with OnWatchEvent, as a
 * watch would, and reads the phone's messages from Sent, which holds pairs of name and payload in
 * the order of sending. The tests cover the session, what the watch reports for analytics, and a
 * round whose scores change on the server while the phone shows score entry.
 */
#include "Core/Format.h"
#include "Core/IOUtils.h"
#include "Core/Json.h"
#include "Core/TemporaryFolder.h"
#include "Device/WatchService.h"
#include "Lark/Analytics/DeveloperLog.h"
#include "Lark/Api/Session.h"
#include "Lark/GameSession/RoundTest.h"
#include "Lark/WatchLink/Model/WatchPayloads.h"
#include "Stage/Templates/Template.h"

using namespace Lark;
using namespace Lark::WatchLink;
namespace GameManager = GameSession::GameManager;

namespace {

// Returns a reference, so that clearing Sent in one step counts for the checks after it.
auto& TheWatch() { return Testing::AppTest::Phone<Device::SimulatedWatchService>(); }

}

TEST_CASE_FIXTURE(
    Testing::AppTest, "The watch gets the session when it begins and when it asks, and the log never does")
{
    auto const userId = SignIn();
    // Read before signing out, because the payloads are compared only afterwards.
    auto const token = Services::Need<Api::ISession>().Data().AccessToken;
    TheWatch().OnWatchEvent("refreshSession", token);
    SignOut();

    // One session from signing in and one in answer to the request. Without this the loop below
    // could pass with nothing to check.
    REQUIRE(TheWatch().Sent.size() >= 2);
    for (auto const& [name, payload] : TheWatch().Sent) {
        if (name != "session")
            continue;
        auto const sent = Json::Read<SessionDataForWatch>(payload).Value();
        CHECK(sent.Session.UserId == userId);
        CHECK(sent.Session.AccessToken == token);
        CHECK(sent.Server == "Local");
    }
    CHECK(!HasLogged(token));
}

TEST_CASE_FIXTURE(Testing::AppTest, "What the watch reports reaches analytics, and nonsense only the log")
{
    SignIn();
    Testing::TemporaryFolder const folder;
    REQUIRE(Analytics::DeveloperLog::Open(folder.Path + "/events"));
    TheWatch().OnWatchEvent("analytics", R"({"eventName":"WatchSwing","eventPayload":{"club":"Driver","metres":212}})");
    TheWatch().OnWatchEvent("watchSessionActivated", R"({"WatchModel":"Nine","OSVersion":"11"})");
    // A lone brace is no valid JSON. "Session" tests the name instead: names are matched by case,
    // so it is unknown although "session" is what the phone itself sends.
    for (auto const name : {"analytics", "watchSessionActivated", "gameChanged", "Session"})
        TheWatch().OnWatchEvent(name, "{");
    // Closed before the file is read, so that no event is still missing from it.
    Analytics::DeveloperLog::Close();

    auto const events = IOUtils::FileRead(folder.Path + "/events").value();
    // The last text comes from the broken analytics payload, which leaves an event of its own
    // besides the line in the log.
    for (auto const text : {"WatchSwing", "Driver", "212", "Apple Watch Model", "WatchAnalyticsParseError"})
        CHECK_MESSAGE(events.find(text) != events.npos, text);
    CHECK(HasLogged("Analytics: Failed to parse event"));
    CHECK(HasLogged("WatchSessionActivated: Failed to parse event"));
    CHECK(HasLogged("No game loaded"));
    CHECK(HasLogged("Unknown event received: Session"));
}

TEST_CASE_FIXTURE(GameSession::RoundTest, "A score from the watch moves score entry on, and isn't reported back")
{
    Stage::Templates::ForgetDefined("UI/Play/GameEnterScore");
    Start(Game::GameFormat::StrokePlayIndividual, 1);
    // The same payload serves for both reports below. It names only the game, round and group, so
    // the score itself has to come from the server.
    auto const change = Json::Write(GameChangedEvent{Current->Id(), Round()->Id(), Group()->Id()});
    CHECK(TheWatch().Sent.back() == std::pair<std::string, std::string>("gameChanged", change));
    Open("/enterscore/" + std::to_string(Round()->Id()));
    Settle();

    // Hands the phone a change from the watch and returns the hole that score entry then shows.
    // Sent is cleared first, so anything in it afterwards is an answer, and an answer could send
    // the two devices round in circles.
    auto const report = [&](std::string const& payload) {
        TheWatch().Sent.clear();
        TheWatch().OnWatchEvent("gameChanged", payload);
        Wait(2);
        CHECK(TheWatch().Sent.empty());
        return GameManager::CurrentHole();
    };
    CHECK(report(change) == 1); // Nothing has been entered.

    Game::HoleScore score;
    score.RoundId = Round()->Id();
    score.HoleNumber = 1;
    score.UserId = Me;
    score.Strokes = 4;
    // The score goes straight to the server, past the phone's own score entry, so the phone learns
    // of it only through the next report.
    Server.Send("nora.lindqvist",
        Format::Text("PATCH 3/game/{0}/playedholes?configVersion={1}", Current->Id(), Current->ConfigVersion),
        "[" + Json::Write(score) + "]");
    // Hole 1 now has its strokes, so the same report moves score entry to hole 2.
    CHECK(report(change) == 2);

    Await(GameManager::Exit({}));
    CHECK(TheWatch().Sent.back().first == "gameExit");
}
