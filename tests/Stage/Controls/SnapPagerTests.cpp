/*
 * Checks a pager that snaps to its pages and lies inside a page that scrolls up and down. The
 * fixture writes the pager's events into one string, so a test compares their order as well as
 * their number. Input is given in screen units with Y counted upwards: the pager takes the upper
 * 1000 of 1920 units, so Y from 920 to 1920 hits it.
 */
#include "Stage/Controls/SnapPager.h"

#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Box.h"
#include "Stage/StageTest.h"

using namespace Lark;
using namespace Stage;

namespace {

struct PagerTest : StageTest {
    // Three pages in a pager that lies in a page which scrolls itself.
    explicit PagerTest(float pageWidth = 1080)
    {
        Outer->AddComponent<Box>();
        // 4000 units of content in a view of 1920 leave 2080 to scroll, more than the tests below
        // use.
        OuterView->Content = AddBox(Outer, "All", 0, 0, 1080, 4000);
        auto const view = AddBox(OuterView->Content.Get(), "View", 0, 0, 1080, 1000);
        view->AddComponent<Box>();
        Pager = view->AddComponent<SnapPager>();
        Pager->Content = AddBox(view, "Pages", 0, 0, 1080, 1000);
        for (int i = 0; i < 3; ++i)
            AddBox(Pager->Content.Get(), "Page", 0, 0, pageWidth, 1000)->AddComponent<Box>();
        Pager->OnPointerIsDown.Add(Pager, [this] { Events += "down "; });
        Pager->OnDragBegan.Add(Pager, [this] { Events += "drag "; });
        Pager->OnPointerIsUp.Add(Pager, [this] { Events += "up "; });
        Pager->OnSnapBegan.Add(Pager, [this] { Events += "snap "; });
        Pager->OnPageCentered.Add(Pager, [this](int page, int) { Events += std::to_string(page) + " "; });
        // Building the pager may raise events of its own. They are left to settle and then
        // cleared, so that a test sees only what it causes.
        Wait(1);
        Events.clear();
    }

    // These initializers run before the constructor's body, which already uses both.
    Node* Outer = AddBox(Root, "Outer", 0, 0, 1080, 1920);
    ScrollView* OuterView = Outer->AddComponent<ScrollView>();
    SnapPager* Pager = nullptr;
    std::string Events;
};

struct NarrowPagerTest : PagerTest {
    NarrowPagerTest() : PagerTest(600) {}
};

}

TEST_CASE_FIXTURE(PagerTest, "A short swipe turns the page, also when it begins on a button")
{
    Drag({800, 1400}, {500, 1400}, 5);
    Wait(2);
    CHECK(Events == "down drag up snap 1 ");
    Events.clear();
    // Page 1 rests under the pointer after the first swipe, so the second drag starts on this
    // button.
    Pager->Pages()[1]->AddComponent<Button>();
    Drag({800, 1400}, {500, 1400}, 5);
    Wait(2);
    CHECK(Events == "down drag up snap 2 ");
}

TEST_CASE_FIXTURE(PagerTest, "A drag across the pager scrolls the page around it")
{
    // 20 units sideways against 500 upwards: the outer view takes the drag, and the pager reports
    // the press and release but no drag or snap.
    Drag({500, 1200}, {520, 1700});
    CHECK(OuterView->Content->AnchoredPosition().Y > 300);
    CHECK(Events == "down up ");
}

TEST_CASE_FIXTURE(PagerTest, "A mouse wheel over the pager scrolls the page around it")
{
    TheScene.GetInput().Wheel({500, 1400}, {0, -2});
    Wait(1);
    // Two notches move the page by 320 units, 160 for each.
    CHECK(OuterView->Content->AnchoredPosition().Y == doctest::Approx(320));
    CHECK(Pager->Content->AnchoredPosition().X == 0);
}

TEST_CASE_FIXTURE(NarrowPagerTest, "Narrow pages rest in the middle, the first and the last as well")
{
    for (int page : {0, 2, 1}) {
        Pager->JumpTo(page);
        Wait(1);
        // 540 is the middle of the 1080 wide view. If the first page of 600 rested at the left
        // edge instead, its center would be at 300.
        CHECK(Pager->Pages()[std::size_t(page)]->WorldRect().Center().X == doctest::Approx(540));
    }
}

TEST_CASE_FIXTURE(NarrowPagerTest, "A swipe past the first page or the last comes back to its middle")
{
    for (int page : {0, 2}) {
        Pager->JumpTo(page);
        Wait(1);
        // Each swipe goes 300 units away from the neighbouring page: to the right on page 0, to
        // the left on page 2.
        Drag({540, 1400}, {page == 0 ? 840.f : 240.f, 1400}, 5);
        Wait(2);
        CHECK(Pager->Pages()[std::size_t(page)]->WorldRect().Center().X == doctest::Approx(540));
    }
}
