/*
 * Checks the tab controls: which page and indicator are on, what callbacks are told, and how lines
 * and widths follow the tabs. TabTest builds a control from a string of its name and fields, next
 * to three pages and three indicators that the fields refer to by name. The test of routes runs a
 * small app instead, since there the tab comes from the address. Callbacks get the new index first
 * and the old one second; the tests note them the other way round, so "0>2" is a move from tab 0
 * to tab 2.
 */
#include "Lark/Controls/Layout/ContentFitters.h"
#include "Lark/Controls/Tabs/SlidingTabIndicator.h"
#include "Lark/Controls/Tabs/TabComponents.h"
#include "Lark/Controls/Tabs/TabView.h"

#include <doctest/doctest.h>

#include "Lark/Shell/ShellTest.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;
using doctest::Approx;

namespace {

struct TabTest : StageTest {
    // The fields start with the component's name and leave the tag open, as it is closed here.
    // Each call defines the template anew and adds another tree under Root, so after a second call
    // the names there repeat. Search from the returned component's node to be sure of the right
    // tree.
    template<typename T>
    T* Build(std::string const& fields, std::string const& content = {})
    {
        Templates::Define("Test/Tabs",
            "<Node><" + fields + R"(/>
            <Node Name="P0"><Label Text="first"/></Node><Node Name="P1"><Label Text="second"/></Node><Node Name="P2"><Label Text="third"/></Node>
            <Node Name="I0"><Box CatchesPointer="false"/></Node><Node Name="I1"><Box CatchesPointer="false"/></Node><Node Name="I2"><Box CatchesPointer="false"/></Node>)"
                + content + "</Node>");
        return Templates::Instantiate("Test/Tabs", Root)->template GetComponentInChildren<T>();
    }
    bool IsOn(std::string_view indicator) { return Root->FindDeep(indicator)->GetComponent<Box>()->IsEnabled(); }
};

}

TEST_CASE("A route opens a tab of its view")
{
    Templates::Define("Test/TabView", R"(<Node><TabView subViews="A, B" activeTabIndicators="IA, IB"/>
        <Node Name="A"/><Node Name="B"/><Node Name="IA"><Box/></Node><Node Name="IB"><Box/></Node></Node>)");
    Templates::Define(
        "Test/TabOverlay", R"(<Node><TabOverlayView subViews="A, B"/><Node Name="A"/><Node Name="B"/></Node>)");
    // A local rather than a fixture, because the routes go to its constructor.
    Shell::ShellTest test({.DefaultRoute = "/tabs",
        .Routes = {{.Path = "/tabs", .Template = "Test/TabView"},
            {.Path = "/tabs/:tabindex", .Template = "Test/TabView"},
            {.Path = "/overlay", .Template = "Test/TabOverlay"},
            {.Path = "/overlay/:tabindex", .Template = "Test/TabOverlay"}}});
    Shell::Router::Next("/tabs/1");
    auto const view = dynamic_cast<TabView*>(Shell::RouteViewController::CurrentView());
    REQUIRE(view);
    CHECK(view->ActiveTabIndex() == 1);
    CHECK(view->GetNode()->FindDeep("B")->IsSelfActive());
    CHECK_FALSE(view->GetNode()->FindDeep("A")->IsSelfActive());
    CHECK(view->GetNode()->FindDeep("IB")->GetComponent<Box>()->IsEnabled());
    // "x" is no index, so a TabView falls back to its first tab. The view pointer is still used:
    // both routes have the same template, and the open view is kept.
    Shell::Router::Next("/tabs/x");
    CHECK(view->ActiveTabIndex() == 0);

    Shell::Router::Next("/overlay/1");
    auto const overlay = dynamic_cast<TabOverlayView*>(Shell::RouteViewController::CurrentView());
    REQUIRE(overlay);
    // An overlay keeps its tab where a TabView would go to the first: for a text that is no
    // number, for no index, and for 7 when there are two tabs.
    for (auto const route : {"/overlay/x", "/overlay", "/overlay/7"}) {
        Shell::Router::Next(route);
        CHECK(overlay->ActiveTab() == 1);
        CHECK(overlay->GetNode()->FindDeep("B")->IsSelfActive());
    }
}

TEST_CASE_FIXTURE(TabTest, "Tabs of a screen show one page each")
{
    auto const tabs = Build<TabComponent>(R"(TabComponent subViews="P0, P1, P2" activeTabIndicators="I0, I1, I2")");
    std::string calls;
    tabs->Init([&](int now, int before) { calls += std::to_string(before) + ">" + std::to_string(now) + " "; });
    tabs->SetActiveTab(2);
    CHECK(Shows("third"));
    CHECK_FALSE(Shows("first"));
    CHECK((IsOn("I2") && !IsOn("I0")));
    // Choosing the active tab again still calls back, hence "2>2". With three tabs, 5 and -1 are
    // out of range and change nothing.
    tabs->SetActiveTab(2);
    tabs->SetActiveTab(5);
    tabs->SetActiveTab(-1);
    CHECK(calls == "0>2 2>2 ");

    auto const asked =
        Build<ActiveTabComponent>(R"(ActiveTabComponent subViews="P0, P1, P2" activeTabIndicators="I0, I1, I2")");
    asked->OnTabChanged.Add(asked, [&](int index) { calls = std::to_string(index); });
    asked->OnTabClicked(1);
    CHECK(calls == "1");

    // P0 is both the page of tab 0 and the label for its text, normal and active, so the text can
    // only be seen while that tab is active.
    auto const named = Build<TabTextComponent>(
        R"(TabTextComponent subViews="P0, P1, P2" activeTabIndicatorLabels="I0, I1, I2" _tabTextElements="P0" _activeTabTextElements="P0")");
    named->SetTabText(0, "today");
    // There is no label for index 7, and the call must pass without effect.
    named->SetTabText(7, "never");
    named->SetActiveTab(0);
    CHECK(Shows("today"));
    named->Reset();
    CHECK_FALSE(Shows("today"));
}

TEST_CASE_FIXTURE(TabTest, "One lone tab is active in the whole application")
{
    auto const a = Build<TabIndicatorComponent>(
        R"(TabIndicatorComponent _imageObject="I0" _selectedLine="I1" _toggleSelectedLine="true")");
    // Shares no parent control with the first, only the scene: activating it must still switch the
    // other off.
    auto const b = Build<TabIndicatorComponent>(R"(TabIndicatorComponent _imageObject="I0")");
    a->SetActiveState(true);
    auto const image = a->GetNode()->FindDeep("I0")->GetComponent<Box>();
    // Taken while the tab is active, to compare with after the other one took over.
    auto const active = image->Color();
    CHECK(a->GetNode()->FindDeep("I1")->GetComponent<Box>()->IsEnabled());
    b->SetActiveState(true);
    CHECK(image->Color() != active);
    CHECK_FALSE(a->GetNode()->FindDeep("I1")->GetComponent<Box>()->IsEnabled());
}

TEST_CASE_FIXTURE(TabTest, "The line slides under the chosen tab")
{
    auto const tabs = Build<SlidingTabIndicator>(
        R"(SlidingTabIndicator _indicator="Line" _tabs="T0, T1, T2" _tabTextElements="T0, T1, T2")", R"(
        <Node Name="T0" Left="0" Width="300" Pivot="0.5"><Label Text="One"/></Node><Node Name="T1" Left="300" Width="300" Pivot="0.5"><Label Text="Two"/></Node>
        <Node Name="T2" Left="600" Width="200" Pivot="0.5"><Label Text="Three"/></Node><Node Name="Line" Width="100" Height="8"/>)");
    auto const line = Root->FindDeep("Line");
    std::string calls;
    auto const note = [&](int now, int before) { calls += std::to_string(before) + ">" + std::to_string(now) + " "; };
    // Starting at tab 2 sends no call, but moves and widens the line: from 100 to the tab's 200,
    // with its left edge at 600.
    tabs->Init(2, note);
    CHECK(calls.empty());
    Wait(0.3f);
    CHECK(line->Width() == Approx(200));
    CHECK(line->WorldRect().Left() == Approx(600));
    tabs->SetActiveTab(0);
    // Told at once, before the line has arrived.
    CHECK(calls == "2>0 ");
    Wait(0.3f);
    CHECK(line->WorldRect().Left() == Approx(0));

    // Late: only who arrives is told.
    calls.clear();
    // With true the callback waits for the line to arrive. Tab 2 is chosen three frames after tab
    // 1, while the line is still moving, so "0>1" is never told and "1>2" is the only call.
    tabs->Init(note, true);
    tabs->SetActiveTab(1);
    Step(3);
    tabs->SetActiveTab(2);
    Wait(0.3f);
    CHECK(calls == "1>2 ");
}

TEST_CASE_FIXTURE(TabTest, "The line goes along when a tab before the chosen one goes")
{
    // The line is a child of the layout group too, and has to ignore the layout or it would be
    // placed in the row like a tab.
    auto const tabs = Build<SlidingTabIndicator>(R"(SlidingTabIndicator _indicator="Line" _tabs="T0, T1, T2")", R"(
        <HorizontalLayoutGroup/><Node Name="T0" Width="300"/><Node Name="T1" Width="300"/><Node Name="T2" Width="300"/>
        <Node Name="Line" Width="100" Height="8"><LayoutElement IgnoresLayout="true"/></Node>)");
    auto const placeOf = [this](char const* name) { return Root->FindDeep(name)->WorldRect().Center().X; };
    // Gives the group a frame to place the tabs before the line is sent to one.
    Step();
    tabs->SetActiveTab(2);
    Wait(0.5f);
    auto const place = placeOf("Line");
    CHECK(place == Approx(placeOf("T2")));
    // Removing the first tab shifts T2, and the line has to follow though the chosen tab is the
    // same. The last check makes sure that T2 did move.
    tabs->ToggleTab(0, false);
    Wait(0.5f);
    CHECK(placeOf("Line") == Approx(placeOf("T2")));
    CHECK(placeOf("Line") != Approx(place));
}

TEST_CASE_FIXTURE(TabTest, "Visible tabs share the width")
{
    auto const layout = Build<TabLayoutHandler>(
        R"(TabLayoutHandler tabContainers="C0, C1, C2" tabTextElements="X0" tabAreaMaxWidth="900")",
        R"(<Node Name="C0"><CustomContentSizeFitter/></Node><Node Name="C1"><CustomContentSizeFitter/></Node><Node Name="C2"><CustomContentSizeFitter/></Node>
           <Node Name="X0"><CustomContentSizeFitter/></Node>)");
    auto const sizeOf = [&](std::string_view name) {
        return Root->FindDeep(name)->GetComponent<CustomContentSizeFitter>()->GetMaxSize();
    };
    layout->UpdateLayout();
    // The width of 900 is shared by the active containers: 900 / 3 = 300 for the text, and 20 more
    // for the container.
    CHECK(sizeOf("X0") == 300);
    CHECK(sizeOf("C0") == 320);
    Root->FindDeep("C2")->SetActive(false);
    // Two containers are left: 900 / 2 = 450, and 470 with the extra 20.
    layout->UpdateLayout();
    CHECK(sizeOf("X0") == 450);
    CHECK(sizeOf("C0") == 470);
}

}
