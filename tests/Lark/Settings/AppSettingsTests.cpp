/*
 * Runs the app's settings, the remote configuration, the switches for features and the tests of
 * variants against a scripted server, and in the last test against the backend itself. The remote
 * configuration goes before the server's settings, and these go before the default that the caller
 * passes. Loading happens in the background, so the tests start it and then wait for a counter or
 * a value that shows its end. The documents and IsDown of the fixture decide what the server
 * answers.
 */
#include "Lark/Settings/AppSettingsService.h"

#include <doctest/doctest.h>

#include "Backend/Server.h"
#include "Core/IOUtils.h"
#include "Core/TaskUtils.h"
#include "Device/Clock.h"
#include "Device/Lifecycle.h"
#include "Lark/Analytics/DeveloperLog.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Settings/ABTestManager.h"
#include "Lark/Settings/SettingsFixture.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/LocalizationService.h"
#include "Lark/Shell/UserAppSettingsService.h"
#include "Lark/Texts/Languages.h"

using namespace Lark;
using namespace Lark::Analytics;
using namespace Lark::Settings;
using namespace Lark::Shell;
using namespace Lark::Texts;
using Testing::SettingsFixture;

TEST_CASE_FIXTURE(SettingsFixture, "Settings come from the remote configuration, the server or the default")
{
    // Fetches nothing before Core.Run, so the first refresh below shows the server's settings
    // alone.
    RemoteConfigManager remote({}, Core, ServerType::Local);
    auto const makeService = [&] {
        return AppSettingsService(std::make_unique<AppSettingsAPI>(MakeStore(Storage::AppDB::AppSettings)), remote);
    };
    {
        // Construction is enough to start the first load. Until it ends there is only the caller's
        // default, so "RateApp_Period" goes from 90 to the server's 60 and then to the remote 30.
        auto service = makeService();
        CHECK(service.GetInt("RateApp_Period", 90) == 90);
        int refreshes = 0;
        auto const refreshed = service.OnRefresh.Add([&] { ++refreshes; });
        WaitFor([&] { return refreshes == 1; });
        CHECK(service.GetInt("RateApp_Period", 90) == 60);
        // "many" is no number, so the caller's default is used, while the same value can still be
        // read as a string below.
        CHECK(service.GetInt("Odd", 5) == 5);
        CHECK(service.GetBool("On"));
        CHECK(service.GetString("Odd") == "many");
        CHECK(service.GetString("Missing", "x") == "x");
        // The environment that belongs to the local server, "staging", is taken over only once the
        // core has run.
        CHECK(remote.GetCurrentEnvironment() == "prod");

        Core.Run();
        WaitFor([&] { return refreshes == 2; });
        CHECK(service.GetInt("RateApp_Period", 90) == 30);
        CHECK(remote.GetBool("MaintenanceBreak"));
        CHECK(remote.GetCurrentEnvironment() == "staging");
    }
    // The next start has no server, and still knows what it said.
    IsDown = true;
    // "On" isn't in the remote configuration and the server answers with failures, so its value
    // can only come from what the first service stored.
    auto service = makeService();
    Run(service.Sync());
    CHECK(service.GetBool("On"));
}

TEST_CASE_FIXTURE(SettingsFixture, "A feature is on in the countries that its setting lists")
{
    SignIn();
    // A value is a list with commas or semicolons, and its entries are countries, privileges or
    // "all". "SECOND" begins with "SE" but must not match it, as entries are compared whole.
    SetSettings(R"([{"Key":"North","Value":"NO, SE"},{"Key":"Word","Value":"SECOND"},{"Key":"Everywhere","Value":"all"},
                    {"Key":"Testers","Value":"DK;ADMINISTRATOR"}])");
    // The country is in small letters here and in capitals in the setting; case doesn't matter.
    Documents["/api/2/users"] = R"({"Success":true,"Data":[{"UserId":7,"CountryCode":"se"}]})";
    RemoteConfigManager remote({}, Core, ServerType::Local);
    AppSettingsService settings(std::make_unique<AppSettingsAPI>(MakeStore(Storage::AppDB::AppSettings)), remote);
    Run(settings.Sync());
    Api::UserAPI users(*Session, MakeStore(Storage::AppDB::Users));
    CurrentUser user(*Session, users, *AppData);
    UserAppSettingsService const features(user, settings);
    // A blank name stands for no condition, so it is on even before the user is known.
    CHECK(features.TryIsEnabledForUser(" "));
    CHECK_FALSE(features.TryIsEnabledForUser("Everywhere")); // Nobody is known yet.
    (void)Run(user.Refresh());
    CHECK(features.TryIsEnabledForUser("Everywhere"));
    CHECK(features.TryIsEnabledForUser("North"));
    CHECK_FALSE(features.TryIsEnabledForUser("Word"));
    CHECK_FALSE(features.TryIsEnabledForUser("Missing"));
    CHECK_FALSE(features.TryIsEnabledForUser("Testers"));
    user.User()->Privileges.push_back({.Name = "ADMINISTRATOR"});
    CHECK(features.TryIsEnabledForUser("Testers"));
    // Without a country the user matches no list of countries, not even by an empty entry.
    user.User()->CountryCode = "";
    CHECK_FALSE(features.TryIsEnabledForUser("North"));
}

TEST_CASE_FIXTURE(SettingsFixture, "The remote configuration is fetched again on return, but not too often")
{
    std::string const target = "/static/configuration/staging?CountryCode=SE";
    RemoteConfigManager remote({.MinAutoRefreshTimeInSeconds = 60}, Core, ServerType::Sandbox);
    remote.SetCountryCode("SE");
    int changes = 0;
    auto const changed = remote.OnConfigChanged.Add([&] { ++changes; });
    Core.Run();
    WaitFor([&] { return changes == 1; });
    CHECK(CountOf(target) == 1);

    auto const& lifecycle = Device::Lifecycle::Get();
    // The fetch at the start doesn't count for the limit of 60 seconds, so the first return
    // fetches at once. The second follows too soon and doesn't.
    lifecycle.OnFocus(true);
    WaitFor([&] { return changes == 2; });
    lifecycle.OnFocus(true);
    Clock->Advance(TimeSpan::FromSeconds(61));
    // Losing the focus fetches nothing, though 61 seconds have passed. The short delay gives a
    // wrong request the time to show up in the count.
    lifecycle.OnFocus(false);
    Run(TaskUtils::SafeDelay(20));
    CHECK(CountOf(target) == 2);
    lifecycle.OnFocus(true);
    WaitFor([&] { return changes == 3; });

    // Another server means another environment, which is fetched without waiting for a return, and
    // with the same country.
    remote.SetEnvironmentByServer(ServerType::Production);
    WaitFor([&] { return CountOf("/static/configuration/prod?CountryCode=SE") == 1; });
}

TEST_CASE_FIXTURE(SettingsFixture, "Online services are tried until they answer, and every few failures are reported")
{
    IsDown = true;
    RemoteConfigManager remote({}, Core, ServerType::Local);
    Core.Run();
    // The fixture's core reports every third failure, so two reports stand for at least 2 x 3 = 6
    // pings.
    WaitFor([&] { return Errors.size() == 2; });
    CHECK(Errors[0] == Error::OnlineServicesLoginFailed());
    CHECK(CountOf("/gateway/meta/v1/ping") >= 6);
    // The configuration isn't asked for before a ping has been answered.
    CHECK(CountOf("/static/configuration/staging") == 0);
    {
        // The server's threads read the flag while the attempts go on. The lock ends with this
        // block, since the server needs it to answer while the test waits.
        std::lock_guard const lock(Mutex);
        IsDown = false;
    }
    WaitFor([&] { return remote.GetBool("MaintenanceBreak"); });
}

TEST_CASE_FIXTURE(SettingsFixture, "Tests of variants use the developer's choice, the server's or the default")
{
    Documents["/static/configuration/experiments"] = R"({"first_scorecard":"white"})";
    auto const path = Folder.Path + "/developer.log";
    REQUIRE(DeveloperLog::Open(path));
    FirebaseService firebase;
    bool isReady = false;
    ABTestManager tests(firebase, {{"first_scorecard", "green"}}, [&] { isReady = true; });
    // Sent before the variants have arrived. It must not get lost, and must stand in the log ahead
    // of the event sent later.
    tests.SendAbAnalytics("scorecard_shared");
    CHECK(tests.GetString("first_scorecard") == "green");
    WaitFor([&] { return isReady; });
    CHECK(tests.GetString("first_scorecard") == "white");
    // The developer's choice wins over the server's "white". Read as a number it is 12, but it
    // doesn't count as true.
    tests.AddOverride("first_scorecard", "12");
    CHECK(tests.GetInt("first_scorecard") == 12);
    CHECK_FALSE(tests.GetBool("first_scorecard"));
    tests.SendAbAnalytics("scorecard_seen");
    DeveloperLog::Close();
    auto const log = IOUtils::FileRead(path).value_or("");
    // A missing first event gives npos, which is never less, so this fails. A missing second one
    // would pass here, hence the check that follows.
    CHECK(log.find("event scorecard_shared") < log.find("event scorecard_seen"));
    CHECK(log.find("event scorecard_seen") != std::string::npos);
}

TEST_CASE_FIXTURE(SettingsFixture, "The server of this machine has settings, a configuration and newer texts")
{
    Testing::TemporaryFolder const serverFolder;
    Backend::Server server({.DataFolder = serverFolder.Path, .PortBase = 0});
    // The running server tells its own addresses, and from here on they replace those of the
    // scripted one.
    ServerTypeExtensions::SetLocalAPIServerUrl(server.ApiRoot());
    ServerTypeExtensions::SetLocalPublicGatewayServerUrl(server.GatewayRoot());
    ServerTypeExtensions::SetLocalStaticServerUrl(server.StaticRoot());
    RemoteConfigManager remote({}, Core, ServerType::Local);
    AppSettingsService settings(std::make_unique<AppSettingsAPI>(MakeStore(Storage::AppDB::AppSettings)), remote);
    LocalizationService texts(settings, Folder.Path + "/localization.csv");
    Core.Run();
    texts.StartService();
    // The configuration and the texts arrive independently, so both have to be awaited.
    WaitFor([&] {
        return remote.GetBool("AchievementsEnabled") && IOUtils::FileExists(Folder.Path + "/localization.csv");
    });
    CHECK(settings.GetInt("RateApp_Period") == 90);
    // The languages are shared by the whole program, and later tests expect them without the texts
    // fetched here.
    Languages::Reset();
}
