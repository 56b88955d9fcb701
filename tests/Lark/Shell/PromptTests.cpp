/*
 * Checks the prompts that the server's configuration can bring up: the maintenance screen, the
 * offer or demand to update, and the question for a rating. A scripted server answers with
 * whatever Configuration holds. Configure changes it, has the application ask again and returns
 * once the change has arrived, after which the tests look at the screen and tap. Links and system
 * information are simulated, so opening a store page is only counted.
 */
#include <doctest/doctest.h>

#include <mutex>
#include <thread>

#include "Core/Deadline.h"
#include "Device/Lifecycle.h"
#include "Device/Links.h"
#include "Device/SystemInfo.h"
#include "Lark/Api/SessionFixture.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/FocusManager.h"
#include "Lark/Shell/Navigation/EscapeButtonHandler.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Lark/Shell/Prompts/AppVersionManager.h"
#include "Lark/Shell/Prompts/MaintenanceService.h"
#include "Lark/Shell/Prompts/MaintenanceView.h"
#include "Lark/Shell/Prompts/RateAppManager.h"
#include "Lark/Shell/Prompts/RateAppNotification.h"
#include "Lark/Shell/Prompts/UpdateOverlay.h"
#include "Lark/Shell/ShellTest.h"

using namespace Lark;
using namespace Lark::Settings;
using namespace Lark::Shell;
using Shell::UpdateOverlay;

namespace {

// Guards the text below, which the test writes and the server's callback reads.
std::mutex ConfigurationMutex;
std::string Configuration; // What the server says.

struct PlayedRounds : IAppService, IRoundCounts {
    Task<RateAppManager::RoundCounts> GetRoundCounts(int64_t) override
    {
        return Task<RateAppManager::RoundCounts>::FromValue(Counts);
    }
    // One round this year is too few for the rating; the test raises ThisYear to 2 later.
    RateAppManager::RoundCounts Counts{5, 1};
};

// The application with its settings and a signed-in user.
struct PromptTest : Testing::SessionFixture, ShellTest {
    PromptTest()
        : SessionFixture([](Testing::ScriptedServer::Connection& connection, Testing::ReceivedRequest const& request) {
              std::lock_guard const lock(ConfigurationMutex);
              // Configuration requests get the current text and the gateway gets empty data.
              // Everything else fails, so a prompt can't come to depend on another answer.
              if (request.Target.starts_with("/static/configuration/"))
                  connection.Answer(200, Configuration);
              else if (request.Target.starts_with("/gateway/"))
                  connection.Answer(200, R"({"Data":{}})");
              else
                  connection.Answer(500, "{}");
          })
    {
        // Has to point to the scripted server before the first configuration is asked for.
        ServerTypeExtensions::SetLocalStaticServerUrl(Server.Url("/static/"));
        Services::Initialize();
        // What the overlay remembers belongs to the class, so an update put off in one test would
        // keep it hidden in the next.
        UpdateOverlay::ResetAll();
        SignIn();
        Online.Run();
    }
    ~PromptTest() { Services::Dispose(); }

    // Returns once the application knows it.
    void Configure(std::string const& configuration)
    {
        // Setting the environment again makes the manager fetch the configuration.
        Configure(configuration, [this] { Remote.SetEnvironmentByServer(ServerType::Local); });
    }
    template<typename Action>
    void Configure(std::string const& configuration, Action const& ask)
    {
        {
            std::lock_guard const lock(ConfigurationMutex);
            Configuration = configuration;
        }
        bool hasChanged = false;
        // Subscribed before asking, or a quick answer could be missed. The handler refers to a
        // local variable, and the subscription is local as well.
        auto const changed = Remote.OnConfigChanged.Add([&] { hasChanged = true; });
        ask();
        // Frames go on between the looks, because the answer needs the running application to
        // arrive.
        REQUIRE(Testing::Eventually([&] { return hasChanged; }, [this] { Wait(0.05f); }));
        Wait(0.5f);
    }

    Device::StandIn<Device::SimulatedLinks> Links;
    Device::StandIn<Device::SimulatedSystemInfo> System;
    // Remote is built with Online, so it has to be declared after it.
    OnlineServices::Core Online{TimeSpan::FromMilliseconds(5), 3, {}};
    RemoteConfigManager Remote{{}, Online, ServerType::Local};
    FocusManager Focus;
};

}

TEST_CASE_FIXTURE(PromptTest, "The application closes for maintenance and opens again by itself")
{
    auto service = std::make_unique<MaintenanceService>(Remote, Focus, Router::History());
    Configure(R"({"MaintenanceBreak":"true"})");
    CHECK(MaintenanceView::IsShown());
    CHECK(Shows("Try again"));
    int quits = 0;
    auto const quitting = Device::Lifecycle::Get().OnQuitRequested.Add([&] { ++quits; });
    // There is no page to go back to during maintenance, so back asks to quit.
    EscapeButtonHandler::HandleBack();
    CHECK(quits == 1);
    Configure(R"({"MaintenanceBreak":"true"})", [this] { Remote.TryRefresh(); });
    // The button asks for the configuration again, and the answer "false" closes the view without
    // a restart.
    Configure(R"({"MaintenanceBreak":"false"})",
        [this] { Tap(MaintenanceView::Instance()->GetNode()->FindDeep("PrimaryButton")); });
    CHECK_FALSE(MaintenanceView::IsShown());

    Configure(R"({"MaintenanceBreak":"true"})");
    // The view is still there before the tenth tap, so nine taps on the picture don't dismiss it.
    // After the tenth it stays away, even when the break is announced again.
    for (int i = 0; i < 10; ++i) {
        CHECK(MaintenanceView::IsShown());
        Tap(MaintenanceView::Instance()->GetNode()->FindDeep("Picture"));
    }
    Configure(R"({"MaintenanceBreak":"true"})");
    CHECK_FALSE(MaintenanceView::IsShown());
}

TEST_CASE_FIXTURE(PromptTest, "Old versions are offered an update, and too old ones need it")
{
    Api::UserAPI users(*Session, MakeStore(Storage::AppDB::Users));
    CurrentUser user(*Session, users, *AppData);
    AppSettingsService settings(std::make_unique<AppSettingsAPI>(MakeStore(Storage::AppDB::AppSettings)), Remote);
    AppConfig config;
    config.Version = "5.2.0";
    AppVersionManager versions(config, settings, Remote, user, *Session);
    CHECK(versions.GetVersionText() == "APP VERSION: 5.2.0 BUILD NUMBER: 1");

    // "soon" is no version and demands nothing, and 5.2.0 is what is installed, so there is
    // nothing to offer. 5.2.1 below is newer and brings the offer.
    Configure(R"({"AppVersionMinSupported-android":"soon","AppVersionRecommended-android":"5.2.0"})");
    CHECK_FALSE(Shows("A new Lark is here"));
    Configure(R"({"AppVersionRecommended-android":"5.2.1"})");
    CHECK(Shows("A new Lark is here"));
    Tap("Later");
    Wait(0.5f);
    CHECK_FALSE(Shows("A new Lark is here"));
    // "Later" holds for this version: checking again must not repeat the offer.
    versions.VerifyVersion();
    CHECK_FALSE(Shows("A new Lark is here"));

    UpdateOverlay::ResetAll();
    // The installed 5.2.0 is below the minimum, so the overlay has no "Later", and back doesn't
    // close it: its button can still be tapped afterwards.
    Configure(R"({"AppVersionMinSupported-android":"5.3.0"})");
    CHECK(UpdateOverlay::IsForcedUpdate());
    CHECK_FALSE(Shows("Later"));
    TheScene.GetInput().OnBack();
    Wait(0.5f);
    Tap("Get the new version");
    CHECK(Links->Opened.size() == 1);
}

TEST_CASE_FIXTURE(PromptTest, "A golfer is asked for a rating after some full rounds, and not again soon")
{
    auto& services = *Services::Instance();
    RegisterSession();
    auto const config = std::make_shared<AppConfig>();
    config->Version = "5.3.0";
    services.Register<AppConfig, AppConfig>(config);
    services.Register<AppSettingsService, AppSettingsService>(std::make_shared<AppSettingsService>(
        std::make_unique<AppSettingsAPI>(MakeStore(Storage::AppDB::AppSettings)), Remote));
    auto const played = std::make_shared<PlayedRounds>();
    // Returns the reason against asking, or an empty text when the question may be shown. The
    // calls below meet the conditions one after the other, so each gets as far as the next reason.
    auto const ask = [](bool is18Holes, int64_t competitionId) {
        RateAppManager::SetConditions(is18Holes, competitionId);
        auto const error = RateAppManager::GetShowRateAppError().Value();
        return error ? error->Message : "";
    };

    // Nine holes fail, and so does a competition; only a full round with competition id 0 gets
    // further.
    CHECK(ask(false, 0) == "RateApp:: Conditions not met.");
    CHECK(ask(true, 7) == "RateApp:: Conditions not met.");
    CHECK(ask(true, 0) == "RateApp:: Disabled for this version.");
    // Both entries contain 5.3.0 as text, yet neither is that version: entries are compared whole.
    Configure(R"({"RateApp_EnabledVersions":"15.3.0, 5.3.0.1"})");
    CHECK(ask(true, 0) == "RateApp:: Disabled for this version.");
    Configure(R"({"RateApp_EnabledVersions":"5.2.0, 5.3.0","RateApp_Period":"30"})");
    // The version is enabled now, but no service that counts rounds is registered yet.
    CHECK(ask(true, 0) == "RateApp:: No rounds");
    services.Register(played);
    CHECK(ask(true, 0).starts_with("RateApp:: User has less than 2 rounds"));
    played->Counts.ThisYear = 2;
    CHECK(ask(true, 0) == "");
    // Opening notes that the golfer has been asked, so the second try is refused, and so is the
    // next check of the conditions.
    CHECK(RateAppManager::TryOpen().Value());
    CHECK_FALSE(RateAppManager::TryOpen().Value());
    CHECK(ask(true, 0).starts_with("RateApp:: Already asked"));

    int closings = 0;
    // Counts the end of the whole conversation. Going from the question to the reply must not
    // count, so one closing is expected after both.
    auto const closed = RateAppNotification::OnClosed.Add([&] { ++closings; });
    Wait(0.5f);
    CHECK(Shows("Do you enjoy Lark?"));
    Tap("Not really");
    Wait(0.5f);
    CHECK(Shows("We're sorry to hear that"));
    CHECK_FALSE(Shows("Do you enjoy Lark?"));
    Tap("Close");
    Wait(0.5f);
    CHECK_FALSE(Shows("We're sorry to hear that"));
    CHECK(closings == 1);

    // Opens the question directly, without the conditions that would refuse it by now.
    RateAppNotification::Open();
    Wait(0.5f);
    Tap("Yes, I do");
    Wait(0.5f);
    Tap("Rate Lark");
    CHECK(Links->Opened.size() == 1);
}
