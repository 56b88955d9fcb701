/*
 * Checks the life of nodes and components, their routines and their placement. Recorder and Waiter
 * write what happens to them into the shared Steps, and Take returns that text and empties it, so
 * a check sees what came since the last one. This makes the order of calls part of the result, as
 * well as whether something happens within a call or waits for the next frame.
 */
#include "Stage/StageTest.h"

#include <doctest/doctest.h>

#include <string>

using namespace Lark::Stage;

namespace {

std::string Steps;

class Recorder : public Component {
public:
    // Makes the component hide its own node in the middle of being disabled, while the tree is
    // still passing on an ancestor's change.
    bool HidesItself = false;

protected:
    void OnCreate() override { Steps += "create "; }
    void OnEnable() override { Steps += "enable "; }
    void OnStart() override { Steps += "start "; }
    void OnUpdate() override { Steps += "update "; }
    void OnLateUpdate() override { Steps += "late "; }
    void OnDisable() override
    {
        Steps += "disable ";
        if (HidesItself)
            GetNode()->SetActive(false);
    }
    void OnDestroy() override { Steps += "destroy "; }
};

class NodeTest : public StageTest {
public:
    // Steps outlives a case, so leftovers of the one before have to go first.
    NodeTest() { Steps.clear(); }
    std::string Take() { return std::exchange(Steps, {}); }
};

class Waiter : public Component {
public:
    // The name is taken by value because the routine goes on after the call has returned, when a
    // reference to the caller's temporary would dangle.
    Routine Run(RoutineWait wait, std::string name)
    {
        Steps += name + "0 ";
        co_await wait;
        Steps += name + "1 ";
    }
};

}

TEST_CASE_FIXTURE(NodeTest, "The steps of a component run in their order")
{
    auto const node = Node::Create("Node", Root);
    node->AddComponent<Recorder>();
    // Creating and enabling happen within AddComponent; the start waits for the first frame.
    CHECK(Take() == "create enable ");
    Step();
    CHECK(Take() == "start update late ");
    node->SetActive(false);
    CHECK(Take() == "disable ");
    Step();
    CHECK(Take().empty());
    node->SetActive(true);
    Step();
    // The start comes once in a component's life and isn't repeated when the node is shown again.
    CHECK(Take() == "enable update late ");
    node->DestroyNow();
    CHECK(Take() == "disable destroy ");
}

TEST_CASE_FIXTURE(NodeTest, "On an inactive node a component is created, not enabled")
{
    auto const parent = Node::Create("Parent", Root);
    auto const node = Node::Create("Node", parent);
    parent->SetActive(false);
    node->AddComponent<Recorder>();
    CHECK(Take() == "create ");
    CHECK(node->IsSelfActive());
    CHECK_FALSE(node->IsActiveInHierarchy());
    parent->SetActive(true);
    CHECK(Take() == "enable ");
}

TEST_CASE_FIXTURE(NodeTest, "A node that hides itself while an ancestor is hidden stays hidden")
{
    auto const parent = Node::Create("Parent", Root);
    auto const node = Node::Create("Node", parent);
    node->AddComponent<Recorder>()->HidesItself = true;
    parent->SetActive(false);
    parent->SetActive(true);
    // No second enable follows: the node switched itself off while the parent went down, and that
    // must outlast the parent's return.
    CHECK(Take() == "create enable disable ");
    CHECK_FALSE(node->IsSelfActive());
}

TEST_CASE_FIXTURE(NodeTest, "A destroyed node's handles test false at once, and its own code may go on")
{
    // Destroys its node and then still reads the name from it. The node's memory therefore has to
    // last until the update returns, even though handles to it test false by then.
    struct Suicide : Component {
        void OnUpdate() override
        {
            GetNode()->DestroyNow();
            Steps += GetNode()->Name();
        }
    };
    auto const node = Node::Create("Node", Root);
    Lark::Handle<Node> const handle(node);
    Lark::Handle<Component> const component(node->AddComponent<Suicide>());
    Step();
    CHECK(Take() == "Node");
    CHECK_FALSE(handle);
    CHECK_FALSE(component);
    CHECK(Root->ChildCount() == 0);
}

TEST_CASE_FIXTURE(StageTest, "A component that another one enables again in the same frame is updated once in the next")
{
    struct Counter : Component {
        int Updates = 0, LateUpdates = 0;
        void OnUpdate() override { ++Updates; }
        void OnLateUpdate() override { ++LateUpdates; }
    };
    struct Waker : Component {
        Node* Sleeper = nullptr;
        void OnUpdate() override { Sleeper->SetActive(true); }
        void OnLateUpdate() override { Sleeper->SetActive(true); }
    };
    auto* const sleeper = Node::Create("Sleeper", Root);
    auto* const counter = sleeper->AddComponent<Counter>();
    // The Waker comes after the sleeper in the tree and wakes it in the middle of a frame.
    Node::Create("Waker", Root)->AddComponent<Waker>()->Sleeper = sleeper;
    Step(2);
    sleeper->SetActive(false);
    Step();
    // The frame of the waking itself isn't judged. In the next one, a component that was entered
    // twice would count 2.
    counter->Updates = counter->LateUpdates = 0;
    Step();
    CHECK(counter->Updates == 1);
    CHECK(counter->LateUpdates == 1);
}

TEST_CASE_FIXTURE(NodeTest, "Routines begin in the call, wait at least a frame and end with their node")
{
    auto const node = Node::Create("Node", Root);
    auto const waiter = node->AddComponent<Waiter>();
    waiter->StartRoutine(waiter->Run(NextFrame(), "a"));
    waiter->StartRoutine(waiter->Run(EndOfFrame(), "b"));
    waiter->StartRoutine(waiter->Run(WaitSeconds(0.1f), "c"));
    CHECK(Take() == "a0 b0 c0 ");
    Step();
    // Both waits end in the first frame after the call, and the end of the frame comes after the
    // routines that wait for the next one.
    CHECK(Take() == "a1 b1 ");
    // Disabling the component doesn't stop its routine; hiding the node does, as shown below.
    waiter->SetEnabled(false);
    Step(6);
    CHECK(Take() == "c1 ");

    auto const stopped = waiter->StartRoutine(waiter->Run(NextFrame(), "d"));
    node->SetActive(false);
    CHECK(stopped.IsCompleted());
    CHECK_FALSE(bool(Take().find("d1") != std::string::npos));
    waiter->StartRoutine(waiter->Run(NextFrame(), "e"));
    Step(2);
    // On a hidden node a routine doesn't even begin, or e0 would be here.
    CHECK(Take().empty());
}

TEST_CASE_FIXTURE(NodeTest, "Anchors, pivot and offsets place a node in its parent")
{
    auto const parent = Node::Create("Parent", Root);
    parent->SetSize({400, 200});
    auto const node = Node::Create("Node", parent);
    node->SetAnchors({0, 0}, {1, 0.5f});
    node->SetOffsetMin({10, 20});
    node->SetOffsetMax({-30, 0});
    // The anchors span 400 x 100 of the parent. The offsets take 10 + 30 off the width and 20 off
    // the height, and the size delta is that difference: -40 and -20.
    CHECK(node->Size() == Vec2{360, 80});
    CHECK(node->SizeDelta() == Vec2{-40, -20});
    CHECK(node->OffsetMin() == Vec2{10, 20});
    CHECK(node->OffsetMax() == Vec2{-30, 0});

    parent->SetSize({500, 200});
    // A stretched node grows with its parent: 500 - 40 = 460.
    CHECK(node->Width() == 460);
    node->SetWidth(100);
    CHECK(node->Width() == 100);
    CHECK(node->AnchorMax() == Vec2{1, 0.5f});

    // The screen is 1080 x 1920, and the parent stands in its middle.
    CHECK(parent->WorldRect() == Rect{290, 860, 500, 200});
    parent->SetRotation(90);
    // The lower left corner lies at (-250, -100) from the centre (540, 960). A quarter turn to the
    // left makes that (100, -250), which is (640, 710) on the screen.
    CHECK(parent->WorldCorners()[0].X == doctest::Approx(640));
    CHECK(parent->WorldCorners()[0].Y == doctest::Approx(710));
}

TEST_CASE_FIXTURE(NodeTest, "Moving in the tree keeps the local or the world place")
{
    auto const left = AddBox(Root, "Left", 0, 0, 100, 100);
    auto const right = AddBox(Root, "Right", 500, 0, 100, 100);
    auto const node = AddBox(left, "Node", 10, 10, 20, 20);
    node->SetParent(right);
    CHECK(node->AnchoredPosition() == Vec2{10, -10});
    // The local place of 10 is kept, so in the right box it means 500 + 10. With true, it is the
    // 510 that stays.
    CHECK(node->WorldRect().X == 510);
    node->SetParent(left, true);
    CHECK(node->WorldRect().X == 510);
    // A node can't be its own parent, so the call changes nothing.
    node->SetParent(node);
    CHECK(node->Parent() == left);
}
