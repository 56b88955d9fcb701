/*
 * Checks what the back button does, from the front layer down to quitting the application.
 * BackTest sends the Escape key through the scene and looks at popups, overlays, routes and quit
 * requests. RoundTest calls the handler directly, with a registered service that plays the round
 * and writes down what it is asked to do. In both, the order in which routes and overlays are
 * opened decides what the next press meets.
 */
#include <doctest/doctest.h>

#include "Core/ViewInterfaces.h"
#include "Device/Lifecycle.h"
#include "Lark/Base/Services.h"
#include "Lark/Shell/Navigation/EscapeButtonHandler.h"
#include "Lark/Shell/Navigation/IRoundNavigation.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/ShellTest.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Shell {

namespace {

// Shared by all instances, because templates create some of them out of the test's reach. The
// fixture's constructor sets it to 0 for each test case.
int Requests = 0;

class Stubborn : public Stage::Component, public IAndroidBackButtonOverride {
public:
    // Refusing to close makes the handler pass the press on as a request, which is counted, and
    // leave the view open.
    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { ++Requests; }
};
// Registered before the tests run, so that the template "Test/Asking" can use the name as a tag.
Stage::ComponentType const Registered = Stage::ComponentType::Add<Stubborn>("Test.Stubborn");

class BackTest : public ShellTest {
public:
    BackTest()
        : ShellTest({.Routes = {{.Path = "/landingpage", .Template = "Test/Home"},
                         {.Path = "/feed", .Template = "Test/Feed"}, {.Path = "/once", .Template = "Test/Once"}}})
    {
        DefineView("Test/Home");
        DefineView("Test/Feed");
        Stage::Templates::Define("Test/Once", "<Node><ViewBase><Properties History=\"false\"/></ViewBase></Node>");
        Stage::Templates::Define("Test/Plain", "<Node/>");
        Stage::Templates::Define("Test/Asking", "<Node><Test.Stubborn/></Node>");
        // The lambda captures the fixture, so the subscription is a member of it and doesn't
        // outlive the counter by more than the fixture's own teardown.
        _quitting = Device::Lifecycle::Get().OnQuitRequested.Add([this] { ++Quits; });
        Requests = 0;
    }
    void PressBack()
    {
        // The key is only queued for the scene here; the step lets the frame handle it before the
        // caller checks anything.
        TheScene.GetInput().PressKey({Stage::Key::Escape});
        Step();
    }
    int Quits = 0;

private:
    Subscription _quitting;
};

}

TEST_CASE_FIXTURE(BackTest, "Back closes what is in front, one layer at a time")
{
    Router::Next("/landingpage");
    Router::Next("/feed");
    // Three layers above the page, with the popup in front of them. The presses below take them
    // away from the front: popup, last, asking, first, and then the route itself.
    auto const first = Canvas->OpenResourceToView("Test/Plain");
    auto const asking = Canvas->OpenResourceToView("Test/Asking");
    auto const last = Canvas->OpenResourceToView("Test/Plain");
    auto const answer = PopupManager::Show({.HeadlineText = "Hello", .Buttons = {{"OK"}}});

    PressBack();
    CHECK(answer.Value() == "Cancel");
    Wait(0.2f);
    CHECK(first->IsSelfActive());
    // A message that comes up later is in front again, so this press is spent on it and the three
    // views below stay.
    PopupManager::Error("No");
    PressBack();
    CHECK_FALSE(Shows("No"));
    CHECK(first->IsSelfActive());
    PressBack();
    CHECK_FALSE(last->IsSelfActive());
    CHECK(Requests == 0);
    PressBack();
    // The press ends at the view that refuses: it hears the request, and the view below it stays
    // open. Only its removal clears the way to the first one.
    CHECK(Requests == 1);
    CHECK(first->IsSelfActive());
    asking->DestroyNow();
    PressBack();
    CHECK_FALSE(first->IsSelfActive());
    CHECK(OpenRoute() == "/feed");

    // A component inside the page can hold back too, without being an overlay, but only while its
    // node is active.
    auto const part = Stage::Node::Create("Menu", RouteViewController::CurrentView()->GetNode());
    part->AddComponent<Stubborn>();
    PressBack();
    CHECK(Requests == 2);
    CHECK(OpenRoute() == "/feed");
    part->SetActive(false);
    PressBack();
    CHECK(OpenRoute() == "/landingpage");
    CHECK(Quits == 0);
    // On the landing page back has nowhere to go, so the press becomes a quit request.
    PressBack();
    CHECK(Quits == 1);
}

TEST_CASE_FIXTURE(BackTest, "Back leads home when there is nowhere else")
{
    Router::Next("/feed");
    PressBack();
    CHECK(OpenRoute() == "/landingpage");
    // Emptied again, so that "/once" is opened with no earlier entry to return to.
    Router::History().Clear(false);
    Router::Next("/once");
    PressBack();
    CHECK(OpenRoute() == "/landingpage");
}

namespace {

// Views of a round are known by their route here.
class Round : public IAppService, public IRoundNavigation {
public:
    bool IsGameView(ViewBase const& view) const override { return view.ViewContext().IsGameView; }
    bool IsEnterScoreView(ViewBase const& view) const override { return view.ViewContext().IsGamePlayView; }
    bool IsWatching() const override { return IsWatched; }
    std::shared_ptr<PageGame const> OpenGame(ViewBase const&) const override { return nullptr; }
    // The calls are just noted, with a space after each, so one string shows which were made and
    // in what order. None of them navigates, so the route stays where the handler left it.
    void TryLeaveGame() override { Heard += "leave "; }
    void RouteToEnterScore() override { Heard += "score "; }
    void ClearGame() override { Heard += "clear "; }

    std::string Heard;
    bool IsWatched = false;
};

class RoundTest : public ShellTest {
public:
    RoundTest()
    {
        for (auto const path : {"UI/Home/LandingPage", "UI/Social/Feed", "UI/Play/GameEnterScore",
                 "UI/Views/GameLeaderboards", "UI/Results/RoundSummary", "UI/Setup/GameSetup", "UI/Setup/CourseSetup",
                 "UI/Setup/GroupManagement", "UI/Courses/CoursePage"}) {
            DefineView(path);
        }
        // HandleBack is static and is given nothing, so the round has to be found among the
        // services.
        Services::Initialize().Register(Played);
    }
    ~RoundTest() { Services::Dispose(); }

    std::shared_ptr<Round> Played = std::make_shared<Round>();
};

}

TEST_CASE_FIXTURE(RoundTest, "Back inside a round doesn't lose it")
{
    // Routes are opened in order before a single back. Heard is what the round is asked, and Route
    // is where the user is afterwards; if that is still the last of Routes, the handler left the
    // move to the round.
    struct Case {
        std::vector<char const*> Routes;
        std::string Heard;
        std::string Route;
    };
    std::vector<Case> const cases{
        // Out of the score only after a question, wherever it was opened from.
        {{"/landingpage", "/enterscore/5"}, "leave ", "/enterscore/5"},
        {{"/enterscore/5"}, "leave ", "/enterscore/5"},
        // A round that has just been set up isn't set up again, but its steps lead back to each other.
        {{"/groupmanagement/wizard", "/leaderboards/5"}, "leave ", "/leaderboards/5"},
        {{"/coursesetup/wizard", "/gamesetup/wizard"}, "", "/coursesetup/wizard"},
        {{"/gamesetup/wizard", "/groupmanagement/wizard"}, "", "/gamesetup/wizard"},
        // A board that a restart or a link has opened leads to the score.
        {{"/leaderboards/5"}, "score ", "/leaderboards/5"},
        {{"/feed", "/roundsummaryview/5/7"}, "clear ", "/feed"},
        {{"/courses/show/3", "/roundsummaryview/5/7"}, "", "/courses/show/3"},
        // Nothing of this holds outside a round.
        {{"/feed", "/courses/show/3"}, "", "/feed"},
    };
    for (auto const& [routes, heard, route] : cases) {
        CAPTURE(routes.back());
        // Each case needs an empty history and record, or back would find the routes of the case
        // before it.
        Router::History().Clear(false);
        Played->Heard.clear();
        for (auto const next : routes)
            REQUIRE(Router::Next(next));
        EscapeButtonHandler::HandleBack();
        CHECK(Played->Heard == heard);
        CHECK(OpenRoute() == route);
    }
    Router::Next("/enterscore/5");
    // The history is emptied while the score is on screen. Back must still ask the round instead
    // of leaving for the landing page.
    Router::History().Clear(false);
    Played->Heard.clear();
    EscapeButtonHandler::HandleBack();
    CHECK(Played->Heard == "leave ");
}

TEST_CASE_FIXTURE(RoundTest, "Back from a watched round lets go of it, but not on the way to its other pages")
{
    // The same summary above the same course page hears nothing in the table above, where the
    // round isn't watched. Here the first back goes from the board to the summary and keeps the
    // round; the second leaves its pages and clears it.
    Played->IsWatched = true;
    Router::Next("/courses/show/3");
    Router::Next("/roundsummaryview/5/7");
    Router::Next("/leaderboards/5");
    EscapeButtonHandler::HandleBack();
    CHECK(Played->Heard.empty());
    EscapeButtonHandler::HandleBack();
    CHECK(Played->Heard == "clear ");
    CHECK(OpenRoute() == "/courses/show/3");
}

}
