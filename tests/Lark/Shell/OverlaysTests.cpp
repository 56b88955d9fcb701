/*
 * Checks, in the whole application, which overlays go when the user moves on. Each test signs in,
 * piles up overlays, then opens a route or a link or signs out, and counts what is left. Settle
 * lets openings and closings finish before the count.
 */
#include "Lark/Shell/Navigation/Overlays.h"

#include "Lark/AppTest.h"
#include "Lark/Controls/Input/Pickers/PickerString.h"
#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/Prompts/UpdateOverlay.h"

using namespace Lark;
using namespace Lark::Shell;
using Testing::AppTest;

TEST_CASE_FIXTURE(AppTest, "Menus and pickers close with their view, and a question waits for its answer")
{
    SignIn();
    auto const answer = PopupManager::Confirm("Really?", "");
    Controls::BottomMenuOverlay::Open("A menu", /*showCloseButton=*/true, {});
    AppCanvas::Instance()->OpenResourceToView("UI/Elements/PickerString");
    Settle();
    REQUIRE(Overlays::FindOpen().size() == 3);
    // A plain route change closes the menu and the picker, so 3 becomes 1: the question.
    Open("/notifications");
    Settle();
    CHECK(Overlays::FindOpen().size() == 1);
    CHECK(Shows("Really?"));
}

TEST_CASE_FIXTURE(AppTest, "Nothing of the former screen hides where a link or a sign-out leads")
{
    SignIn();
    AppCanvas::Instance()->OpenResourceToView("UI/Views/DeleteAccountView");
    auto const answer = PopupManager::Confirm("Really?", "");
    auto const choice = PopupManager::Show("LeaveGameConfirmation");
    Settle();
    // The test body runs once for each subcase, so the link and the sign-out both meet the full
    // pile.
    SUBCASE("A link") { Open("corvelapp://notifications"); }
    SUBCASE("A sign-out") { SignOut(); }
    Settle();
    CHECK(Overlays::FindOpen().empty());
    // Whoever waits still gets an answer: "no" from the window, the cancel id from the preset.
    CHECK(!Await(answer));
    CHECK(Await(choice) == PopupManager::CancelId);
    CHECK(!PopupManager::IsOpen());
}

TEST_CASE_FIXTURE(AppTest, "Neither a link nor a sign-out gets past a forced update")
{
    SignIn();
    UpdateOverlay::Open(/*forced=*/true);
    Open("corvelapp://notifications");
    SignOut();
    CHECK(Overlays::FindOpen().size() == 1);
}
