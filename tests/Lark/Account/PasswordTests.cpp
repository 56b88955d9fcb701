#include <doctest/doctest.h>

#include "Lark/Account/Screens/Choosing/SelectStateViewController.h"
#include "Lark/Account/Screens/FBUpdatePasswordOverlay.h"
#include "Lark/Account/SignedInTest.h"
#include "Lark/Courses/Services/CountryAPI.h"
#include "Lark/Shell/Navigation/EscapeButtonHandler.h"

using namespace Lark;
using namespace Lark::Account;
using Shell::Router;

namespace {

struct PasswordTest : SignedInTest {
    PasswordTest()
    {
        DefineView("UI/Home/LandingPage");
        Router::Next("/landingpage");
    }
    void Type(std::string_view field, std::string const& text)
    {
        Tap(field);
        TheScene.GetInput().Type(text);
        Step(2);
    }
};

Api::UserObjectPtr WithAccount(std::string account)
{
    auto const user = std::make_shared<Api::UserObject>();
    user->Account = std::move(account);
    return user;
}

}

TEST_CASE_FIXTURE(PasswordTest, "Only accounts without a password are asked for one, once at a time")
{
    CHECK_FALSE(FBUpdatePasswordOverlay::TryOpen(nullptr));
    CHECK_FALSE(FBUpdatePasswordOverlay::TryOpen(WithAccount("maja@lark.example")));
    CHECK_FALSE(FBUpdatePasswordOverlay::TryOpen(WithAccount("FB_USER_7")));
    CHECK(FBUpdatePasswordOverlay::TryOpen(WithAccount("fb_user_7")));
    CHECK(FBUpdatePasswordOverlay::TryOpen(WithAccount("fb_user_7")));
    Step(2);
    CHECK(Stage::ScreenReader::FindText(TheScene, "Choose a password").size() == 1);
}

TEST_CASE_FIXTURE(PasswordTest, "A new password is long enough, the same twice, and then confirmed for a moment")
{
    FBUpdatePasswordOverlay::TryOpen(WithAccount("fb_user_7"));
    Wait(0.5f);
    SUBCASE("too short")
    {
        Type("New password", "secre");
        Type("Password again", "secre");
        Tap("Continue");
        CHECK(Shows("A password has at least 6 characters."));
        CHECK(Changes == 0);
    }
    SUBCASE("different")
    {
        Type("New password", "secret");
        Type("Password again", "secreT");
        Tap("Continue");
        CHECK(Shows("The passwords are different"));
        CHECK(Changes == 0);
    }
    SUBCASE("refused")
    {
        Status = 500;
        Type("New password", "secret");
        Type("Password again", "secret");
        Tap("Continue");
        CHECK(WaitUntil([&] { return Shows("Changing password failed"); }));
    }
    SUBCASE("good")
    {
        Type("New password", "secret");
        Type("Password again", "secret");
        Tap("Continue");
        REQUIRE(WaitUntil([&] { return Shows("Password changed successfully"); }));
        Wait(1.5f);
        CHECK(Shows("Password changed successfully"));
        Wait(1.2f);
        CHECK_FALSE(Shows("Password changed successfully"));
    }
}

TEST_CASE_FIXTURE(PasswordTest, "A password is changed with the present one, and the fields are empty afterwards")
{
    for (bool const isAccepted : {false, true}) {
        Status = isAccepted ? 200 : 400;
        Router::Next("/changepassword");
        Step(2);
        Type("Present password", "early");
        Type("New password", "secret");
        Tap("Change password");
        Type("Password again", "secret");
        TheScene.GetInput().PressKey({.Key = Stage::Key::Return});
        auto const answer = isAccepted ? "Password changed successfully" : "Changing password failed";
        REQUIRE(WaitUntil([&] { return Shows(answer); }));
        CHECK(Shows("Present password")); // The empty field's own text.
        Wait(0.3f);
        Tap("Ok");
        Wait(0.3f);
        Router::Previous();
    }
}

TEST_CASE_FIXTURE(PasswordTest, "A password is sent once, however often the button and the return key are pressed")
{
    std::string_view button;
    SUBCASE("page")
    {
        Router::Next("/changepassword");
        Type("Present password", "early");
        button = "ActionButton";
    }
    SUBCASE("overlay")
    {
        FBUpdatePasswordOverlay::TryOpen(WithAccount("fb_user_7"));
        Wait(0.5f);
        button = "ContinueButton";
    }
    Type("New password", "secret");
    Type("Password again", "secret");
    std::unique_lock silence(Mutex);
    TheScene.GetInput().PressKey({.Key = Stage::Key::Return});
    for (int i = 0; i < 3; ++i)
        Tap(Canvas->GetNode()->FindDeep(button));
    Wait(0.3f);
    CHECK(Stage::ScreenReader::Describe(TheScene).find("[busy]") != std::string::npos);
    silence.unlock();
    REQUIRE(WaitUntil([&] { return Shows("Password changed successfully") && !MainLoop::HasOutsideWork(); }));
    CHECK(Changes == 1);
}

TEST_CASE_FIXTURE(PasswordTest, "A state is chosen out of those that fit the search, or none")
{
    auto const countries = std::make_shared<Courses::CountryAPI>(*AppData, TimeSpan::FromSeconds(60));
    REQUIRE(WaitUntil([&] { return !countries->CountryList().empty(); })); // The server's own don't matter here.
    countries->SetCountryList(
        {{.CountryId = 1, .States = {{5, "Oregon", "OR"}, {6, "Alaska", "AK"}}}, {.CountryId = 2}});
    Services::Instance()->Register(countries);
    std::string chosen;
    auto const listening = SelectStateViewController::OnListElementClicked.Add(
        [&](std::optional<Courses::State> const& state) { chosen = state ? state->StateName : "none"; });

    Router::Next("/login/register/selectstate/1");
    Type("Search", "ala");
    CHECK_FALSE(Shows("Oregon"));
    Tap("Alaska");
    CHECK(chosen == "Alaska");
    CHECK(OpenRoute() == "/landingpage");

    Router::Next("/login/register/selectstate/1");
    CHECK(Shows("Oregon"));
    Type("Search", "zz");
    CHECK(Shows("Nothing found"));
    SUBCASE("arrow") { Tap("icon:arrow_back"); }
    SUBCASE("back key") { Shell::EscapeButtonHandler::HandleBack(); }
    CHECK(chosen == "none");
    CHECK(OpenRoute() == "/landingpage");

    Router::Next("/login/register/selectstate/2");
    CHECK(OpenRoute() == "/landingpage");
}
