/*
 * Opens the app's routes one after the other under different conditions: in German, with the
 * keyboard up, from an outside link, and with spoiled answers. Visit does the common part,
 * checking that the route opens, that no raw term shows and that something can be tapped, before
 * it returns to the start page. The keyboard test has its own loop, because it has to stay on each
 * page and type. Prepare comes before a route wherever the page is meant to find its data.
 */
#include <cstdlib>
#include <regex>

#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Texts/Languages.h"
#include "Lark/Whole/Tour.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"
#include "Stage/ScreenReader.h"
#include "Stage/Text/EditableText.h"

using namespace Lark;

namespace {

struct RouteTest : Testing::Tour {
    using Tour::Tour;

    // An exception that is logged fails the test too.
    void Visit(Shell::RouteObject const& route)
    {
        auto const uri = UriOf(route);
        CAPTURE(uri);
        // Printed before the page opens, so that after a crash or a hang the last line names the
        // screen.
        if (std::getenv("LARK_TEST_STEPS"))
            fmt::print(stderr, "{}\n", uri);
        CHECK(Shell::Router::Next(uri));
        Settle();

        // Finds a term that was never translated, such as "QRCode_Scan" in quotes, or a
        // placeholder such as {0} that was never filled in. A term needs a capital at the start
        // and at least one underscore, so ordinary words don't match.
        static std::regex const termOrPlaceholder(R"("[A-Z][A-Za-z0-9]*(_[A-Za-z0-9-]+)+"|\{[0-9]\})");
        auto const screen = Screen();
        if (std::smatch found; std::regex_search(screen, found, termOrPlaceholder))
            FAIL_CHECK("It shows ", found.str());
        CHECK_MESSAGE(!Stage::ScreenReader::FindTappable(GetScene()).empty(), "There is no way on: ", screen);
        if (ChecksIdle)
            CheckIdle(route);

        PressBack();
        // The back key may end anywhere, so the next route gets a common start from here.
        Shell::Router::Default();
    }

    // A screen at rest draws nothing, but for a caret that blinks and the shine on an earned badge.
    void CheckIdle(Shell::RouteObject const& route)
    {
        if (route.Path.starts_with("/achievementinfo"))
            return;
        auto const before = GetScene().DrawnFrames();
        Wait(1.5f);
        // A blinking caret may draw up to four frames during the wait; without a keyboard not a
        // single one is allowed.
        auto const blinks = GetScene().GetInput().IsKeyboardShown() ? 4u : 0u;
        CHECK_MESSAGE(GetScene().DrawnFrames() - before <= blinks, "It keeps drawing: ", Screen());
    }

    // Off unless a test asks for it, as it adds a wait of 1.5 seconds to nearly every screen.
    bool ChecksIdle = false;
};

}

TEST_CASE_FIXTURE(RouteTest, "Every screen opens with real ids, in German, and then draws nothing")
{
    ChecksIdle = true;
    Texts::Languages::SetCurrent("de");
    for (auto const& route : Routes) {
        REQUIRE(Prepare(route));
        Visit(route);
    }
}

TEST_CASE_FIXTURE(RouteTest, "The keyboard never covers the line that is being typed")
{
    auto& input = GetScene().GetInput();
    input.SimulatedKeyboardHeight = 0.4f;
    // The keyboard's upper edge in pixels, measured from the bottom: 800 on a screen 2000 high.
    // The caret's lower edge must not be below it.
    auto const top = input.SimulatedKeyboardHeight * float(GetScene().Screen().Height);
    for (auto const& route : Routes) {
        REQUIRE(Prepare(route));
        CAPTURE(route.Path);
        REQUIRE(Shell::Router::Next(UriOf(route)));
        Settle();
        auto const view = Handle<Stage::Node>(Shell::RouteViewController::CurrentView()->GetNode());
        for (Handle<Stage::EditableText> const field : view->GetComponentsInChildren<Stage::EditableText>()) {
            // Typing into an earlier field may have removed this one, which leaves its handle
            // empty.
            if (!field || !field->IsActiveAndEnabled() || !field->IsInteractable())
                continue;
            CAPTURE(field->GetNode()->Path());
            field->Select();
            Wait(0.5f);
            // 1200 characters, enough to make a growing field wrap and push its caret down towards
            // the keyboard.
            for (int word = 0; word < 120; ++word)
                input.Type("Albatross ");
            Wait(0.5f);
            // A field that closed or lost the selection has no line being typed, so it isn't
            // measured.
            if (field && field->IsSelected())
                CHECK(field->GetNode()->ToWorld(field->CaretRect().Min()).Y >= top);
        }
        input.Select(nullptr);
        Shell::Router::Default();
        Settle();
    }
}

TEST_CASE("A link from outside may name any screen, with another golfer's ids and no current game")
{
    // Built by hand and not as a fixture, to sign in as another golfer. Prepare is left out on
    // purpose, so the pages find no current game.
    RouteTest test("elsa.norrman");
    SUBCASE("With the server") {}
    SUBCASE("Without it") { test.Server.Disconnect(); }
    for (auto const& route : test.Routes)
        test.Visit(route);
}

TEST_CASE_FIXTURE(RouteTest, "No screen breaks on answers with wrong types, nulls and missing members")
{
    auto const setting = std::getenv("LARK_SEED");
    // The same seed repeats a run. Without LARK_SEED it is 1, which passes 25; a value that isn't
    // a number becomes 0, which is even and passes 4.
    auto const seed = setting ? unsigned(std::atoi(setting)) : 1;
    for (auto const& route : Routes) {
        REQUIRE(Prepare(route));
        // Only after Prepare, which needs sound answers itself.
        Server.Garble({}, seed % 2 == 0 ? 4 : 25, seed); // An even seed mostly spoils whole answers.
        Visit(route);
        Server.Restore();
    }
}
