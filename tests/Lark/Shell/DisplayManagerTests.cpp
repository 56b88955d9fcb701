/*
 * Sets up a simulated phone and checks what the display classes make of its screen, insets,
 * keyboard, orientation and memory. Most tests change a value on Area or System and then ask
 * DisplayManager or the performance classes at once, without waiting. Services are static, so the
 * test that initializes them disposes of them again. The last test needs no canvas and follows the
 * number on the application's icon.
 */
#include <doctest/doctest.h>

#include "Core/Log.h"
#include "Device/Notifications.h"
#include "Device/SystemInfo.h"
#include "Lark/Api/SessionFixture.h"
#include "Lark/Base/Services.h"
#include "Lark/Shell/AppBadgeService.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Display/OrientationChecker.h"
#include "Lark/Shell/ShellTest.h"

namespace Lark::Shell {

namespace {

// This name hides the namespace Lark::Device from here on, which is why the namespace is written
// out in full.
struct Device {
    Lark::Device::StandIn<Lark::Device::SimulatedScreenArea> Area;
    Lark::Device::StandIn<Lark::Device::SimulatedSystemInfo> System;
};

// Device is the first base, so the simulated phone is in place before ShellTest is constructed.
class DisplayTest : public Device, public ShellTest {
public:
    DisplayTest() : ShellTest(RouteSet()) {}
};

}

TEST_CASE_FIXTURE(DisplayTest, "Tall screens, and what is free of them")
{
    // What counts is the long side over the short one, whichever way the phone is held: 1944 /
    // 1080 = 1.8 isn't tall yet, 2.0 is, and 2760 / 1080 = 2.56 is extra tall while 2.22 isn't.
    struct {
        Stage::ScreenSize Screen;
        bool IsTall;
        bool IsExtraTall;
    } const cases[] = {{{1080, 1920}, false, false}, {{1080, 1944}, false, false}, {{1080, 2160}, true, false},
        {{2400, 1080}, true, false}, {{1080, 2760}, true, true}};
    for (auto const& [screen, isTall, isExtraTall] : cases) {
        CAPTURE(screen.Height);
        TheScene.SetScreen(screen);
        CHECK(DisplayManager::IsTallDevice() == isTall);
        CHECK(DisplayManager::IsExtraTallDevice() == isExtraTall);
    }
    // Twice as many pixels as units.
    TheScene.SetScreen({2160, 4320});
    Area->SetSafeInsets({.Top = 100, .Right = 20, .Bottom = 60});
    // The insets are given in pixels and come back in units, so each is halved.
    auto const offset = DisplayManager::GetSafeAreaOffset();
    CHECK(offset.Top == 50);
    CHECK(offset.Right == 10);
    CHECK(offset.Bottom == 30);
    CHECK(offset.Left == 0);
}

TEST_CASE_FIXTURE(DisplayTest, "A page that waits below the screen is covered by no more than the inset")
{
    TheScene.SetScreen({1080, 1920});
    Area->SetSafeInsets({.Bottom = 60});
    auto const page = Stage::Node::Create("Page", AppCanvas::Instance()->GetNode());
    page->SetSize({1080, 1920});
    // The centre lies half a page under the lower edge, so the page reaches from -1920 to 0. The
    // distance to the top of the inset would be 1980, and the cover is still limited to 60.
    page->SetWorldPosition({540, -960});
    CHECK(DisplayManager::GetCoverOf(*page).Bottom == 60);
}

TEST_CASE_FIXTURE(DisplayTest, "A phone that doesn't know its bars yet keeps the lower edge free")
{
    System->Platform = "Android";
    TheScene.SetScreen({1080, 2000});
    // No insets have been reported yet, so 90 are kept free at the bottom. Reported ones replace
    // that: 2000 - 72 - 126 = 1802.
    CHECK(DisplayManager::GetSafeArea() == Stage::Rect{0, 90, 1080, 1910});
    Area->SetSafeInsets({.Top = 72, .Bottom = 126});
    CHECK(DisplayManager::GetSafeArea() == Stage::Rect{0, 126, 1080, 1802});
    Area->SetSafeInsets({}); // A film over the whole screen, say.
    CHECK(DisplayManager::GetSafeArea() == Stage::Rect{0, 0, 1080, 2000});
}

TEST_CASE_FIXTURE(DisplayTest, "The keyboard and the way the phone is held are told once each")
{
    int keyboards = 0;
    auto const listening = DisplayManager::OnKeyboardChanged.Add([&] { ++keyboards; });
    Area->SetKeyboardHeight(480);
    Area->SetSafeInsets({.Top = 72});
    // The change of the insets mustn't count as one of the keyboard. The ratio is 480 / 1920.
    CHECK(keyboards == 1);
    CHECK(DisplayManager::GetKeyboardHeightRatio() == 0.25f);

    std::string log;
    // Keeps the last word of each message together with the space before it, which gives the text
    // that is compared at the end.
    auto const sink = Log::SetSink([&](LogLevel, std::string_view text) { log.append(text.substr(text.rfind(' '))); });
    auto const scene = Stage::Templates::Instantiate("Scenes/OrientationCheckerTest", Root);
    // The scene has logged Portrait when it was made. An unknown orientation, the same one again
    // and a turn while the scene is inactive add nothing.
    Area->Turn(Orientation::LandscapeLeft);
    Area->Turn(Orientation::Unknown);
    Area->Turn(Orientation::LandscapeLeft);
    scene->SetActive(false);
    Area->Turn(Orientation::Portrait);
    // The sink writes to a local string, so the former one is put back before that string goes.
    Log::SetSink(sink);
    CHECK(log == " Portrait LandscapeLeft");
}

TEST_CASE_FIXTURE(DisplayTest, "Phones with little memory are known, and who wants more frames")
{
    System->Memory = 1023;
    CHECK(Performance.IsLowMemoryDevice());
    System->Memory = 1024;
    CHECK_FALSE(Performance.IsLowMemoryDevice());

    auto const early = Stage::Node::Create("Early", Root);
    // Adding it must work without services. It isn't counted later either: the manager has no
    // limiters once the other node is inactive, though this one still is active.
    early->AddComponent<DynamicFpsDisabler>(); // Before there are services.
    Services::Initialize();
    auto const manager = std::make_shared<PerformanceManager>();
    Services::Instance()->Register(manager);
    auto const moving = Stage::Node::Create("Moving", Root);
    moving->AddComponent<DynamicFpsDisabler>();
    CHECK(manager->HasLimiters());
    moving->SetActive(false);
    CHECK_FALSE(manager->HasLimiters());
    Services::Dispose();
}

TEST_CASE("The application's icon counts what is new until the user signs out")
{
    Testing::SessionFixture app([](auto&, auto const&) {});
    app.SignIn();
    Lark::Device::StandIn<Lark::Device::SimulatedNotifications> notifications;
    AppBadgeService badge;
    int messages = 2;
    badge.AddCount([] { return 3; });
    badge.AddCount([&] { return messages; });
    // Adding a count updates the icon at once, 3 + 2, while a changed number shows only after
    // Refresh.
    CHECK(notifications->Badge == 5);
    messages = 0;
    badge.Refresh();
    CHECK(notifications->Badge == 3);
    app.Session->Clear();
    // One count still returns 3, so the 0 comes from the end of the session and not from adding
    // up.
    CHECK(notifications->Badge == 0);
}

}
