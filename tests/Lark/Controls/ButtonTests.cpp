/*
 * Presses buttons built from templates and checks what a tap does, how a press looks and what
 * remains when a button is used again. The tests of appearance run on a plain stage; those that
 * need routes or popups use the shell and put their buttons on its canvas. Routes are opened
 * before a tap so that there is a view to go back to, and each view has to be defined before its
 * route is opened. Simulated device services record opened addresses and vibrations.
 */
#include <doctest/doctest.h>

#include "Device/Haptics.h"
#include "Device/Links.h"
#include "Lark/Controls/Input/Buttons/ButtonComponent.h"
#include "Lark/Controls/Input/Buttons/CustomisableButton.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/ShellTest.h"
#include "Stage/Controls/Control.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::Controls;
using namespace Lark::Stage;

TEST_CASE_FIXTURE(StageTest, "A styled button shows its state, and its default one when it is used again")
{
    auto const button = Templates::Instantiate<ButtonComponent>("Controls/StateButton", Root);
    auto const node = button->GetNode();
    auto const label = node->FindDeep("Label")->GetComponent<Label>();
    auto const green = Color::FromBytes(0x08, 0x7A, 0x45);
    int clicks = 0;
    // The callback is given once and survives later changes of state: it is ignored while the
    // button is inactive and runs for the same button as Outline.
    button->Setup(ButtonState::Inactive, [&] { ++clicks; }, "Join", "add");
    Tap("Join");
    CHECK(clicks == 0);
    CHECK(label->Color() == Color::White());
    CHECK(Shows("icon:add"));

    button->SetState(ButtonState::Outline);
    Tap("Join");
    CHECK(clicks == 1);
    CHECK(label->Color() == green);
    CHECK(node->GetComponent<Box>()->BorderColor() == green);
    // The icon given to Setup is no longer shown in this state, although nobody has removed it.
    CHECK_FALSE(Shows("icon:add"));

    button->SetState(ButtonState::Hidden);
    CHECK_FALSE(node->IsSelfActive());
    // No state is set here. Activating the node is enough to return the button to its filled green
    // look without a border, which is what the next user of a pooled button relies on.
    node->SetActive(true);
    CHECK(node->GetComponent<Box>()->Color() == green);
    CHECK(node->GetComponent<Box>()->BorderWidth() == 0);
}

TEST_CASE_FIXTURE(Shell::ShellTest, "A routing button leads to its route, or back without one")
{
    DefineView("UI/Home/LandingPage");
    DefineView("UI/Notifications/Notifications");
    Shell::Router::Next("/landingpage");
    Templates::Define("Route",
        R"(<Use Template="Controls/PrimaryButton" Text="Go"><RouterButton _targetId="/notifications"/></Use>)");
    Templates::Define("Back", R"(<Use Template="Controls/PrimaryButton" Text="Back"><RouterButton/></Use>)");
    auto const go = Templates::Instantiate("Route", Canvas->GetNode());
    Tap("Go");
    CHECK(OpenRoute() == "/notifications");
    // Leaves the next button alone on the canvas, so the following tap cannot meet this one.
    go->DestroyNow();
    Templates::Instantiate("Back", Canvas->GetNode());
    Tap("Back");
    // Without a _targetId the button goes one step back in the history, from the notifications to
    // the landing page that was opened first.
    CHECK(OpenRoute() == "/landingpage");
}

TEST_CASE_FIXTURE(StageTest, "A customisable button keeps its size and place where its owner gives none")
{
    Templates::Define("Custom", R"(<Node Width="400" Height="120" X="10">
        <Box/><Button/><CustomisableButton _button="." _background="." _title="Title"/><Node Name="Title"><Label/></Node>
    </Node>)");
    auto const button = Templates::Instantiate<CustomisableButton>("Custom", Root);
    // The four numbers are x, y, width and height, and each pair is judged as a whole. The size 0
    // by 50 is not all zero and is taken as it is, width 0 included, while the place 0, 0 counts
    // as not given and leaves X at 10.
    button->Setup("", "Shop", {}, {}, {}, {0, 0, 0, 50}, {});
    CHECK(button->GetNode()->Size() == Vec2{0, 50});
    CHECK(button->GetNode()->AnchoredPosition() == Vec2{10, 0});
    button->Setup("", "", {}, {}, {}, {5, 6, 0, 0}, {});
    // The size returns to the 400 by 120 of the template, not to the 50 of the call before, so the
    // button must remember its original values.
    CHECK(button->GetNode()->Size() == Vec2{400, 120});
    CHECK(button->GetNode()->AnchoredPosition() == Vec2{5, 6});
    CHECK_FALSE(button->GetNode()->FindDeep("Title")->IsSelfActive());
}

TEST_CASE_FIXTURE(StageTest, "A press shows on rows without a plate and on icons, and ends with them")
{
    Templates::Define("Test/Row", R"(<Node><Box Style="clear"/><Button/>
        <Node Name="Text"><Label Text="Row" CatchesPointer="false"/></Node>
        <Node Name="Inner" Top="0" Width="100" Height="100"><Box Color="white"/><Button/><Node Name="Icon"><Label Text="x" CatchesPointer="false"/></Node></Node></Node>)");
    auto const row = Templates::Instantiate("Test/Row", Root);
    auto const alpha = [&](char const* name) { return row->FindDeep(name)->GetComponent<Label>()->Tint().A; };
    // The point hits the row and not the small inner button. The row dims its own text to 0.5 but
    // leaves the icon alone, since that belongs to another button.
    Press({540, 300});
    CHECK(alpha("Text") == 0.5f);
    CHECK(alpha("Icon") == 1);
    Release({540, 300});
    CHECK(alpha("Text") == 1);
    Press({540, 300});
    // The node goes away while the finger is still down. The dimming has to end here, because no
    // release reaches the button before it is shown again.
    row->SetActive(false); // Back into the pool.
    row->SetActive(true);
    CHECK(alpha("Text") == 1);
    Release({540, 300});

    // Where a page scrolls, it shows as soon as the finger rests.
    auto const page = Root->AddComponent<ScrollView>();
    page->Content = Handle<Node>(row);
    Press({540, 300});
    // Under a ScrollView the press is held back at first, as it may turn out to be the start of a
    // scroll.
    CHECK(alpha("Text") == 1);
    Wait(0.1f);
    CHECK(alpha("Text") == 0.5f);
    // Moving 100 units turns the press into a scroll, so the row must look untouched again while
    // the finger is still down.
    Move({540, 400});
    CHECK(alpha("Text") == 1);
    Release({540, 400});
    row->GetComponent<Button>()->SetInteractable(false);
    // A disabled row is dimmed as well, but to 0.7, so it can be told from a pressed one.
    CHECK(alpha("Text") == 0.7f);
}

TEST_CASE_FIXTURE(Shell::ShellTest, "Buttons of templates open addresses, tick, and go back where no setting leads on")
{
    DefineView("UI/Home/LandingPage");
    DefineView("UI/Notifications/Notifications");
    Shell::Router::Next("/landingpage");
    Shell::Router::Next("/notifications");
    Templates::Define("Shop", R"(<Use Template="Controls/PrimaryButton" Text="Shop">
        <OpenURLButton _targetURL="https://shop.example"/><AnalyticsButton _event=" "/><HapticButton/></Use>)");
    Templates::Define("Offer",
        R"(<Use Template="Controls/PrimaryButton" Text="Offer"><RemoteRouterButton _remoteKey="Offer"/></Use>)");
    // Both simulated services have to exist before the tap, and they live until the end of the
    // test. Comparing the whole list also shows that the address was opened only once.
    Device::StandIn<Device::SimulatedLinks> links;
    Device::StandIn<Device::SimulatedHaptic> haptic;
    auto const shop = Templates::Instantiate("Shop", Canvas->GetNode());
    Tap("Shop");
    CHECK(links->Opened == std::vector<std::string>{"https://shop.example"});
    CHECK(haptic->Last == Device::HapticType::Light);
    shop->DestroyNow();
    Templates::Instantiate("Offer", Canvas->GetNode());
    Tap("Offer");
    // No setting exists for the key Offer in this test, so the button falls back to going back,
    // from the notifications to the landing page.
    CHECK(OpenRoute() == "/landingpage");
}

TEST_CASE_FIXTURE(StageTest, "A button of several parts shows a press on all of them")
{
    Templates::Define("Parts", R"(<Node Width="200" Height="100"><Box/><MultiTargetGraphicButton/>
        <Node Name="Text"><Label Text="Play"/></Node></Node>)");
    auto const node = Templates::Instantiate("Parts", Root);
    auto const text = node->FindDeep("Text")->GetComponent<Label>();
    Wait(0.2f);
    Press(node->WorldRect().Center());
    Wait(0.2f);
    // The template has no plain Button, so the lookup finds the MultiTargetGraphicButton as one.
    // The label has to reach the same tint as the pressed button, and the waits give the change of
    // tint time to finish.
    CHECK(text->Tint() == node->GetComponent<Button>()->PressedTint);
    Release(node->WorldRect().Center());
    Wait(0.2f);
    CHECK(text->Tint() == Color::White());
}

TEST_CASE_FIXTURE(StageTest, "Each tap shows the next of several nodes, and the first after the last")
{
    Templates::Define("Units", R"(<Node Width="400" Height="100"><Box/>
        <SceneNodeToggle values="Metres, Yards" selectedIndex="1"/>
        <Node Name="Metres"><Label Text="m"/></Node><Node Name="Yards"><Label Text="yd"/></Node></Node>)");
    Templates::Instantiate("Units", Root);
    // The index counts from 0, so 1 selects Yards. The inner parentheses are needed because
    // doctest cannot take apart an expression with && in it.
    CHECK((Shows("yd") && !Shows("m")));
    Tap("yd");
    CHECK((Shows("m") && !Shows("yd")));
}

TEST_CASE_FIXTURE(Shell::ShellTest, "A button of a template opens the popup that it names")
{
    Templates::Define("Ask", R"(<Use Template="Controls/PrimaryButton" Text="Ask">
        <PopupButton _popupId="ConfirmUnlinkAppleAccount"/></Use>)");
    Templates::Instantiate("Ask", Canvas->GetNode());
    Tap("Ask");
    Wait(0.5f);
    CHECK(Shows("Disconnect"));
    // The test holds no pointer to the popup, so it is closed through the manager.
    Shell::PopupManager::Hide();
}
