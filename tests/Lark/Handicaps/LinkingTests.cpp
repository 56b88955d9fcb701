/*
 * Links golfers' accounts to their federations through the screens, and covers refusals, lost
 * answers and backing out. BeginOnHomePage signs in and leads to linking, a case then logs in with
 * an ID, a number or the browser, and Confirm accepts the person that was found. With a golfer ID
 * the account is already linked when the confirmation asks, so backing out has to unlink it.
 * Manager tells whether a link remains.
 */
#include "Lark/Handicaps/LinkingTest.h"

#include "Device/Preferences.h"
#include "Lark/Social/Screens/HomeSuggestions.h"
#include "Device/Links.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Handicaps/Screens/Linking/SGFLoginInputValidator.h"
#include "Lark/Handicaps/Services/ProviderAPI.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Node.h"
#include "Stage/Text/InputField.h"

using namespace Lark;
using namespace Lark::Handicaps;

namespace {

struct LinkingTest : Testing::AppTest {
    WHSProviderManager& Manager = Services::Need<WHSService>().Manager;
    std::vector<std::string>& Browser = Phone<Device::SimulatedLinks>().Opened;

    // An SGF golfer gets straight to linking, while others first pass a page with a link button.
    // Waiting until the profile card is gone keeps later taps off the home page.
    void BeginOnHomePage(std::string_view golfer)
    {
        SignIn(golfer);
        TapNode("HandicapButton");
        if (Manager.ProviderType() != WHSProvider::SGF)
            TapNode("Actions/Link");
        REQUIRE(WaitUntil([&] { return !FindNode("ProfileCard"); }));
    }

    void Confirm()
    {
        Tap("Yes, that's me");
        CHECK(Sees("Your account is linked"));
    }

    bool IsHome()
    {
        return WaitUntil([&] { return FindNode("ProfileCard"); });
    }
};

}

TEST_CASE_FIXTURE(LinkingTest, "The arrow above what a federation offers leads back to where that was opened")
{
    SignIn("elsa.norrman");
    Open("/mainmenu");
    Tap("Handicap");
    REQUIRE(Sees("Link account"));
    Tap("icon:arrow_back");
    CHECK(Sees("Help centre"));
}

TEST_CASE_FIXTURE(LinkingTest, "A Swede links the account, and is told the federation's index")
{
    BeginOnHomePage("henrik.sandell");
    SignInWithGolfId(*this, "821212", "003");
    CHECK(Sees("821212-003"));
    Confirm();
    CHECK(Sees("Your new handicap"));
    CHECK(IsHome());
    CHECK(Shell::SignedInUser()->Hcp == Manager.HcpFloat());
}

TEST_CASE_FIXTURE(LinkingTest, "A refused login says why, and keeps what was typed")
{
    BeginOnHomePage("henrik.sandell");
    SUBCASE("too short to be sent")
    {
        // Requests that are still under way would spoil the count, so they are left to finish
        // first.
        Settle();
        int const requests = Server.Count();
        // The app itself refuses two digits where three are needed, with the same message as for a
        // number that the server doesn't know.
        SignInWithGolfId(*this, "821212", "00");
        CHECK(Server.Count() == requests);
    }
    SUBCASE("unknown") { SignInWithGolfId(*this, "821212", "999"); }
    CHECK(Sees("The golf ID or the password is wrong."));
    CHECK(Shows("821212"));
    CHECK_FALSE(Manager.IsLoggedIn());
}

TEST_CASE_FIXTURE(LinkingTest, "Who signs in again after a lost answer goes on with the account that it has linked")
{
    BeginOnHomePage("aino.korpela");
    Server.Hold("PUT linkedaccount/*");
    SignInWithGolferId(*this, "fi-12-1177");
    REQUIRE(Sees("took too long to answer"));
    Server.Restore();
    REQUIRE(!Await(ProviderAPI::SyncLinkedAccounts()).HasError()); // Once the network is back.
    // The fields still hold the ID and the password. The repeated login has to go on to the
    // confirmation, although the account is linked by now.
    TapNode("LoginButton");
    Confirm();
}

TEST_CASE_FIXTURE(LinkingTest, "A Finn copies the chosen details from the federation")
{
    BeginOnHomePage("aino.korpela");
    auto const club = Shell::SignedInUser()->HomeClubId;
    SignInWithGolferId(*this, "fi-12-1177");
    Confirm();
    CHECK(Sees("Update your profile?"));
    CHECK_FALSE(Shows("Gender"));
    // Switched off, so the club must stay as it was while the birthday is copied. RefreshUser
    // later fetches the user again, so the checks don't rest on what the screen has set.
    TapNode("Club/Switch");
    TapNode("Update");
    CHECK(IsHome());
    Settle();
    RefreshUser();
    CHECK(Shell::SignedInUser()->Birthday() == DateTime(1985, 12, 2));
    CHECK(Shell::SignedInUser()->HomeClubId == club);
}

TEST_CASE_FIXTURE(LinkingTest, "A membership that isn't confirmed is unlinked again")
{
    BeginOnHomePage("aino.korpela");
    SignInWithGolferId(*this, "fi-12-3480"); // Mikko's, taken without a question.
    CHECK(Sees("Mikko Rantanen"));
    SUBCASE("by the back key")
    {
        Settle();
        PressBack();
        CHECK(Sees("Link account"));
    }
    SUBCASE("to sign in as somebody else")
    {
        Tap("Tap here to change");
        CHECK(Sees("Golfer ID"));
    }
    SUBCASE("unless that fails")
    {
        Settle();
        // Offline the unlinking fails, so the question must stay open, and leaving must work once
        // the network is back.
        Server.Disconnect();
        TapNode("TopBar/Back");
        Tap("OK");
        CHECK(Shows("Is this you?"));
        Server.Restore();
        TapNode("Leave");
        CHECK(Sees("Link account"));
    }
    CHECK_FALSE(Manager.IsLoggedIn());
}

TEST_CASE_FIXTURE(LinkingTest, "A link to the confirmation leads whoever has no account to linking one")
{
    SignIn("henrik.sandell");
    Open("/whs/confirmaccount");
    CHECK(Sees("Link account"));
    PressBack();
    CHECK(IsHome());
}

TEST_CASE_FIXTURE(LinkingTest, "A Spanish number is checked, and taken from another user only after a question")
{
    BeginOnHomePage("marta.quintanar");
    TapNode("Number");
    Type("CM0");
    TapNode("LinkButton");
    CHECK(Sees("Please check your federation number."));

    TapNode("Number");
    Type("1204417");
    TapNode("LinkButton");
    Tap("Cancel");
    Settle();
    CHECK_FALSE(Manager.IsLoggedIn());

    // Cancelling keeps the number in its field, so the button can be pressed again without typing.
    TapNode("LinkButton");
    Settle();
    Tap("Link to me");
    CHECK(Sees("Javier Olmedo"));
    Confirm();
    CHECK(Manager.IsLoggedIn());
}

TEST_CASE_FIXTURE(LinkingTest, "An Icelander signs in with the browser")
{
    BeginOnHomePage("birna.sigurdsdottir");
    SignInInBrowser(*this, "7-4412");
    Confirm();
    CHECK(IsHome());
    TapNode("HandicapButton");
    Tap("Unlink account");
    CHECK(WaitUntil([&] { return FindNode("Actions/Link"); }));
}

TEST_CASE_FIXTURE(LinkingTest, "A Dane gets to the browser only with consent")
{
    BeginOnHomePage("emil.thygesen");
    // The first Continue only leads to the question about consent. The second one, with the switch
    // on, opens the browser.
    Tap("Continue");
    Settle();
    CHECK(Browser.empty());
    SUBCASE("refused")
    {
        Tap("Cancel");
        CHECK(IsHome());
        CHECK(Browser.empty());
    }
    SUBCASE("given")
    {
        TapNode("ConsentSwitch");
        Tap("Continue");
        SignInInBrowser(*this, "52-1830");
        Confirm();
    }
}

TEST_CASE_FIXTURE(LinkingTest, "A browser that gives up goes back only while its view is open")
{
    BeginOnHomePage("birna.sigurdsdottir");
    // A link back without a code means that the browser has given up.
    Open("corvelapp://golfbox");
    CHECK(IsHome());

    // No linking view is waiting here, so the golfer starts again at the link page, even though a
    // code has come.
    Open("corvelapp://golfbox?code=7"); // Lark has ended while the golfer was in the browser.
    Tap("Link account");
    CHECK(Sees("Sign in with your browser"));
    Open("/notifications");
    Open("corvelapp://golfbox");
    Settle();
    CHECK(OpenRoute() == "/notifications");
}

TEST_CASE_FIXTURE(
    LinkingTest, "Linking is suggested on the second return to the home page, and then not again for a week")
{
    // These popups are turned off, as they could take the place of the suggestion. The restart
    // lets the app begin with the changed settings.
    Server.SetSetting("settings", "FriendRequestPopupIsEnabled", "false");
    Server.SetSetting("settings", "StarsFeaturePromoOverlayIsEnabled_13.0", "false");
    Restart();
    SignIn("elsa.norrman"); // She isn't in a round.
    Device::Preferences::Get().DeleteKey(Social::SkipHomePromptsKey);
    // Makes one return to the home page. Whether the suggestion shows is noted before the tap that
    // closes it.
    auto const isSuggested = [&] {
        Open("/notifications");
        Open("/landingpage");
        Wait(1);
        bool const isShown = Shows("Link your handicap");
        if (isShown)
            Tap("Not now");
        Settle();
        return isShown;
    };
    CHECK_FALSE(isSuggested());
    CHECK(isSuggested());
    CHECK_FALSE(isSuggested());
    AdvanceClock(TimeSpan::FromDays(8));
    CHECK(isSuggested());

    // More than a week has passed again, so only the new country can be the reason that nothing is
    // suggested.
    AdvanceClock(TimeSpan::FromDays(8));
    Server.ChangeUser("elsa.norrman", R"({"CountryId":164,"CountryCode":"NO"})"); // It has no federation in Lark.
    RefreshUser();
    CHECK_FALSE(isSuggested());
}

TEST_CASE_FIXTURE(LinkingTest, "A single field for the golf id puts the dash in, and closes when the id is complete")
{
    Open("/template/UI/Developers/SpecimenHandicaps");
    auto const validator = Canvas()->GetComponentInChildren<SGFLoginInputValidator>();
    auto const field = validator->GetNode()->GetComponentInChildren<Stage::InputField>();
    struct Step {
        char const* Typed;
        char const* Shown;
        bool IsValid;
        bool IsEditing;
    };
    TapNode("GolfId");
    // The dash appears only when a digit follows the first six, so a typed one is dropped. The ID
    // is valid from the seventh digit, but only the ninth closes the field, and both 9s of 0399
    // are cut off.
    for (auto const step :
        {Step{"82-1212", "821212", false, true}, {"0", "821212-0", true, true}, {"0399", "821212-003", true, false}}) {
        Type(step.Typed);
        CHECK(field->Text() == step.Shown);
        CHECK(validator->IsValid() == step.IsValid);
        CHECK(field->IsSelected() == step.IsEditing);
    }

    // A correction keeps the keyboard, and the caret where it is.
    field->Select();
    // With the caret after the 8, the 5 gives 852121-200 and moves the caret on, so the 6 lands
    // behind it: 856212-120. Digits beyond the ninth fall off the end, and the field stays open
    // although it is full.
    field->SetCaretPosition(1);
    Type("5");
    Type("6");
    CHECK(field->Text() == "856212-120");
    CHECK(field->IsSelected());
}
