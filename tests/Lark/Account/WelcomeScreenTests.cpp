/*
 * Checks that the greeting appears, closes without a tap and then starts the tour on the page
 * behind it. HomePage takes the place of the home page and counts those starts.
 */
#include "Lark/Account/Screens/SignIn/WelcomeScreen.h"

#include <doctest/doctest.h>

#include "Core/ViewInterfaces.h"
#include "Lark/Shell/ShellTest.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

using namespace Stage;

namespace {

struct HomePage : Shell::ViewBase, IOnboardingView {
    void StartOnBoarding() override { ++Tours; }
    int Tours = 0;
};
// A static registration, done before the fixture's template names the component.
ComponentType const Registered = ComponentType::Add<HomePage>("Test.HomePage");

struct WelcomeTest : Shell::ShellTest {
    WelcomeTest() : ShellTest({.DefaultRoute = "/home", .Routes = {{.Path = "/home", .Template = "Test/HomePage"}}})
    {
        Templates::Define("Test/HomePage", "<Node><Test.HomePage/></Node>");
        Shell::Router::Next("/home");
    }
};

}

TEST_CASE_FIXTURE(WelcomeTest, "A greeting goes by itself and leads to the tour")
{
    WelcomeScreen::Open(Gender::other, true);
    Wait(0.5f);
    CHECK(Shows("Welcome to Lark"));
    // Three seconds in all since it opened.
    Wait(2.5f);
    CHECK_FALSE(Shows("Welcome to Lark"));
    CHECK(dynamic_cast<HomePage*>(Shell::RouteViewController::CurrentView())->Tours == 1);
}

}
