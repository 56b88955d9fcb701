/*
 * Takes QR codes the whole way: made by the app, shown on its sheet, held before a simulated
 * camera as a picture file, read again and followed. What a code leads to is seen in the open
 * route or in the links handed to the device. The camera is watched as well, since it must stop
 * whenever the scanner is out of sight.
 */
#include "App/PictureCamera.h"
#include "Core/IOUtils.h"
#include "Core/TemporaryFolder.h"
#include "Device/Links.h"
#include "Device/Permissions.h"
#include "Device/ShareSheet.h"
#include "Lark/AppTest.h"
#include "Lark/Media/Screens/Qr/UserQRCodeOverlay.h"
#include "Lark/Media/Services/Qr/Decoder.h"
#include "Lark/Media/Services/Qr/Encoder.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Drawing/Png.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::Media;

namespace {

struct QrTest : Testing::AppTest {
    QrTest() { Me = SignIn(); }

    void HoldBeforeCamera(std::string const& text)
    {
        auto const path = Folder.Path + "/code.png";
        // The same file is overwritten at each call, so the code shown last is the one that the
        // camera sees.
        IOUtils::FileWrite(path, Stage::Png::Encode(*Qr::Encoder::EncodeToTexture(text, 320, 320, /*margin=*/4)));
        REQUIRE(Camera.Show(path));
    }

    int64_t Me = 0;
    Testing::TemporaryFolder const Folder;
    App::PictureCamera& Camera = Phone<App::PictureCamera>();
};

}

TEST_CASE_FIXTURE(QrTest, "The own code leads to the profile, and can be asked for again after a failure")
{
    // The first request fails for want of a connection. After the message is closed, the overlay
    // must offer another attempt instead of staying empty.
    Server.Disconnect();
    UserQRCodeOverlay::Show();
    Tap("OK");
    Server.Restore();
    Tap("Try again");
    REQUIRE(WaitUntil([&] { return FindNode("Sheet/Code") != nullptr; }));
    // Decodes the picture that is really on the sheet, so a code that is drawn wrongly would be
    // noticed.
    auto const code = Qr::Decoder::Decode(*FindNode("Sheet/Code")->GetComponent<Stage::RawImage>()->GetTexture());
    REQUIRE(code);

    Tap("Share my profile");
    Settle();
    // The shared address and the code may differ from "ref=" on. Without that part find returns
    // npos, and substr then compares the whole code.
    CHECK(Phone<Device::SimulatedShareSheet>().Shown.at(0).Url.starts_with(code->substr(0, code->find("ref="))));

    HoldBeforeCamera(*code);
    Tap("Scan");
    CHECK(WaitUntil([&] { return OpenRoute() == "/profile/" + std::to_string(Me); }));
    CHECK(!Camera.IsOpen());
}

TEST_CASE_FIXTURE(QrTest, "A scanned code opens only what a link from outside may open")
{
    auto const home = OpenRoute();
    // A file on the device, a route inside the app and a mere text must lead nowhere, though the
    // overlay closes for them too. The web address goes to the device's browser and leaves the
    // route alone.
    for (auto const text : {"file:///etc/passwd", "/notifications", "-x", "https://club.example/menu"}) {
        HoldBeforeCamera(text);
        UserQRCodeOverlay::Show();
        Tap("Scan");
        REQUIRE(Gone("My code"));
    }
    CHECK(OpenRoute() == home);
    CHECK(Phone<Device::SimulatedLinks>().Opened == std::vector<std::string>{"https://club.example/menu"});
}

TEST_CASE_FIXTURE(QrTest, "The camera runs only while the scanner is seen, and only with the golfer's consent")
{
    UserQRCodeOverlay::Show();
    Tap("Scan");
    REQUIRE(WaitUntil([&] { return FindNode("Scanner/Preview") != nullptr; }));
    // Losing the focus must close the camera at once, and regaining it must open it again. Going
    // to the other tab and going back both close it as well.
    SetFocus(false);
    CHECK(!Camera.IsOpen());
    SetFocus(true);
    CHECK(Camera.IsOpen());
    Tap("My code");
    CHECK(!Camera.IsOpen());
    Tap("Scan");
    REQUIRE(WaitUntil([&] { return Camera.IsOpen(); }));
    PressBack();
    CHECK(!Camera.IsOpen());

    Device::StandIn<Device::SimulatedPermission> permissions;
    // Denied after the scans above have worked, so the refusal is what keeps the camera closed
    // here.
    permissions->Denied = {Device::Permission::Camera};
    UserQRCodeOverlay::Show();
    Tap("Scan");
    CHECK(Sees("Not now"));
    CHECK(!Camera.IsOpen());
}

TEST_CASE("Only a profile's code that ends in uid and digits names a user")
{
    // The first number doesn't fit into 32 bits, so the id has to be read as 64 bits wide. Zero
    // stands for no user: an equals sign before the digits or another word before the question
    // mark is enough for that.
    std::pair<char const*, int64_t> const cases[] = {
        {"profile?uid5000000000", 5000000000}, {"profile?uid=7", 0}, {"profile/7", 0}, {"game?uid7", 0}, {"", 0}};
    for (auto const& [code, id] : cases)
        CHECK(UserQRCodeOverlay::GetTargetId(code) == id);
}

TEST_CASE_FIXTURE(Testing::AppTest, "Codes are read from a text that was encoded, and from a picture")
{
    // The labels are filled some time after the tap, so the text is waited for.
    auto const reads = [&](char const* node, char const* text) {
        return WaitUntil([&] { return FindNode(node)->GetComponent<Stage::Label>()->Text() == text; });
    };
    Open("/template/UI/Developers/SpecimenQr");
    TapNode("ToEncode");
    Type("Fore!");
    PressReturn();
    Tap("Read the code");
    CHECK(reads("CodeText", "Fore!"));
    Tap("Read the picture");
    // This text comes from the picture and not from what was typed, so the two readings can't be
    // mixed up.
    CHECK(reads("PictureText", "Lark"));
}
