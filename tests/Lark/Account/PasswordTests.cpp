/*
 * Checks the ways to a password: the prompt for golfers who have none, the settings page that asks
 * for the present one, and the offer to choose one before the last linked service goes. The test
 * server counts, holds or fails the request, so that a test can tell what was sent from what was
 * shown. A last test covers the choice of a state, which answers its listeners with a state or
 * with nothing. Doctest runs a test case anew from its start, fixture included, for each subcase,
 * so the branches don't share an app.
 */
#include "Lark/Account/Screens/Choosing/SelectStateViewController.h"
#include "Lark/Account/Screens/FBUpdatePasswordOverlay.h"
#include "Backend/Database.h"
#include "Lark/AppTest.h"
#include "Lark/Api/Model/UserObject.h"
#include "Stage/ScreenReader.h"

using namespace Lark;
using namespace Lark::Account;
using Testing::AppTest;

namespace {

// Greta came through another service and has no password yet.
struct NoPasswordTest : AppTest {
    NoPasswordTest()
    {
        Tap("Google");
        Tap("greta.hollmann@lark.example");
        REQUIRE(Sees("Choose a password"));
        Settle();
    }
};

// Fills in nothing but the account name, which is what the cases below differ in.
Api::UserObjectPtr WithAccount(std::string account)
{
    auto const user = std::make_shared<Api::UserObject>();
    user->Account = std::move(account);
    return user;
}

}

TEST_CASE_FIXTURE(AppTest, "Only legacy accounts without a password are asked for one, once at a time")
{
    SignIn();
    CHECK_FALSE(FBUpdatePasswordOverlay::TryOpen(nullptr));
    CHECK_FALSE(FBUpdatePasswordOverlay::TryOpen(WithAccount("maja@lark.example")));
    // The prefix has to match in its case too: FB_USER_7 is passed over, fb_user_7 is asked.
    CHECK_FALSE(FBUpdatePasswordOverlay::TryOpen(WithAccount("FB_USER_7")));
    CHECK_FALSE(FBUpdatePasswordOverlay::TryOpen(WithAccount("google_7")));
    CHECK(FBUpdatePasswordOverlay::TryOpen(WithAccount("fb_user_7")));
    // True again although the prompt is open already; the count of one below shows that no second
    // one was laid over it.
    CHECK(FBUpdatePasswordOverlay::TryOpen(WithAccount("fb_user_7")));
    Step(2);
    CHECK(Stage::ScreenReader::FindText(GetScene(), "Choose a password").size() == 1);
}

TEST_CASE_FIXTURE(NoPasswordTest, "A new password is long enough, the same twice, and then confirmed for a moment")
{
    SUBCASE("too short")
    {
        // Five characters, one short of the six; the repetition matches, so only the length can be
        // at fault.
        Type("New password", "secre");
        Type("Password again", "secre");
        Tap("Continue");
        CHECK(Shows("A password has at least 6 characters."));
        CHECK(Server.Count("POST changepassword") == 0);
    }
    SUBCASE("different")
    {
        // Only the case of the last letter differs.
        Type("New password", "secret");
        Type("Password again", "secreT");
        Tap("Continue");
        CHECK(Shows("The passwords are different"));
        CHECK(Server.Count("POST changepassword") == 0);
    }
    SUBCASE("refused")
    {
        Server.Fail("POST changepassword");
        Type("New password", "secret");
        Type("Password again", "secret");
        Tap("Continue");
        CHECK(Sees("Changing password failed"));
    }
    SUBCASE("good")
    {
        Type("New password", "secret");
        Type("Password again", "secret");
        Tap("Continue");
        REQUIRE(Sees("Password changed successfully"));
        Wait(1.5f);
        CHECK(Shows("Password changed successfully"));
        // 2.7 seconds after the message was seen, it has to be gone.
        Wait(1.2f);
        CHECK_FALSE(Shows("Password changed successfully"));
    }
}

TEST_CASE_FIXTURE(AppTest, "A password is changed with the present one, and the fields are empty afterwards")
{
    SignIn();
    for (bool const isAccepted : {false, true}) {
        Open("/changepassword");
        Type("Current password", isAccepted ? Server.Password() : "wrong");
        Type("New password", "secret");
        Tap("Change password");
        Type("Password again", "secret");
        PressReturn();
        auto const answer = isAccepted ? "Password changed successfully" : "Changing password failed";
        REQUIRE(Sees(answer));
        CHECK(Shows("Current password")); // The empty field's own text.
        Tap("OK");
        Wait(0.3f);
        PressBack();
    }
}

TEST_CASE_FIXTURE(
    NoPasswordTest, "Who closes the prompt chooses a password in the settings, and is warned of losing the way in")
{
    Tap("icon:close");
    REQUIRE(Gone("Choose a password"));
    Restart();
    Settle();
    CHECK_FALSE(Shows("Choose a password")); // Once is enough.

    auto const unlink = [&](std::string_view provider, std::string_view answer) {
        Open("/usersettings/account");
        Settle();
        Tap(provider);
        Tap(answer);
        Settle();
    };
    unlink("Apple", "Disconnect"); // Google is left.
    // Google is now the last way in, so the dialog offers a password where it offered to
    // disconnect Apple.
    unlink("Google", "Choose a password");
    // There is no present password to ask for.
    CHECK_FALSE(Shows("Current password"));
    Type("New password", "secret");
    Type("Password again", "secret");
    PressReturn();
    Tap("OK");
    // With a password set, the last service can go as well.
    unlink("Google", "Disconnect");
    CHECK_FALSE(Shows("Disconnect"));
}

TEST_CASE_FIXTURE(AppTest, "A password is sent once, however often the button and the return key are pressed")
{
    SignIn();
    std::string_view button;
    SUBCASE("page")
    {
        Open("/changepassword");
        Type("Current password", Server.Password());
        button = "ActionButton";
    }
    SUBCASE("overlay")
    {
        // Brings the server's row in line with an account that has no password, as the overlay
        // assumes.
        Server.Db().Execute("UPDATE Users SET Password = NULL");
        FBUpdatePasswordOverlay::TryOpen(WithAccount("fb_user_7"));
        button = "ContinueButton";
    }
    Type("New password", "secret");
    Type("Password again", "secret");
    // With the answer held back, the presses below all come while the first request is still under
    // way.
    Server.Hold("POST changepassword");
    PressReturn();
    for (int i = 0; i < 3; ++i)
        Tap(FindNode(button)->WorldRect().Center());
    Wait(0.3f);
    CHECK(Screen().find("[busy]") != std::string::npos);
    Server.Release();
    REQUIRE(Sees("Password changed successfully"));
    CHECK(Server.Count("POST changepassword") == 1);
}

TEST_CASE_FIXTURE(AppTest, "A state is chosen out of those that fit the search, or none")
{
    SignIn();
    // Declared before the listener, which writes to it by reference and so must not outlive it.
    std::string chosen;
    auto const listening = SelectStateViewController::OnListElementClicked.Add(
        [&](std::optional<Courses::State> const& state) { chosen = state ? state->StateName : "none"; });

    Open("/login/register/selectstate/13");
    Type("Search", "que");
    CHECK_FALSE(Shows("New South Wales"));
    Tap("Queensland");
    CHECK(chosen == "Queensland");
    CHECK(OpenRoute() == "/landingpage");

    Open("/login/register/selectstate/13");
    CHECK(Shows("New South Wales"));
    Type("Search", "zz");
    CHECK(Shows("Nothing found"));
    SUBCASE("arrow") { Tap("icon:arrow_back"); }
    SUBCASE("back key")
    {
        PressBack(); // Closes the keyboard.
        PressBack();
    }
    CHECK(chosen == "none");
    CHECK(OpenRoute() == "/landingpage");

    // Unlike 13, the number 2 opens no list, and the landing page stays.
    Open("/login/register/selectstate/2");
    CHECK(OpenRoute() == "/landingpage");
}
