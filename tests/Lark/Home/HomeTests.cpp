/*
 * Checks the home page and what is reached from it: loading, greeting, language, play menu, tour,
 * logging out and deleting the account. A probe widget added to the page records what it is told,
 * and a test empties that record to see just the latest calls. Times are tested by moving the
 * simulated clock, since reloading and greetings depend on it. Further tests hold or fail the
 * server's answers to see what the page shows meanwhile and whether its layout stays still.
 */
#include <algorithm>
#include <vector>

#include "Core/ViewInterfaces.h"
#include "Lark/Account/Screens/SignIn/WelcomeScreen.h"
#include "Lark/Api/Connection.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Home/Screens/PlayGolfButton.h"
#include "Lark/Home/Screens/PlayGolfMenuView.h"
#include "Stage/Controls/SnapPager.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Lark/AppTest.h"
#include "Lark/Controls/Layout/IHomeWidget.h"
#include "Device/Clock.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Shell/LocalizationService.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Storage/AppData.h"

using namespace Lark;
using namespace Lark::Home;
using Shell::Router;
using Testing::AppTest;

namespace {

// Writes down what the home page tells its widgets.
struct ProbeWidget : Stage::Component, Controls::IHomeWidget {
    // Only a refreshing visit is written down; an ordinary opening leaves no trace in the record.
    void OnHomeOpened(Visit const& visit) override
    {
        if (visit.IsRefresh)
            Told.push_back("home again");
    }
    void OnTourClosed() override { Told.push_back("toured"); }
    void Load(int64_t userId, bool forceRefresh) override
    {
        Told.push_back("load " + std::to_string(userId) + (forceRefresh ? " forced" : ""));
    }
    void ResetPosition() override { Told.push_back("reset position"); }
    void Reset() override { Told.push_back("reset"); }

    // Hands the record over and empties it, so each check sees only the calls since the one
    // before.
    std::vector<std::string> Take() { return std::exchange(Told, {}); }
    std::vector<std::string> Told;
};

struct CountingView : Shell::ViewBase {
    void OnOpen(Shell::ViewContext const&, bool) override { ++Openings; }
    int Openings = 0;
};
// The constant exists for its initializer, which registers the component before the tests run, so
// that a template can name it.
auto const Registered = Stage::ComponentType::Add<CountingView>("CountingView");

using Strings = std::vector<std::string>;

// Needs a signed-in golfer, so a test that checks after signing out must take the text beforehand.
std::string OwnHandicap() { return Handicaps::Handicap::HcpToUserString(Shell::SignedInUser()->Hcp, "N1"); }

}

TEST_CASE_FIXTURE(AppTest, "The home page shows the golfer, and loads again when that is due")
{
    auto const load = "load " + std::to_string(SignIn());
    CHECK(Shows("Nora"));
    CHECK(Shows(OwnHandicap()));
    CHECK(Shows("8 friends"));
    CHECK(Server.Count("GET extra") == 1);

    // The probe joins after the first load, which is why that load isn't in its record.
    auto const view = Shell::RouteViewController::CurrentView();
    auto const probe = view->GetNode()->AddComponent<ProbeWidget>();
    auto const leaveAndReturn = [&] {
        Open("/mainmenu");
        Router::Previous();
    };
    // Coming back at once loads nothing, while coming back after 11 seconds does.
    leaveAndReturn();
    CHECK(probe->Take() == Strings{});
    AdvanceClock(TimeSpan::FromSeconds(11));
    leaveAndReturn();
    CHECK(probe->Take() == Strings{load});
    AdvanceClock(TimeSpan::FromSeconds(11));
    Router::Next("/landingpage"); // Home again while it shows.
    // Going home while already there moves the page back but doesn't load, although another 11
    // seconds have passed.
    CHECK(probe->Take() == Strings{"home again", "reset position"});

    Drag({540, 1500}, {540, 500}); // Pulled down at once it doesn't load, later it does.
    CHECK(probe->Take() == Strings{});
    Wait(1);
    AdvanceClock(TimeSpan::FromSeconds(11));
    Drag({540, 1500}, {540, 500});
    CHECK(probe->Take() == Strings{load + " forced"});
    Wait(1);

    auto const leaveFor = [&](int seconds) {
        // The minute makes the last load old enough in any case, so only the time in the
        // background decides between a plain and a forced load.
        AdvanceClock(TimeSpan::FromMinutes(1));
        SetFocus(false);
        AdvanceClock(TimeSpan::FromSeconds(seconds));
        SetFocus(true);
        Settle();
        return probe->Take();
    };
    CHECK(leaveFor(30) == Strings{load});
    // After two minutes away a plain load isn't enough, while after 30 seconds it is.
    CHECK(leaveFor(120) == Strings{load + " forced"});
    Open("/mainmenu");
    // The connection is lost and regained while the home page is covered. The page must remember
    // this and force a load when it shows again.
    Api::Connection::OnFailed()();
    Api::Connection::OnBack()();
    Router::Previous();
    CHECK(probe->Take() == Strings{load + " forced"});

    auto const handicap = OwnHandicap();
    SignOut();
    CHECK(probe->Take() == Strings{"reset"});
    Open("/landingpage");
    for (auto const text : {"Nora", handicap.c_str(), "8 friends", "Golf is better with friends"})
        CHECK_FALSE(Shows(text)); // The next golfer sees nothing of it.
}

TEST_CASE_FIXTURE(AppTest, "Who changes the language sees no word of the old one")
{
    SignIn();
    auto& localization = Services::Need<Shell::LocalizationService>();
    auto const home = Shell::RouteViewController::CurrentView()->GetNode();
    // Joins the page's labels into one text, after a second in which late ones can still change.
    // It reads the node kept above, so it works whichever view is current.
    auto const homeTexts = [&] {
        Wait(1);
        std::string texts;
        for (auto const label : home->GetComponentsInChildren<Stage::Label>())
            texts += label->Text() + "|";
        return texts;
    };
    auto const english = homeTexts();
    localization.TryChangeLanguage("de");
    CHECK(Shows("8 Freunde"));
    auto const german = homeTexts();
    for (auto const text :
        {"Played rounds", "Upcoming rounds", " with ", "Featured players", "Swedish golf association"}) {
        // The phrase must first be found in English, or its absence in German would prove nothing.
        CHECK(english.find(text) != english.npos);
        CHECK(german.find(text) == german.npos);
    }

    // Any other screen is opened again, once.
    DefineView("UI/Social/Feed", "<Node><CountingView/></Node>");
    Open("/feed");
    auto const view = dynamic_cast<CountingView*>(Shell::RouteViewController::CurrentView());
    REQUIRE(view);
    // The same language in capitals is no change, so the screen isn't opened a second time.
    localization.TryChangeLanguage("DE");
    CHECK(view->Openings == 1);
    localization.TryChangeLanguage("en");
    CHECK(view->Openings == 2);

    Router::Previous(); // The home page was covered meanwhile.
    Settle();
    // The page changed its language while covered, and must match its first state word for word.
    CHECK(homeTexts() == english);
}

TEST_CASE_FIXTURE(AppTest, "The greeting follows the time of day and a long absence")
{
    struct Case {
        DateTime Now;
        std::optional<DateTime> LastSeen;
        std::string Greeting; // Its term begins so.
        std::optional<DateTime> Expires;
    };
    DateTime const morning(2026, 5, 1, 7, 30);
    // A morning greeting lasts until 10:00, an evening one until midnight and the basic one for 30
    // minutes, so 4:59 gives 5:29. An absence of four days is still ignored. Five days or more
    // bring a greeting of one hour, from 7:30 to 8:30, and 180 days a different one.
    Case const cases[] = {
        {morning, {}, "Greeting_Morning", DateTime(2026, 5, 1, 10)},
        {DateTime(2026, 5, 1, 4, 59), {}, "Greeting_Basic", DateTime(2026, 5, 1, 5, 29)},
        {DateTime(2026, 5, 1, 21), {}, "Greeting_Evening", DateTime(2026, 5, 2)},
        {morning, morning.AddDays(-4), "Greeting_Morning", DateTime(2026, 5, 1, 10)},
        {morning, morning.AddDays(-5), "Greeting_Away", DateTime(2026, 5, 1, 8, 30)},
        {morning, morning.AddDays(-180), "Greeting_LongAway", DateTime(2026, 5, 1, 8, 30)},
    };
    auto& data = Services::Need<Storage::AppData>();
    auto& clock = Phone<Device::SimulatedClock>();
    int64_t userId = 100;
    Open("/landingpage");
    auto const widget = Canvas()->FindDeep("ProfileCard")->GetComponent<Controls::IHomeWidget>();
    auto const greeting = Canvas()->FindDeep("Greeting")->GetComponent<Stage::Label>();
    auto const show = [&](DateTime registered) {
        auto const user = std::make_shared<Api::UserObject>();
        // A new id each time, so the widget is set up for another user and not for the one it has.
        user->UserId = ++userId;
        user->RegisterDate = registered;
        widget->Setup(user);
        // The term is compared rather than the shown words, which depend on the language.
        return greeting->Term();
    };
    for (auto const& item : cases) {
        CAPTURE(item.Greeting);
        // Clears what the case before has stored; otherwise its greeting could still be valid.
        data.Remove({"LastSeen", "GreetingExpirationTime", "LastGreetingKey"});
        if (item.LastSeen)
            data.Set("LastSeen", *item.LastSeen);
        clock.Now = item.Now;
        auto const term = show(DateTime(2020, 1, 1));
        // Only the beginning is fixed. The check below then makes sure that the full term stays
        // the same while the greeting is valid.
        CHECK(term.starts_with(item.Greeting));
        CHECK(data.Get<DateTime>("GreetingExpirationTime") == *item.Expires);
        CHECK(data.Get<DateTime>("LastSeen") == item.Now);
        CHECK(show(DateTime(2020, 1, 1)) == term); // Until it expires.
    }
    auto const seen = data.Get<DateTime>("LastSeen");
    // The last case ran at 7:30 with a greeting until 8:30, so one hour brings the clock exactly
    // to its end.
    AdvanceClock(TimeSpan::FromHours(1));
    // A golfer who registered 23 hours ago is greeted as new, and this greeting leaves the stored
    // time of the last visit alone.
    CHECK(show(clock.Now.AddHours(-23)).starts_with("Greeting_New"));
    CHECK(data.Get<DateTime>("LastSeen") == seen);
}

TEST_CASE_FIXTURE(AppTest, "The play menu turns its pages by buttons, swipes and its route")
{
    SignIn();
    auto const openPage = [&] { return Canvas()->GetComponentInChildren<Stage::SnapPager>()->CenteredPage(); };
    Open("/playgolfmenu/rvb");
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

    Open("/landingpage");
    Open("/playgolfmenu");
    // Without a page in the route, the menu opens where it was left.
    CHECK(openPage() == 1);
    Tap("icon:close");
    CHECK(OpenRoute() == "/landingpage");
}

TEST_CASE_FIXTURE(AppTest, "Logging out ends the session, whatever the server says, and back leads nowhere")
{
    SignIn();
    Open("/mainmenu");
    SUBCASE("accepted") {}
    SUBCASE("refused") { Server.Fail("POST logout"); }
    // Pushes the menu's list up until its last entries can be tapped.
    Drag({20, 500}, {20, 1200});
    Tap("Log out");
    // With a single entry left in the history, the back key can't return to the golfer's pages.
    CHECK(WaitUntil([&] { return OpenRoute() == "/main" && Router::History().Count() == 1; }));
    CHECK_FALSE(IsSignedIn());
    CHECK(Server.Count("POST logout") == 1);
}

TEST_CASE_FIXTURE(AppTest, "An account is deleted after a question, and stays when the server refuses")
{
    SignIn();
    Open("/usersettings/account");
    Tap("Delete my account");
    auto const ask = [&](std::string_view answer) {
        TapNode("DeleteButton");
        Tap(answer);
        Settle();
    };
    ask("Cancel");
    // The question alone must not send anything.
    CHECK(Server.Count("DELETE user/*") == 0);
    Server.Fail("DELETE user/*");
    ask("Confirm");
    CHECK(IsSignedIn());
    Tap("OK");
    CHECK(Sees("Keep my account"));
    // Lifts the refusal of the deletion before another request is made to fail.
    Server.Restore();
    // Lets the stored user data grow old, so that it has to be asked for again.
    AdvanceClock(TimeSpan::FromMinutes(10));
    Server.Fail("GET users"); // Then its address isn't known, which stops nothing.
    ask("Confirm");
    CHECK_FALSE(IsSignedIn());
    CHECK_FALSE(Shows("Keep my account"));
}

TEST_CASE_FIXTURE(AppTest, "A newcomer who has come by a link is shown around when the home page opens")
{
    SignIn();
    Account::WelcomeScreen::Open(Gender::female, /*showOnboarding=*/true);
    Step();
    // Leaves before the tour can begin; it has to wait for the home page rather than start over
    // another screen.
    Open("/courses");
    Wait(5);
    Open("/landingpage");
    CHECK(Sees("Find your friends here"));
    PressBack();
    Open("/courses");
    Open("/landingpage");
    Wait(2);
    // Ending the tour with the back key counts as having seen it.
    CHECK_FALSE(Shows("Find your friends here"));
}

TEST_CASE_FIXTURE(AppTest, "A newcomer is shown around the home page, which takes no touches meanwhile")
{
    SignIn();
    auto const view = Shell::RouteViewController::CurrentView();
    auto const probe = view->GetNode()->AddComponent<ProbeWidget>();
    // Taken before the tour begins. A tap on a position hits whatever lies on top there, so it
    // shows whether the tour keeps touches from the button.
    auto const playButton = FindNode("PlayButton")->WorldRect().Center();
    dynamic_cast<IOnboardingView&>(*view).StartOnBoarding();
    Step();
    Tap(playButton);
    CHECK(Sees("Find your friends here"));
    CHECK(OpenRoute() == "/landingpage");

    SUBCASE("to its end")
    {
        while (!Shows("Ready to tee off?"))
            Tap("Next");
        Tap("Done");
    }
    SUBCASE("until the back key") { PressBack(); }
    Settle();
    CHECK_FALSE(FindNode("Bubble"));
    // Both ways out must tell the widgets, and just once.
    CHECK(probe->Take() == Strings{"toured"});
    Tap(playButton);
    CHECK(WaitUntil([&] { return OpenRoute() != "/landingpage"; }));
}

TEST_CASE_FIXTURE(AppTest, "After a start the home page waits for no answer, and the answers move nothing")
{
    SignIn();
    // Gives the page time to load and store what the next start is to show.
    Wait(2);
    Server.Hold();
    Restart();
    CHECK(Shows("Nora"));
    // Tops of the card and of each section. Sections are rounded, so a fraction of a pixel doesn't
    // count as a move.
    auto const places = [&] {
        std::vector<float> tops{FindNode("ProfileCard")->WorldRect().Top()};
        for (auto const& slot : Canvas()->FindDeep("Sections")->Children())
            tops.push_back(std::round(slot->WorldRect().Top()));
        return tops;
    };
    auto const before = places();
    Server.Release();
    Settle();
    Wait(2);
    // Late answers may fill the sections but must not shift them under the golfer's finger.
    CHECK(places() == before);
    CHECK_FALSE(FindNode("Placeholder"));
}

TEST_CASE_FIXTURE(AppTest, "What a golfer has scrolled to stays in its place when a section above it appears")
{
    SignIn();
    Wait(2);
    Drag({20, 500}, {20, 900}, /*frames=*/60);
    Settle();
    auto const rounds = Canvas()->FindDeep("UserRounds");
    auto const before = rounds->WorldRect().Top();
    // Switched on by hand, above the rounds, as if a round had just begun. The scroll position has
    // to make up for the added height.
    Canvas()->FindDeep("Sections")->FindDeep("Ongoing")->SetActive(true);
    Settle();
    CHECK(rounds->WorldRect().Top() == doctest::Approx(before));

    SignOut(); // The next golfer begins at the top.
    SignIn("henrik.sandell");
    CHECK(Canvas()->FindDeep("Sections")->Parent()->AnchoredPosition().Y == 0);
}

TEST_CASE_FIXTURE(AppTest, "What the home page couldn't load isn't shown as nothing")
{
    SignIn();
    // Counts the labels with exactly this text, so a test can tell one failed section from two.
    auto const shows = [&](char const* text) {
        auto const labels = Canvas()->FindDeep("Sections")->GetComponentsInChildren<Stage::Label>();
        return std::ranges::count(labels, text, [](auto const label) { return label->Text(); });
    };
    Server.Fail();
    Restart();
    Wait(2);
    CHECK(shows("This couldn't be loaded") == 2);
    // A failed load must not claim that there is nobody or nothing to see.
    CHECK(shows("Nobody is playing right now") == 0);
    CHECK(shows("No photos or videos yet") == 0);

    Server.Restore();
    // A refresh right after the last load might be skipped, so the clock moves on first.
    AdvanceClock(TimeSpan::FromSeconds(11));
    dynamic_cast<IRefreshable&>(*Shell::RouteViewController::CurrentView()).Refresh();
    CHECK(WaitUntil([&] { return shows("This couldn't be loaded") == 0 && shows("Henrik") == 1; }));
}
