/*
 * Pulls a page down in a simulated scene and checks how often its data source is asked to load.
 * RefreshTest builds a scroll view with content of height 4000 and keeps the Source beside it;
 * PulldownTest puts in the refresher that also stretches a header and shows an icon. The tests
 * move the content or drag, let time pass, then read the source's count, the header's minimum
 * height and the vibrations. The stretched header is held until the test calls the callback that
 * Source stored.
 */
#include "Lark/Controls/Lists/PullToRefresh.h"

#include <doctest/doctest.h>

#include "Core/ViewInterfaces.h"
#include "Lark/Shell/DeviceManager.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/StageTest.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Templates/Template.h"

namespace Lark::Controls {

using namespace Stage;
using doctest::Approx;

namespace {

struct Source : Component, IRefreshable, IRefreshableWithAction {
    void Refresh() override { ++Count; }
    // Keeps the callback instead of calling it, so that a test decides when loading ends. Both
    // overloads raise Count, so it doesn't matter which one a refresher uses.
    void Refresh(std::function<void()> whenDone) override { ++Count, WhenDone = std::move(whenDone); }
    int Count = 0;
    std::function<void()> WhenDone;
};
// Comes first on the source's node, and must not take its place.
struct Other : Component, IRefreshable, IRefreshableWithAction {
    void Refresh() override {}
    void Refresh(std::function<void()>) override {}
};
// Templates name these types by string, so they must be registered before a fixture instantiates
// one.
ComponentType const Registered[] = {ComponentType::Add<Source>("Test.Source"), ComponentType::Add<Other>("Test.Other")};

struct RefreshTest : StageTest {
    explicit RefreshTest(std::string const& refresher = R"(<RefreshableComponent _rect="." _refreshables="Source"/>)")
    {
        Templates::Define("Test/Refresh",
            R"(<Node><Node Name="Source"><Test.Other/><Test.Source/></Node><Node Name="Page"><Box/><ScrollView Content="Content"/>)"
                + refresher + R"(
            <Node Name="Content" Top="0" Height="4000"/></Node>
            <Node Name="Header"><LayoutElement/><CanvasGroup/><Node Name="Icon" Active="false"/></Node></Node>)");
        Data = Templates::Instantiate("Test/Refresh", Root)->GetComponentInChildren<Source>();
        Step(2);
    }
    float Height() const { return std::max(0.f, Root->FindDeep("Header")->GetComponent<LayoutElement>()->MinHeight()); }
    Source* Data;
};

struct PulldownTest : RefreshTest {
    PulldownTest()
        : RefreshTest(
              R"(<LayoutPulldownRefresher _layoutElement="Header" _loadingIconRectTransform="Icon" _canvasGroup="Header" _refreshables="Source"/>)")
    {
    }
};

}

TEST_CASE_FIXTURE(RefreshTest, "A page is loaded again when it was pulled far enough")
{
    auto const content = Root->FindDeep("Content");
    PointerEvent event;
    // The limit of 180 is inclusive: a pull of 179.9 does nothing, one of exactly 180 loads.
    content->SetAnchoredY(-179.9f);
    Root->GetComponentInChildren<RefreshableComponent>()->OnEndDrag(event);
    CHECK(Data->Count == 0);
    content->SetAnchoredY(-180);
    Root->GetComponentInChildren<RefreshableComponent>()->OnEndDrag(event);
    CHECK(Data->Count == 1);
    content->SetAnchoredY(0);
    Drag({500, 1500}, {500, 300});
    CHECK(Data->Count == 2);
}

TEST_CASE_FIXTURE(PulldownTest, "Scrolling back in the middle of a page doesn't load it")
{
    // The page starts 1500 down, so a drag of 400 brings it back without passing its top.
    Root->FindDeep("Content")->SetAnchoredY(1500);
    Drag({500, 1500}, {500, 1100});
    CHECK(Data->Count == 0);
    CHECK(Height() == 0);
}

TEST_CASE_FIXTURE(PulldownTest, "The phone answers a pull, but not mere scrolling")
{
    Device::StandIn<Device::SimulatedHaptic> haptic;
    Services::Initialize().Register(std::make_shared<Shell::DeviceManager>());
    Drag({500, 1500}, {500, 1600});
    Wait(0.5f);
    CHECK(haptic->Count == 0);
    // The first drag scrolled the page away from its top, where a pull has to begin.
    Root->FindDeep("Page")->GetComponent<ScrollView>()->SetVerticalPosition(1);
    Drag({500, 1500}, {500, 1400});
    Wait(0.5f);
    CHECK(haptic->Count == 1);
    Services::Dispose();
}

TEST_CASE_FIXTURE(PulldownTest, "The header grows with the pull and stays until all is loaded")
{
    Drag({500, 1500}, {500, 1400});
    CHECK(Data->Count == 0);
    CHECK(Root->FindDeep("Icon")->IsSelfActive());
    Wait(0.4f);
    CHECK(Height() == 0);
    CHECK_FALSE(Root->FindDeep("Icon")->IsSelfActive());

    // A pull of 100 only showed the icon; one of 300 loads, and the header rests at 150.
    Drag({500, 1500}, {500, 1200});
    CHECK(Data->Count == 1);
    CHECK(Height() == 150);
    Wait(3);
    CHECK(Height() == 150);
    Data->WhenDone();
    // The header lingers for more than 0.9 seconds after loading has ended, and is gone by 1.4.
    Wait(0.9f);
    CHECK(Height() == 150);
    Wait(0.5f);
    CHECK(Height() == 0);

    // Soon after it only looks like it.
    Drag({500, 1500}, {500, 1200});
    CHECK(Height() > 140);
    // No callback is called this time, as no load began: the header goes by itself.
    Wait(1.4f);
    CHECK(Height() == 0);
    CHECK(Data->Count == 1);
    Wait(10);
    Drag({500, 1500}, {500, 1200});
    CHECK(Data->Count == 2);
}

}
