/*
 * Covers prompts that come up after sign-in or from the settings: new terms, a missing birthday,
 * an unconfirmed e-mail address, and the tour of what is new. Terms and address are also answered
 * without a connection. A refresh of the user shows whether the server has really taken an answer.
 */
#include "Lark/Account/Screens/ToSConsentOverlay.h"
#include "Lark/AppTest.h"
#include "Lark/Shell/SignedInUser.h"

using namespace Lark;
using namespace Lark::Account;
using Shell::SignedInUser;
using Testing::AppTest;

TEST_CASE_FIXTURE(AppTest, "New terms are accepted or end the session")
{
    SignIn("pekka.vuorio");
    CHECK_FALSE(ToSConsentOverlay::TryOpen(nullptr));
    CHECK(ToSConsentOverlay::TryOpen(SignedInUser())); // Once is enough.
    // The back key must not get round the question.
    PressBack();
    CHECK(Shows("Updated Terms & Conditions"));

    SUBCASE("accepted")
    {
        Server.Disconnect("POST consent");
        Tap("Accept");
        CHECK(Sees("No connection"));
        // A failed request leaves the terms open, and the prompt can be answered again after the
        // message.
        CHECK(SignedInUser()->TermsExpired);
        Tap("OK");
        Server.Restore();
        Tap("Accept");
        CHECK(Gone("Updated Terms & Conditions"));
        RefreshUser();
        CHECK_FALSE(SignedInUser()->TermsExpired);
        CHECK_FALSE(Shows("Updated Terms & Conditions"));
    }
    SUBCASE("declined")
    {
        Tap("Decline");
        Tap("Cancel");
        Settle();
        CHECK(Shows("Accept"));
        Tap("Decline");
        Tap("Confirm");
        CHECK(WaitUntil([] { return !IsSignedIn(); }));
        CHECK_FALSE(Shows("Accept"));
    }
}

TEST_CASE_FIXTURE(AppTest, "A missing birthday is asked for once")
{
    SignIn();
    CHECK_FALSE(Shows("When were you born?"));
    SignOut();

    SignIn("freja.holmgaard");
    PressBack();
    CHECK(Shows("When were you born?"));
    // Confirmed as it stands, so the picker's starting value, 1 January 1970, is what gets saved.
    Tap("Confirm");
    CHECK(Gone("When were you born?"));
    RefreshUser();
    CHECK(SignedInUser()->Birthday() == DateTime(1970, 1, 1));

    // The birthday is missing on the server again, yet the prompt doesn't come back in this
    // session.
    Server.ChangeUser("freja.holmgaard", R"({"Birthday":null})");
    RefreshUser();
    CHECK_FALSE(Shows("When were you born?"));
}

TEST_CASE_FIXTURE(AppTest, "An e-mail address counts as confirmed once the server knows it")
{
    Server.ChangeUser("nora.lindqvist", R"({"IsEmailVerified":false})");
    SignIn();
    Open("/usersettings/account");
    Tap("Verify");
    CHECK(Sees("nora.lindqvist@lark.example"));
    bool isSaved = true;
    SUBCASE("saved") {}
    SUBCASE("no connection") { Server.Disconnect("PATCH user/*"), isSaved = false; }
    Tap("Yes, that's right");
    CHECK(Shows("Thank you"));
    // The thanks come before the save is known to have worked; after three seconds an error shows
    // if it hasn't.
    Wait(3);
    CHECK(Shows("No connection") == !isSaved);
    CHECK((FindNode("Verify") == nullptr) == isSaved); // There is nothing left to confirm.
    CHECK(SignedInUser()->IsEmailVerified == isSaved);
}

TEST_CASE_FIXTURE(AppTest, "The tour of what is new goes page by page and ends at home")
{
    SignIn();
    Open("/whatsnew");
    Tap("Next");
    Settle();
    Tap("Next");
    Settle();
    CHECK(Shows("Reds vs Blues"));
    Tap("Close");
    CHECK(OpenRoute() == "/landingpage");
}
