/*
 * Plays through the sign-in, the registration and the choice of a profile picture as a golfer
 * would, by tapping and typing on the screen of the whole application. The fixtures build on each
 * other: SignInTest stands on the welcome page, RegistrationTest opens the form from there,
 * PictureTest fills it and goes on to the picture page. DoorTest adds linked accounts and the ways
 * in that one test compares. A test can make the server fail, hold or drop requests, then checks
 * the texts on the screen, the progress kept by Host and the requests the server has counted.
 */
#include "Backend/Database.h"
#include "Core/TaskUtils.h"
#include "Device/Gallery.h"
#include "Lark/Account/Screens/Registration/RegisterHCPEntryView.h"
#include "Lark/Account/Screens/Registration/RegisterSelectCountryView.h"
#include "Lark/Account/Screens/Registration/RegisterSelectHomeClubView.h"
#include "Lark/Account/Screens/Registration/RegisterSetProfilePictureView.h"
#include "Lark/Account/Screens/Registration/RegisterView.h"
#include "Lark/Account/Screens/SignIn/ForgotPasswordView.h"
#include "Lark/Account/Screens/SignIn/LoginScreenController.h"
#include "Lark/Account/Screens/SignIn/MainView.h"
#include "Lark/Api/Session.h"
#include "Lark/Media/Screens/UserPhotoSelector.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/Languages.h"
#include "Stage/Drawing/Png.h"
#include "Lark/AppTest.h"
#include "Device/Camera.h"
#include "Device/Permissions.h"
#include "Lark/Courses/Services/CountryAPI.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"
#include "Stage/ScreenReader.h"

using namespace Lark;
using namespace Lark::Account;
using Testing::AppTest;

namespace {

struct SignInTest : AppTest {
    void PressKey(Stage::Key key)
    {
        GetScene().GetInput().PressKey({.Key = key});
        Step(2);
    }
    void SignInWithGoogle(std::string_view golfer)
    {
        Tap("Google");
        Tap(Server.Email(golfer));
    }

    // Leaves the form complete but not sent. The switch is flipped, not set, so a second tap on it
    // takes the consent back.
    void FillForm(std::string const& email = "maja@lark.example")
    {
        Type("First name", "Maja");
        Type("Last name", "Holm");
        Type("E-mail", email);
        Type("Password", "secret");
        Type("Password again", "secret");
        TapNode("TermsSwitch");
    }

    MainViewController* Host = dynamic_cast<MainViewController*>(Shell::RouteViewController::CurrentView());
};

struct RegistrationTest : SignInTest {
    RegistrationTest()
    {
        Tap("Create account");
        Wait(0.5f);
    }
    void ChooseCountry(std::string_view name)
    {
        // Five bytes shorten the list, but not always to a single row: "Austr" fits Australia and
        // Austria alike, so the tap below needs the full name.
        Type("Search countries", std::string(name.substr(0, 5)));
        Settle();
        Tap(name);
        Settle();
    }
};

struct DoorTest : SignInTest {
    DoorTest()
    {
        for (char const* provider : {"google", "apple"}) // Lars has linked both.
            Server.Db().Execute("INSERT INTO Identities VALUES (?, 'lars', '', 'Lars', 'Hultgren', ?, ?)", provider,
                Server.Email("lars.hultgren"), Server.UserId("lars.hultgren"));
    }

    void GoTo(std::string const& page)
    {
        Tap(page);
        Settle();
    }
    void SignInWith(std::string const& provider, std::string const& email)
    {
        Tap(provider);
        Tap(email);
    }
    void Register(std::string const& email)
    {
        GoTo("Create account");
        FillForm(email);
        Tap("Continue");
    }
    void AskForPassword(std::string const& email)
    {
        GoTo("Log in with e-mail");
        GoTo("Forgot password?");
        Type("E-mail", email);
        Tap("Send link");
    }
};

// At the page that asks for a picture, with one in the gallery.
struct PictureTest : RegistrationTest {
    PictureTest()
    {
        FillForm();
        Tap("Continue");
        REQUIRE(Sees("Where do you live?"));
        ChooseCountry("Sweden");
        Stage::Texture const picture(40, 30, std::vector<uint32_t>(40 * 30, 0xff0000ff), true);
        Device::Gallery::Get().Save("", "me.png", Stage::Png::Encode(picture));
        // Jumps over pages such as home club and handicap, which the picture tests don't need.
        Host->SwitchView<RegisterSetProfilePictureView>();
        Wait(0.5f);
    }
    void Choose(std::string_view source)
    {
        Tap(Host->RegistrationProgress.Picture ? "Change picture" : "Add picture");
        Wait(0.5f);
        Tap(source);
        Wait(0.5f);
    }

    Device::StandIn<Device::SimulatedCamera> Camera;
};

}

// ---- All ways in

TEST_CASE("Every door knows each kind of account, and leads on or says how to get in")
{
    struct Door {
        char const* Name;
        // A plain function pointer, so the lambdas below can't capture anything and get the phone
        // handed in.
        void (*GoIn)(DoorTest& phone, std::string const& email);
        // For somebody new, with a password, with a password and the link, with the link alone, and not active any more.
        std::vector<std::string> Outcomes;
    };
    // The order is that of Outcomes: golfers[1], henrik.sandell, has a password and no link, so
    // the Google door must answer with Outcomes[1], the hint to link it in the settings.
    std::vector<std::string> const golfers{
        "robin.astley", "henrik.sandell", "nora.lindqvist", "greta.hollmann", "lars.hultgren"};
    std::string const country = "Where do you live?", home = "Play golf", inactive = "This account isn't active",
                      taken = "has an account already", sent = "Check your mail";
    // The form refuses the address of each existing account, the inactive one too, and the
    // forgotten password mails to all of them. Google and Apple tell these accounts apart.
    Door const doors[] = {
        {"form", [](DoorTest& phone, std::string const& email) { phone.Register(email); },
            {country, taken, taken, taken, taken}},
        {"Google", [](DoorTest& phone, std::string const& email) { phone.SignInWith("Google", email); },
            {country, "link Google in the settings", home, "Choose a password", inactive}},
        {"Apple", [](DoorTest& phone, std::string const& email) { phone.SignInWith("Apple", email); },
            {country, "link Apple in the settings", home, home, inactive}},
        {"Apple at the login",
            [](DoorTest& phone, std::string const& email) {
                phone.GoTo("Log in with e-mail");
                phone.SignInWith("Continue with Apple", email);
            },
            {country, "link Apple in the settings", home, home, inactive}},
        {"Apple on the form",
            [](DoorTest& phone, std::string const& email) {
                phone.GoTo("Create account");
                phone.SignInWith("Sign up with Apple", email);
            },
            {country, "link Apple in the settings", home, home, inactive}},
        {"forgotten password", [](DoorTest& phone, std::string const& email) { phone.AskForPassword(email); },
            {"No account found", sent, sent, sent, sent}},
        {"link of another account",
            [](DoorTest& phone, std::string const& email) {
                // Frees this account from the link that an earlier run has made. Otherwise the run
                // for henrik.sandell would start with the Google account of robin.astley still
                // linked, and "Disconnect" would prove nothing.
                phone.Server.Db().Execute(
                    "UPDATE Identities SET UserId = NULL WHERE UserId = ?", phone.Server.UserId("felix.odenthal"));
                phone.SignIn("felix.odenthal");
                phone.Open("/usersettings/account");
                phone.SignInWith("Google", email);
            },
            {"Disconnect", "Disconnect", "This Google account is linked to another Lark account",
                "This Google account is linked to another Lark account",
                "This Google account is linked to another Lark account"}},
    };
    // One fixture serves all 35 runs, seven doors with five golfers each, so what one run writes
    // to the database is still there for the next.
    DoorTest phone;
    for (auto const& door : doors) {
        for (size_t i = 0; i < golfers.size(); ++i) {
            CAPTURE(door.Name);
            CAPTURE(golfers[i]);
            door.GoIn(phone, phone.Server.Email(golfers[i]));
            CHECK(phone.Sees(door.Outcomes[i]));
            if (phone.IsSignedIn())
                phone.SignOut();
            phone.Restart();
        }
    }
}

// ---- Welcome page

TEST_CASE_FIXTURE(SignInTest, "A golfer whom Google knows and Lark doesn't goes on with the registration")
{
    SignInWithGoogle("robin.astley");
    REQUIRE(Sees("Where do you live?"));
    CHECK(Host->GetSubView<RegisterView>()->RegistrationData.SessionProvider.Name == "google");

    Host->RegistrationProgress.SelectedCountry = Services::Need<Courses::CountryAPI>().CountryById(204);
    Host->OnClick_Register();
    REQUIRE(WaitUntil([&] { return OpenRoute() == "/landingpage"; }));
    CHECK(Sees("Robin"));
    CHECK(Sees("Find your friends here"));
    CHECK_FALSE(Shows("Choose a password"));
    Restart(); // Lark may end while the tour is open.
    Settle();
    CHECK_FALSE(Shows("Choose a password"));
    Open("/usersettings/account");
    Tap("Google");
    CHECK(Sees("Choose a password")); // Else there would be no way in.
    // The account is made without a password, and no empty field for one is sent either.
    CHECK(Server.Last("POST register/google").Body.find("password") == std::string::npos);
}

TEST_CASE_FIXTURE(SignInTest, "Without a connection a sign-in with Google says so")
{
    Server.Disconnect("POST login/google");
    SignInWithGoogle("nora.lindqvist");
    REQUIRE(Sees("No connection"));
    CHECK(Host->GetSubView<MainView>()->IsOpen());
}

TEST_CASE_FIXTURE(SignInTest, "The phone's back key goes through the pages")
{
    Tap("Log in with e-mail");
    Tap("Forgot password?");
    Wait(0.5f);
    PressBack();
    CHECK(Host->GetSubView<LoginScreenController>()->IsOpen());
    PressBack(); // Not to the page for forgotten passwords.
    CHECK(Host->GetSubView<MainView>()->IsOpen());
}

// ---- Login

TEST_CASE_FIXTURE(SignInTest, "A refused login tells why and keeps what was typed")
{
    // Each subcase runs the whole test again on a new fixture and changes only what it needs.
    // Otherwise address and password stay the right ones, so the refusal has a single cause.
    auto email = Server.Email("nora.lindqvist");
    auto password = Server.Password();
    std::string shown;
    SUBCASE("wrong password") { password = "secret", shown = "Wrong e-mail or password"; }
    SUBCASE("inactive") { email = Server.Email("lars.hultgren"), shown = "This account isn't active"; }
    SUBCASE("anything else")
    {
        Server.Fail("POST login", {.Status = 400, .Code = 400, .SubCode = 3}), shown = "Logging in didn't work";
    }
    SUBCASE("no connection") { Server.Disconnect(), shown = "No connection"; }
    SUBCASE("a server's fault") { Server.Fail(), shown = "Our server has a problem"; }
    SUBCASE("too many attempts")
    {
        // Ten refused logins go straight through the session instead of the form. The eleventh is
        // typed with the right password and must still be turned away, so it is the number of
        // attempts that counts.
        for (int attempt = 0; attempt < 10; ++attempt)
            REQUIRE(Await(Services::Need<Api::ISession>().Login(email, "secret")).HasError());
        shown = "Please wait a minute";
    }
    Tap("Log in with e-mail");
    Type("E-mail", email);
    PressReturn();
    // No field is named here: the return key has moved on from the address to the password.
    Type(password);
    PressReturn();
    CHECK(Sees(shown));
    CHECK(Shows(email));
}

TEST_CASE_FIXTURE(SignInTest, "Who has no password yet is led to the page that mails a link for one")
{
    Tap("Log in with e-mail");
    // This name has no @, and the login has to take it nonetheless, or the hint below would not
    // come.
    Type("E-mail", "fb_user_20488");
    PressReturn();
    Type("secret");
    PressReturn();
    REQUIRE(Sees("You have no password yet"));
    Tap("Choose a password");
    CHECK(Host->GetSubView<ForgotPasswordView>()->IsOpen());
}

TEST_CASE_FIXTURE(
    SignInTest, "The page for a forgotten password takes over the typed address, and leaves room for a new one")
{
    Tap("Log in with e-mail");
    Type("E-mail", Server.Email("nora.lindqvist"));
    PressReturn();
    Type("secret");
    Tap("Forgot password?");
    Settle();
    // Nothing is typed on this page, so the request can only go out if the address came along from
    // the login.
    TapNode("SendButton");
    REQUIRE(Sees("Check your mail"));
    CHECK(Server.Count("POST resetpassword") == 1);
    Tap("OK");
    // Typing adds to what a field holds. The login works only if "secret" has been cleared from
    // the password and the address has been kept.
    Type("Password", Server.Password());
    PressReturn();
    CHECK(Sees("Play golf"));
}

// ---- Registration

TEST_CASE_FIXTURE(RegistrationTest, "The form says what is missing once a field is left")
{
    // Typing one letter and deleting it leaves the field empty but touched. "maja@" lacks its
    // domain, and "secre" has 5 characters where 6 are needed.
    Type("First name", "M");
    PressKey(Stage::Key::Backspace);
    Type("E-mail", "maja@");
    Type("Password", "secre");
    PressReturn();
    Wait(0.3f);
    CHECK(Shows("Enter your first name"));
    CHECK(Shows("Enter a full e-mail address"));
    CHECK(Shows("At least 6 characters"));
}

TEST_CASE_FIXTURE(SignInTest, "The keyboard of a phone covers no field that is being edited")
{
    constexpr float Keyboard = 0.42f;
    GetScene().GetInput().SimulatedKeyboardHeight = Keyboard;
    std::string page;
    int fields = 0;
    SUBCASE("registration") { Host->SwitchView<RegisterView>(), page = "RegisterForm", fields = 5; }
    SUBCASE("login") { Host->SwitchView<LoginScreenController>(), page = "EmailLogin", fields = 2; }
    SUBCASE("forgotten password") { Host->SwitchView<ForgotPasswordView>(), page = "ForgotPassword", fields = 1; }
    Wait(0.5f);
    Tap(fields == 5 ? "First name" : "E-mail");
    for (int i = 0; i < fields; ++i) {
        Wait(0.5f);
        auto const field = GetScene().GetInput().Selected();
        REQUIRE(field);
        CAPTURE(field->Path());
        // Heights grow upwards on a page 1920 high. The keyboard takes 0.42 * 1920 = 806.4, so the
        // field's lower edge must be above that, and its upper edge must be below 1920 - 540 =
        // 1380.
        CHECK(field->WorldRect().Bottom() > Keyboard * 1920);
        CHECK(field->WorldRect().Top() < 1920 - 540);
        PressKey(Stage::Key::Tab);
    }
    auto const form = Host->GetNode()->FindDeep(page)->FindDeep("Form");
    PressReturn();
    Wait(0.5f);
    // With the editing over, the form must be back at the lower edge, not left where the keyboard
    // had pushed it.
    CHECK(form->WorldRect().Bottom() == 0);
}

TEST_CASE_FIXTURE(RegistrationTest, "The form goes on with equal passwords, accepted terms and a new address only")
{
    FillForm();
    Type("Password again", "x");
    PressReturn();
    Wait(0.3f);
    CHECK(Shows("The passwords are different"));
    // The x has made "secretx" of the repeated password. An empty text only selects the field; End
    // and Backspace then take the x away, so the passwords are equal again.
    Type("Password again", "");
    PressKey(Stage::Key::End);
    PressKey(Stage::Key::Backspace);
    // FillForm has turned the switch on, so this tap turns it off.
    TapNode("TermsSwitch");
    Host->GetSubView<RegisterView>()->OnClick_Register();
    CHECK(Shows("to join"));
    // The address is looked up on the server only after the form itself is in order.
    CHECK(Server.Count("validateemail") == 0);
}

TEST_CASE_FIXTURE(RegistrationTest, "Who has an account already is led to the login")
{
    FillForm("nora.lindqvist@lark.example");
    Tap("Continue");
    REQUIRE(Sees("nora.lindqvist@lark.example has an account already"));
    Tap("Log in");
    CHECK(WaitUntil([&] { return Host->GetSubView<LoginScreenController>()->IsOpen(); }));
    Wait(0.5f);
    CHECK(Shows("nora.lindqvist@lark.example"));
}

TEST_CASE_FIXTURE(RegistrationTest, "A state is asked for where there are any, and forgotten with its country")
{
    FillForm();
    Tap("Continue");
    REQUIRE(Sees("Where do you live?"));
    Wait(0.5f);
    // Australia has states, so the choice of one comes before the home club; Austria below has
    // none and leads there directly.
    ChooseCountry("Australia");
    Tap("New South Wales");
    REQUIRE(Sees("What is your home club?"));
    CHECK(Host->RegistrationProgress.SelectedState->StateId == 2);

    // Back leads through the states to the countries.
    Wait(0.5f);
    PressBack();
    Wait(0.5f);
    CHECK(Shows("Queensland"));
    PressBack();
    REQUIRE(Sees("Where do you live?"));
    Wait(0.5f);
    ChooseCountry("Austria");
    CHECK(Sees("What is your home club?"));
    CHECK(!Host->RegistrationProgress.SelectedState);

    TapNode("CountryButton");
    Tap("Got it");
    Wait(0.5f);
    CHECK(Shows("Clubs in which country?"));
    // This list was opened from the home club page, so Back closes only the list and doesn't
    // return to the country page of the registration.
    PressBack();
    Wait(0.5f);
    CHECK_FALSE(Shows("Clubs in which country?"));
    CHECK(Host->GetSubView<RegisterSelectHomeClubView>()->IsOpen());
}

TEST_CASE_FIXTURE(RegistrationTest, "Countries are sorted and found by their names in the golfer's language")
{
    // XX has no German name and keeps the one given here; AT and DE appear as Österreich and
    // Deutschland.
    Services::Need<Courses::CountryAPI>().SetCountryList({
        {.CountryCode = "AT", .CountryId = 14, .CountryName = "Austria"},
        {.CountryCode = "DE", .CountryId = 81, .CountryName = "Germany"},
        {.CountryCode = "XX", .CountryId = 900, .CountryName = "Atlantis"},
    });
    REQUIRE(Texts::Languages::SetCurrent("de"));
    Host->SwitchView<RegisterSelectCountryView>();
    Wait(0.5f);
    // Gives the height of the first match; a larger value is higher on the page. REQUIRE stops the
    // test before front() could be called on an empty result.
    auto const height = [&](std::string_view name) {
        auto const found = Stage::ScreenReader::FindText(GetScene(), name);
        REQUIRE_MESSAGE(!found.empty(), name, " doesn't show");
        return found.front().Area.Center().Y;
    };
    CHECK(height("Atlantis") > height("Deutschland"));
    CHECK(height("Deutschland") > height("Österreich"));
    // A small ö has to find the capital one, so the search must ignore case beyond ASCII.
    Type("Länder suchen", "öst");
    Wait(0.5f);
    CHECK_FALSE(Shows("Deutschland"));
    Tap("Österreich");
    Wait(0.5f);
    CHECK(Host->RegistrationProgress.SelectedCountry->CountryName == "Austria");
}

TEST_CASE_FIXTURE(RegistrationTest, "Of two searches for clubs the later one counts")
{
    Host->RegistrationProgress.SelectedCountry = Services::Need<Courses::CountryAPI>().CountryById(204);
    // Catches the request that the page sends on opening. Restore lets later ones through, while
    // this one stays held until Release.
    Server.Hold("GET clubs");
    Host->SwitchView<RegisterSelectHomeClubView>();
    Settle();
    Server.Restore();
    Host->GetSubView<RegisterSelectHomeClubView>()->FilterList("björ");
    Host->GetSubView<RegisterSelectHomeClubView>()->FilterList("björk");
    REQUIRE(Sees("Björkbacka"));
    // Now the first answer arrives, after that to the later search. If it were taken, the full
    // list with Almdala would replace the one for "björk".
    Server.Release();
    Settle();
    CHECK(Shows("Björkbacka"));
    CHECK_FALSE(Shows("Almdala"));
    CHECK(Server.Count("GET clubs") == 2); // None for "björ".
}

TEST_CASE_FIXTURE(RegistrationTest, "The search for a club begins without its cross")
{
    Host->RegistrationProgress.SelectedCountry = Services::Need<Courses::CountryAPI>().CountryById(204);
    Host->SwitchView<RegisterSelectHomeClubView>();
    Settle();
    TapNode("Search");
    Type("björ");
    REQUIRE(FindNode("Clear"));
    // Leaving the page and coming back must empty the search, or the cross would still be there
    // from the last visit.
    Host->SwitchView<RegisterSelectCountryView>();
    Settle();
    Host->SwitchView<RegisterSelectHomeClubView>();
    Settle();
    CHECK(!FindNode("Clear"));
}

TEST_CASE_FIXTURE(RegistrationTest, "Who has no handicap yet and empties the field begins with the highest one")
{
    Host->SwitchView<RegisterHCPEntryView>();
    // Done on an empty field counts as 54.0, so the page goes on with a number instead of
    // stopping.
    TapNode("ClearKey");
    Tap("Done");
    CHECK(Sees("When were you born?"));
    CHECK(Host->GetSubView<RegisterHCPEntryView>()->GetHcpInput() == "54.0");
}

TEST_CASE_FIXTURE(PictureTest, "A registration that finds no network stays on its page")
{
    Server.Disconnect("POST register");
    Host->OnClick_Register();
    REQUIRE(Sees("No connection"));
    Settle();
    CHECK(Host->GetSubView<RegisterSetProfilePictureView>()->IsOpen());
}

TEST_CASE_FIXTURE(PictureTest, "Who registers again after a lost answer gets the account that the first try has made")
{
    // The request reaches the server, but its answer is kept back until the application gives up.
    // The second try then meets an address that has an account, and must still end at the landing
    // page.
    Server.Hold("POST register");
    Host->OnClick_Register();
    REQUIRE(Sees("took too long to answer"));
    Server.Restore();
    Host->OnClick_Register();
    CHECK(WaitUntil([&] { return OpenRoute() == "/landingpage"; }));
}

TEST_CASE_FIXTURE(PictureTest, "A registration that fails can be sent again, and only then the picture")
{
    Choose("Choose from your photos");
    TapNode("First");
    REQUIRE(Sees("Use picture"));
    Tap("Use picture");
    REQUIRE(Sees("Hey, it's you!"));

    Server.Fail("POST register", {.Status = 400, .Code = 400, .SubCode = 1});
    Host->OnClick_Register();
    REQUIRE(Sees("SubCode: 1"));
    // The picture is sent only after the registration has succeeded, so a refusal uploads nothing.
    // It stays in RegistrationProgress for the next try.
    CHECK(Server.Count("PUT asset/Avatar") == 0);
    CHECK(Host->RegistrationProgress.Picture);

    Server.Restore();
    Host->OnClick_Register();
    REQUIRE(WaitUntil([&] { return OpenRoute() == "/landingpage"; }));
    // The confirmation ends the upload, so once it has been counted, the PUT checked below has
    // been received.
    CHECK(WaitUntil([&] { return Server.Count("POST asset/Avatar/confirmupload") == 1; }));
    // A JPEG file begins with these two bytes: the picture was a PNG in the gallery and is
    // converted for the upload.
    CHECK(Server.Last("PUT upload/*/*/*").Body.starts_with("\xff\xd8"));
    CHECK(!Host->RegistrationProgress.Picture);
    // Sweden was chosen without a state, which is sent as 0.
    CHECK(Server.Last("POST register").Body.find("stateId=0") != std::string::npos);
}

TEST_CASE_FIXTURE(PictureTest, "The way back returns however the choice of a picture is given up")
{
    auto const isBack = [&] { return Shows("Add a picture") && Shows("icon:arrow_back"); };
    Tap("Add picture");
    Wait(0.5f);
    PressBack();
    Wait(0.5f);
    CHECK(isBack());

    Choose("Choose from your photos");
    CHECK(!Shows("icon:arrow_back"));
    PressBack();
    CHECK(isBack());

    Choose("Choose from your photos");
    TapNode("First");
    REQUIRE(Sees("Use picture"));
    Tap("icon:close");
    CHECK(isBack());

    Choose("Take a photo");
    CHECK(Camera->Side == Device::CameraSide::Front);
    Tap("icon:close");
    CHECK(isBack());
    CHECK(!Camera->IsOpen());

    // Made only here, because the step before needs a camera that is allowed.
    Device::StandIn<Device::SimulatedPermission> permissions;
    permissions->Denied = {Device::Permission::Camera};
    Choose("Take a photo");
    CHECK(Shows("Lark can't use the camera"));
    PressBack();
    CHECK(isBack());
}

TEST_CASE_FIXTURE(AppTest, "The next golfer hears nothing of a profile picture that was on its way at the sign-out")
{
    SignIn();
    Server.Hold("POST asset/Avatar/confirmupload");
    TaskUtils::Forget(Media::UserPhotoSelector::UploadAsset(
        Api::AssetType::Avatar, std::make_shared<Stage::Texture>(2, 2, std::vector<uint32_t>(4), true)));
    // The request must have reached the server before the sign-out, or the test would pass without
    // an upload on its way.
    REQUIRE(WaitUntil([&] { return Server.Count("POST asset/Avatar/confirmupload") == 1; }));
    SignOut();
    SignIn("amina.yusuf");
    auto const picture = Shell::SignedInUser()->AvatarUrl;
    // The old upload now ends in the session of amina.yusuf. It may neither open a message nor put
    // its picture into this profile.
    Server.Release("POST asset/Avatar/confirmupload");
    Settle();
    CHECK(!Shows("OK"));
    CHECK(!Shows("You are signed out"));
    CHECK(Shell::SignedInUser()->AvatarUrl == picture);
}

TEST_CASE_FIXTURE(AppTest, "A golfer changes the profile picture and takes it away again")
{
    SignIn();
    std::vector<bool> shown;
    auto const selector = Canvas()->AddComponent<Media::UserPhotoSelector>();
    // Notes true for a new picture and false for a removed one, so the list also shows how often
    // the listener was called.
    selector->OnImageUpdated.Add(selector, [&](auto const& picture, auto) { shown.push_back(picture != nullptr); });
    auto const choose = [&](std::string_view row) {
        selector->OnClick_OpenSelector(true);
        Wait(0.5f);
        Tap(row);
        Wait(0.5f);
    };
    choose("Take a photo");
    TapNode("Shutter");
    REQUIRE(Sees("Use picture"));
    Tap("Use picture");
    CHECK(WaitUntil([&] { return shown == std::vector{true}; }));
    CHECK(Server.Count("POST asset/Avatar/confirmupload") == 1);

    Server.Fail("DELETE asset/Avatar");
    choose("Remove picture");
    // Closes the message about the failure; the removal that works below needs no such tap. The
    // list must stay as it was, since the picture is still there.
    Tap("OK");
    CHECK(shown == std::vector{true});
    Server.Restore();
    Settle();

    choose("Remove picture");
    CHECK(WaitUntil([&] { return shown == std::vector{true, false}; }));
}
