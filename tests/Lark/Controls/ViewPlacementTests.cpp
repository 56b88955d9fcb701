/*
 * These tests open a view whose content is given as markup, let the layout components rearrange it
 * over a few steps, and check where the nodes end up and which are active. The fixture puts the
 * markup under the landing page's name, goes there by the router and keeps the view's node for
 * lookups. Input comes from simulated presses, a simulated platform and a keyboard height set by
 * hand.
 */
#include "Lark/Controls/Layout/ViewPlacement.h"

#include <doctest/doctest.h>

#include "Device/SystemInfo.h"
#include "Lark/Controls/Layout/CollapsableElement.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/ShellTest.h"
#include "Stage/Controls/Control.h"
#include "Stage/Text/InputField.h"

namespace Lark::Controls {

using namespace Stage;
using doctest::Approx;

namespace {

struct PlacementTest : Shell::ShellTest {
    // Wraps the content in a node that is a view, and goes to it. View is null until this has run,
    // so it must come before the first Find.
    void OpenView(std::string const& content)
    {
        DefineView("UI/Home/LandingPage");
        Templates::Define("UI/Home/LandingPage", "<Node><ViewBase/>" + content + "</Node>");
        Shell::Router::Next("/landingpage");
        Step(2);
        View = Shell::RouteViewController::CurrentView()->GetNode();
    }
    Node* Find(std::string_view name) const { return View->FindDeep(name); }
    Node* View = nullptr;
};

}

TEST_CASE_FIXTURE(PlacementTest, "An element hangs on its view, and hides with the parent that the template gave it")
{
    OpenView(R"(<Node Name="Menu" Scale="0.5"><Node Name="Hint">
        <ParentToView _parentBackIfOriginalParentIsDisabled="true"/></Node></Node><Node Name="Last"/>)");
    auto const hint = Find("Hint");
    // The element was defined within Menu but now hangs directly on the view, and Menu's scale of
    // 0.5 has not come along.
    CHECK(hint->Parent() == View);
    CHECK(hint->LocalScale().X == 1);
    // The second round shows that hiding and showing leaves the element able to do the same again,
    // with the view as its parent each time.
    for (int i = 0; i < 2; ++i) {
        Find("Menu")->SetActive(false);
        Step(3);
        CHECK_FALSE(hint->IsActiveInHierarchy());
        Find("Menu")->SetActive(true);
        Step(3);
        CHECK(hint->IsActiveInHierarchy());
        CHECK(hint->Parent() == View);
    }
}

TEST_CASE_FIXTURE(PlacementTest, "Invisible buttons pass their clicks on")
{
    Templates::Define("Test/Proxy", R"(<Node Width="200" Height="100"><Box Style="clear"/><Button/></Node>)");
    OpenView(
        R"(<Node Name="Buttons" Top="0" Height="100"><HorizontalLayoutGroup/><Node Name="A" Width="200"><Box/><Button/></Node>
        <Node Name="B" Width="200"><Box/><Button/></Node></Node>
        <Node Name="Proxies" Top="500" Height="100"><HorizontalLayoutGroup/>
        <InvisibleProxyButtonSpawner _originalButtonsContainer="Buttons" _buttonTemplate="Test/Proxy"/></Node>)");
    std::string clicks;
    for (auto const name : {"A", "B"})
        Find(name)->GetComponent<Button>()->OnClick.Add(Find(name), [&clicks, name] { clicks += name; });
    REQUIRE(Find("Proxies")->ChildCount() == 2);
    // The proxies follow the order of the buttons, so the second child clicks B and the first
    // clicks A. Tapping them in reverse tells this order apart from one in which clicks are merely
    // counted.
    Tap(Find("Proxies")->Child(1));
    Tap(Find("Proxies")->Child(0));
    CHECK(clicks == "BA");
}

TEST_CASE_FIXTURE(PlacementTest, "A panel stays above the keyboard while its field is being edited")
{
    OpenView(
        R"(<Node Name="Panel"><Node Name="Field" Bottom="0" Height="100"><Box/><InputField/><Node><Label/></Node></Node></Node>
        <Node Name="Send" Active="false"/>
        <Node Name="Adjuster"><MobileKeyboardPanelAdjuster _panel="Panel" _inputField="Field" _objectsToSetWithPanel="Send"/></Node>)");
    // Looks the panel up and reads its lower edge afresh at each call: 0 is at rest, more is
    // raised.
    auto const bottom = [&] { return Find("Panel")->OffsetMin().Y; };
    auto const field = Find("Field")->GetComponent<InputField>();
    int timesLeft = 0;
    Find("Adjuster")->GetComponent<MobileKeyboardPanelAdjuster>()->SetMoveOutCallback([&] { ++timesLeft; });
    Device::StandIn<Device::SimulatedSystemInfo> system;
    system->Platform = "Linux";
    field->Select();
    Wait(0.3f);
    CHECK(bottom() == 0); // No keyboard comes up at a desk.
    field->Deselect();
    Step();
    // Leaving the field on the desktop may have been counted too; only the leave on the phone is
    // of interest below.
    timesLeft = 0;

    system->Platform = "iOS";
    field->Select();
    // The panel glides: after 0.1 seconds it is under way, and after 0.3 it has arrived.
    Wait(0.1f);
    CHECK(bottom() > 0);
    CHECK(bottom() < 400);
    Wait(0.2f);
    CHECK(bottom() == Approx(480)); // A quarter of the screen until the phone tells.
    CHECK(Find("Send")->IsSelfActive());
    TheScene.GetInput().SetKeyboardHeight(0.4f);
    Step(2);
    // The height is a share of the screen, which is 1920 high here: 0.4 of it is 768, as a quarter
    // was 480.
    CHECK(bottom() == Approx(768));
    Press({500, 1500});
    Wait(0.2f);
    CHECK_FALSE(field->IsSelected());
    CHECK(bottom() == Approx(768)); // Until it is clear what the press is meant for.
    // The press took the selection from the field, but the panel waits for the release. The
    // callback runs at once then, while the panel still needs time to come down.
    Release({500, 1500});
    CHECK(timesLeft == 1);
    Wait(0.3f);
    CHECK(bottom() == 0);
    CHECK_FALSE(Find("Send")->IsSelfActive());
}

TEST_CASE_FIXTURE(PlacementTest, "An element that can be hidden tells what it does")
{
    OpenView(R"(<Node Name="Search" Active="false"><CollapsableElement/></Node>)");
    auto const search = Find("Search")->GetComponent<CollapsableElement>();
    std::string states;
    auto const listening = search->OnStateChanged.Add([&](bool isShown) { states += isShown ? "+" : "-"; });
    // The element starts inactive, so the first toggle shows it. The four calls each change the
    // state and give one sign each, "+-+-".
    search->Toggle();
    CHECK(Find("Search")->IsSelfActive());
    search->Toggle();
    search->Show();
    search->Hide();
    CHECK(states == "+-+-");
    CHECK_FALSE(Find("Search")->IsSelfActive());
}

}
