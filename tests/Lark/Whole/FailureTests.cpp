/*
 * Breaks the server, the network or the device and checks that the app says why, in English and in
 * German. The table of causes drives two of the tests: one retries each page that failed under
 * every cause, the other runs a few actions under them. Further tests cover the return of the
 * network, an ended session and what the phone itself refuses. A cause lasts until Server.Restore,
 * so each step restores before it breaks something else.
 */
#include <functional>
#include <map>

#include "Core/DiskFault.h"
#include "Core/IOUtils.h"
#include "Core/TemporaryFolder.h"
#include "Device/Permissions.h"
#include "Lark/Api/Connection.h"
#include "Lark/Media/Screens/Qr/UserQRCodeOverlay.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Texts/Languages.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Lark/Whole/Tour.h"
#include "Stage/Controls/Control.h"
#include "Stage/Node.h"

using namespace Lark;

namespace {

using Texts::Languages::SetCurrent;

// In English and in German, a part of what shows.
struct Words {
    std::string English;
    std::string German;

    // Anything but "en" gives the German words, so tests may pass only these two languages.
    std::string const& In(std::string_view language) const { return language == "en" ? English : German; }
};

// One way to fail. Begin breaks the server, OnPage is what a page says that couldn't load, and
// AfterAction what is said after a tap. An empty AfterAction leaves the cause out of the test of
// actions.
struct Cause {
    char const* Name;
    std::function<void(Testing::AppServer&)> Begin;
    Words OnPage;
    Words AfterAction;
};

std::function<void(Testing::AppServer&)> Answer(int status)
{
    // The status is captured by value, because the function is called long after Answer has
    // returned.
    return [status](Testing::AppServer& server) { server.Fail({}, {.Status = status}); };
}

Words const OurFault{"Something broke on our side", "Bei uns klemmt gerade etwas"};
Words const OldVersion{"check whether there is an update", "ob es ein Update gibt"};
// Also serves as a mark: CheckRetry and the test of actions recognise a 404 by comparing with this
// text. The entry for 404 must go on using it, and no other cause may.
Words const Deleted{"It may have been deleted", "Vielleicht wurde es gelöscht"};

// Copies the words above when the program starts, so they have to stay above it: within a file
// such constants are set up in the order they are written.
Cause const Causes[] = {
    {"no network", [](auto& server) { server.Disconnect(); },
        {"Please check your connection", "Bitte prüfe deine Verbindung"},
        {"Please check your connection", "Bitte prüfe deine Verbindung"}},
    {"a silent server", [](auto& server) { server.Silence(); }, {"took too long to answer", "hat zu lange gebraucht"},
        {"took too long to answer", "hat zu lange gebraucht"}},
    {"an unreadable answer", [](auto& server) { server.Replace({}, "7"); },
        {"can't read our server's answer", "kann die Antwort unseres Servers nicht lesen"}, {}},
    {"the login page of a public network", [](auto& server) { server.Intercept({}, 404); },
        {"can't read our server's answer", "kann die Antwort unseres Servers nicht lesen"},
        {"can't read our server's answer", "kann die Antwort unseres Servers nicht lesen"}},
    {"400", Answer(400), OldVersion, OldVersion},
    {"403", Answer(403), {"aren't allowed to see this", "darfst du leider nicht sehen"},
        {"aren't allowed to do this", "Das darfst du leider nicht"}},
    {"404", Answer(404), Deleted, Deleted},
    {"409", Answer(409), {"changed just now", "gerade eben geändert"},
        {"changed in the meantime", "inzwischen geändert"}},
    {"429", Answer(429), {"Please wait a minute", "Bitte warte eine Minute"},
        {"Please wait a minute", "Bitte warte eine Minute"}},
    {"500", Answer(500), {"Our server has a problem", "Unser Server hat ein Problem"}, OurFault},
    {"503", Answer(503), {"Our server has a problem", "Unser Server hat ein Problem"}, OurFault},
};

struct FailureTest : Testing::Tour {
    using Tour::Tour;
    // The language isn't part of the fixture and would outlast it, so a test that ends in German
    // would leave the next one in German.
    ~FailureTest() { SetCurrent("en"); }

    void Retry()
    {
        // Clicked directly and not tapped, since a tap needs the button to be on the screen.
        if (auto const button = FindNode("RetryButton")) // It may have to be scrolled to.
            button->GetComponent<Stage::Button>()->Click();
        else // The page says in its own words that what it showed is gone.
            Shell::RouteViewController::ReopenView();
    }
    // Expects a page that has failed already. It swaps the cause, lets the page load again and
    // checks the new reason, so one visit is enough for all causes.
    void CheckRetry(Cause const& cause, std::string const& language)
    {
        INFO(std::string(cause.Name), " ", language);
        SetCurrent(language);
        // Ends the cause before this one, which would otherwise still be at work beside it.
        Server.Restore();
        cause.Begin(Server);
        Retry();
        // A silent server is noticed only when the request times out, and a second request starts
        // its own wait. The name is a plain pointer, so it is made a string to compare the text.
        if (cause.Name == std::string("a silent server"))
            Wait(35); // Some pages ask twice.
        // For a 404 a page may show its own empty state instead of the common words, and then it
        // needs no button to try again.
        auto const isGone = [&] { return cause.OnPage.English == Deleted.English && FindNode("Empty"); };
        CHECK(WaitUntil([&] { return Shows(cause.OnPage.In(language)) || isGone(); }));
        CHECK((Shows(language == "en" ? "Try again" : "Erneut versuchen") || isGone()));
        // The page itself gives the reason, so a popup would say it twice.
        CHECK_FALSE(HasPopup());
    }
    void Visit(std::string const& uri)
    {
        // A game left open by an earlier route could change what this one shows.
        Tournaments::EventScreens::LeaveEvent(); // No game is open.
        Shell::Router::Next(uri);
        Settle();
    }
    void Leave()
    {
        PressBack();
        Shell::Router::Default();
        Settle();
    }
    bool HasPopup() { return FindNode("OkButton") != nullptr; }
};

}

TEST_CASE_FIXTURE(FailureTest, "A page that can't load stays open, says why, and tries again")
{
    std::map<std::string, std::string> ends; // Where each route has led.
    int failedCount = 0;
    // Without arguments this gives the failure whose words are looked for below, "Our server has a
    // problem".
    Server.Fail();
    for (auto const& route : Routes) {
        auto const uri = UriOf(route);
        CAPTURE(uri);
        Visit(uri);
        ends[uri] = OpenRoute();
        // Only pages that need the server to show anything are tried further. Others open from
        // what the phone already has.
        if (FindNode("RetryButton") && Shows("Our server has a problem")) {
            ++failedCount;
            for (auto const& cause : Causes) {
                for (std::string const language : {"en", "de"})
                    CheckRetry(cause, language);
            }
            // The last cause and German are still in force here. The next route needs the first
            // failure again, and English for the text that is looked for.
            SetCurrent("en");
            Server.Restore();
            Server.Fail();
        }
        Leave();
    }
    // Guards against passing for nothing, if the button or the words were renamed and no page were
    // recognised any more.
    CHECK(failedCount > 40);

    // None has led elsewhere because of the failure.
    Server.Restore();
    for (auto const& [uri, end] : ends) {
        Visit(uri);
        // Some routes lead elsewhere even when all is well. So the end under failure may be the
        // route itself or the place where it leads now, with a working server.
        CHECK_MESSAGE((end == uri || end == OpenRoute()), uri, " led to ", end);
        Shell::Router::Default(); // The back key would unlink a handicap that isn't confirmed, and change later pages.
        Settle();
    }
}

TEST_CASE_FIXTURE(FailureTest, "A page that was opened without a network loads once there is one")
{
    int failedCount = 0;
    for (auto const& route : Routes) {
        auto const uri = UriOf(route);
        CAPTURE(uri);
        // Repeated for every route, because a page that failed has restored the network.
        Server.Disconnect();
        Visit(uri);
        if (FindNode("RetryButton") && Shows("No connection")) {
            ++failedCount;
            Server.Restore();
            // Gives the signal that the connection is back. The page has to load on this alone, as
            // nobody taps its button.
            Api::Connection::OnBack()();
            CHECK(WaitUntil([&] { return !FindNode("RetryButton"); }));
        }
        Leave();
    }
    CHECK(failedCount > 20);
}

TEST_CASE_FIXTURE(FailureTest, "The home page is complete once there is a network, though Lark started without one")
{
    Server.Disconnect();
    Restart();
    // The goal is known only from the server, so its absence shows that the start really went
    // without one.
    CHECK_FALSE(Shows("Goal 12.0"));
    Server.Restore();
    CHECK(Sees("Goal 12.0"));
}

TEST_CASE_FIXTURE(FailureTest, "An action that fails says why, whatever it is")
{
    // Prepare opens the page while the server still works, and Do is the step that fails.
    // WhenNotFound replaces the common words for a 404 where the action can say more exactly what
    // is missing.
    struct Action {
        char const* Name;
        std::function<void()> Prepare;
        std::function<void()> Do;
        Words WhenNotFound = Deleted;
    };
    auto const stranger = std::to_string(Server.UserId("ingrid.haugland"));
    Action const actions[] = {
        {"a button", [&] { Open("/profile/" + stranger); }, [&] { TapNode("SendRequest"); }},
        {"a code", [&] { Open("/joingame"); },
            [&] {
                TapNode("Code");
                Type("ABCDE");
                TapNode("Join");
            },
            {"There is no game with this code", "Zu diesem Code gibt es kein Spiel"}},
        {"a link", [] {}, [&] { Open("https://lark.links.corvel.example?adj_t=profile&ref=abc"); }},
    };
    for (auto const& action : actions) {
        for (auto const& cause : Causes) {
            for (std::string const language : {"en", "de"}) {
                // Such an answer has no words for actions in the table, so there is nothing to
                // look for.
                if (cause.AfterAction.English.empty())
                    continue;
                INFO(std::string(action.Name));
                INFO(std::string(cause.Name));
                CAPTURE(language);
                SetCurrent(language);
                action.Prepare();
                Settle();
                // Only now, after the page has settled, so that the failure hits the action and
                // not the page around it.
                cause.Begin(Server);
                action.Do();
                // For a 404 the action's own words count: a code gives "There is no game with this
                // code", while the button keeps the default about something deleted. Every other
                // cause has the same words for all actions.
                auto const& words =
                    cause.AfterAction.English == Deleted.English ? action.WhenNotFound : cause.AfterAction;
                CHECK(Sees(words.In(language)));
                Server.Restore();
                Leave();
            }
        }
    }
}

TEST_CASE_FIXTURE(FailureTest, "Whose session has ended is led to the sign-in, from a page and from a popup")
{
    Testing::AppServer::Failure const refusal{.Status = 401, .Code = 100, .SubCode = 1};
    auto const stranger = std::to_string(Server.UserId("ingrid.haugland"));
    for (std::string const language : {"en", "de"}) {
        // A page fails while it loads, so the refusal is set before it opens. For the popup the
        // profile must load first, and only the request behind its button is refused.
        for (bool const isPage : {true, false}) {
            CAPTURE(language);
            CAPTURE(isPage);
            SetCurrent(language);
            if (isPage) {
                Server.Fail("GET notifications", refusal);
                Open("/notifications");
            } else {
                Open("/profile/" + stranger);
                Settle();
                Server.Fail("POST relationship/*/request", refusal);
                TapNode("SendRequest");
            }
            CHECK(Sees(Words{"You are signed out", "Du bist abgemeldet"}.In(language)));
            Tap(Words{"Sign in", "Anmelden"}.In(language));
            CHECK(WaitUntil([] { return OpenRoute() == "/main"; }));
            CHECK_FALSE(IsSignedIn());
            Server.Restore();
            // The next pass needs a session again.
            SignIn();
        }
    }
}

TEST_CASE_FIXTURE(FailureTest, "What the device refuses is explained, with a way on")
{
    // Takes the place of the phone's permissions for this test, with camera and location denied
    // from the start.
    Device::StandIn<Device::SimulatedPermission> permissions;
    permissions->Denied = {Device::Permission::Camera, Device::Permission::Location};
    Testing::TemporaryFolder const folder;
    // Provoke runs once per language, so it has to bring about the same refusal a second time.
    struct Refusal {
        std::function<void()> Provoke;
        Words Reason;
        Words WayOn;
    };
    Words const settings{"Open settings", "Einstellungen öffnen"};
    Refusal const refusals[] = {
        {[&] {
             // Lasts only until the end of this function, so that only the write below fails and
             // later steps can use the disk again.
             DiskFault const fault(1);
             IOUtils::FileWrite(folder.Path + "/scores", "4");
             // The German pass provokes the same notice right after the English one and would
             // otherwise wait for it in vain.
             AdvanceClock(TimeSpan::FromHours(1)); // It isn't said again at once.
         },
            {"Your phone is full", "Dein Telefon ist voll"}, {"Free some space", "Schaff etwas Platz"}},
        {[&] {
             Open("/courselist");
             Settle();
             TapNode("LocationButton");
         },
            {"Lark doesn't know where you are", "Lark weiß nicht, wo du bist"}, settings},
        {[&] {
             Media::UserQRCodeOverlay::Show();
             // Looked up at the moment of the tap, because the button's text changes with the
             // language.
             Tap(Texts::ScriptLocalization::Get("QRCode_Scan"));
         },
            {"Lark can't use the camera", "Lark darf die Kamera nicht benutzen"}, settings},
    };
    for (auto const& refusal : refusals) {
        for (std::string const language : {"en", "de"}) {
            SetCurrent(language);
            refusal.Provoke();
            CHECK(Sees(refusal.Reason.In(language)));
            CHECK(Shows(refusal.WayOn.In(language)));
            // Closes the explanation itself; Leave then deals with the page beneath it.
            PressBack();
            Leave();
        }
    }
}
