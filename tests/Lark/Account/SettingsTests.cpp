/*
 * Changes settings the way a golfer does, and follows the changes to the screen, the signed-in
 * user and the body of the request. Settings on a page of the layout count in the app at once and
 * are sent when the page is left, while privacy, notifications and single switches are sent right
 * away. Tests cut off, refuse or hold the request to see what is kept, what goes back, and that a
 * late answer leaves the next golfer's session alone. Settle() after an action matters, since a
 * request can be read only once it has been sent.
 */
#include "Lark/AppTest.h"
#include "Lark/Handicaps/Services/ProviderAPI.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/InputField.h"

using namespace Lark;
using Shell::SignedInUser;

namespace {

constexpr char Save[] = "PATCH user/*";

struct SettingsTest : Testing::AppTest {
    SettingsTest() { SignIn(); }

    void OpenPage(std::string const& page)
    {
        Open("/usersettings/" + page);
        Settle();
    }
    void Leave()
    {
        Tap("icon:arrow_back");
        Settle();
    }
    // Replaces the text of the field that shows `shown`, and ends the editing.
    void Retype(std::string_view shown, std::string const& text)
    {
        // The tap selects the field, which is how the loop finds it among the fields on the
        // canvas.
        Tap(shown);
        for (auto const field : Canvas()->GetComponentsInChildren<Stage::InputField>()) {
            if (field->IsSelected())
                field->SetText(text);
        }
        PressReturn();
        Settle();
    }
    bool IsOn(std::string_view node) { return FindNode(node)->GetComponent<Stage::Toggle>()->IsOn(); }
    // Looks at the newest save only, so a later save hides an earlier one.
    bool WasSent(std::string_view part) { return Server.Last(Save).Body.find(part) != std::string::npos; }
    static bool UsesMetres() { return Services::Need<Shell::CurrentUser>().Units.UseMetric(); }
};

}

TEST_CASE_FIXTURE(SettingsTest, "A setting counts at once, and is sent when the page is left")
{
    Tap("Menu");
    Tap("Settings");
    Settle();
    // Leaving an untouched page must send nothing, so the count is the same before and after.
    int const saves = Server.Count(Save);
    Leave();
    CHECK(Server.Count(Save) == saves);

    Tap("Settings");
    Tap("Yards");
    Tap("Collect my statistics");
    CHECK_FALSE(UsesMetres());
    CHECK(Server.Count(Save) == saves);
    Leave();
    CHECK(OpenRoute() == "/mainmenu");
    CHECK(Server.Count(Save) == saves + 1);
    // Brings the user anew from the server, which shows that the change was stored there and not
    // just kept in the app.
    RefreshUser();
    CHECK_FALSE(UsesMetres());
    CHECK_FALSE(SignedInUser()->CollectStats);
}

TEST_CASE_FIXTURE(SettingsTest, "A setting that hasn't reached the server outlasts refreshes and a restart")
{
    OpenPage("landingpage");
    Tap("Yards");
    SUBCASE("the application ends on the page") {}
    SUBCASE("the save fails")
    {
        // Cut off, not refused: the value stays in the app and waits to be sent. The first try to
        // leave is stopped by a message, the second gets through.
        Server.Disconnect(Save);
        Leave();
        CHECK(OpenRoute() == "/usersettings/landingpage");
        Tap("OK");
        Leave(); // Nobody is held here for good.
        CHECK(OpenRoute() == "/landingpage");
        CHECK_FALSE(UsesMetres());
        Server.Restore();
    }
    Restart();
    Settle();
    RefreshUser();
    CHECK_FALSE(UsesMetres());
    CHECK(WasSent(R"("Units":"us")"));
}

TEST_CASE_FIXTURE(SettingsTest, "Switches show what is saved after the server has refused a change")
{
    char const* node = "Switch";
    // A refusal, unlike a lost connection, takes the change back, so the switch has to be on again
    // at the end.
    Server.Fail(Save, {.Status = 400});
    SUBCASE("on a page of the layout")
    {
        OpenPage("landingpage");
        TapNode(node);
        Leave();
    }
    SUBCASE("privacy")
    {
        Open("/privacy");
        TapNode(node = "Everyone");
    }
    Tap("OK");
    Settle();
    CHECK(IsOn(node));
}

TEST_CASE_FIXTURE(SettingsTest, "Privacy is saved at once")
{
    Open("/privacy");
    TapNode("Everyone");
    Settle();
    CHECK(WasSent(R"("AddToGameAudiencePolicy":"friends")"));
    CHECK_FALSE(IsOn("Everyone"));
}

TEST_CASE_FIXTURE(SettingsTest, "The language changes as soon as it is chosen")
{
    SUBCASE("online") {}
    SUBCASE("without a network") { Server.Disconnect(); }
    OpenPage("landingpage");
    Tap("Language");
    Tap("Deutsch");
    Settle();
    if (Shows("OK"))
        Tap("OK");
    CHECK(Sees("Einstellungen"));
    CHECK(Shows("Entfernungen"));
    Restart();
    CHECK(Sees("Golf spielen"));
    SignOut();
    CHECK(Sees("Log in with e-mail")); // The next golfer's phone is English.
}

TEST_CASE_FIXTURE(SettingsTest, "Only a business, whose profile shows it, has a line below its name")
{
    OpenPage("personalinformation");
    CHECK_FALSE(Shows("Line below my name"));
    SignOut();
    SignIn("harbour.golfweek");
    OpenPage("personalinformation");
    CHECK(Shows("Line below my name"));
}

TEST_CASE_FIXTURE(SettingsTest, "Names can't be emptied, and a refresh leaves what is being typed alone")
{
    OpenPage("personalinformation");
    // A blank isn't taken for a name, and the former one returns.
    Retype("Nora", " ");
    CHECK(Shows("Nora"));

    Tap("Lindqvist");
    // No return key follows, so the name is still being edited when the refresh comes; the first
    // name, which isn't, takes the server's value.
    Type("-Berg");
    Server.ChangeUser("nora.lindqvist", R"({"firstName":"Eleonora"})");
    RefreshUser();
    CHECK(Shows("Eleonora"));
    Leave();
    CHECK(SignedInUser()->LastName().find("-Berg") != std::string::npos);
    CHECK(WasSent("-Berg"));
}

TEST_CASE_FIXTURE(SettingsTest, "A deletion whose answer gets lost has deleted the account, and is no sign-out")
{
    OpenPage("account");
    // Never released in this test, so the app has to end the session without an answer.
    SUBCASE("there is no answer") { Server.Hold("DELETE user/*"); }
    // An account that is gone is answered like an invalid session, which must not lead to the
    // message about being signed out.
    SUBCASE("the request is repeated") { Server.Fail("DELETE user/*", {.Status = 401, .Code = 100, .SubCode = 1}); }
    Tap("Delete my account");
    TapNode("DeleteButton");
    Tap("Confirm");
    CHECK(WaitUntil([] { return !IsSignedIn(); }));
    Settle();
    CHECK(Shows("Log in with e-mail"));
    CHECK_FALSE(Shows("You are signed out"));
}

TEST_CASE_FIXTURE(SettingsTest, "Birthday and gender are chosen in their rows")
{
    OpenPage("personalinformation");
    Tap("Other");
    Tap("Birthday");
    Settle();
    auto const wheel = FindNode("Year")->WorldRect().Center();
    // Turns only the wheel for the year. Where it comes to rest isn't laid down, just that the
    // year is after 1988, while the day has to be 9.
    Drag(wheel, wheel + Stage::Vec2{0, 150}, /*frames=*/60);
    Settle();
    Tap("Done");
    CHECK_FALSE(FindNode("Picker"));
    Leave();
    RefreshUser();
    CHECK(SignedInUser()->Gender == Gender::other);
    CHECK(SignedInUser()->Birthday()->Year() > 1988);
    CHECK(SignedInUser()->Birthday()->Day() == 9);
}

TEST_CASE_FIXTURE(
    SettingsTest, "The server checks a new e-mail address, and the former one counts until it is confirmed")
{
    auto const former = Server.Email("nora.lindqvist");
    OpenPage("account");
    // Another golfer's address is refused, and the field shows the former one again, which the
    // next Retype() relies on.
    Retype(former, Server.Email("henrik.sandell"));
    Tap("OK");
    Retype(former, "nora@new.example");
    CHECK(Shows("you log in with " + former));
    PressBack();
    Settle();
    Leave();
    CHECK(WasSent("nora@new.example"));

    OpenPage("account");
    // A second change before the first is confirmed: the login is still the address from the
    // start, not the one in between.
    Retype("nora@new.example", "nora@newer.example");
    CHECK(Shows("you log in with " + former));
    Tap("Yes, that's right");
    Wait(3);
    RefreshUser();
    CHECK(SignedInUser()->Account == "nora@newer.example");

    Leave();
    OpenPage("account");
    // The way back to the first address is confirmed too, so it counts as the login again when the
    // next change is begun.
    Retype("nora@newer.example", former);
    Tap("Yes, that's right");
    Wait(3);
    Retype(former, "nora@newer.example");
    CHECK(Shows("you log in with " + former));
}

TEST_CASE_FIXTURE(SettingsTest, "Another country unlinks the handicap account, and brings its states and clubs")
{
    OpenPage("personalinformation");
    CHECK_FALSE(Shows("State"));
    auto const choose = [&](std::string const& country) {
        Tap("Country");
        // The last letter is left off, as in Swede for Sweden, so that the tap on the full name
        // finds the row and not the search field.
        Type("Search", country.substr(0, country.size() - 1));
        Tap(country);
        Settle();
    };
    // Unlinking comes first: if it fails, the country stays as it was.
    Server.Fail("DELETE *");
    choose("United States");
    Tap("OK");
    CHECK(SignedInUser()->Country == "Sweden");

    Server.Restore();
    choose("United States");
    Tap("Select State");
    Tap("Alabama");
    Settle();
    CHECK(WasSent("Alabama"));

    choose("Sweden");
    // A state belongs to its country, so the choice of another resets it to 0.
    CHECK(SignedInUser()->StateId == 0);
    Tap("Home club");
    Type("Search", "Almho");
    PressReturn();
    Tap("Search by name"); // The list's last row leads back into the field.
    // Adds to what was typed: Almho becomes Almhol.
    Type("l");
    Tap("Almholmen Golfklubb");
    Settle();
    CHECK(Shows("Almholmen Golfklubb"));
    CHECK(WasSent(R"("HomeClubId":103)"));
}

TEST_CASE_FIXTURE(SettingsTest, "The next golfer keeps the address and country that the former one was changing")
{
    std::string held;
    SUBCASE("address")
    {
        // The assignment also yields the string, so the request that is held is the one awaited
        // and released below.
        Server.Hold(held = "POST validateemail");
        OpenPage("account");
        Retype(Server.Email("nora.lindqvist"), "nora@new.example");
    }
    SUBCASE("country")
    {
        Server.Hold(held = "DELETE linkedaccount/*");
        OpenPage("personalinformation");
        Tap("Country");
        Type("Search", "United State");
        Tap("United States");
    }
    // The request has to be under way before the sign-out, or there would be no late answer to
    // test.
    REQUIRE(WaitUntil([&] { return Server.Count(held) == 1; }));
    SignOut();
    SignIn("amina.yusuf");
    auto const country = SignedInUser()->Country;
    Server.Release(held);
    Settle();
    CHECK(SignedInUser()->Email == Server.Email("amina.yusuf"));
    CHECK(SignedInUser()->Country == country);
}

TEST_CASE_FIXTURE(SettingsTest, "A sign-out or deletion that comes late ends nobody else's session")
{
    std::string held;
    SUBCASE("sign-out")
    {
        OpenPage("landingpage");
        Tap("Yards");
        // Scrolls until the row shows. The comma makes Settle() part of the loop, so that the page
        // is at rest before the next look.
        while (!Shows("Log out"))
            Drag({300, 400}, {300, 1000}, /*frames=*/30), Settle();
        // The change to yards is still unsent, so logging out saves it first, and the held save
        // delays the end of the session.
        Server.Hold(held = Save);
        Tap("Log out");
    }
    SUBCASE("deletion")
    {
        OpenPage("account");
        Server.Hold(held = "DELETE user/*");
        Tap("Delete my account");
        TapNode("DeleteButton");
        Tap("Confirm");
    }
    REQUIRE(WaitUntil([&] { return Server.Count(held) == 1; }));
    SignOut();
    SignIn("amina.yusuf");
    Server.Release(held);
    Settle();
    CHECK(IsSignedIn());
}

TEST_CASE_FIXTURE(SettingsTest, "Notifications are switched one by one, and sent at once like a consent")
{
    OpenPage("notifications");
    int const birdie = SignedInUser()->NotificationSettings.Birdie;
    // The app doesn't know of this change, so its own save must not send the whole set; otherwise
    // RoundEnd would be back at its old value in the end.
    Server.Send("nora.lindqvist", "PATCH 2/user/me", R"({"NotificationSettings":{"RoundEnd":0}})"); // On another phone.
    Tap("A birdie");
    CHECK(SignedInUser()->NotificationSettings.Birdie == 1 - birdie);
    Settle();
    CHECK(WasSent(R"("Birdie":)" + std::to_string(1 - birdie)));
    auto const scrollTo = [&](std::string_view text) {
        while (!Shows(text))
            Drag({300, 400}, {300, 1000}, /*frames=*/30), Settle();
        Drag({300, 400}, {300, 700}, /*frames=*/30);
    };
    scrollTo("I'll look myself");
    Tap("I'll look myself");
    Tap("I'll look myself"); // One is always chosen.
    CHECK(SignedInUser()->NotificationSettings.ConversationMessageReceived == 0);

    int const saves = Server.Count(Save);
    scrollTo("Offers from partners");
    Tap("Offers from partners");
    Settle();
    CHECK(Server.Count(Save) == saves + 1);
    CHECK(WasSent(R"("ReceivePartnerOffers":true)"));
    RefreshUser();
    CHECK(SignedInUser()->NotificationSettings.Birdie == 1 - birdie);
    CHECK(SignedInUser()->NotificationSettings.RoundEnd == 0);
}

TEST_CASE_FIXTURE(SettingsTest, "A notification that is switched without a network asks for nothing, and is sent later")
{
    OpenPage("notifications");
    Server.Disconnect(Save);
    Tap("A birdie");
    Settle();
    // No message: the change waits quietly, and nobody is kept on the page.
    CHECK_FALSE(Shows("OK"));
    Leave();
    CHECK(OpenRoute() == "/landingpage");
    Server.Restore();
    RefreshUser();
    CHECK(WasSent("Birdie"));
}

TEST_CASE_FIXTURE(SettingsTest, "The link to Google is removed after a question, and made again")
{
    auto const isLinked = [] { return Handicaps::ProviderAPI::GetLinkedProvider("google").has_value(); };
    OpenPage("account");
    Tap("Google");
    Tap("Cancel");
    Settle();
    CHECK(isLinked());
    Tap("Google");
    Tap("Disconnect");
    CHECK(Sees("Connect"));
    CHECK_FALSE(isLinked());

    Tap("Google");
    Tap("icon:close");
    Settle();
    CHECK_FALSE(Shows("OK"));
    Tap("Google");
    Tap(Server.Email("nora.lindqvist"));
    Settle();
    CHECK(isLinked());
}

TEST_CASE_FIXTURE(SettingsTest, "The link to Apple is removed, and made again only when the server agrees")
{
    auto const isLinked = [] { return Handicaps::ProviderAPI::GetLinkedProvider("apple").has_value(); };
    auto const link = [&] {
        Tap("Apple");
        Tap(Server.Email("nora.lindqvist"));
        Settle();
    };
    OpenPage("account");
    Tap("Apple");
    Tap("Disconnect");
    CHECK(Sees("Connect"));
    CHECK_FALSE(isLinked());

    Server.Fail("PUT linkedaccount/*");
    link();
    Tap("OK");
    CHECK_FALSE(isLinked());
    Server.Restore();
    link();
    CHECK(isLinked());
    CHECK_FALSE(Shows("Connect"));
}

TEST_CASE_FIXTURE(SettingsTest, "A switch on any screen saves its setting at once, and goes back when that is refused")
{
    // Puts the switch on the canvas outside any settings page, where no leaving can trigger the
    // save.
    Stage::Templates::Instantiate("UI/Developers/SpecimenAccount", Canvas());
    Settle();
    auto const isOn = [&] { return FindNode("StatsSwitch")->GetComponent<Stage::Toggle>()->IsOn(); };
    REQUIRE(isOn());
    TapNode("StatsSwitch");
    Settle();
    CHECK(WasSent(R"("CollectStats":false)"));

    Server.Fail(Save, {.Status = 400});
    // Off from the first tap, so this one turns it on, and the refusal takes it back to off.
    TapNode("StatsSwitch");
    Tap("OK");
    Settle();
    CHECK_FALSE(isOn());
    CHECK_FALSE(SignedInUser()->CollectStats);
}

TEST_CASE_FIXTURE(SettingsTest, "Blocked accounts are listed and unblocked, and a failure isn't an empty list")
{
    // The list needs two answers, the blocks and the golfers in them, and either failure must lead
    // to the retry.
    SUBCASE("of the list") { Server.Fail("GET blocks"); }
    SUBCASE("of the golfers") { Server.Fail("GET users"); }
    Open("/blockedaccounts");
    CHECK(Sees("Try again"));
    CHECK_FALSE(Shows("Nobody is blocked"));

    Server.Restore();
    Tap("Try again");
    CHECK(Sees("Walter Pennick"));
    Tap("Unblock");
    Settle();
    Open("/blockedaccounts");
    CHECK(Sees("Nobody is blocked"));
}

TEST_CASE_FIXTURE(SettingsTest, "A message to the support that doesn't get through stays for another try")
{
    Open("/quenlow");
    Type("Subject", "Par 6");
    CHECK_FALSE(FindNode("Submit")->GetComponent<Stage::Button>()->IsInteractable());
    Type("Your message", "Our 7th is one.");
    SUBCASE("refused") { Server.Fail("POST requests.json"); }
    SUBCASE("no connection") { Server.Disconnect("POST requests.json"); }
    Tap("Send");
    Tap("OK");
    CHECK(Sees("Our 7th is one."));

    Server.Restore();
    Tap("Send");
    CHECK(WaitUntil([&] { return OpenRoute() == "/landingpage"; }));
    // Name and e-mail are filled in from the signed-in user; the golfer types only the subject and
    // the message.
    CHECK(Server.Last("POST requests.json").Body
        == R"({"request":{"requester":{"name":"Nora Lindqvist","email":"nora.lindqvist@lark.example"},"subject":"Par 6",)"
           R"("comment":{"body":"Our 7th is one."},"custom_fields":[{"id":360003217499,"value":"corvel_app_feedback"}]}})");
}
