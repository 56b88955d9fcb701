#include <doctest/doctest.h>

#include "Device/Preferences.h"
#include "Lark/Account/LoginScreenController.h"
#include "Lark/Account/MainView.h"
#include "Lark/Account/ProfilePictures.h"
#include "Lark/Account/RegisterHCPEntryView.h"
#include "Lark/Account/RegisterSelectCountryView.h"
#include "Lark/Account/RegisterSelectHomeClubView.h"
#include "Lark/Account/RegisterSetProfilePictureView.h"
#include "Lark/Account/RegisterView.h"
#include "Lark/Account/SignInTest.h"
#include "Lark/Shell/EscapeButtonHandler.h"
#include "Lark/Shell/Languages.h"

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

struct SomePictures : IProfilePictures {
    Stage::TexturePtr Next;
    int Uploads = 0;

    Task<Stage::TexturePtr> Choose(Source) override { co_return Next; }
    Task<ErrorPtr> Upload(Stage::TexturePtr) override
    {
        ++Uploads;
        co_return nullptr;
    }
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

TEST_CASE_FIXTURE(RegistrationTest, "The keyboard of a phone covers no field that is being edited")
{
    constexpr float Keyboard = 0.42f;
    TheScene.GetInput().SimulatedKeyboardHeight = Keyboard;
    Tap("First name");
    for (int i = 0; i < 5; ++i) {
        Wait(0.5f);
        auto const field = TheScene.GetInput().Selected();
        REQUIRE(field);
        CAPTURE(field->Path());
        CHECK(field->WorldRect().Bottom() > Keyboard * 1920);
        CHECK(field->WorldRect().Top() < 1920 - 540);
        PressKey(Stage::Key::Tab);
    }
    auto const form = Host->GetNode()->FindDeep("RegisterForm")->FindDeep("Form");
    PressKey(Stage::Key::Return);
    Wait(0.5f);
    CHECK(form->WorldRect().Bottom() == 0);
}

TEST_CASE_FIXTURE(RegistrationTest, "The form goes on with equal passwords, accepted terms and a new address only")
{
    FillForm();
    Type("Password again", "x");
    Tap("Continue");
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
}

TEST_CASE_FIXTURE(RegistrationTest, "Countries are sorted and found by their names in the golfer's language")
{
    Services::Get<Courses::CountryAPI>()->SetCountryList({
        {.CountryCode = "AT", .CountryId = 14, .CountryName = "Austria"},
        {.CountryCode = "DE", .CountryId = 81, .CountryName = "Germany"},
        {.CountryCode = "XX", .CountryId = 900, .CountryName = "Atlantis"},
    });
    REQUIRE(Shell::Languages::SetCurrent("de"));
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
    Shell::Languages::Reset();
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

TEST_CASE_FIXTURE(RegistrationTest, "A registration that fails can be sent again, and only then the picture")
{
    auto const pictures = std::make_shared<SomePictures>();
    pictures->Next = Stage::Texture::CreateTarget(4, 4);
    Services::Instance()->Register<IProfilePictures, SomePictures>(pictures);
    FillForm();
    On("validateemail", {});
    Tap("Continue");
    REQUIRE(WaitFor("Where do you live?"));
    Host->RegistrationProgress.Picture = pictures->Next;
    Host->SwitchView<RegisterSetProfilePictureView>();

    On("register", Refusal(400, 1));
    Host->OnClick_Register();
    REQUIRE(WaitFor("SubCode: 1"));
    CHECK(pictures->Uploads == 0);
    CHECK(Host->RegistrationProgress.Picture);

    On("register", {200, SignedIn});
    Host->OnClick_Register();
    REQUIRE(WaitUntil([&] { return OpenRoute() == "/landingpage"; }));
    CHECK(pictures->Uploads == 1);
    CHECK(!Host->RegistrationProgress.Picture);
    auto const sent = Sent("register");
    CHECK(sent.find("password=secret") != std::string::npos);
    CHECK(sent.find("stateId=0") != std::string::npos);
}

TEST_CASE_FIXTURE(RegistrationTest, "The way back returns when no picture was chosen after all")
{
    Services::Instance()->Register<IProfilePictures, SomePictures>(std::make_shared<SomePictures>());
    Host->SwitchView<RegisterSetProfilePictureView>();
    Wait(0.5f);
    Tap("Add picture");
    Wait(0.5f);
    Shell::EscapeButtonHandler::HandleBack();
    Wait(0.5f);
    CHECK(Host->GetSubView<RegisterSetProfilePictureView>()->IsOpen());
    Tap("Add picture");
    Wait(0.5f);
    Tap("Take a photo");
    Wait(0.5f);
    CHECK(Shows("Add a picture"));
    CHECK(Shows("icon:arrow_back"));
}
