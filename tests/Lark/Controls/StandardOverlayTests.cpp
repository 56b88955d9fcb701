/*
 * Opens overlays above an app with two routes and checks when they cover, change or leave the view
 * below. Three kinds appear: a colour that hides a change of route, an explanation of a refused
 * permission, and a sheet that templates alone open and close. Simulated links record what would
 * be opened on the device, so the tests can count it.
 */
#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Lark/Controls/Overlays/DevicePermissionMissingOverlay.h"
#include "Lark/Controls/Overlays/OverlayElements.h"
#include "Lark/Controls/Overlays/RoutingOverlay.h"

#include <doctest/doctest.h>

#include "Device/Links.h"
#include "Lark/Shell/DeviceManager.h"
#include "Lark/Shell/ShellTest.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Templates/Template.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

struct StandardOverlayTest : Shell::ShellTest {
    StandardOverlayTest()
        : ShellTest({.DefaultRoute = "/home",
              .Routes = {
                  {.Path = "/home", .Template = "Test/HomePage"}, {.Path = "/next", .Template = "Test/NextPage"}}})
    {
        DefineView("Test/HomePage");
        DefineView("Test/NextPage");
        Shell::Router::Next("/home");
    }
};

}

TEST_CASE_FIXTURE(StandardOverlayTest, "The view changes while a colour covers it")
{
    RoutingOverlay::Open("/next");
    auto const overlay = Canvas->GetNode()->GetComponentInChildren<RoutingOverlay>();
    // The old view must stay until the colour is opaque: still /home after 0.1 seconds, /next
    // under full cover after 0.2, and the overlay inactive by 0.6.
    Wait(0.1f);
    CHECK(OpenRoute() == "/home");
    Wait(0.1f);
    CHECK(OpenRoute() == "/next");
    CHECK(overlay->GetComponent<Box>()->Color().A == 1);
    Wait(0.4f);
    CHECK_FALSE(overlay->GetNode()->IsSelfActive());
    // An empty route leads from /next back to /home.
    RoutingOverlay::Open("");
    Wait(0.3f);
    CHECK(OpenRoute() == "/home");
}

TEST_CASE_FIXTURE(StandardOverlayTest, "A refused permission is explained, with the way to the device's settings")
{
    Device::StandIn<Device::SimulatedLinks> links;
    Services::Initialize().Register(std::make_shared<Shell::DeviceManager>());
    DevicePermissionMissingOverlay::Open(Device::Permission::Location);
    Wait(0.3f);
    CHECK(Shows("Lark doesn't know where you are"));
    CHECK(Shows("icon:location_on"));
    Tap("Not now");
    CHECK_FALSE(Shows("Lark doesn't know where you are"));
    CHECK(links->Opened.empty());

    DevicePermissionMissingOverlay::Open(Device::Permission::Camera);
    Wait(0.3f);
    Tap("Open settings");
    CHECK_FALSE(Shows("Lark can't use the camera"));
    CHECK(links->SettingsOpened == 1);
    Services::Dispose();
}

TEST_CASE_FIXTURE(StandardOverlayTest, "A device without settings offers no way to them")
{
    Device::StandIn<Device::SimulatedLinks> links;
    // Set before the overlay opens, so that it can leave the button out.
    links->IsWithoutSettings = true;
    DevicePermissionMissingOverlay::Open(Device::Permission::Microphone);
    Wait(0.3f);
    CHECK(Shows("Not now"));
    CHECK_FALSE(Shows("Open settings"));
}

TEST_CASE_FIXTURE(StandardOverlayTest, "Templates open and close overlays without code")
{
    Templates::Define("Test/Sheet",
        R"(<Node Name="Sheet"><Box/><SlideAnimationComponent IsOpen="true"/><CloseOverlayElement _slideAnimationComponent="."/></Node>)");
    Templates::Define("Test/Opener", R"(<Node><Box/><OpenTemplateToCurrentView _resourcePath="Test/Sheet"/></Node>)");
    Templates::Instantiate("Test/Opener", Canvas->GetNode());
    Tap({500, 500});
    auto const sheet = Canvas->GetNode()->GetComponentInChildren<CloseOverlayElement>();
    REQUIRE(sheet);
    // The open sheet lies over the opener and takes this tap. It stays active while it slides
    // away, and is deactivated after that.
    Tap({500, 500});
    CHECK(sheet->GetNode()->IsSelfActive());
    Wait(0.5f);
    CHECK_FALSE(sheet->GetNode()->IsSelfActive());
    // With the sheet gone the tap reaches the opener again, which shows the same sheet instead of
    // leaving it inactive beside a new one.
    Tap({500, 500});
    CHECK(sheet->GetNode()->IsSelfActive());
    // A change of route takes the sheet away at once, without a slide.
    Shell::Router::Next("/next");
    CHECK_FALSE(sheet->GetNode()->IsSelfActive());
}

}
