/*
 * Opens the update prompt as optional, dismisses it, asks again and then forces it. The order
 * matters, since the overlay remembers between calls that it has already asked.
 */
#include "Lark/Shell/Prompts/UpdateOverlay.h"

#include <doctest/doctest.h>

#include "Lark/Shell/ShellTest.h"

namespace Lark::Shell {

namespace {

struct UpdateTest : ShellTest {
    UpdateTest() : ShellTest({.DefaultRoute = "/home", .Routes = {{.Path = "/home", .Template = "Test/HomePage"}}})
    {
        DefineView("Test/HomePage");
        Router::Next("/home");
        // That memory is static and would outlast a test.
        UpdateOverlay::ResetAll();
    }
};

}

TEST_CASE_FIXTURE(UpdateTest, "The question for an update comes once, unless Lark has become too old")
{
    auto const color = Canvas->GetStatusBar()->StatusBarColor();
    UpdateOverlay::Open(false);
    Wait(0.3f);
    CHECK(Shows("A new Lark is here"));
    CHECK(Canvas->GetStatusBar()->StatusBarColor() == Stage::Color::Clear());
    Tap("Later");
    // Checked before the wait: the status bar gets its colour back at the tap, not when the
    // overlay has gone.
    CHECK(Canvas->GetStatusBar()->StatusBarColor() == color);
    Wait(0.3f);
    CHECK_FALSE(Shows("A new Lark is here"));
    UpdateOverlay::Open(false);
    Wait(0.3f);
    CHECK_FALSE(Shows("A new Lark is here"));

    // Being dismissed before doesn't count here, and there is no way out by "Later".
    UpdateOverlay::Open(true);
    Wait(0.3f);
    CHECK(UpdateOverlay::IsForcedUpdate());
    CHECK(Shows("too old"));
    CHECK_FALSE(Shows("Later"));
}

}
