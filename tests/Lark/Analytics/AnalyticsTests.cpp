/*
 * Checks what leaves the application as analytics, attribution and crash reports. AnalyticsService
 * passes events on to its back-ends, which are either a Recorder that keeps the calls or the real
 * services, whose output goes to a developer's log in a file. TakeLog returns only what was added
 * since the last call, so the order of the checks matters. Time comes from a simulated clock, and
 * the fixture has signed in user 7 before a test begins.
 */
#include "Lark/Analytics/AnalyticsService.h"

#include <doctest/doctest.h>

#include "Core/IOUtils.h"
#include "Core/TaskUtils.h"
#include "Core/UnhandledExceptions.h"
#include "Device/Clock.h"
#include "Device/Lifecycle.h"
#include "Device/SystemInfo.h"
#include "Lark/Analytics/CrashReport.h"
#include "Lark/Analytics/DeveloperLog.h"
#include "Lark/Analytics/FirebaseAnalyticsService.h"
#include "Lark/Analytics/MixpanelAnalyticsService.h"
#include "Lark/Analytics/Services/ConsentService.h"
#include "Lark/Api/AppleService.h"
#include "Lark/Api/SessionFixture.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Base/AppConfig.h"

using namespace Lark;
using namespace Lark::Analytics;

namespace {

// Remembers what it is told.
struct Recorder final : IAnalyticsService {
    void Initialize() override { Calls.push_back("init"); }
    void SetUser(Api::UserObject const& user) override { Calls.push_back("user " + std::to_string(user.UserId)); }
    void OnLoggedIn(int64_t userId) override { Calls.push_back("in " + std::to_string(userId)); }
    void OnLoggedOut() override { Calls.push_back("out"); }
    void SendPushToken(std::string const&, std::string const&, bool) override {}
    void SetUserProp(std::string const&, std::string const&) override {}
    void RegisterSuperProp(std::string const&, std::string const&) override {}
    void LogEvent(std::string const& category, Properties const& properties) override
    {
        Calls.push_back(category);
        Last = properties;
    }

    std::vector<std::string> Calls;
    Properties Last;
};

struct AnalyticsFixture : Testing::SessionFixture {
    AnalyticsFixture() : SessionFixture(Answers({})) { SignIn(); }
    // Closes the log while the base class still holds the folder that the file lies in.
    ~AnalyticsFixture() { DeveloperLog::Close(); }

    void OpenLog() { REQUIRE(DeveloperLog::Open(LogPath)); }
    // What came since the last question, without the times.
    std::string TakeLog()
    {
        // Reads the whole file and skips what earlier calls returned, which works because the log
        // only grows.
        auto const log = IOUtils::FileRead(LogPath).value_or("").substr(_logLength);
        _logLength += log.size();
        std::string lines;
        // Counts on lines that begin with a time and a space and end in a line break. In "12:00
        // out" the space is at 5 and the break at 9, so four characters from 6 on are taken: the
        // word and its break.
        for (size_t start = 0; start < log.size(); start = log.find('\n', start) + 1)
            lines += log.substr(log.find(' ', start) + 1, log.find('\n', start) - log.find(' ', start));
        return lines;
    }

    Device::StandIn<Device::SimulatedClock> Clock;
    Device::StandIn<Device::SimulatedSystemInfo> System;
    std::string const LogPath = Folder.Path + "/developer.log";
    std::shared_ptr<Recorder> Told = std::make_shared<Recorder>();

private:
    size_t _logLength = 0;
};

}

TEST_CASE_FIXTURE(AnalyticsFixture, "Events reach the back-ends with their properties as texts")
{
    AnalyticsService analytics(*Session, {Told});
    // The session was there first, so the constructor initializes the back-end and then reports
    // the user as logged in.
    CHECK(Told->Calls == std::vector<std::string>{"init", "in 7"});

    // An event without a name is dropped, so the two calls from the start are still all there is.
    analytics.Log("");
    CHECK(Told->Calls.size() == 2);
    // Of two values for "a" the later one wins, and the property without a name is left out. An
    // empty optional stays, as an empty text.
    analytics.Log("Like",
        {{"a", 1}, {"", 2}, {"a", true}, {"half", 0.5}, {"server", ServerType::RC}, {"none", std::optional<int>()},
            {"time", TimeSpan(0, 1, 5)}});
    CHECK(Told->Last
        == IAnalyticsService::Properties{
            {"a", "true"}, {"half", "0.5"}, {"server", "RC"}, {"none", ""}, {"time", "00:01:05"}});

    Clock->Advance(TimeSpan::FromSeconds(90.0004));
    // Without an error there is nothing to log: the count of 3 is the two first calls and "Like".
    analytics.LogError(nullptr);
    CHECK(Told->Calls.size() == 3);
    // A "code" from the caller is kept, but a "session_length" is replaced by the measured one.
    // The 90.0004 seconds appear as 00:01:30, without the fraction.
    analytics.LogError(Error::InvalidGame(), {{"code", "x"}, {"session_length", "long"}});
    CHECK(Told->Calls.back() == "Error");
    CHECK(Told->Last["code"] == "x");
    CHECK(Told->Last["sub_code"] == "1000");
    CHECK(Told->Last["session_length"] == "00:01:30");

    Session->Clear();
    CHECK(Told->Calls.back() == "out");
    Api::APIRequest::SetOverrideServer(ServerType::Sandbox);
    analytics.LogDebug("Detail");
    CHECK(Told->Calls.back() == "Detail");
}

TEST_CASE_FIXTURE(AnalyticsFixture, "Screens are timed while the application is in front")
{
    AnalyticsService analytics(*Session, {Told});
    analytics.GetSpectateState = [] { return true; };
    analytics.GetCurrentEventId = [] { return 42; };
    // Drops the calls of the start, so that only screens are counted below.
    Told->Calls.clear();

    analytics.OpenView("UI/Views/GameLeaderboards");
    // A screen is reported when it is left, and 0.4 seconds are too short to be reported at all.
    Clock->Advance(TimeSpan::FromSeconds(0.4));
    analytics.OpenView("UI/Views/Home");
    CHECK(Told->Calls.empty());
    Clock->Advance(TimeSpan::FromSeconds(65));
    analytics.OpenView("UI/Views/GameLeaderboards");
    CHECK(Told->Calls == std::vector<std::string>{"UI/Views/Home"});
    // Both callbacks are set, yet the home screen carries only its time; the spectate state and
    // the event id go with the leaderboards.
    CHECK(Told->Last == IAnalyticsService::Properties{{"timeSpentSeconds", "65"}});

    Clock->Advance(TimeSpan::FromSeconds(3));
    Device::Lifecycle::Get().OnFocus(false);
    CHECK(Told->Last
        == IAnalyticsService::Properties{{"timeSpentSeconds", "3"}, {"spectate", "true"}, {"event_id", "42"}});
    // These 1000 seconds pass in the background. Losing the focus has already reported the 3
    // seconds before them, and the count starts again from zero on return, so quitting reports 2.
    Clock->Advance(TimeSpan::FromSeconds(1000));
    Device::Lifecycle::Get().OnFocus(true);
    Clock->Advance(TimeSpan::FromSeconds(2));
    Device::Lifecycle::Get().OnQuit();
    CHECK(Told->Last["timeSpentSeconds"] == "2");
    CHECK(Told->Calls.size() == 3);
}

TEST_CASE_FIXTURE(AnalyticsFixture, "The developer's log tells who did what, and nothing once tracking is off")
{
    struct Installed final : AdjustClient {
        Task<bool> IsEnabled() override { co_return true; }
        Task<std::optional<Attribution>> GetAttribution() override
        {
            co_return Attribution{.Network = "Posters", .Campaign = "Spring"};
        }
    };
    // Opened before the services are built, because their first lines are checked too.
    OpenLog();
    AppConfig config;
    Api::UserAPI users(*Session, MakeStore(Storage::AppDB::Users));
    AdjustManager adjust({}, std::make_unique<Installed>());
    auto const mixpanel = std::make_shared<MixpanelAnalyticsService>(adjust, "", config, users);
    mixpanel->HasLocation = [] { return true; };
    AnalyticsService analytics(*Session, {mixpanel});
    auto log = TakeLog();
    // A position of 0 means that the log begins with this text: the user has to be known before
    // the profile is written.
    CHECK(log.find("Mixpanel: user 7\nMixpanel: profile {\"[Adjust]Network\":\"Posters\"}\n") == 0);
    CHECK(log.find("event app-install {\"[Adjust]Campaign\":\"Spring\",\"[Adjust]Network\":\"Posters\"}")
        != std::string::npos);
    CHECK(log.find("event openApp") != std::string::npos);

    Api::UserObject user;
    user.UserId = 7;
    // The profile gets a band, found without the sign: 12.4 lies in "11,5 - 18,4". Events carry
    // the value as it is, -12.4.
    user.Hcp = -12.4f;
    user.Email = "ada@lark.example";
    analytics.SetCurrentUser(user);
    log = TakeLog();
    CHECK(log.find("profile {\"hcp_class\":\"11,5 - 18,4\"}") != std::string::npos);
    CHECK(log.find("ada@") == std::string::npos); // It stays after the sign-out.
    // This back-end leaves out a property with an empty text, and adds the handicap and the
    // location permission to those given.
    analytics.Log("Like", {{"empty", ""}, {"post", 5}});
    log = TakeLog();
    CHECK(log.find("Mixpanel: event Like {") == 0);
    CHECK(log.find("\"post\":\"5\"") != std::string::npos);
    CHECK(log.find("\"hcp\":\"-12.4\"") != std::string::npos);
    CHECK(log.find("\"gps_allowed\":\"true\"") != std::string::npos);
    CHECK(log.find("empty") == std::string::npos);

    mixpanel->Client.SetTracking(false);
    analytics.Log("Like");
    CHECK(TakeLog().empty());
    mixpanel->Client.SetTracking(true);
    // Signing out also removes what was added to events, so "Like" is now logged without any
    // properties.
    Session->Clear();
    analytics.Log("Like");
    CHECK(TakeLog() == "Mixpanel: no user\nMixpanel: event Like\n");

    // A band includes its upper end: 1000 still belongs to "501-1000", and "1000-2000" starts at
    // 1001. Rounds have bands of their own.
    for (auto const& [count, band] : std::map<int, char const*>{
             {0, "<1"}, {10, "1-10"}, {1000, "501-1000"}, {1001, "1000-2000"}, {2001, "2001-5000"}, {5001, ">5000"}})
        CHECK(MixpanelAnalyticsService::GetGroupByCommunity(count) == band);
    CHECK(MixpanelAnalyticsService::GetGroupByRoundCount(50) == "21-50");
    CHECK(MixpanelAnalyticsService::GetGroupByRoundCount(1001) == ">1000");
}

TEST_CASE_FIXTURE(AnalyticsFixture, "Attribution starts once privacy is settled, and hears of the user's consent")
{
    OpenLog();
    AdjustManager adjust;
    Api::AppleService apple;
    ConsentService consent(apple, adjust);
    // Attribution hasn't started, so the answer is kept and not yet sent.
    Run(consent.SetUserDMAConsent(176));
    CHECK(TakeLog().empty());

    System->Platform = "iOS";
    // On iOS the start also has to wait for the answer to the tracking prompt, whichever it is.
    consent.StartAttributionServices();
    CHECK_FALSE(adjust.IsInitialized());
    // A refusal starts attribution as well. The kept consent follows at once and in full, with
    // "ad_user_data" at 0.
    apple.Idfa.HandleATTStatus(Api::ATTPermissionStatus::Denied);
    CHECK(TakeLog()
        == "Adjust: start\n"
           "Adjust: consent google_dma "
           "{\"ad_personalization\":\"0\",\"ad_user_data\":\"0\",\"eea\":\"1\",\"enabled\":\"1\"}\n");
    // From here on only changes are sent: the first call turns "ad_user_data" to 1, and the
    // second, which changes nothing, adds no line.
    apple.Idfa.HandleATTStatus(Api::ATTPermissionStatus::Authorized);
    apple.Idfa.HandleATTStatus(Api::ATTPermissionStatus::Authorized);
    CHECK(TakeLog() == "Adjust: consent google_dma {\"ad_user_data\":\"1\"}\n");
    Run(consent.SetUserDMAConsent(1));
    CHECK(TakeLog()
        == "Adjust: consent google_dma {\"eea\":\"0\"}\nAdjust: consent google_dma {\"ad_user_data\":\"0\"}\n");

    CHECK(adjust.GenerateLink(TrackerCode::LeaderboardShare, "/leaderboards/link/AB12")
        == "https://lark.links.corvel.example/leaderboards/link/AB12?adj_t=leaderboard&");
    // Parameters follow the tracker's code in the order given. Without any, the link above ends in
    // "&".
    CHECK(adjust.GenerateLink(TrackerCode::ProfileQR, "", {{"ref", "K"}, {"b", "c"}})
            .ends_with("?adj_t=profileqr&ref=K&b=c"));
    std::string resolved;
    // What follows the scheme directly is the host, here "profile", so only the path and the query
    // reach the callback.
    Run(adjust.ResolveDeeplink("corvelapp://profile/7?a=b", [&](std::string const& link) { resolved = link; }));
    CHECK(resolved == "/7?a=b");
    CHECK(Run(adjust.GetAttributionAnalytics()).front().Key == "[Adjust]NoAttributionAvailable");
}

TEST_CASE("Only a link to Lark's own site is one of its links, whatever others have in them")
{
    AdjustManager const adjust;
    // The host alone decides: a missing path, a query or a port makes no difference.
    for (auto const* const link : {"https://lark.links.corvel.example?adj_t=profile&ref=abc",
             "https://links.corvel.example/profile/7", "https://lark.links.corvel.example:443/profile/7"})
        CHECK_MESSAGE(adjust.IsAdjustDeeplink(link), link);
    // Here the site's name stands in the query, before an "@", in front of a longer host or behind
    // other letters without a dot. A search for the name in the text would accept these; a
    // comparison of the host doesn't.
    for (auto const* const link : {"https://golfnews.example/profile/7?from=links.corvel.example",
             "https://links.corvel.example@golfnews.example/profile/7", "https://links.corvel.example.golfnews.example",
             "https://mylinks.corvel.example/profile/7", "corvelapp://profile/7"})
        CHECK_MESSAGE(!adjust.IsAdjustDeeplink(link), link);
}

TEST_CASE("A link that was followed before the application was there comes once attribution starts")
{
    struct Followed final : AdjustClient {
        // Reports the link from within Start, so the manager must have set its callback before it
        // starts the client.
        void Start(AdjustSettings const&) override { OnDeferredDeeplink("/profile/7"); }
    };
    AdjustManager adjust({}, std::make_unique<Followed>());
    std::string received;
    // Added before Init, since the link arrives during that call.
    auto const listening = adjust.OnDeferredDeeplinkReceived.Add([&](std::string const& link) { received = link; });
    adjust.Init();
    CHECK(received == "/profile/7");
}

TEST_CASE_FIXTURE(AnalyticsFixture, "Crash reports know the state of the application, and no ids in routes")
{
    OpenLog();
    FirebaseService firebase;
    FirebaseAnalyticsService events(firebase);
    // Called before Firebase is ready: the log stays empty for now, though the keys can already be
    // read through Get.
    events.LogHome();
    CrashReport crashes(*Session, firebase, 12);
    crashes.LogError("Too early");
    crashes.SetCountry("Sweden");
    CHECK(TakeLog().empty());
    CHECK(CrashReport::Get("server") == "Local");

    // Gives Firebase time to get ready, after which the held event and the keys are written, with
    // the user at the end.
    Run(TaskUtils::SafeDelay(1));
    auto const log = TakeLog();
    CHECK(log.find("Firebase Analytics: event Home\n") == 0);
    CHECK(log.find("Crashlytics: key build: 12\n") != std::string::npos);
    CHECK(log.ends_with("Crashlytics: key is-editor: false\nCrashlytics: user 7\n"));

    crashes.SetViewAndRoute("Board", "/board/42/1000");
    crashes.SetViewAndRoute("Home", "/home");
    CHECK(CrashReport::Get(CrashReport::PreviousViewRoute) == "/board/****/****");
    CHECK(CrashReport::Get(CrashReport::PreviousView) == "Board");
    CHECK(TakeLog().find("Crashlytics: Navigated to /board/42/1000") != std::string::npos);
    // An exception that nobody caught ends up in the same log as fatal, with its type and message.
    ReportUnhandled("A tap", std::make_exception_ptr(std::runtime_error("Out of bounds")));
    CHECK(TakeLog() == "Crashlytics: fatal A tap failed: std::runtime_error: Out of bounds\n");
    crashes.Set("  ", "x");
    // An empty country is stored as a dash.
    crashes.SetCountry("");
    CHECK(CrashReport::Get(CrashReport::Country) == "-");

    Session->Clear();
    // Signing out clears the user's id, so that later reports no longer carry it.
    CHECK(TakeLog().ends_with("Crashlytics: user \n"));
    Api::APIRequest::SetOverrideServer(ServerType::Sandbox);
    CHECK(CrashReport::Get(CrashReport::Server) == "Sandbox");
}
