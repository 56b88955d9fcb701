/*
 * Plays two test scenes through the stage and checks what they do from their own getters, the
 * services and the log. The first scene runs against canned server answers and a simulated device,
 * and its coroutines are followed by counting lines in the log. The second is only stepped once
 * and asked for what it decoded.
 */
#include <doctest/doctest.h>

#include "Core/TemporaryFolder.h"
#include "Device/SystemInfo.h"
#include "Lark/Api/ApiFixture.h"
#include "Lark/Api/Session.h"
#include "Lark/TestScenes/Screens/CoroutineTest.h"
#include "Lark/TestScenes/Screens/JsonTest.h"
#include "Stage/StageTest.h"
#include "Stage/Templates/Template.h"

using namespace Lark;
using Lark::Testing::ApiFixture;

TEST_CASE_FIXTURE(Stage::StageTest, "A test scene brings up what requests need, and signs in when it says so")
{
    // Declared first and so destroyed last, after the device and the app that were given its path.
    Testing::TemporaryFolder const folder;
    Device::StandIn<Device::SimulatedSystemInfo> device;
    device->DataFolder = folder.Path;
    ApiFixture app(ApiFixture::Answers({
        {"POST /api/2/login", R"({"Success":true,"Data":{"UserId":7,"AccessToken":"T7"}})"},
    }));
    Stage::Templates::Define(
        "Scenes/SignedIn", R"(<Node><CoroutineTest _username="maja" _password="secret-1" _autoLogin="true"/></Node>)");
    auto const test = Stage::Templates::Instantiate<TestScenes::CoroutineTest>("Scenes/SignedIn", Root);
    // This press is held until the sign-in is done, so neither it nor its release may start a
    // routine.
    TheScene.GetInput().PointerDown(0, {5, 5}); // Too early.
    Step();
    CHECK(!test->IsInitialized());
    REQUIRE(WaitUntil([&] { return test->IsInitialized(); }));
    CHECK(Services::Get<Api::ISession>()->Data().UserId == 7);
    Release({5, 5});
    CHECK(app.LogText.find("Start routine") == std::string::npos);

    Tap({5, 5});
    Tap({5, 5});
    TheScene.GetInput().PressSecondary();
    Step();
    auto const count = [&app](std::string const& text) {
        int found = 0;
        // Searching on from at + 1 finds the next match without meeting the same one again.
        for (auto at = app.LogText.find(text); at != std::string::npos; at = app.LogText.find(text, at + 1))
            ++found;
        return found;
    };
    CHECK(count("Start routine, ") == 2);
    CHECK(count("Stop routine: ") == 2);
    auto const running = count("Running routine, ");
    CHECK(running > 2);
    // Three more frames must add no line, which shows that the stopped routines no longer run.
    Step(3);
    CHECK(count("Running routine, ") == running);

    // Destroyed at once, not at the end of a frame, as the next line already expects the services
    // to be gone.
    test->GetNode()->DestroyNow();
    CHECK(!Services::Instance());
    Stage::Templates::ForgetDefined("Scenes/SignedIn");
}

TEST_CASE_FIXTURE(Stage::StageTest, "The kept answers of the server can be decoded")
{
    auto const test = Stage::Templates::Instantiate<TestScenes::JsonTest>("Scenes/JsonTest", Root);
    Step();
    CHECK(test->GetGame().Rounds.size() == 1);
    CHECK(test->Statistics().size() == 3);
    CHECK(test->Leaderboards().size() == 3);
    REQUIRE(test->Community().size() == 5);
    CHECK(!test->Community().front()->FullName().empty());
}
