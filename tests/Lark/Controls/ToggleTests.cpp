/*
 * Each test builds a small tree of nodes from inline markup, works its toggle by a tap or a
 * setter, and reads the outcome from the nodes themselves: which are active, and their colour and
 * position. Whatever moves or fades goes on only with Step and Wait, so the checks after a change
 * depend on how much time was let pass. Where haptics matter, a simulated device records them.
 */
#include <doctest/doctest.h>

#include "Device/Haptics.h"
#include "Lark/Controls/Input/Buttons/ImageToggle.h"
#include "Lark/Controls/Input/Buttons/SelectionIndicator.h"
#include "Lark/Controls/Input/Buttons/TextToggle.h"
#include "Lark/Controls/Input/Buttons/ToggleGraphic.h"
#include "Stage/Drawing/Box.h"
#include "Stage/StageTest.h"
#include "Stage/Templates/Template.h"

using namespace Lark;
using namespace Lark::Controls;
using namespace Lark::Stage;

TEST_CASE_FIXTURE(StageTest, "A picture toggle changes with each tap while it is interactable")
{
    Templates::Define("Favourite", R"(<Use Template="Controls/IconToggle" On="favorite" Off="favorite_border"/>)");
    auto const toggle = Templates::Instantiate<ImageToggle>("Favourite", Root);
    Tap("icon:favorite_border");
    CHECK(toggle->IsOn());
    CHECK(Shows("icon:favorite"));
    toggle->SetInteractable(false);
    // The tap lands on the picture that is now shown, but changes nothing, since the toggle no
    // longer takes input.
    Tap("icon:favorite");
    CHECK(toggle->IsOn());
}

TEST_CASE_FIXTURE(StageTest, "A toggle of several texts goes round")
{
    Templates::Define(
        "Units", R"(<Node><Label/><MultiTextToggle values="metres, yards, feet" selectedIndex="2"/></Node>)");
    auto const toggle = Templates::Instantiate<MultiTextToggle>("Units", Root);
    int last = -1;
    toggle->onValueChanged.Add(toggle, [&](int index) { last = index; });
    // Index 2 of the three values is "feet", shown with a capital. The next step goes past the end
    // and so comes round to 0, "Metres".
    Tap("Feet");
    CHECK(last == 0);
    CHECK(Shows("Metres"));
    // A value that isn't in the list leaves the index where it was.
    toggle->SetValue("miles");
    CHECK(toggle->SelectedIndex() == 0);
    toggle->SetValue("yards");
    CHECK(Shows("Yards"));
    // The index is 1 by now, but SetValue doesn't raise onValueChanged, so the last index heard is
    // still that of the tap.
    CHECK(last == 0);
}

TEST_CASE_FIXTURE(StageTest, "A graphic that is switched back half-way returns from there in half the time")
{
    Templates::Define("Fading", R"(<Node><Box/><Toggle/><HapticToggle/>
        <ToggleGraphic _toggle="." _targetGraphic="Mark" _transitionType="Fade" _transitionDuration="0.4" _setStateOnTransition="true"/>
        <Node Name="Mark"><Box CatchesPointer="false"/></Node></Node>)");
    Device::StandIn<Device::SimulatedHaptic> haptic;
    auto const node = Templates::Instantiate("Fading", Root);
    auto const toggle = node->GetComponent<Toggle>();
    auto const mark = node->FindDeep("Mark");
    // The graphic needs a step to take over the state of its toggle, which is off; only then is
    // the mark hidden.
    Step();
    CHECK_FALSE(mark->IsSelfActive());
    toggle->SetIsOn(true);
    CHECK(haptic->Last == Device::HapticType::Light);
    Wait(0.2f);
    CHECK(mark->GetComponent<Box>()->Color().A == doctest::Approx(0.5).epsilon(0.1));
    // The fade in has come to 0.5 after 0.2 of its 0.4 seconds, so the way back takes 0.2: alpha
    // is about 0.25 after 0.1 seconds, and the end is passed at 0.25. The mark stays active until
    // then, or the fade out couldn't be seen.
    toggle->SetIsOn(false);
    Wait(0.1f);
    CHECK(mark->GetComponent<Box>()->Color().A == doctest::Approx(0.25).epsilon(0.2));
    CHECK(mark->IsSelfActive());
    Wait(0.15f);
    CHECK_FALSE(mark->IsSelfActive());
}

TEST_CASE_FIXTURE(StageTest, "A switch moves its knob, colours what follows it, and turns grey when it can't be used")
{
    Templates::Define("Switch", R"(<Node Width="200" Height="100"><Box/><Toggle OnValueChanged="OnToggleValueChanged"/>
        <ToggleHapticFeedback/><ToggleChangeColor _graphics="Knob" _colorOn="white" _colorOff="black"/>
        <ToggleTransitionGraphic _toggle="." _transformToMove="Knob" _startPosition="-40 9" _endPosition="40 9" _triggerHaptics="true">
            <_transitionGraphics _targetGraphic="." _activeColor="white" _disableColor="black"/></ToggleTransitionGraphic>
        <Node Name="Knob" Width="80" Height="80" Y="5"><Box CatchesPointer="false"/></Node></Node>)");
    Device::StandIn<Device::SimulatedHaptic> haptic;
    auto const node = Templates::Instantiate("Switch", Root);
    auto const knob = node->FindDeep("Knob");
    auto const isWhite = [](Node* of) { return of->GetComponent<Box>()->Color() == Color::White(); };
    CHECK_FALSE(isWhite(knob));
    Tap(node);
    Wait(0.5f);
    // Only X is taken from _endPosition: Y stays at the 5 of the template, not 9.
    CHECK(knob->AnchoredPosition() == Vec2{40, 5});
    CHECK(isWhite(knob));
    CHECK(haptic->Count == 2); // Of the tap and of the change.

    // This both gives the node its disabled colour at once and blocks the tap below, which leaves
    // the toggle on and adds no haptic.
    node->GetComponent<ToggleTransitionGraphic>()->SetInteractable(false);
    CHECK_FALSE(isWhite(node));
    Tap(node);
    CHECK(node->GetComponent<Toggle>()->IsOn());
    CHECK(haptic->Count == 2);
}

TEST_CASE_FIXTURE(StageTest, "What is chosen shows its marks and its colour")
{
    Templates::Define("Choice", R"(<Node><Box/><SelectionIndicator _objectsToToggle="Mark" _objectsToColor="."
        _selectedColor="white" _unselectedColor="black"/><Node Name="Mark"/></Node>)");
    auto const indicator = Templates::Instantiate<SelectionIndicator>("Choice", Root);
    // The mark is active in the template, so the first round must hide it and the second bring it
    // back.
    for (bool const isSelected : {false, true}) {
        indicator->SetSelection(isSelected);
        CHECK(indicator->GetNode()->Find("Mark")->IsSelfActive() == isSelected);
        CHECK((indicator->GetComponent<Box>()->Color() == Color::White()) == isSelected);
    }
}
