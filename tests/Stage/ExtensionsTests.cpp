/*
 * Checks the helper functions around components and nodes: delayed actions and layouts, places
 * within a view, and calls that must put up with null or missing things. Delays are measured by
 * stepping frames and looking at a flag, a counter or a child's place; the geometry is compared
 * with numbers that follow from the boxes set up.
 */
#include "Stage/ComponentExtensions.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/TransformExtensions.h"

#include "Stage/Controls/ScrollView.h"
#include "Stage/Layout/LayoutGroups.h"
#include "Stage/StageTest.h"

#include <doctest/doctest.h>

using namespace Lark::Stage;

TEST_CASE_FIXTURE(StageTest, "Actions wait for their frame or time, and go with their node")
{
    auto const group = AddBox(Root, "Panel", 0, 0, 100, 100)->AddComponent<VerticalLayoutGroup>();
    // Pairs of the frames asked for and the frames it takes: -1 and 0 still wait for one. The
    // limit of ten below ends the loop if the action never runs.
    for (auto const& [frames, wanted] : {std::pair(-1, 1), std::pair(0, 1), std::pair(1, 1), std::pair(3, 3)}) {
        int passed = 0;
        bool hasRun = false;
        ComponentExtensions::RunActionAfterFrames(group, frames, [&] { hasRun = true; });
        while (!hasRun && passed < 10) {
            Step();
            ++passed;
        }
        CHECK(passed == wanted);
    }

    int calls = 0;
    auto const count = [&] { ++calls; };
    // An empty time span doesn't run the action within the call either, but in the next frame.
    ComponentExtensions::RunActionAfter(group, {}, count);
    CHECK(calls == 0);
    Step();
    CHECK(calls == 1);
    ComponentExtensions::RunActionAfter(group, Lark::TimeSpan::FromMilliseconds(100), count);
    Step(4);
    CHECK(calls == 1);
    Step(4);
    CHECK(calls == 2);

    ComponentExtensions::RebuildLayoutEndOfFrame(group, count);
    Step();
    CHECK(calls == 3);
    ComponentExtensions::RebuildLayoutNextFrame(group, count);
    // Hiding the node drops the action that is still pending, so the count stays at 3.
    group->GetNode()->SetActive(false);
    Step(3);
    CHECK(calls == 3);
}

TEST_CASE_FIXTURE(StageTest, "Places and depths of nodes")
{
    auto const view = AddBox(Root, "View", 100, 100, 400, 400);
    auto const content = AddBox(view, "Content", 0, 0, 400, 900);
    auto const same = AddBox(view, "Same", 0, 0, 400, 400);
    auto const row = AddBox(content, "Row", 0, 500, 400, 100);
    CHECK(TransformExtensions::IsInside(same, view));
    CHECK_FALSE(TransformExtensions::IsInside(row, view));
    // The row ends 500 + 100 = 600 below the top of a view that is 400 high, which leaves 200.
    CHECK(TransformExtensions::DistanceToViewPortBottom(row, view) == doctest::Approx(200));
    CHECK(TransformExtensions::DistanceToViewPortBottom(row, nullptr) == 0);
    CHECK(TransformExtensions::GetDeepestChildCount(view) == 2);
    // The second argument is where the count starts, and a row without children adds nothing to
    // it.
    CHECK(TransformExtensions::GetDeepestChildCount(row, 5) == 5);

    auto const scroll = view->AddComponent<ScrollView>();
    scroll->Content = content;
    ScrollRectExtensions::FocusOnTarget(scroll, row, 20);
    // The row's 500 plus the margin of 20. That is more than the 900 - 400 = 500 the content can
    // scroll, so the target isn't held to that range.
    CHECK(ScrollRectExtensions::GetAnchoredPositionY(scroll) == 520);

    SceneNodeExtensions::SetActiveIfNeeded(nullptr, true);
    CHECK_FALSE(SceneNodeExtensions::TrySetComponentState<ScrollView>(row, false));
    CHECK(SceneNodeExtensions::TrySetComponentState<ScrollView>(view, false));
    CHECK_FALSE(scroll->IsEnabled());
    CHECK(SceneNodeUtils::InstantiateResource("  ") == nullptr);
}

TEST_CASE_FIXTURE(StageTest, "A delayed layout takes place on inactive nodes, and survives what is gone")
{
    auto const panel = AddBox(Root, "Panel", 0, 0, 100, 100);
    auto const group = panel->AddComponent<VerticalLayoutGroup>();
    auto const child = AddBox(panel, "Child", 30, 30, 10, 10);
    panel->SetActive(false);
    TransformExtensions::ForceRebuildContentDelayed(panel, 20);
    LayoutGroupExtensions::ForceRebuildDelayed(group, 40);
    Step(3);
    // The child began 30 below the top; another place shows that the group has laid it out
    // although the panel is hidden.
    CHECK(child->AnchoredPosition().Y != -30);
    panel->DestroyNow();
    Step(3);
}
