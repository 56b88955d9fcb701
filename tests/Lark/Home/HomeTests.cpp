#include <doctest/doctest.h>

#include <vector>

#include "Core/ViewInterfaces.h"
#include "Lark/Account/SignedInTest.h"
#include "Lark/Home/Screens/IHomeWidget.h"
#include "Lark/Home/Screens/PlayGolfButton.h"
#include "Lark/Home/Screens/PlayGolfMenuView.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Settings/LocalizationService.h"
#include "Stage/Controls/SnapPager.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::Account;
using namespace Lark::Home;
using Shell::Router;

namespace {

// Writes down what the home page tells its widgets.
struct ProbeWidget : Stage::Component, IHomeWidget {
    void OnHomeOpened(Visit const& visit) override
    {
        if (visit.IsRefresh)
            Told.push_back("home again");
    }
    void StartOnBoarding() override { Told.push_back("guide"); }
    void Load(int64_t userId, bool forceRefresh) override
    {
        Told.push_back("load " + std::to_string(userId) + (forceRefresh ? " forced" : ""));
    }
    void ResetPosition() override { Told.push_back("reset position"); }
    void Reset() override { Told.push_back("reset"); }

    std::vector<std::string> Take() { return std::exchange(Told, {}); }
    std::vector<std::string> Told;
};

struct CountingView : Shell::ViewBase {
    void OnOpen(Shell::ViewContext const&, bool) override { ++Openings; }
    int Openings = 0;
};
auto const Registered = Stage::ComponentType::Add<CountingView>("CountingView");

struct Rounds : IAppService, IOpenRounds {
    std::optional<bool> HasOpenRoundsNoFetch(int64_t) override { return Known; }
    Task<bool> HasOpenRounds(int64_t) override { return Task<bool>::FromValue(bool(Answer)); }
    void LeaveGame() override { ++GamesLeft; }

    std::optional<bool> Known;
    bool Answer = false;
    int GamesLeft = 0;
};

using Strings = std::vector<std::string>;

}

TEST_CASE_FIXTURE(SignedInTest, "The home page shows the golfer, and loads again when that is due")
{
    LoadUser();
    Router::Next("/landingpage");
    CHECK(Shows("Maja"));
    CHECK(Shows("12.4"));
    CHECK(WaitUntil([&] { return Shows("38 friends"); }));
    CHECK(ExtrasAsked == 1);

    auto const view = Shell::RouteViewController::CurrentView();
    auto const probe = view->GetNode()->AddComponent<ProbeWidget>();
    DefineView("UI/Social/Feed");
    auto const leaveAndReturn = [] {
        Router::Next("/feed");
        Router::Previous();
    };
    leaveAndReturn();
    CHECK(probe->Take() == Strings{});
    Clock->Advance(TimeSpan::FromSeconds(11));
    leaveAndReturn();
    CHECK(probe->Take() == Strings{"load 7"});
    Clock->Advance(TimeSpan::FromSeconds(11));
    Router::Next("/landingpage"); // Home again while it shows.
    CHECK(probe->Take() == Strings{"home again", "reset position"});
    dynamic_cast<IOnboardingView&>(*view).StartOnBoarding();
    CHECK(probe->Take() == Strings{"guide"});

    Drag({540, 1500}, {540, 500}); // Pulled down at once it doesn't load, later it does.
    CHECK(probe->Take() == Strings{});
    Wait(1);
    Clock->Advance(TimeSpan::FromSeconds(11));
    Drag({540, 1500}, {540, 500});
    CHECK(probe->Take() == Strings{"load 7 forced"});
    Wait(1);

    auto const focus = Services::Get<Shell::FocusManager>();
    auto const leaveFor = [&](int seconds) {
        Clock->Advance(TimeSpan::FromMinutes(1));
        focus->OnFocus(false);
        Clock->Advance(TimeSpan::FromSeconds(seconds));
        focus->OnFocus(true);
        WaitUntil([&] { return !probe->Told.empty(); });
        return probe->Take();
    };
    CHECK(leaveFor(30) == Strings{"load 7"});
    CHECK(leaveFor(120) == Strings{"load 7 forced"});

    Session->Clear();
    CHECK(probe->Take() == Strings{"reset"});
    for (auto const text : {"Maja", "12.4", "38 friends", "Golf is better with friends"})
        CHECK_FALSE(Shows(text)); // The next golfer sees nothing of it.
}

TEST_CASE_FIXTURE(SignedInTest, "Who changes the language sees no word of the old one")
{
    Settings::OnlineServices::Core online(TimeSpan::FromSeconds(1), 50, {});
    Settings::RemoteConfigManager remote({}, online, ServerType::Local);
    Settings::AppSettingsService settings(std::make_unique<Settings::AppSettingsAPI>(nullptr), remote);
    Settings::LocalizationService localization(settings, "");
    LoadUser();
    Router::Next("/landingpage");
    REQUIRE(WaitUntil([&] { return Shows("38 friends"); }));
    localization.TryChangeLanguage("de");
    CHECK(Shows("38 Freunde"));

    // Any other screen is opened again, once.
    Stage::Templates::Define("UI/Social/Feed", "<Node><CountingView/></Node>");
    Router::Next("/feed");
    auto const view = dynamic_cast<CountingView*>(Shell::RouteViewController::CurrentView());
    REQUIRE(view);
    localization.TryChangeLanguage("DE");
    CHECK(view->Openings == 1);
    localization.TryChangeLanguage("en");
    CHECK(view->Openings == 2);
    Stage::Templates::ForgetDefined("UI/Social/Feed");
}

TEST_CASE_FIXTURE(SignedInTest, "The greeting follows the time of day and a long absence")
{
    struct Case {
        DateTime Now;
        std::optional<DateTime> LastSeen;
        std::string Greeting; // Its term begins so.
        std::optional<DateTime> Expires;
    };
    DateTime const morning(2026, 5, 1, 7, 30);
    Case const cases[] = {
        {morning, {}, "Greeting_Morning", DateTime(2026, 5, 1, 10)},
        {DateTime(2026, 5, 1, 4, 59), {}, "Greeting_Basic", DateTime(2026, 5, 1, 5, 29)},
        {DateTime(2026, 5, 1, 21), {}, "Greeting_Evening", DateTime(2026, 5, 2)},
        {morning, morning.AddDays(-4), "Greeting_Morning", DateTime(2026, 5, 1, 10)},
        {morning, morning.AddDays(-5), "Greeting_Away", DateTime(2026, 5, 1, 8, 30)},
        {morning, morning.AddDays(-180), "Greeting_LongAway", DateTime(2026, 5, 1, 8, 30)},
    };
    int64_t userId = 100;
    Router::Next("/landingpage");
    auto const widget = Canvas->GetNode()->GetComponentInChildren<IHomeWidget>(true);
    auto const greeting = Canvas->GetNode()->FindDeep("Greeting")->GetComponent<Stage::Label>();
    auto const show = [&](DateTime registered) {
        auto const user = std::make_shared<Api::UserObject>();
        user->UserId = ++userId;
        user->RegisterDate = registered;
        widget->Setup(user);
        return greeting->Term();
    };
    for (auto const& item : cases) {
        CAPTURE(item.Greeting);
        AppData->Remove({"LastSeen", "GreetingExpirationTime", "LastGreetingKey"});
        if (item.LastSeen)
            AppData->Set("LastSeen", *item.LastSeen);
        Clock->Now = item.Now;
        auto const term = show(DateTime(2020, 1, 1));
        CHECK(term.starts_with(item.Greeting));
        CHECK(AppData->Get<DateTime>("GreetingExpirationTime") == *item.Expires);
        CHECK(AppData->Get<DateTime>("LastSeen") == item.Now);
        CHECK(show(DateTime(2020, 1, 1)) == term); // Until it expires.
    }
    auto const seen = AppData->Get<DateTime>("LastSeen");
    Clock->Advance(TimeSpan::FromHours(1));
    CHECK(show(Clock->Now.AddHours(-23)).starts_with("Greeting_New"));
    CHECK(AppData->Get<DateTime>("LastSeen") == seen);
}

TEST_CASE_FIXTURE(SignedInTest, "The play button leads to open rounds, else to the play menu")
{
    DefineView("UI/Home/OpenRounds");
    LoadUser();
    auto const play = [&] {
        Router::Next("/landingpage");
        Tap("Play golf");
        Step(3);
        CHECK(Router::History().Count() == 1); // There is no way back into what was open.
        return OpenRoute();
    };
    CHECK(play() == "/playgolfmenu");
    auto const rounds = std::make_shared<Rounds>();
    Services::Instance()->Register(rounds);
    CHECK(play() == "/playgolfmenu");
    rounds->Answer = true;
    CHECK(play() == "/openrounds");
    rounds->Known = false;
    CHECK(play() == "/playgolfmenu");
    rounds->Known = true;
    CHECK(play() == "/openrounds");
    CHECK(rounds->GamesLeft == 4);
}

TEST_CASE_FIXTURE(SignedInTest, "The play menu turns its pages by buttons, swipes and its route")
{
    auto const openPage = [&] { return Canvas->GetNode()->GetComponentInChildren<Stage::SnapPager>()->CenteredPage(); };
    Router::Next("/playgolfmenu/rvb");
    Wait(0.5f);
    CHECK(openPage() == 2);
    CHECK(Shows("Reds vs Blues"));
    Tap("icon:chevron_right"); // Round to the first one.
    Wait(1);
    CHECK(openPage() == 0);

    Drag({900, 1200}, {200, 1200}, 25); // Long enough for the arrows to fade away.
    CHECK_FALSE(Shows("icon:chevron_right"));
    Wait(1);
    CHECK(openPage() == 1);
    CHECK(Shows("icon:chevron_right"));

    Router::Next("/landingpage");
    Router::Next("/playgolfmenu");
    Step(2);
    CHECK(openPage() == 1);
    Tap("icon:close");
    CHECK(OpenRoute() == "/landingpage");
}

TEST_CASE_FIXTURE(SignedInTest, "Logging out ends the session, whatever the server says, and back leads nowhere")
{
    LoadUser();
    Router::Next("/landingpage");
    Router::Next("/mainmenu");
    auto const leaving = Session->OnAuthenticated.Add([](Api::SessionData const&) { Router::Next("/main"); });
    SUBCASE("accepted") {}
    SUBCASE("refused") { Status = 500; }
    Tap("Log out");
    CHECK(WaitUntil([&] { return OpenRoute() == "/main" && Router::History().Count() == 1; }));
    CHECK_FALSE(Session->Data().IsValid());
    CHECK(Changes == 1);
}

TEST_CASE_FIXTURE(SignedInTest, "An account is deleted after a question, and stays when the server refuses")
{
    LoadUser();
    Router::Next("/landingpage");
    Router::Next("/mainmenu");
    Step(2);
    Tap("Delete account");
    auto const ask = [&](std::string_view answer) {
        Step(2);
        Tap(Canvas->GetNode()->FindDeep("DeleteButton"));
        Wait(0.5f);
        Tap(answer);
        Wait(0.5f);
    };
    ask("Cancel");
    CHECK(Changes == 0);
    Status = 500;
    ask("Confirm");
    CHECK(WaitUntil([&] { return Changes == 1 && Shows("OK"); }));
    CHECK(Session->Data().IsValid());
    Tap("OK");
    Wait(0.5f);
    CHECK(Shows("Keep my account"));
    Status = 200;
    ask("Confirm");
    CHECK(WaitUntil([&] { return !Session->Data().IsValid(); }));
    CHECK_FALSE(Shows("Keep my account"));
}
