/*
 * Opens views, a bottom bar and overlays on a simulated phone with a notch, and compares where
 * they lie with the insets. Templates are defined from text first, then a route is opened and the
 * rectangle of the current view is read. Rectangles are left, bottom, width and height, counted up
 * from the lower edge of the screen. One test swaps the canvas of the fixture for one with a
 * bottom bar, and the last looks up colours and styles by name.
 */
#include <doctest/doctest.h>

#include "Device/Lifecycle.h"
#include "Device/ScreenArea.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/ShellTest.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Shell {

namespace {

class TestBar : public BottomBarBase {
public:
    void Open(std::string const& viewUri, Shell::ViewContext const&) override
    {
        OpenedFor = viewUri;
        GetNode()->SetActive(true);
    }
    void Close() override { GetNode()->SetActive(false); }
    BottomBarType Type() const override { return BottomBarType::Game; }

    std::string OpenedFor;
};
// This runs before the tests do, so the tag TestBar is known when a template that contains it is
// instantiated.
Stage::ComponentType const Registered = Stage::ComponentType::Add<TestBar>("TestBar");

// A phone with a notch of 120 and a bar of 60 pixels.
struct Phone {
    Phone() { Area->SetSafeInsets({.Top = 120, .Bottom = 60}); }
    Device::StandIn<Device::SimulatedScreenArea> Area;
};

// Phone is the first base, so the simulated screen and its insets exist before ShellTest is
// constructed.
class CanvasTest : public Phone, public ShellTest {
public:
    CanvasTest()
        : ShellTest(
              {.Routes = {{.Path = "/plain", .Template = "Test/Plain"}, {.Path = "/full", .Template = "Test/Full"},
                   {.Path = "/game/:nobottombar", .Template = "Test/Game"}}})
    {
        using Stage::Templates::Define;
        Define("Test/Plain", "<Node><ViewBase><StatusBar Color=\"white\"/></ViewBase></Node>");
        Define(
            "Test/Full", "<Node><ViewBase><StatusBar Show=\"false\"/><SafeArea ForceShow=\"true\"/></ViewBase></Node>");
        Define("Test/Game", "<Node><ViewBase><Properties BottomBarType=\"Game\"/></ViewBase></Node>");
    }

    static Stage::Rect View() { return RouteViewController::CurrentView()->GetNode()->WorldRect(); }
};

}

TEST_CASE_FIXTURE(CanvasTest, "Views lie between the bars of the phone")
{
    Router::Next("/plain");
    // The view ends 118 below the top, 2 less than the inset, and reaches the lower edge because
    // its template has no safe area.
    CHECK(View() == Stage::Rect{0, 0, 1080, 1920 - 118});
    CHECK(Canvas->GetStatusBar()->StatusBarColor() == Stage::Color::White());
    Router::Next("/full");
    // With the status bar hidden the view reaches the top, and the forced safe area lifts it by
    // 60, which leaves 1920 - 60 = 1860.
    CHECK(View() == Stage::Rect{0, 60, 1080, 1860});
    Area->SetSafeInsets({.Top = 120, .Bottom = 90}); // While it is open.
    CHECK(View() == Stage::Rect{0, 90, 1080, 1830});
    Router::Next("/plain");
    Area->SetSafeInsets({.Top = 160});
    CHECK(View() == Stage::Rect{0, 0, 1080, 1920 - 158});
}

TEST_CASE("Bottom bars belong to the views of their type")
{
    Stage::Templates::Define("Test/Canvas",
        R"(<Node Name="Lark"><Canvas/>
            <AppCanvas _statusBar="StatusBar" _safeArea="SafeArea"><_bottomBars Type="Game" Object="Bar"/></AppCanvas>
            <Node Name="StatusBar" Top="0" Height="74"><StatusBar/></Node>
            <Node Name="SafeArea" Bottom="0" Height="0"><SafeAreaPanel _panelType="Bottom" Enabled="false"/></Node>
            <Node Name="Bar" Bottom="0" Height="150"><TestBar/></Node></Node>)");
    CanvasTest test;
    // The old canvas goes before the new one is made. Both managers are then given the new one, as
    // the routes opened below have to land there.
    test.Canvas->GetNode()->DestroyNow();
    test.Canvas = Stage::Templates::Instantiate<AppCanvas>("Test/Canvas");
    DisplayManager::Init(test.Canvas->GetNode());
    RouteViewController::Init(test.Canvas, nullptr, nullptr);
    auto const bar = test.Canvas->GetNode()->FindDeep("Bar")->GetComponent<TestBar>();
    CHECK_FALSE(bar->GetNode()->IsSelfActive());

    // The value in the route decides: with true the bar stays closed although the view asks for
    // the type Game.
    Router::Next("/game/true");
    CHECK_FALSE(bar->GetNode()->IsSelfActive());
    Router::Next("/game/false");
    CHECK(bar->OpenedFor == "/game/false");
    // The bar of 150 stands on the inset of 60, so the view can only begin at 60 + 150 = 210.
    CHECK(bar->GetNode()->WorldRect() == Stage::Rect{0, 60, 1080, 150});
    CHECK(CanvasTest::View().Bottom() == 210);
    Router::Next("/plain");
    CHECK_FALSE(bar->GetNode()->IsSelfActive());
}

TEST_CASE_FIXTURE(CanvasTest, "Overlays cover the view below its status bar")
{
    Router::Next("/plain");
    Stage::Templates::Define("Test/Overlay", "<Node/>");
    auto const overlay = Canvas->OpenResourceToView("Test/Overlay");
    CHECK(overlay->WorldRect() == View());
    CHECK(overlay == Canvas->GetNode()->Children().back().get());
    CHECK(Canvas->OpenResourceToView("Test/Missing") == nullptr);
    Router::Next("/full"); // The first time, and still below what lies over the former view.
    CHECK(RouteViewController::CurrentView()->GetNode()->SiblingIndex() < overlay->SiblingIndex());
    Stage::PoolingSystem::Release(overlay);
}

TEST_CASE("Colours and styles by name")
{
    CHECK(ColorManager::GetColor("CVGREEN") == Stage::Color::Parse("#087A45"));
    CHECK(ColorManager::GetColor("no such colour") == Stage::Color::White());
    CHECK(
        ColorManager::GetViewHeaderStyle(ViewHeaderStyleType::HCP)->HeaderBGColor == ColorManager::GetColor("HCPBLUE"));
    // Null is accepted here and still gives a style with its colours filled in.
    auto const& style = ColorManager::GetGameLeaderboardStyle(nullptr);
    CHECK(style.HeaderGradient.EndColor == Stage::Color::Parse("#0F5F39"));
    CHECK(style.RedTeamColor == ColorManager::GetColor("TEAM_RED"));
}

}
