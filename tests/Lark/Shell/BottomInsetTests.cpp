/*
 * Checks on the whole application that buttons and messages keep clear of the inset and the
 * keyboard at the bottom of the screen. Each test signs in, sets the inset or the height of the
 * keyboard, opens a page or an overlay, lets it settle and reads the world rectangles of its
 * nodes. The keyboard's height is a share of the screen, so 0.4 of 2796 is 1118.4, and it comes up
 * when a field is selected.
 */
#include "Core/MainLoop.h"
#include "Core/TaskUtils.h"
#include "Device/ScreenArea.h"
#include "Lark/AppTest.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Display/DisplayManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Stage/Input/Input.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Scene.h"
#include "Stage/ScreenReader.h"

using namespace Lark;

TEST_CASE_FIXTURE(Testing::AppTest, "The last button of an overlay stays above the inset at the bottom")
{
    SignIn();
    GetScene().SetScreen({1290, 2796});
    for (auto const path : {"UI/Elements/ChallengePromotionOverlay", "UI/Elements/TallisGameStateNotification",
             "UI/Overlays/AchievementsEarnedOverlay", "UI/Overlays/StarsFollowUsersFeaturePromo",
             "UI/Overlays/RvBFeatureOverlay", "UI/Statistics/Filter/Overlay", "UI/Statistics/Goals/SetGoal",
             "UI/Views/AddBirthdayView", "UI/Views/DeleteAccountView"}) {
        CAPTURE(std::string(path));
        auto const overlay = Shell::AppCanvas::Instance()->OpenResourceToView(path);
        // The overlay stays open through all three insets, so it has to follow a change, and the 0
        // at the end makes it come down again.
        for (float const inset : {102.f, 160.f, 0.f}) {
            Phone<Device::SimulatedScreenArea>().SetSafeInsets({.Top = 177, .Bottom = inset});
            Wait(0.5f);
            // This starts at the height of the screen, so an overlay in which no button is found
            // fails the upper limit below.
            float lowest = 2796;
            for (auto const& [node, area] : Stage::ScreenReader::FindTappable(GetScene())) {
                if (node->IsChildOf(overlay) && area.Height < 300) // Not the dimmer.
                    lowest = std::min(lowest, area.Bottom());
            }
            // The button has to be near the inset as well as above it: with 160, its lower edge
            // must lie between 159 and 260.
            CHECK(lowest >= inset - 1);
            CHECK(lowest <= inset + 100);
        }
        Stage::PoolingSystem::Release(overlay);
    }
}

TEST_CASE_FIXTURE(
    Testing::AppTest, "The button of a form stands above the inset at the bottom, and then above the keyboard")
{
    SignIn();
    GetScene().SetScreen({1290, 2796});
    Phone<Device::SimulatedScreenArea>().SetSafeInsets({.Top = 177, .Bottom = 102});
    auto& input = GetScene().GetInput();
    input.SimulatedKeyboardHeight = 0.4f;
    Open("/joingame"); // With its field selected.
    Settle();
    auto const keyboard = 0.4f * 2796;
    CHECK(FindNode("Join")->WorldRect().Bottom() >= keyboard);
    CHECK(FindNode("Join")->WorldRect().Bottom() < keyboard + 100);
    // The form must end above the button, so the two don't overlap in the little room over the
    // keyboard.
    CHECK(FindNode("Form")->WorldRect().Bottom() > FindNode("Join")->WorldRect().Top());

    input.Select(nullptr);
    Settle();
    CHECK(FindNode("Join")->WorldRect().Bottom() >= 102);
    CHECK(FindNode("Join")->WorldRect().Bottom() < 200);

    // The inset changes while another page is open.
    auto const button = FindNode("Join");
    // With a height of 0 the keyboard can't lift the button when the page comes back, so only the
    // inset can bring it to 300. The node is kept from before, while its page is still open.
    input.SimulatedKeyboardHeight = 0;
    Open("/mainmenu");
    Settle();
    Phone<Device::SimulatedScreenArea>().SetSafeInsets({.Top = 177, .Bottom = 300});
    Settle();
    // Posting makes the return run inside the one Step that follows. There is no Settle, so the
    // button must be in place right away.
    MainLoop::Post([] { Shell::Router::Previous(); });
    Step();
    CHECK(button->WorldRect().Bottom() >= 300);
}

TEST_CASE_FIXTURE(Testing::AppTest, "The keyboard doesn't cover a popup that opens while somebody types")
{
    SignIn();
    GetScene().GetInput().SimulatedKeyboardHeight = 0.4f;
    for (bool const isMessage : {true, false}) {
        Open("/joingame"); // With its field selected.
        Settle();
        // Without a keyboard at this point the check for 0 after the popup would prove nothing.
        REQUIRE(Shell::DisplayManager::KeyboardHeight() > 0);
        if (isMessage)
            TaskUtils::Forget(Shell::PopupManager::Ok("Nothing found", "It may have been deleted."));
        else
            TaskUtils::Forget(Shell::PopupManager::Show({.HeadlineText = "Leave?", .Buttons = {{"yes", "OK"}}}));
        Settle();
        CHECK(Shell::DisplayManager::KeyboardHeight() == 0);
        // This closes the popup before the next round opens the page again; both kinds have a
        // button with this text.
        Tap("OK");
    }
}

TEST_CASE_FIXTURE(Testing::AppTest, "What an unsuccessful search says stands above the keyboard")
{
    SignIn();
    auto& input = GetScene().GetInput();
    input.SimulatedKeyboardHeight = 0.4f;
    Open("/findusers");
    Settle();
    input.Select(FindNode("Search"));
    input.Type("zzzz");
    Settle();
    // The screen keeps its height of 1920 here, so the message must stand at 768 or higher, and
    // below that once the field is left.
    auto const keyboard = 0.4f * 1920;
    CHECK(FindNode("Empty")->WorldRect().Bottom() >= keyboard);

    input.Select(nullptr);
    Settle();
    CHECK(FindNode("Empty")->WorldRect().Bottom() < keyboard);
}
