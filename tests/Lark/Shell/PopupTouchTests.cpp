/*
 * Checks where popups, sheets and bars lie in front of each other, and that a double tap isn't
 * taken for two answers. The fixture puts a small page of its own in place of the profile view and
 * opens it by its route. Places come from what the screen reader finds, so taps and sizes refer to
 * the screen and not to the node tree. Front and back are compared by sibling index under the
 * canvas, where a later sibling is in front.
 */
#include <doctest/doctest.h>

#include "Lark/Controls/Overlays/BottomSheet.h"
#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/ShellTest.h"
#include "Stage/Controls/Control.h"

using namespace Lark;
using namespace Lark::Shell;
using namespace Lark::Stage;

namespace {

// A page with a white status bar, a bottom bar and a sheet of its own.
struct PopupTouchTest : ShellTest {
    PopupTouchTest()
    {
        Templates::Define(Page, R"(<Node>
            <Box Style="page"/>
            <ViewBase><StatusBar Color="white"/><Properties BottomBarType="Social"/></ViewBase>
            <Use Template="Controls/PrimaryButton" Name="Next" Text="Next"/>
            <Use Template="Controls/BottomSheet" Name="Filter" Title="Filter" Active="false"/>
        </Node>)");
        Router::Next("/profile/7");
        Step(2);
    }
    // The template is defined for the whole process, so it is taken back before other tests open
    // the profile.
    ~PopupTouchTest() { Templates::ForgetDefined(Page); }

    Node* Find(std::string_view name) { return RouteViewController::CurrentView()->GetNode()->FindDeep(name); }
    Vec2 PlaceOf(std::string_view text)
    {
        auto const found = ScreenReader::FindText(TheScene, text);
        // With two matches the tap could land on the wrong one, so the text has to be unique.
        REQUIRE(found.size() == 1);
        return found.front().Area.Center();
    }
    // Nothing of the page and its bars lies in front of the dimmer, or beside it.
    void CheckDimmed()
    {
        // Lets the overlay finish opening, or its layout follow a new size, before anything is
        // measured.
        Wait(0.5f);
        auto const dimmers = ScreenReader::FindNodes(TheScene, "Dimmer");
        // A second dimmer would darken the page twice, and none would leave it bright.
        REQUIRE(dimmers.size() == 1);
        CHECK(dimmers[0].Area.Width == doctest::Approx(TheScene.Screen().Width));
        CHECK(dimmers[0].Area.Height == doctest::Approx(TheScene.Screen().Height));
        for (auto const& child : Canvas->GetNode()->Children()) {
            // Finds the child of the canvas that holds the dimmer. For a sheet of the page that is
            // the page's own view, so the whole view has to move in front of the bars.
            if (!dimmers[0].Node->IsChildOf(child.get()))
                continue;
            for (auto const bar : {"StatusBar", "SafeArea", "MainBottomBar"})
                CHECK(Canvas->GetNode()->Find(bar)->SiblingIndex() < child->SiblingIndex());
        }
    }

    static constexpr char Page[] = "UI/Profile/Profile";
};

}

TEST_CASE_FIXTURE(PopupTouchTest, "A dimmer covers the whole screen and its bars, also after a resize")
{
    SUBCASE("message") { PopupManager::Error("Oops"); }
    SUBCASE("question") { PopupManager::Confirm("Leave?", ""); }
    SUBCASE("preset") { PopupManager::Show({.HeadlineText = "Hello", .Buttons = {{.Id = "Ok"}}}); }
    SUBCASE("menu") { Controls::BottomMenuOverlay::Open("Photo", true, {}); }
    SUBCASE("overlay below the status bar") { Canvas->OpenResourceToView("UI/Overlays/FBUpdatePasswordOverlay"); }
    SUBCASE("sheet of the page") { Find("Filter")->GetComponent<Controls::BottomSheet>()->Open(); }
    CheckDimmed();
    // A tall screen and then a wide one: the dimmer must follow both, and the new layout must not
    // reorder the bars.
    for (ScreenSize const size : {ScreenSize{1080, 2340}, ScreenSize{1600, 1200}}) {
        TheScene.SetScreen(size);
        CheckDimmed();
    }
}

TEST_CASE_FIXTURE(PopupTouchTest, "A popup stays in front of the bars of a page that opens below it")
{
    PopupManager::Error("Oops");
    // Opening a page sets up its bars anew, which must not lift them above the popup.
    REQUIRE(Router::Next("/profile/8"));
    CheckDimmed();
}

TEST_CASE_FIXTURE(PopupTouchTest, "The bars are in front of a page again once its sheet has closed")
{
    auto const sheet = Find("Filter")->GetComponent<Controls::BottomSheet>();
    sheet->Open();
    Wait(0.5f);
    sheet->Close();
    Wait(0.5f);
    // While the sheet was open its page lay in front of the bars; closing it must put the page
    // back behind them.
    CHECK(RouteViewController::CurrentView()->GetNode()->SiblingIndex()
        < Canvas->GetNode()->Find("StatusBar")->SiblingIndex());
}

TEST_CASE_FIXTURE(PopupTouchTest, "A resize doesn't bring the bars in front of an overlay without a dimmer")
{
    auto const overlay = Node::Create("Overlay");
    Canvas->InjectRectToView(overlay, true);
    TheScene.SetScreen({1080, 2340});
    // The last child is the one in front. There is no dimmer here to recognise the overlay by.
    CHECK(overlay->SiblingIndex() == Canvas->GetNode()->ChildCount() - 1);
}

TEST_CASE_FIXTURE(PopupTouchTest, "A double tap doesn't answer a second question that reuses the first one's popup")
{
    std::function<Task<>()> ask;
    auto second = Task<>::Completed();
    SUBCASE("question")
    {
        ask = []() -> Task<> { (void)co_await PopupManager::Confirm("Sure?", "", "Yes"); };
    }
    SUBCASE("preset")
    {
        ask = []() -> Task<> {
            UIPopupPreset const popup{.HeadlineText = "Sure?", .Buttons = {{.Id = "Yes", .Label = "Yes"}}};
            (void)co_await PopupManager::Show(popup);
        };
    }
    // The second question is asked the moment the first is answered, so its "Yes" appears under
    // the finger that has just tapped.
    ask().OnEnd([&] { second = ask(); });
    Wait(0.5f);
    auto const place = PlaceOf("Yes");
    Tap(place);
    // The second half of the double tap hits the new question and must not count. The separate tap
    // after it must, or the button would stay dead.
    TapAgain(place, 0.28f);
    CHECK_FALSE(second.IsCompleted());
    Tap(place);
    CHECK(second.IsCompleted());
}

TEST_CASE_FIXTURE(
    PopupTouchTest, "A double tap doesn't act twice on a view that its first half opens for another route")
{
    int clicks = 0;
    // Every click opens another profile number, and that page has the same button in the same
    // place. A second tap let through would make clicks 2.
    Find("Next")->GetComponent<Button>()->OnClick.Add(
        Root, [&] { Router::Next("/profile/" + std::to_string(++clicks)); });
    Tap("Next");
    TapAgain(PlaceOf("Next"));
    CHECK(clicks == 1);
}
