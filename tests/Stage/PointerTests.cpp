/*
 * Plays touches against buttons, toggles, scroll views and gestures and checks who reacts, and in
 * which order. Press, Move, Release, Tap and Drag feed the scene's input in screen coordinates
 * that count from the lower left, whereas AddBox counts from the upper left. Handlers write to a
 * text or a counter, often the shared Events, which Take returns and empties. What matters in most
 * cases is which of several candidates gets the touch: the button, the area around it, the list or
 * a cover in front.
 */
#include "Stage/StageTest.h"

#include "Core/UnhandledExceptions.h"
#include "Stage/Controls/Control.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Controls/SelectionLook.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Input/Gestures.h"

#include <doctest/doctest.h>

using namespace Lark::Stage;

namespace {

std::string Events;

class Dragger : public Component,
                public PotentialDragHandler,
                public BeginDragHandler,
                public DragHandler,
                public EndDragHandler {
public:
    // Gives up the drag from within its first event.
    bool Cancels = false;
    void OnPotentialDrag(PointerEvent&) override { Events += "potential "; }
    void OnBeginDrag(PointerEvent&) override { Events += "begin "; }
    void OnDrag(PointerEvent& event) override
    {
        Events += "drag ";
        if (Cancels)
            event.CancelDrag();
    }
    void OnEndDrag(PointerEvent&) override { Events += "end "; }
};

class PointerTest : public StageTest {
public:
    PointerTest()
    {
        Events.clear();
        Area->AddComponent<Box>();
        // The area itself catches no touch and hears of drags through the button inside it.
        Area->GetComponent<Box>()->CatchesPointer = false;
        Inner->AddComponent<Box>();
        TheButton = Inner->AddComponent<Button>();
        TheButton->OnClick.Add(TheButton, [] { Events += "click "; });
    }
    std::string Take() { return std::exchange(Events, {}); }

    Node* Area = AddBox(Root, "Area", 0, 0, 600, 600);
    // Members are set up in the order they are declared, so Area has to stand before this one.
    Node* Inner = AddBox(Area, "Button", 100, 100, 200, 200);
    Button* TheButton = nullptr;
    // The button's centre is 200 from the left and 200 from the top of a screen 1920 high: 1920 -
    // 200 = 1720.
    Vec2 Middle{200, 1720}; // Of the button, from the lower left corner of the screen.
};

}

TEST_CASE_FIXTURE(PointerTest, "A tap is a click, a drag of the area around the button is none")
{
    Area->AddComponent<Dragger>();
    Tap(Middle);
    CHECK(Take() == "potential click ");
    Press(Middle);
    Move(Middle + Vec2{5, 0});
    // A shift of 5 still counts as holding still, so the button stays pressed and no drag begins.
    // At 50 the drag takes the finger away from it.
    CHECK(TheButton->IsPressed());
    Move(Middle + Vec2{50, 0});
    CHECK_FALSE(TheButton->IsPressed());
    Move(Middle);
    // The finger is back over the button, but having dragged it no longer makes a click.
    Release(Middle);
    CHECK(Take() == "potential begin drag drag end ");
}

TEST_CASE_FIXTURE(PointerTest, "A button that fails ends neither the program nor the next tap")
{
    std::string told;
    auto const telling = Lark::OnUnhandledException().Add([&](std::string const& text) { told = text; });
    // Added after the listener of the fixture, so the click is noted before this one throws. The
    // second tap shows that the input wasn't left half-way through a press.
    TheButton->OnClick.Add(TheButton, [] { throw std::runtime_error("Out of bounds"); });
    Tap(Middle);
    CHECK(told == "A touch failed: std::runtime_error: Out of bounds");
    Tap(Middle);
    CHECK(Take() == "click click ");
}

TEST_CASE_FIXTURE(PointerTest, "After a cancelled drag the finger does nothing until it is lifted")
{
    Area->AddComponent<Dragger>()->Cancels = true;
    Press(Middle);
    Move(Middle + Vec2{50, 0});
    Move(Middle + Vec2{90, 0});
    Release(Middle);
    // The move to 90 brings no further drag, the end comes once, and lifting the finger over the
    // button isn't a click.
    CHECK(Take() == "potential begin drag end ");
}

TEST_CASE_FIXTURE(PointerTest, "What lies in front gets the touch, unless it lets pointers through")
{
    auto const cover = AddBox(Root, "Cover", 0, 0, 600, 600)->AddComponent<Box>();
    auto const group = cover->GetNode()->AddComponent<CanvasGroup>();
    // Being invisible doesn't let a touch through; that takes BlocksPointers, or CatchesPointer on
    // the box itself.
    group->SetAlpha(0);
    Tap(Middle);
    CHECK(Take().empty());
    group->BlocksPointers = false;
    Tap(Middle);
    CHECK(Take() == "click ");
    group->BlocksPointers = true;
    cover->CatchesPointer = false;
    Tap(Middle);
    CHECK(Take() == "click ");
    // The flag of a group also reaches the button below it in the tree.
    Area->AddComponent<CanvasGroup>()->IsInteractable = false;
    Tap(Middle);
    CHECK(Take().empty());
}

TEST_CASE_FIXTURE(PointerTest, "Press and release that come together take a frame each")
{
    auto& input = TheScene.GetInput();
    // Both arrive before a frame has run. If one frame took them together, the button would never
    // be seen as held.
    input.PointerDown(0, Middle);
    input.PointerUp(0, Middle);
    Step();
    CHECK(input.WasPressed());
    CHECK(input.IsHeld());
    Step();
    CHECK(input.WasReleased());
    CHECK(Take() == "click ");
}

TEST_CASE_FIXTURE(PointerTest, "Removing all listeners leaves those of the template")
{
    TheButton->OnClick.BindFromTemplate(TheButton, [] { Events += "template "; });
    Tap(Middle);
    // The template's listener runs first although it was bound later than the one from code.
    CHECK(Take() == "template click ");
    TheButton->OnClick.RemoveAll();
    Tap(Middle);
    CHECK(Take() == "template ");
}

TEST_CASE_FIXTURE(StageTest, "In a group the toggle that was on goes off before the other comes on")
{
    std::string events;
    auto const group = Root->AddComponent<ToggleGroup>();
    Toggle* toggles[2];
    for (int i = 0; i < 2; ++i) {
        toggles[i] = Node::Create("Toggle", Root)->AddComponent<Toggle>();
        toggles[i]->SetGroup(group);
        toggles[i]->OnValueChanged.Add(
            toggles[i], [&events, i](bool isOn) { events += std::to_string(i) + (isOn ? "on " : "off "); });
    }
    group->OnChosen.Add(group, [&](int which) { events += "chosen " + std::to_string(which); });
    // Switches the first toggle on silently, so the text begins with what the next line causes.
    toggles[0]->SetIsOnWithoutNotify(true);
    toggles[1]->SetIsOn(true);
    // The group reports its choice last, when both toggles are already in their new state.
    CHECK(events == "0off 1on chosen 1");
}

TEST_CASE_FIXTURE(
    StageTest, "A switch that goes back while it is hidden shows so afterwards, though its knob still moved")
{
    auto const node = AddBox(Root, "Switch", 0, 0, 200, 100);
    auto const slide = node->AddComponent<SelectionSlide>();
    slide->Target = AddBox(node, "Knob", 0, 0, 50, 50);
    slide->On = 70;
    slide->ShowSelected(true);
    // The first call places the knob without a slide, so its place can be read at once.
    float const on = slide->Target->AnchoredPosition().X;
    slide->ShowSelected(false);
    // Two frames bring the knob part of the way back. The rest of that slide must not go on after
    // the node is shown again, or it would carry the knob away from the place for on.
    Step(2);
    node->SetActive(false);
    slide->ShowSelected(true);
    node->SetActive(true);
    Wait(1);
    CHECK(slide->Target->AnchoredPosition().X == on);
}

TEST_CASE_FIXTURE(StageTest, "A scroll view follows the finger, coasts on and springs back")
{
    auto const view = AddBox(Root, "View", 0, 0, 1080, 1000);
    auto const content = AddBox(view, "Content", 0, 0, 1080, 3000);
    auto const scroll = view->AddComponent<ScrollView>();
    int changes = 0;
    scroll->OnValueChanged.Add(scroll, [&](Vec2) { ++changes; });
    scroll->Content = content;
    Step(2);
    CHECK(scroll->VerticalPosition() == 1);
    CHECK(changes == 0);

    Press({500, 1000});
    // This move starts the drag and isn't added to the scrolling: the ten moves of 40 after it
    // make the 400 checked below.
    Move({500, 1100});
    for (int i = 1; i <= 10; ++i)
        Move({500, 1100 + float(i) * 40});
    CHECK(content->AnchoredPosition().Y == 400);
    Release({500, 1500});
    Wait(0.5f);
    // Above 400 there is nothing but the momentum after the release.
    CHECK(content->AnchoredPosition().Y > 600);
    Wait(5);
    // Moving frames report a change each, so there are many; once the list rests, the reports have
    // to stop.
    auto const rest = std::exchange(changes, 0);
    CHECK(rest > 20);
    Wait(1);
    CHECK(changes == 0);

    scroll->SetVerticalPosition(1);
    Step();
    CHECK(changes == 1);
    Press({500, 1500});
    // The first move again just starts the drag; the second pulls the content down past its upper
    // end, which puts the position above 1.
    Move({500, 1450});
    Move({500, 1000});
    CHECK(content->AnchoredPosition().Y < -150);
    CHECK(scroll->VerticalPosition() > 1);
    Release({500, 1000});
    Wait(2);
    // The tolerance allows for a spring that comes arbitrarily close to its end.
    CHECK(std::fabs(content->AnchoredPosition().Y) < 0.02f);
}

TEST_CASE_FIXTURE(StageTest, "A touch that stops a flung list opens none of its rows")
{
    auto const view = AddBox(Root, "View", 0, 0, 1080, 1900);
    auto const content = AddBox(view, "Content", 0, 0, 1080, 20000);
    view->AddComponent<ScrollView>()->Content = content;
    auto const row = AddBox(content, "Row", 0, 0, 1080, 20000);
    row->AddComponent<Box>();
    int clicks = 0;
    row->AddComponent<Button>()->OnClick.Add(row, [&] { ++clicks; });
    Press({500, 500});
    for (int i = 1; i <= 8; ++i)
        Move({500, 500 + float(i) * 80});
    Release({500, 1140});
    // The list is still coasting when the finger comes down again.
    Wait(0.5f);

    Press({500, 900});
    // Read right after the press, since the touch itself has to stop the list.
    auto const place = content->AnchoredPosition();
    Wait(0.1f);
    CHECK_FALSE(row->GetComponent<Button>()->IsPressed());
    Release({500, 900});
    CHECK(clicks == 0);
    CHECK(content->AnchoredPosition() == place);
    // The same touch on a list at rest is an ordinary click, so the earlier one was held back just
    // because of the movement.
    Tap({500, 900});
    CHECK(clicks == 1);
}

TEST_CASE_FIXTURE(StageTest, "Of two fingers on a list the first leads, and then the other goes on without a jump")
{
    auto const view = AddBox(Root, "View", 0, 0, 1080, 1900);
    auto const content = AddBox(view, "Content", 0, 0, 1080, 9000);
    auto const scroll = view->AddComponent<ScrollView>();
    scroll->Content = content;
    // Without momentum the content moves by what the fingers do and nothing else, so exact places
    // can be compared.
    scroll->HasInertia = false;
    Step(2);
    auto const at = [&] { return std::lround(content->AnchoredPosition().Y); };
    Press({500, 400}, 1);
    Move({500, 430}, 1);
    Move({500, 530}, 1);
    // The move to 430 starts the drag, and the 100 from there to 530 count.
    CHECK(at() == 100);
    Press({500, 1200}, 2);
    Move({500, 1300}, 2);
    // The second finger has moved by 100, but the first one is still leading.
    CHECK(at() == 100);
    Move({500, 540}, 1);
    CHECK(at() == 110);
    Release({500, 540}, 1);
    // The second finger takes over here without moving the content, whatever its distance from the
    // first. The next 40 then lead from 110 to 150.
    Move({500, 1310}, 2);
    Move({500, 1350}, 2);
    CHECK(at() == 150);
    Release({500, 1350}, 2);
    CHECK(at() == 150);
}

TEST_CASE_FIXTURE(StageTest, "Gestures run beside the pointer events")
{
    std::string events;
    auto const swipe = Root->AddComponent<SwipeGesture>();
    auto const pinch = Root->AddComponent<PinchGesture>();
    auto const area = AddBox(Root, "Area", 0, 0, 1080, 1920);
    area->AddComponent<Box>();
    auto const press = area->AddComponent<LongPressGesture>();
    auto const a = swipe->OnGesture.Add(
        [&](Gesture& gesture) { events += gesture.Direction == SwipeDirection::Left ? "left " : "other "; });
    float scale = 0;
    auto const b = pinch->OnGesture.Add([&](Gesture& gesture) { scale = gesture.Scale; });
    auto const c = press->OnGesture.Add(
        [&](Gesture& gesture) { events += gesture.Phase == GesturePhase::Started ? "long " : "up "; });
    Drag({800, 500}, {300, 520});
    CHECK(events == "left ");
    events.clear();
    Press({500, 500});
    // The long press is reported while the finger is still down, and its end when it lifts.
    Wait(0.6f);
    Release({500, 500});
    CHECK(events == "long up ");
    Tap({500, 500});
    // Neither a tap nor a short drag may leave a timer behind that later reports a long press.
    Drag({500, 500}, {540, 500}, 2);
    Wait(1); // Nobody rests on it any more.
    // The cover catches the touch, so the area below must not notice how long it lasts. The text
    // is still the old one afterwards.
    auto const cover = AddBox(Root, "Cover", 0, 0, 1080, 1920);
    cover->AddComponent<Box>();
    Press({500, 500});
    Wait(0.6f);
    Release({500, 500});
    cover->DestroyNow();
    CHECK(events == "long up ");
    Press({500, 500}, 0);
    Press({600, 500}, 1);
    Move({650, 500}, 1);
    Move({700, 500}, 1);
    // The fingers went from 100 apart to 200. The scale counts from the distance at the press, not
    // from the 150 in between.
    CHECK(scale == doctest::Approx(2));
    Release({500, 500}, 0);
    Release({700, 500}, 1);
}
