/*
 * Drags sheets, a photo and a plain element with a simulated finger and checks where they come to
 * rest, what state they report and how often their callbacks run. PanelTest builds a panel 800
 * high at the bottom of the screen, with a handle, a slide animation and a dimmer, and hands the
 * panel its callback and dimmer through Setup. A position of 0 means fully open and a negative one
 * lowered. Letting go starts a slide, so the tests wait before they look at the outcome.
 */
#include "Lark/Controls/Overlays/DraggablePanel.h"

#include <doctest/doctest.h>

#include "Device/ScreenArea.h"
#include "Lark/Controls/Motion/DragComponents.h"
#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Lark/Controls/Overlays/BottomSheet.h"
#include "Lark/Shell/Overlays/DimmerImage.h"
#include "Stage/Drawing/Box.h"
#include "Stage/StageTest.h"
#include "Stage/Templates/Template.h"

namespace Lark::Controls {

using namespace Stage;
using doctest::Approx;

namespace {

struct PanelTest : StageTest {
    // The two strings are pasted as extra attributes into the panel and its slide component, which
    // lets a derived fixture vary the same markup. The handle covers the top 200 of the 800, so it
    // lies between 600 and 800 while the sheet is open. With a fade duration of 0 the dimmer needs
    // no waiting of its own.
    explicit PanelTest(std::string const& fields = {}, std::string const& slideFields = {})
    {
        Templates::Define("Test/Panel",
            R"(<Node><Node Name="Dimmer"><Box/><DimmerImage _fadeDuration="0"/></Node>
            <Node Name="Panel" Bottom="0" Height="800"><Box/>
                <SlideAnimationComponent )"
                + slideFields + R"(/><DraggablePanel _dragHandleRectTransform="Handle" _slideComponent="." )" + fields
                + R"(/>
                <Node Name="Handle" Top="0" Height="200"/></Node></Node>)");
        Panel = Templates::Instantiate("Test/Panel", Root)->GetComponentInChildren<DraggablePanel>();
        // The callback counts how often the panel reports that it has settled, closed or parked;
        // it captures this, so it relies on the fixture outliving the panel's slides.
        Panel->Setup([this] { ++Closings; }, Root->FindDeep("Dimmer")->GetComponent<Shell::DimmerImage>());
        Step(2);
    }
    float Y() const { return Panel->GetNode()->AnchoredPosition().Y; }
    float Darkness() const { return Root->FindDeep("Dimmer")->GetComponent<CanvasGroup>()->Alpha(); }

    DraggablePanel* Panel;
    int Closings = 0;
};

// With an offset of -200 the sheet stops 200 short of being hidden, at -600 instead of -800, and
// its handle then lies between 0 and 200, where a finger can still reach it.
struct ToggleablePanelTest : PanelTest {
    ToggleablePanelTest()
        : PanelTest(R"(_toggleable="true")", R"(_offsetForHiddenRect="-200")") {} // Leaves its handle.
};

}

TEST_CASE_FIXTURE(PanelTest, "A finger can't catch a sheet that is closing")
{
    auto const slide = Panel->GetNode()->GetComponent<SlideAnimationComponent>();
    bool hasClosed = false;
    slide->OnClose.Add(Panel, [&] { hasClosed = true; });
    // The finger is down before the slide begins, and its moves come while the slide is running.
    // If they took hold of the sheet, OnClose might not come.
    Press({500, 700});
    slide->Close(/*skipAnimation=*/false);
    Move({500, 600});
    Move({500, 700});
    Release({500, 700});
    Wait(1);
    CHECK(hasClosed);
}

TEST_CASE_FIXTURE(PanelTest, "A sheet follows the finger; its speed decides whether it closes")
{
    CHECK(Darkness() == Approx(0.6f));
    Press({500, 700});
    // From 700 to 300 the sheet follows by the full 400. That is half its height, so the darkness
    // is half of 0.6.
    Move({500, 500});
    Move({500, 300});
    CHECK(Y() == -400);
    CHECK(Darkness() == Approx(0.3f));
    // Repeating the same point lets the measured speed die away. The sheet then returns although
    // it is half way down, because a slow release does not close it.
    for (int i = 0; i < 20; ++i)
        Move({500, 300}); // Rests.
    Release({500, 300});
    Wait(0.1f);
    CHECK(Y() > -400);
    Wait(0.4f);
    CHECK(Y() == 0);
    CHECK(Darkness() == Approx(0.6f));
    CHECK(Closings == 0);

    // Pulled up it resists.
    Press({500, 700});
    Move({500, 900});
    // An upward pull of 200 moves the sheet by 2, a hundredth of the way.
    CHECK(Y() == Approx(2));
    Release({500, 900});
    Wait(0.4f);
    CHECK(Y() == 0);

    // Ten even moves of 8 lower the sheet by only 80, far less than the 400 above, but the finger
    // is still moving when it lets go, so the sheet closes. The callback must wait for the end of
    // the slide, hence the count of 0 straight after the release.
    Press({500, 700});
    for (int i = 1; i <= 10; ++i)
        Move({500, 700 - 8.f * float(i)});
    Release({500, 620});
    CHECK(Closings == 0);
    Wait(0.4f);
    CHECK(Y() == -800);
    CHECK(Closings == 1);
    CHECK(Panel->GetOverlayPanelState() == OverlayPanelState::Closed);
}

TEST_CASE_FIXTURE(PanelTest, "Only a drag that begins on the handle moves the sheet")
{
    // 300 is on the sheet but below the handle, which begins at 600.
    Drag({500, 300}, {500, 100});
    CHECK(Y() == 0);
    // A box over the whole screen takes the press, so even a drag that begins at the height of the
    // handle must not reach it.
    auto const above = AddBox(Root, "Above", 0, 0, 1080, 1920);
    above->AddComponent<Box>();
    Drag({500, 700}, {500, 400});
    CHECK(Y() == 0);
    CHECK(Closings == 0);
}

TEST_CASE_FIXTURE(StageTest, "A list in a sheet is scrolled; the sheet follows only from its beginning")
{
    Templates::Define("Test/Sheet", R"(<Node><Node Name="Panel" Bottom="0" Height="800"><Box/><SlideAnimationComponent/>
        <DraggablePanel _slideComponent="."/><Node Name="List" Top="200"><Box/><ScrollView Content="Rows"/><Node Name="Rows" Top="0" Height="3000"/></Node></Node></Node>)");
    auto const panel = Templates::Instantiate("Test/Sheet", Root)->GetComponentInChildren<DraggablePanel>();
    panel->Setup({});
    auto const rows = Root->FindDeep("Rows");
    Step(2);
    // Pulls in five equal moves and then holds still, so that no speed is left for the list to run
    // on with. The finger stays down for the checks, and the caller has to release it.
    auto const pull = [&](float way) {
        Press({500, 300});
        for (int i = 1; i <= 5; ++i)
            Move({500, 300 + way * float(i) / 5});
        Wait(0.2f);
    };
    pull(200);
    CHECK(panel->GetNode()->AnchoredPosition().Y == 0);
    Release({500, 500});
    auto const scrolled = rows->AnchoredPosition().Y;
    CHECK(scrolled > 150);
    Wait(0.5f);
    CHECK(rows->AnchoredPosition().Y == scrolled); // Held before it was let go.
    // The list has been scrolled by more than 150, so a pull of 100 back does not reach its
    // beginning and the sheet stays put.
    pull(-100);
    CHECK(panel->GetNode()->AnchoredPosition().Y == 0);
    CHECK(rows->AnchoredPosition().Y < scrolled);
    Release({500, 200});
    // With the list back at its beginning the same pull has nothing to scroll and goes to the
    // sheet in full.
    rows->SetAnchoredY(0);
    Step();
    pull(-100);
    CHECK(panel->GetNode()->AnchoredPosition().Y == -100);
    Release({500, 200});
}

TEST_CASE_FIXTURE(ToggleablePanelTest, "A toggleable sheet is parked and comes back")
{
    Drag({500, 700}, {500, 500}, 5);
    Wait(0.5f);
    CHECK(Panel->GetOverlayPanelState() == OverlayPanelState::Toggled);
    CHECK(Y() == -600);
    CHECK(Closings == 1);
    // A restricted panel ignores the drag that brings it back once the restriction is lifted.
    Panel->SetRestricted(true);
    Drag({500, 100}, {500, 300}, 5);
    Wait(0.5f);
    CHECK(Y() == -600);
    Panel->SetRestricted(false);
    Drag({500, 100}, {500, 300}, 5);
    Wait(0.5f);
    CHECK(Y() == 0);
    CHECK(Panel->GetOverlayPanelState() == OverlayPanelState::Open);
    CHECK(Closings == 2); // Told each time that it has settled.
    // The state changes at once, before the slide has had time to run.
    Panel->ToggleOverlayPanelState();
    CHECK(Panel->GetOverlayPanelState() == OverlayPanelState::Toggled);
}

TEST_CASE_FIXTURE(StageTest, "A bottom sheet opens, and closes by a drag or a tap beside it")
{
    Templates::Define("Test/Page",
        R"(<Node><Use Template="Controls/BottomSheet" Title="Sort by" Active="false"><Node Height="400"><Label Text="Points"/></Node></Use></Node>)");
    // The sheet starts inactive, so the search has to include inactive nodes.
    auto const sheet = Templates::Instantiate("Test/Page", Root)->GetComponentInChildren<BottomSheet>(true);
    sheet->Open();
    Wait(0.4f);
    CHECK(Shows("Points"));
    Tap({500, 1500});
    Wait(0.4f);
    CHECK_FALSE(sheet->GetNode()->IsSelfActive());
    sheet->Open();
    Wait(0.4f);
    Drag({500, 400}, {500, 200}, 5);
    Wait(0.5f);
    CHECK_FALSE(sheet->GetNode()->IsSelfActive());
    // Opening once more shows that the drag has not left the sheet lowered or its content hidden.
    sheet->Open();
    Wait(0.4f);
    CHECK(Shows("Points"));
}

TEST_CASE_FIXTURE(StageTest, "The last row of a sheet stays above what the phone covers")
{
    Device::StandIn<Device::SimulatedScreenArea> area;
    Templates::Define("Test/Page",
        R"(<Node><Use Template="Controls/BottomSheet" Active="false"><Node Name="Row" Height="400"/></Use></Node>)");
    auto const page = Templates::Instantiate("Test/Page", Root);
    auto const sheet = page->GetComponentInChildren<BottomSheet>(true);
    // Opens the sheet anew for each measurement, so that it meets the current insets and page, and
    // measures before closing. The result is negative when the row lies below the page's bottom
    // edge.
    auto const rowAbovePage = [&] {
        sheet->Open();
        Wait(0.4f);
        auto const result = page->FindDeep("Row")->WorldRect().Bottom() - page->WorldRect().Bottom();
        sheet->Close();
        Wait(0.4f);
        return result;
    };
    CHECK(rowAbovePage() == 32);
    area->SetSafeInsets({.Bottom = 102});
    CHECK(rowAbovePage() == 102 + 24);
    // The page now ends 60 above the screen's edge, so 42 of the inset of 102 still reach into it.
    // The row stays 126 above the screen's edge, which is 66 above the page.
    page->SetOffsetMin({0, 60}); // A bar lies below it.
    CHECK(rowAbovePage() == 42 + 24);
    page->SetOffsetMin({0, 150});
    CHECK(rowAbovePage() == 102 + 24 - 150); // The sheet still begins at the screen's edge.
}

TEST_CASE_FIXTURE(StageTest, "A view that is dragged far enough goes away")
{
    Templates::Define("Test/Photo", R"(<Node><Node Name="Black"><Box Color="black"/></Node>
        <Node Name="Photo"><Box/><DragToCloseBehavior _background="Black"/></Node></Node>)");
    auto const view = Templates::Instantiate("Test/Photo", Root)->GetComponentInChildren<DragToCloseBehavior>();
    std::string events;
    auto const start = view->OnDragStart.Add([&] { events += "start "; });
    auto const finish = view->OnDragFinish.Add([&](bool isClosed) { events += isClosed ? "gone " : "back "; });
    // A drag of 30 is too short to close the view, so it returns and reports false.
    Drag({500, 900}, {500, 930});
    Wait(0.4f);
    CHECK(events == "start back ");
    Press({500, 900});
    // The view follows by 480, a quarter of a height of 1920, and the black behind it loses a
    // quarter of its opacity.
    Move({500, 420});
    CHECK(view->GetNode()->LocalPosition().Y == Approx(-480));
    CHECK(Root->FindDeep("Black")->GetComponent<Box>()->Color().A == Approx(0.75f));
    Release({500, 420});
    Wait(0.4f);
    CHECK(events == "start back start gone ");
    // Once gone, the view is back in its place, ready to be shown again.
    CHECK(view->GetNode()->LocalPosition().Y == 0);
}

TEST_CASE_FIXTURE(StageTest, "An element is pulled down, never up")
{
    Templates::Define(
        "Test/Element", R"(<Node Bottom="0" Height="600"><Box/><DraggableElement _dragToCloseTreshold="100"/></Node>)");
    auto const element = Templates::Instantiate("Test/Element", Root)->GetComponent<DraggableElement>();
    int closings = 0;
    element->Setup([&] { ++closings; });
    Drag({500, 300}, {500, 400});
    CHECK(element->GetNode()->AnchoredPosition().Y == 0);
    // 80 stays under the threshold of 100, so the element goes back without a call. The 200
    // further down exceeds it, and there the callback comes with the release, without waiting.
    Drag({500, 300}, {500, 220});
    Wait(0.4f);
    CHECK(element->GetNode()->AnchoredPosition().Y == 0);
    CHECK(closings == 0);
    Drag({500, 400}, {500, 200});
    CHECK(closings == 1);
}

}
