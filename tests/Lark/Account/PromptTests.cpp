#include <doctest/doctest.h>

#include "Lark/Account/Screens/AddBirthday.h"
#include "Lark/Account/Screens/ToSConsentOverlay.h"
#include "Lark/Account/Screens/VerifyEmailView.h"
#include "Lark/Account/SignedInTest.h"
#include "Lark/Shell/Navigation/EscapeButtonHandler.h"

using namespace Lark;
using namespace Lark::Account;
using Shell::Router;

namespace {

struct AccountPromptTest : SignedInTest {
    AccountPromptTest()
    {
        DefineView("UI/Home/LandingPage");
        AddBirthday::ResetAll();
    }
    Api::UserObjectPtr User() const { return Services::Get<Shell::CurrentUser>()->User(); }
};

}

TEST_CASE_FIXTURE(AccountPromptTest, "New terms are accepted or end the session")
{
    LoadUser(R"({"UserId":7,"TermsExpired":true})");
    Router::Next("/landingpage");
    CHECK_FALSE(ToSConsentOverlay::TryOpen(nullptr));
    CHECK(ToSConsentOverlay::TryOpen(User()));
    CHECK(ToSConsentOverlay::TryOpen(User())); // Once is enough.
    Wait(0.5f);
    Shell::EscapeButtonHandler::HandleBack();
    CHECK(Shows("Updated Terms & Conditions"));

    SUBCASE("accepted")
    {
        Status = 500;
        Tap("Accept");
        CHECK(WaitUntil([&] { return Changes == 1 && Shows("No connection"); }));
        CHECK(User()->TermsExpired);
        Wait(0.5f);
        Tap("OK");
        Wait(0.5f);
        Status = 200;
        Tap("Accept");
        CHECK(WaitUntil([&] { return !User()->TermsExpired; }));
        Wait(0.5f);
        CHECK_FALSE(Shows("Updated Terms & Conditions"));
        CHECK_FALSE(ToSConsentOverlay::TryOpen(User()));
    }
    SUBCASE("declined")
    {
        Tap("Decline");
        Wait(0.5f);
        Tap("Cancel");
        Wait(0.5f);
        CHECK(Shows("Accept"));
        Tap("Decline");
        Wait(0.5f);
        Tap("Confirm");
        CHECK(WaitUntil([&] { return !Session->Data().IsValid(); }));
        CHECK_FALSE(Shows("Accept"));
    }
}

TEST_CASE_FIXTURE(AccountPromptTest, "A missing birthday is asked for once")
{
    LoadUser(R"({"UserId":7,"Birthday":"1988-10-09T00:00:00+00:00"})");
    Router::Next("/landingpage");
    AddBirthday::TryOpen(User());
    CHECK_FALSE(Shows("When were you born?"));

    LoadUser(R"({"UserId":7})");
    AddBirthday::TryOpen(User());
    Wait(0.5f);
    Shell::EscapeButtonHandler::HandleBack();
    CHECK(Shows("When were you born?"));
    auto const user = User();
    Tap("Confirm");
    CHECK(user->Birthday() == DateTime(1970, 1, 1));
    CHECK(WaitUntil([&] { return !Shows("When were you born?"); }));
    CHECK(Changes == 1);
    AddBirthday::TryOpen(User()); // The server's answer still has none.
    CHECK_FALSE(Shows("When were you born?"));
}

TEST_CASE_FIXTURE(AccountPromptTest, "An e-mail address counts as confirmed once the server knows it")
{
    LoadUser(R"({"UserId":7,"Email":"maja@lark.example"})");
    Router::Next("/landingpage");
    Router::Next("/mainmenu");
    Step(2);
    Tap("Confirm your e-mail");
    Wait(0.6f);
    CHECK(Shows("maja@lark.example"));
    SUBCASE("saved") { Record = R"({"UserId":7,"Email":"maja@lark.example","IsEmailVerified":true})"; }
    SUBCASE("refused") { Status = 500; }
    Tap("Yes, that's right");
    CHECK(Shows("Thank you"));
    CHECK(WaitUntil([&] { return Changes == 1 && (Status == 200 || Shows("No connection")); }));
    Wait(3);
    CHECK(Shows("Confirm your e-mail") == (Status != 200)); // There is nothing left to confirm.
    CHECK(User()->IsEmailVerified == (Status == 200));
}

TEST_CASE_FIXTURE(AccountPromptTest, "The tour of what is new goes page by page and ends at home")
{
    Router::Next("/landingpage");
    Router::Next("/whatsnew");
    Wait(0.5f);
    Tap("Next");
    Wait(0.5f);
    Tap("Next");
    Wait(0.5f);
    CHECK(Shows("Reds vs Blues"));
    Tap("Close");
    CHECK(OpenRoute() == "/landingpage");
}
