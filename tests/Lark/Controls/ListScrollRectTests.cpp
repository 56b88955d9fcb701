/*
 * Tests the geometry and the recycling of ListScrollRect with rows of known sizes. TestFiller
 * supplies the rows and counts how often it is asked and how many objects it has to make, while
 * Start puts the list on the fixture's view with fixed spacing and padding, so that places can be
 * worked out by hand. What a test changes in the filler's types or the view must be set before
 * Start, because the first step there builds the rows. CheckRows states the rule behind most of
 * this: the rows in use are consecutive and cover the view.
 */
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Shell/Navigation/Router.h"

#include <cmath>

#include <doctest/doctest.h>

#include "Lark/Shell/DynamicAdInputController.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Png.h"
#include "Stage/StageTest.h"
#include "Stage/Templates/Template.h"

using namespace Lark;
using namespace Lark::Controls;
using namespace Lark::Stage;

namespace {

// Rows of any heights, which remember what they were asked for.
class TestFiller : public Component, public IContentFiller {
public:
    // One entry for each item; its length is the item count. A test that changes it must rebuild
    // the list afterwards.
    std::vector<float> Heights;
    std::vector<int> Types;
    // Counts every call, while Made counts those that got no object to reuse. The gap between the
    // two shows the recycling.
    int Requests = 0;
    int Made = 0;
    bool IsHorizontal = false;

    Node* GetListItem(int index, int, Node* obj) override
    {
        ++Requests;
        if (!obj) {
            ++Made;
            obj = Node::Create("New");
            obj->SetAnchors({0, 0}, {1, 1});
            obj->SetSizeDelta({});
            // Rows start inactive, so CheckRows can tell whether the list has activated them.
            obj->SetActive(false);
            obj->AddComponent<Box>();
        }
        // The axis along the list is only known to be right once the list has anchored the row.
        obj->SetAnchors(IsHorizontal ? Vec2{0, 0} : Vec2{0, 1}, IsHorizontal ? Vec2{0, 1} : Vec2{1, 1});
        // Set on every call, since a reused row still has the size of another item.
        obj->SetSizeAlong(IsHorizontal ? 0 : 1, Heights[std::size_t(index)]);
        return obj;
    }
    int GetItemCount() override { return int(Heights.size()); }
    int GetItemType(int index) override { return Types.empty() ? 0 : Types[std::size_t(index)]; }
};

struct ListTest : StageTest {
    Node* View = AddBox(Root, "View", 90, 200, 900, 1000);
    Node* Content = AddBox(View, "Content", 0, 0, 900, 100);
    TestFiller* Filler = View->AddComponent<TestFiller>();
    ListScrollRect* List = nullptr;

    void Start(int count, float height, float spacing = 10)
    {
        Filler->Heights.assign(std::size_t(count), height);
        View->AddComponent<Box>();
        List = View->AddComponent<ListScrollRect>();
        List->Content = Content;
        // The list takes the node and finds the filler on it, so the filler must be added before.
        List->ContentFillerInterface = View;
        List->Spacing = spacing;
        List->Padding.Top = 20;
        List->Padding.Bottom = 30;
        Step();
    }
    Node* Row(int index) const
    {
        // Null when the item has no row at present. Place doesn't check this, so ask it only for
        // rows in use.
        auto const info = List->Pool.GetInUse(index);
        return info ? info->Obj.Get() : nullptr;
    }
    // Distance of the row's upper edge from the view's.
    float Place(int index) const { return View->WorldRect().Top() - Row(index)->WorldRect().Top(); }
    int First() const
    {
        // Stays at this huge number when no row is in use.
        int first = 1 << 30;
        for (auto const& row : List->Pool.InUse())
            first = std::min(first, row->Index);
        return first;
    }
    // Rows follow each other without gaps, in their order, and cover the view.
    void CheckRows() const
    {
        auto const first = First();
        auto const count = int(List->Pool.InUse().size());
        for (int i = first; i < first + count; ++i) {
            // As many indices as there are rows, each with a row of its own: this rules out both
            // holes and duplicates.
            REQUIRE(Row(i));
            CHECK(Row(i)->IsActiveInHierarchy());
            if (i > first)
                CHECK(Place(i) == doctest::Approx(Place(i - 1) + Row(i - 1)->Height() + List->Spacing).epsilon(0.001));
        }
        // If there are items above, the first row in use may leave at most the spacing free at the
        // top.
        if (first > 0)
            CHECK(Place(first) <= List->Spacing + 0.1f);
        // The same at the lower edge: if more items follow, the last row and its spacing must
        // reach the end of the view.
        if (first + count < List->ItemCount())
            CHECK(Place(first + count - 1) + Row(first + count - 1)->Height() + List->Spacing
                >= List->ViewportSize() - 0.1f);
    }
};

}

TEST_CASE_FIXTURE(ListTest, "Only rows in view exist, and they are used again")
{
    Start(1000, 190);
    CHECK(List->ItemCount() == 1000);
    CHECK(List->ContentSize() == doctest::Approx(20 + 1000 * 190 + 999 * 10 + 30));
    // The rows begin at 20, 220, 420, 620 and 820. The sixth would begin at 1020, below a view
    // that is 1000 high.
    CHECK(List->Pool.InUse().size() == 5);
    CHECK(Row(3)->Name() == "listItem: index3  itemType0");
    CHECK(Place(0) == doctest::Approx(20));

    for (int i = 0; i < 5; ++i) {
        // Y grows upwards, so the finger moves up and the list goes on towards its end.
        Drag({500, 1000}, {500, 1600}, 5);
        CheckRows();
    }
    Wait(3);
    CheckRows();
    CHECK(First() > 15);
    // At most six rows of 190 with gaps of 10 reach into 1000, so eight objects leave room for
    // little more than one spare at either end.
    CHECK(Filler->Made <= 8);

    // Back at the top the first row has its place.
    List->SetVerticalPosition(1);
    Step(2);
    CHECK(First() == 0);
    CHECK(Place(0) == doctest::Approx(20).epsilon(0.001));
    CheckRows();
}

TEST_CASE_FIXTURE(ListTest, "Rows show where the phone covers the view, but the last one comes to rest above")
{
    auto const covered = View->WorldRect().Bottom() + 80;
    // Covers the lowest 80 of the view. It is shared by all scroll views, so the test sets it back
    // to 0 at its end.
    ScrollView::CoveredPixels = covered;
    Start(50, 190);
    auto const lowest = [this] { return Row(First() + int(List->Pool.InUse().size()) - 1)->WorldRect().Bottom(); };
    CHECK(lowest() < covered);
    // 0 is the end of the content and 1 its top.
    List->SetVerticalPosition(0);
    Wait(1);
    CHECK(First() > 40);
    CHECK(lowest() == doctest::Approx(covered + List->Padding.Bottom).epsilon(0.01));
    CHECK(List->SpaceBelow() == doctest::Approx(0).epsilon(0.1));
    ScrollView::CoveredPixels = 0;
}

TEST_CASE_FIXTURE(ListTest, "Rows of any sizes keep their places while the estimate is corrected")
{
    Start(400, 100);
    for (std::size_t i = 0; i < Filler->Heights.size(); ++i)
        Filler->Heights[i] = 60.f + float((i * 37) % 11) * 40;
    List->Rebuild(300, 0);
    Step();
    CHECK(Place(300) == doctest::Approx(20).epsilon(0.001)); // As the first row would stand.
    // Upwards through rows that were never seen: what is on the screen moves with the finger and nothing else.
    for (int i = 0; i < 40; ++i) {
        // The row after the first one is watched, as it stays in use while unseen rows are built
        // above it. Their real heights differ from the estimate, and the list must absorb that
        // without a jump.
        auto const anchor = First() + 1;
        auto const before = Place(anchor);
        List->SetContentPosition(List->ContentPosition() + 150);
        Step();
        if (Row(anchor))
            CHECK(Place(anchor) == doctest::Approx(before + 150).epsilon(0.001));
        CheckRows();
    }
    // Rows are 260 high on average, so about 300 of them with spacing make 81000. 600 steps of 200
    // are ample, and the limit ends the loop if the list never arrives.
    for (int i = 0; i < 600 && First() > 0; ++i) {
        List->SetContentPosition(std::min(0.f, List->ContentPosition() + 200));
        Step();
    }
    CHECK(First() == 0);
    List->SetContentPosition(0);
    CHECK(Place(0) == doctest::Approx(20).epsilon(0.001));

    // All the way down the content ends with the last row and the padding.
    List->SetVerticalPosition(0);
    Wait(1);
    REQUIRE(Row(399));
    CHECK(Place(399) + Row(399)->Height() + 30 == doctest::Approx(1000).epsilon(0.001));
    CheckRows();
}

TEST_CASE_FIXTURE(ListTest, "A rebuild keeps the view; fewer rows pull it back")
{
    Start(100, 190);
    // Row 25 begins at 20 + 25 * 200 = 5020, so it is the first one in view, with 30 of it cut
    // off.
    List->SetContentPosition(-5050);
    Step();
    auto const first = First();
    auto const place = Place(first);
    for (int i = 0; i < 5; ++i) {
        List->LazyRebuild();
        Step();
        // Compared with the place before the first rebuild, not the previous one, so that small
        // shifts can't add up unnoticed.
        CHECK(First() == first);
        CHECK(Place(first) == doctest::Approx(place).epsilon(0.001));
    }
    // The very same objects for the same rows.
    auto const object = Row(first + 1);
    List->Refresh();
    CHECK(Row(first + 1) == object);

    // Ten rows make 20 + 1900 + 90 + 30 = 2040, so the view can stand at 1040 at most and has to
    // come back from 5050.
    Filler->Heights.resize(10);
    List->LazyRebuild();
    Step();
    CHECK(Place(9) + 190 + 30 == doctest::Approx(1000).epsilon(0.001));

    Filler->Heights.resize(2);
    List->Rebuild();
    // Two rows make 440, less than the view, so there is nothing to scroll.
    CHECK(List->ViewportPosition() == 0);
    CHECK(List->Pool.InUse().size() == 2);

    Filler->Heights.clear();
    List->Rebuild();
    CHECK(List->ItemCount() == 0);
    CHECK(List->Pool.InUse().empty());
    // The padding remains: 20 + 30.
    CHECK(List->ContentSize() == 50);
}

TEST_CASE_FIXTURE(ListTest, "A row that grows moves those after it")
{
    Start(100, 190);
    auto const size = List->ContentSize();
    // The list doesn't notice a changed size by itself; Refit measures the rows again.
    Row(1)->SetHeight(490);
    List->Refit(true);
    CHECK(Place(1) == doctest::Approx(220));
    CHECK(Place(2) == doctest::Approx(720));
    CHECK(List->ContentSize() == doctest::Approx(size + 300));
    Step();
    // It began at 820 and now begins at 1120.
    CHECK(Row(4) == nullptr); // Out of view now.
}

TEST_CASE_FIXTURE(ListTest, "A row above the view that grows moves nothing in it")
{
    Start(100, 190);
    // That is 414, and the second row ends at 410. Its spacing still reaches into the view, so it
    // is in use and can grow.
    List->SetContentPosition(-(20 + 190 + 10 + 190 + 4)); // The second row ends just above it.
    auto const place = Place(2);
    Row(1)->SetHeight(490);
    List->Refit(true);
    // The rows below were pushed down by 300, so the list has to move its position by as much.
    CHECK(Place(2) == doctest::Approx(place));
    Step(2);
    CHECK(Place(2) == doctest::Approx(place));
    CheckRows();
}

TEST_CASE_FIXTURE(ListTest, "Pooled rows go to items of their type, the same item first")
{
    Filler->Types.resize(100);
    for (std::size_t i = 0; i < 100; ++i)
        Filler->Types[i] = int(i % 2);
    Start(100, 190);
    auto const second = Row(2);
    List->SetContentPosition(-2000);
    Step();
    for (auto const& row : List->Pool.InUse())
        CHECK(row->ItemType == row->Index % 2);
    List->SetContentPosition(0);
    Step();
    CHECK(Row(2)->Name() == "listItem: index2  itemType0");

    List->Pool.PoolInUse();
    auto const pooled = List->Pool.InPool().back()->Obj.Get();
    auto const type = List->Pool.InPool().back()->ItemType;
    // Item 77 was never in view, so no pooled row can be its former one. Get falls back to the
    // type and takes the latest row of it.
    CHECK(List->Pool.Get(type, 77).Obj == pooled);
    CHECK(second);
}

TEST_CASE_FIXTURE(ListTest, "A timed scroll arrives in time, unless a finger or the mouse wheel stops it")
{
    Start(100, 190);
    // There are 100 rows, so this index doesn't exist. The call must not disturb the one that
    // follows.
    List->ScrollToListItem(200, 0, 500);
    List->ScrollToListItem(40, 0, 500);
    Step(5);
    CHECK(List->ViewportPosition() > 0);
    CHECK(List->ViewportPosition() < 4000);
    Wait(0.6f);
    // Doctest multiplies epsilon by one plus the larger value, so around 0 this allows a deviation
    // of just under 1.
    CHECK(Place(40) == doctest::Approx(0).epsilon(0.5));

    List->ScrollToListItem(99, 0, 500); // Ends with the content.
    Wait(0.6f);
    // Row 99 begins at 19820, but the content of 20040 ends the scroll at 19040, so the row can't
    // reach the top.
    CHECK(List->SpaceBelow() == doctest::Approx(0).epsilon(0.01));

    List->ScrollToListItem(0, 0, 5000);
    Step(20);
    Drag({500, 1000}, {500, 1030}, 3);
    // Takes away the momentum of the drag, so that any movement after this could come only from
    // the timed scroll.
    List->StopMovement();
    auto const rest = List->ViewportPosition();
    CHECK(rest > 1000);
    Wait(4);
    CHECK(List->ViewportPosition() == rest);

    List->ScrollToListItem(0, 0, 5000);
    TheScene.GetInput().Wheel({500, 1000}, {0, 1});
    Wait(4);
    // One notch of the wheel moves the list by 160. Had the timed scroll gone on, it would have
    // ended far above.
    CHECK(List->ViewportPosition() == doctest::Approx(rest - 160));
}

TEST_CASE_FIXTURE(ListTest, "A drag keeps the advertisements still, and always gives their input back")
{
    Services::Initialize();
    auto const controller = std::make_shared<Shell::DynamicAdInputController>(Shell::Router::History(), 500.0f, 0.0f);
    Services::Instance()->Register(controller);
    Start(100, 190);

    Press({500, 1000});
    Move({500, 1050});
    CHECK(controller->IsInputDisabled());
    Release({500, 1050});
    // The input comes back a short while after the release, not at once.
    CHECK(controller->IsInputDisabled());
    // The next drag isn't cut short by the end of the one before.
    Press({500, 1000});
    Move({500, 1050});
    // Longer than that delay: the return still pending from the first drag must have been
    // cancelled by the second.
    Wait(0.3f);
    CHECK(controller->IsInputDisabled());
    Release({500, 1050});
    Wait(0.2f);
    CHECK_FALSE(controller->IsInputDisabled());

    // Forbidden during a drag, scrolling still ends it.
    Press({500, 1000});
    Move({500, 1050});
    List->DisableScroll = true;
    Release({500, 1050});
    Wait(0.2f);
    CHECK_FALSE(controller->IsInputDisabled());
    auto const place = List->ViewportPosition();
    Drag({500, 1000}, {500, 1300});
    CHECK(List->ViewportPosition() == place);
    List->DisableScroll = false;

    Press({500, 1000});
    Move({500, 1050});
    View->SetActive(false);
    // No wait here: a list that is switched off runs no more frames, so it has to give the input
    // back immediately.
    CHECK_FALSE(controller->IsInputDisabled());
    Release({500, 1050});
    View->SetActive(true);
    Drag({500, 1000}, {500, 1050});
    CHECK(controller->IsInputDisabled());
    // The delay after the release is still running, so the destruction itself must return the
    // input.
    View->DestroyNow(); // Just after it.
    CHECK_FALSE(controller->IsInputDisabled());
    // The services are global and would otherwise stay registered for later tests.
    Services::Dispose();
}

TEST_CASE_FIXTURE(ListTest, "A drag across the list moves what contains it")
{
    auto const outer = AddBox(Root, "Outer", 0, 0, 1080, 1900);
    auto const pages = AddBox(outer, "Pages", 0, 0, 3000, 1900);
    auto const pager = outer->AddComponent<ScrollView>();
    pager->Content = pages;
    pager->IsHorizontal = true;
    pager->IsVertical = false;
    View->SetParent(pages);
    Start(100, 190);

    Press({800, 1000});
    // 100 across and 5 along settles the direction for this touch. The next move has 300 along,
    // but still belongs to the pager.
    Move({700, 1005});
    Move({400, 1300});
    CHECK(pages->AnchoredPosition().X < -250);
    CHECK(List->ViewportPosition() == 0);
    // A list that goes meanwhile doesn't leave the pager hanging.
    View->SetActive(false);
    CHECK_FALSE(pager->IsDragging());
    Release({400, 1300});
}

TEST_CASE_FIXTURE(ListTest, "A horizontal list, a list of a few rows, and a view of nothing but padding")
{
    Filler->IsHorizontal = true;
    Filler->Heights.assign(50, 190);
    List = View->AddComponent<ListScrollRect>();
    List->Content = Content;
    List->ContentFillerInterface = View;
    List->ScrollDir = ScrollDirection::Horizontal;
    List->Spacing = 10;
    // The view is 900 wide, so no row reaches into it, yet the list keeps one in use.
    List->Padding.Left = 1200; // More than the view is wide.
    Step();
    CHECK(List->Pool.InUse().size() == 1);
    List->SetContentPosition(-1200);
    Step();
    CHECK(Row(0)->WorldRect().Left() == doctest::Approx(90));
    // Row 4 begins at 4 * 200 = 800, still inside the view.
    CHECK(Row(4));

    // Builds all 50 rows at once. From then on scrolling asks the filler for nothing, as the
    // unchanged count shows.
    List->InitializeNonRecyclable();
    CHECK(List->Pool.InUse().size() == 50);
    CHECK(List->ContentSize() == doctest::Approx(1200 + 50 * 200 - 10));
    auto const requests = Filler->Requests;
    List->SetContentPosition(-5000);
    Step();
    CHECK(Filler->Requests == requests);
}

TEST_CASE_FIXTURE(ListTest, "Rows without an object or a size do no harm")
{
    class Faulty : public TestFiller {
    public:
        Node* GetListItem(int index, int type, Node* obj) override
        {
            return index == 3 ? nullptr : TestFiller::GetListItem(index, type, obj);
        }
    };
    // The fixture's view already has a filler. All three pointers are replaced, because the old
    // nodes are gone, and before Start, which uses them.
    View->DestroyNow();
    View = AddBox(Root, "View", 90, 200, 900, 1000);
    Content = AddBox(View, "Content", 0, 0, 900, 100);
    Filler = View->AddComponent<Faulty>();
    Start(3000, 190);
    CHECK(Row(3) == nullptr);
    // An item without an object leaves a hole, but the rows after it are built all the same.
    CHECK(Row(4));

    // Rows without height or spacing never fill the view, so the usual reason to stop building
    // doesn't arise, and a limit has to end it.
    Filler->Heights.assign(6000, 0);
    List->Spacing = 0;
    List->FullRebuild(); // Stops before it has built all.
    CHECK(List->Pool.InUse().size() + List->Pool.InPool().size() < 2600);
    Step(3);
}
