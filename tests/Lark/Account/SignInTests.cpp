#include <doctest/doctest.h>

#include "Device/Gallery.h"
#include "Device/Preferences.h"
#include "Device/SystemInfo.h"
#include "Lark/Account/Screens/Registration/RegisterHCPEntryView.h"
#include "Lark/Account/Screens/Registration/RegisterSelectCountryView.h"
#include "Lark/Account/Screens/Registration/RegisterSelectHomeClubView.h"
#include "Lark/Account/Screens/Registration/RegisterSetProfilePictureView.h"
#include "Lark/Account/Screens/Registration/RegisterView.h"
#include "Lark/Account/Screens/SignIn/ForgotPasswordView.h"
#include "Lark/Account/Screens/SignIn/LoginScreenController.h"
#include "Lark/Account/Screens/SignIn/MainView.h"
#include "Lark/Account/SignInTest.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Media/Screens/MediaService.h"
#include "Lark/Media/Screens/UserPhotoSelector.h"
#include "Lark/Shell/DeviceManager.h"
#include "Lark/Shell/Navigation/EscapeButtonHandler.h"
#include "Lark/Texts/Languages.h"
#include "Stage/Drawing/Png.h"

using namespace Lark;
using namespace Lark::Account;

namespace {

constexpr char SignedIn[] = R"({"UserId":7,"AccessToken":"T1","UID":"x","Type":"user"})";

struct RegistrationTest : SignInTest {
    RegistrationTest()
    {
        Tap("Create account");
        Wait(0.5f);
    }
    void FillForm()
    {
        Type("First name", "Maja");
        Type("Last name", "Holm");
        Type("E-mail", "maja@lark.example");
        Type("Password", "secret");
        Type("Password again", "secret");
        Tap(Host->GetNode()->FindDeep("TermsSwitch"));
    }
    void ChooseCountry(std::string_view name)
    {
        Tap(name);
        Wait(0.6f);
    }
};

// At the page that asks for a picture, with one in the gallery.
struct PictureTest : RegistrationTest {
    PictureTest()
    {
        Info->DataFolder = Folder.Path;
        Services::Instance()->Register(std::make_shared<AppConfig>());
        Services::Instance()->Register(std::make_shared<Shell::DeviceManager>());
        Services::Instance()->Register(std::make_shared<Media::MediaService>());
        Stage::Texture const picture(40, 30, std::vector<uint32_t>(40 * 30, 0xff0000ff), true);
        Gallery->Save("", "me.png", Stage::Png::Encode(picture));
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

    Device::StandIn<Device::SimulatedSystemInfo> Info;
    Device::StandIn<Device::FolderGallery> Gallery{Folder.Path + "/gallery"};
    Device::StandIn<Device::SimulatedCamera> Camera;
};

}

// ---- Welcome page

TEST_CASE_FIXTURE(SignInTest, "A golfer whom Google knows and Lark doesn't goes on with the registration")
{
    On("login/google", SignInAnswers::Refusal(100, 1, 404));
    Tap("Google");
    REQUIRE(WaitFor("Where do you live?"));
    CHECK(Host->GetSubView<RegisterView>()->RegistrationData.SessionProvider.Name == "google");

    On("register/google", {200, SignedIn});
    Host->OnClick_Register();
    REQUIRE(WaitUntil([&] { return OpenRoute() == "/landingpage"; }));
    auto const sent = Sent("register/google");
    CHECK(sent.find("proof") != std::string::npos);
    CHECK(sent.find("password") == std::string::npos);
}

TEST_CASE_FIXTURE(SignInTest, "Without a connection a sign-in with Google says so")
{
    On("login/google", {0});
    Tap("Google");
    REQUIRE(WaitFor("No connection"));
    CHECK(Host->GetSubView<MainView>()->IsOpen());
}

TEST_CASE_FIXTURE(SignInTest, "The phone's back key goes through the pages")
{
    Tap("Log in with e-mail");
    Wait(0.5f);
    Tap("Forgot password?");
    Wait(0.5f);
    Shell::EscapeButtonHandler::HandleBack();
    CHECK(Host->GetSubView<LoginScreenController>()->IsOpen());
    Shell::EscapeButtonHandler::HandleBack(); // Not to the page for forgotten passwords.
    CHECK(Host->GetSubView<MainView>()->IsOpen());
}

// ---- Login

TEST_CASE_FIXTURE(SignInTest, "A refused login tells why and keeps what was typed")
{
    Tap("Log in with e-mail");
    Wait(0.5f);
    std::string shown;
    SUBCASE("wrong password") { On("login", Refusal(100, 1, 401)), shown = "Wrong e-mail or password"; }
    SUBCASE("inactive") { On("login", Refusal(100, 2, 401)), shown = "This account isn't active"; }
    SUBCASE("anything else") { On("login", Refusal(400, 3)), shown = "Logging in didn't work"; }
    SUBCASE("no connection") { On("login", {0}), shown = "No connection"; }
    Type("E-mail", "maja@lark.example");
    PressKey(Stage::Key::Return);
    TheScene.GetInput().Type("secret");
    PressKey(Stage::Key::Return);
    CHECK(WaitFor(shown));
    CHECK(Shows("maja@lark.example"));
    CHECK(Sent("login").find("maja%40lark.example") != std::string::npos);
}

TEST_CASE_FIXTURE(SignInTest, "Who has no password yet is led to the page that mails a link for one")
{
    Tap("Log in with e-mail");
    Wait(0.5f);
    On("login", Refusal(100, 1, 401));
    Type("E-mail", "fb_user_7");
    PressKey(Stage::Key::Return);
    TheScene.GetInput().Type("secret");
    PressKey(Stage::Key::Return);
    REQUIRE(WaitFor("You have no password yet"));
    Wait(0.5f);
    Tap("Choose a password");
    CHECK(Host->GetSubView<ForgotPasswordView>()->IsOpen());
}

// ---- Registration

TEST_CASE_FIXTURE(RegistrationTest, "The form says what is missing once a field is left")
{
    Type("First name", "M");
    PressKey(Stage::Key::Backspace);
    Type("E-mail", "maja@");
    Type("Password", "secre");
    PressKey(Stage::Key::Return);
    Wait(0.3f);
    CHECK(Shows("Enter your first name"));
    CHECK(Shows("Enter a full e-mail address"));
    CHECK(Shows("At least 6 characters"));
}

TEST_CASE_FIXTURE(SignInTest, "The keyboard of a phone covers no field that is being edited")
{
    constexpr float Keyboard = 0.42f;
    TheScene.GetInput().SimulatedKeyboardHeight = Keyboard;
    std::string page;
    int fields = 0;
    SUBCASE("registration") { Host->SwitchView<RegisterView>(), page = "RegisterForm", fields = 5; }
    SUBCASE("login") { Host->SwitchView<LoginScreenController>(), page = "EmailLogin", fields = 2; }
    SUBCASE("forgotten password") { Host->SwitchView<ForgotPasswordView>(), page = "ForgotPassword", fields = 1; }
    Wait(0.5f);
    Tap(fields == 5 ? "First name" : "E-mail");
    for (int i = 0; i < fields; ++i) {
        Wait(0.5f);
        auto const field = TheScene.GetInput().Selected();
        REQUIRE(field);
        CAPTURE(field->Path());
        CHECK(field->WorldRect().Bottom() > Keyboard * 1920);
        CHECK(field->WorldRect().Top() < 1920 - 540);
        PressKey(Stage::Key::Tab);
    }
    auto const form = Host->GetNode()->FindDeep(page)->FindDeep("Form");
    PressKey(Stage::Key::Return);
    Wait(0.5f);
    CHECK(form->WorldRect().Bottom() == 0);
}

TEST_CASE_FIXTURE(RegistrationTest, "The form goes on with equal passwords, accepted terms and a new address only")
{
    FillForm();
    Type("Password again", "x");
    PressKey(Stage::Key::Return);
    Wait(0.3f);
    CHECK(Shows("The passwords are different"));
    Type("Password again", "");
    PressKey(Stage::Key::End);
    PressKey(Stage::Key::Backspace);
    Tap(Host->GetNode()->FindDeep("TermsSwitch"));
    On("validateemail", Refusal(100, 10));
    Host->GetSubView<RegisterView>()->OnClick_Register();
    CHECK(Shows("to join"));
    CHECK(Sent("validateemail").empty());
}

TEST_CASE_FIXTURE(RegistrationTest, "Who has an account already is led to the login")
{
    FillForm();
    On("validateemail", Refusal(100, 10));
    Tap("Continue");
    REQUIRE(WaitFor("maja@lark.example has an account already"));
    Wait(0.3f);
    Tap("Log in");
    CHECK(WaitUntil([&] { return Host->GetSubView<LoginScreenController>()->IsOpen(); }));
    Wait(0.5f);
    CHECK(Shows("maja@lark.example"));
}

TEST_CASE_FIXTURE(RegistrationTest, "A state is asked for where there are any, and forgotten with its country")
{
    FillForm();
    On("validateemail", {});
    On("clubs", {200, "[]"});
    Tap("Continue");
    REQUIRE(WaitFor("Where do you live?"));
    Wait(0.5f);
    ChooseCountry("United States");
    Tap("Oregon");
    REQUIRE(WaitFor("What is your home club?"));
    CHECK(Host->RegistrationProgress.SelectedState->StateId == 5);

    // Back leads through the states to the countries.
    Wait(0.5f);
    Shell::EscapeButtonHandler::HandleBack();
    Wait(0.5f);
    CHECK(Shows("Alaska"));
    Shell::EscapeButtonHandler::HandleBack();
    REQUIRE(WaitFor("Where do you live?"));
    Wait(0.5f);
    ChooseCountry("Sweden");
    CHECK(WaitFor("What is your home club?"));
    CHECK(!Host->RegistrationProgress.SelectedState);

    Wait(0.5f);
    Tap(Host->GetNode()->FindDeep("CountryButton"));
    Tap("Got it");
    Wait(0.5f);
    CHECK(Shows("Clubs in which country?"));
    Shell::EscapeButtonHandler::HandleBack();
    Wait(0.5f);
    CHECK_FALSE(Shows("Clubs in which country?"));
    CHECK(Host->GetSubView<RegisterSelectHomeClubView>()->IsOpen());
}

TEST_CASE_FIXTURE(RegistrationTest, "Countries are sorted and found by their names in the golfer's language")
{
    Services::Get<Courses::CountryAPI>()->SetCountryList({
        {.CountryCode = "AT", .CountryId = 14, .CountryName = "Austria"},
        {.CountryCode = "DE", .CountryId = 81, .CountryName = "Germany"},
        {.CountryCode = "XX", .CountryId = 900, .CountryName = "Atlantis"},
    });
    REQUIRE(Texts::Languages::SetCurrent("de"));
    Host->SwitchView<RegisterSelectCountryView>();
    Wait(0.5f);
    auto const height = [&](std::string_view name) {
        auto const found = Stage::ScreenReader::FindText(TheScene, name);
        REQUIRE_MESSAGE(!found.empty(), name, " doesn't show");
        return found.front().Area.Center().Y;
    };
    CHECK(height("Atlantis") > height("Deutschland"));
    CHECK(height("Deutschland") > height("Österreich"));
    Type("Länder suchen", "öst");
    Wait(0.5f);
    CHECK_FALSE(Shows("Deutschland"));
    Tap("Österreich");
    Wait(0.5f);
    CHECK(Host->RegistrationProgress.SelectedCountry->CountryName == "Austria");
    Texts::Languages::Reset();
}

TEST_CASE_FIXTURE(RegistrationTest, "Of two searches for clubs the later one counts")
{
    Host->RegistrationProgress.SelectedCountry = Services::Get<Courses::CountryAPI>()->CountryById(204);
    On("clubs?countryId=204&limit=200", {200, R"([{"ClubId":"1","ClubName":"Late Links"}])", 300});
    On("clubs?name=tern", {200, R"([{"ClubId":"2","ClubName":"Ternholm"}])"});
    Host->SwitchView<RegisterSelectHomeClubView>();
    Host->GetSubView<RegisterSelectHomeClubView>()->FilterList("ter");
    Host->GetSubView<RegisterSelectHomeClubView>()->FilterList("tern");
    REQUIRE(WaitFor("Ternholm"));
    std::this_thread::sleep_for(std::chrono::milliseconds(400));
    Wait(0.5f);
    CHECK(Shows("Ternholm"));
    CHECK(!Shows("Late Links"));
    CHECK(Sent("clubs?name=ter&").empty());
}

TEST_CASE_FIXTURE(PictureTest, "A registration that fails can be sent again, and only then the picture")
{
    On("user/7/asset/Avatar", {200, R"({"Upload":{"Url":")" + Server.Url("/storage/me") + R"("}})"});
    On("storage/me", {});
    Choose("Choose from your photos");
    Tap(Canvas->GetNode()->FindDeep("First"));
    REQUIRE(WaitFor("Use picture"));
    Tap("Use picture");
    REQUIRE(WaitFor("Hey, it's you!"));

    On("register", Refusal(400, 1));
    Host->OnClick_Register();
    REQUIRE(WaitFor("SubCode: 1"));
    CHECK(Sent("storage/me").empty());
    CHECK(Host->RegistrationProgress.Picture);

    On("register", {200, SignedIn});
    Host->OnClick_Register();
    REQUIRE(WaitUntil([&] { return OpenRoute() == "/landingpage"; }));
    CHECK(WaitUntil([&] { return !Sent("user/7/asset/Avatar/confirmupload").empty(); }));
    CHECK(Sent("storage/me").starts_with("\xff\xd8"));
    CHECK(!Host->RegistrationProgress.Picture);
    CHECK(Sent("register").find("stateId=0") != std::string::npos);
}

TEST_CASE_FIXTURE(PictureTest, "The way back returns however the choice of a picture is given up")
{
    auto const isBack = [&] { return Shows("Add a picture") && Shows("icon:arrow_back"); };
    Tap("Add picture");
    Wait(0.5f);
    Shell::EscapeButtonHandler::HandleBack();
    Wait(0.5f);
    CHECK(isBack());

    Choose("Choose from your photos");
    CHECK(!Shows("icon:arrow_back"));
    Shell::EscapeButtonHandler::HandleBack();
    CHECK(isBack());

    Choose("Choose from your photos");
    Tap(Canvas->GetNode()->FindDeep("First"));
    REQUIRE(WaitFor("Use picture"));
    Tap("icon:close");
    CHECK(isBack());

    Choose("Take a photo");
    CHECK(Camera->Side == Device::CameraSide::Front);
    Tap("icon:close");
    CHECK(isBack());
    CHECK(!Camera->IsOpen());

    Device::StandIn<Device::SimulatedPermission> permissions;
    permissions->Denied = {Device::Permission::Camera};
    Choose("Take a photo");
    CHECK(Shows("Lark can't use the camera"));
    Shell::EscapeButtonHandler::HandleBack();
    CHECK(isBack());
}

TEST_CASE_FIXTURE(PictureTest, "A golfer changes the profile picture and takes it away again")
{
    On("login", {200, SignedIn});
    auto const signingIn = Session->Login("maja@lark.example", "secret");
    REQUIRE(WaitUntil([&] { return signingIn.IsCompleted(); }));
    On("user/7/asset/Avatar", {200, R"({"Upload":{"Url":")" + Server.Url("/storage/me") + R"("}})"});
    On("storage/me", {});

    std::vector<bool> shown;
    auto const selector = Canvas->GetNode()->AddComponent<Media::UserPhotoSelector>();
    selector->OnImageUpdated.Add(Canvas, [&](auto const& picture, auto) { shown.push_back(picture != nullptr); });
    auto const choose = [&](std::string_view row) {
        selector->OnClick_OpenSelector(true);
        Wait(0.5f);
        Tap(row);
        Wait(0.5f);
    };
    choose("Take a photo");
    Tap(Canvas->GetNode()->FindDeep("Shutter"));
    REQUIRE(WaitFor("Use picture"));
    Tap("Use picture");
    CHECK(WaitUntil([&] { return shown == std::vector{true}; }));
    CHECK(!Sent("storage/me").empty());

    choose("Remove picture");
    CHECK(WaitUntil([&] { return shown == std::vector{true, false}; }));
    CHECK(Server.Requests().back().Method == "DELETE");
}
