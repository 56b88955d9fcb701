/*
 * Checks the layout groups, fitters and elements by building small trees and comparing the
 * resulting rectangles. Changes are settled either by a frame, which picks up whatever was marked
 * as changed, or by Layout::Rebuild, which works at once on the node it is given. The last case
 * sets the two against each other: after random changes, the frame's partial work must match a
 * full rebuild.
 */
#include "Stage/StageTest.h"

#include "Stage/Layout/Fitters.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Layout/LayoutGroups.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/Label.h"

#include <doctest/doctest.h>

#include <cmath>
#include <random>

using namespace Lark::Stage;

namespace {

LayoutElement* AddElement(Node* parent, float width, float height)
{
    auto const element = Node::Create("Element", parent)->AddComponent<LayoutElement>();
    element->SetPreferredWidth(width);
    element->SetPreferredHeight(height);
    return element;
}

// Place and size, counted from the parent's upper left corner.
Rect PlaceOf(Node* node)
{
    auto const rect = node->WorldRect();
    auto const parent = node->Parent()->WorldRect();
    // World rectangles grow upwards, so the distance down from the parent's upper edge is the
    // difference of the two tops, not of the Y values.
    return {rect.X - parent.X, parent.Top() - rect.Top(), rect.Width, rect.Height};
}

}

TEST_CASE_FIXTURE(StageTest, "A row gives its children what they ask for and the rest to the flexible one")
{
    auto const row = AddBox(Root, "Row", 0, 0, 600, 100);
    auto const group = row->AddComponent<HorizontalLayoutGroup>();
    group->SetSpacing(10);
    group->SetPadding({.Left = 20, .Right = 30, .Top = 5, .Bottom = 5});
    auto const first = AddElement(row, 100, 40)->GetNode();
    auto const second = AddElement(row, 50, 40);
    auto const third = AddElement(row, 100, 40)->GetNode();
    second->SetFlexibleWidth(1);
    Step();
    // Of the 600, padding takes 50 and spacing 20, which leaves 530. The children ask for 250
    // together, and the flexible one gets the other 280 on top of its 50. So it runs from 20 + 100
    // + 10 = 130 to 460, and the third starts at 470.
    CHECK(PlaceOf(first) == Rect{20, 5, 100, 40});
    CHECK(PlaceOf(second->GetNode()) == Rect{130, 5, 330, 40});
    CHECK(PlaceOf(third) == Rect{470, 5, 100, 40});

    second->GetNode()->SetActive(false);
    Step();
    // A hidden child takes up neither width nor spacing: 20 + 100 + 10 = 130.
    CHECK(PlaceOf(third).X == 130);
    group->SetChildAlignment(Alignment::MiddleRight);
    Step();
    // The right edge is 600 - 30 = 570, so the last child starts at 470. Upright, 90 remain inside
    // the padding, and a child of 40 is centred at 5 + 25 = 30.
    CHECK(PlaceOf(third) == Rect{470, 30, 100, 40});
}

TEST_CASE_FIXTURE(StageTest, "One rebuild settles nested groups and fitters around a text that wraps")
{
    auto const column = AddBox(Root, "Column", 0, 0, 400, 10);
    column->AddComponent<VerticalLayoutGroup>()->SetSpacing(8);
    // The fitter has to replace the height of 10 given above, while the width of 400 stays and
    // decides where the text wraps.
    column->AddComponent<ContentSizeFitter>()->SetFit(FitMode::Unconstrained, FitMode::PreferredSize);
    auto const card = Node::Create("Card", column);
    card->AddComponent<VerticalLayoutGroup>()->SetPadding({10, 10, 10, 10});
    auto const label = Node::Create("Label", card)->AddComponent<Label>();
    auto const last = AddElement(column, 0, 50)->GetNode();
    label->SetText("One line");
    Layout::Rebuild(column);
    auto const line = label->GetNode()->Height();
    CHECK(line > 20);
    // The 20 is the card's padding above and below, 8 the column's spacing and 50 the last
    // element.
    CHECK(column->Height() == line + 20 + 8 + 50);

    label->SetText("A text that is far too long for a single line of this width, so it takes several of them");
    // The text's height depends on its width, so one call has to settle widths from the outside in
    // before heights can be added up from the inside out.
    Layout::Rebuild(column);
    CHECK(label->LineCount() >= 4);
    CHECK(label->GetNode()->Height() > line * 3);
    CHECK(column->Height() == label->GetNode()->Height() + 20 + 8 + 50);
    CHECK(PlaceOf(last).Y == column->Height() - 50);
    auto const height = column->Height();
    // A settled layout must not drift when it is rebuilt.
    Layout::Rebuild(column);
    CHECK(column->Height() == height);

    // The same without being asked.
    label->SetText("One line");
    Step();
    CHECK(column->Height() == line + 20 + 8 + 50);
}

TEST_CASE_FIXTURE(StageTest, "The groups above follow what was laid out at once")
{
    auto const column = AddBox(Root, "Column", 0, 0, 400, 600);
    column->AddComponent<VerticalLayoutGroup>();
    auto const first = Node::Create("First", column);
    first->AddComponent<VerticalLayoutGroup>();
    auto const part = Node::Create("Part", first);
    part->SetHeight(100);
    auto const second = Node::Create("Second", column);
    Step();
    part->SetHeight(150);
    // This settles the inner group before the frame does. The column must still learn that First
    // has grown, or Second would stay at 100.
    Layout::Rebuild(first);
    Step();
    CHECK(PlaceOf(second).Y == 150);
}

TEST_CASE_FIXTURE(StageTest, "Code can give a child of a group another size than its template did")
{
    Templates::Define("SizedRows", R"(<Node>
        <VerticalLayoutGroup/>
        <Node Name="First" Height="100"/>
        <Node Name="Second" Height="100"/>
    </Node>)");
    auto const rows = Templates::Instantiate("SizedRows", Root);
    Step();
    rows->Child(0)->SetHeight(150);
    Step();
    // If the height from the markup came back with the layout, Second would stay at 100.
    CHECK(PlaceOf(rows->Child(1)) == Rect{0, 150, 1080, 100});
}

TEST_CASE_FIXTURE(StageTest, "Of several elements on a node the highest priority that says something decides")
{
    auto const node = Node::Create("Node", Root);
    auto const low = node->AddComponent<LayoutElement>();
    auto const high = node->AddComponent<LayoutElement>();
    low->SetLayoutPriority(-99999);
    low->SetMinHeight(0);
    low->SetPreferredWidth(70);
    high->SetMinHeight(30);
    CHECK(Layout::MinSize(node, 1) == 30);
    // Axis 0 is the width and 1 the height. Neither element sets a preferred height, so the
    // minimum of 30 is the floor for it; the 0 from the lower priority doesn't count.
    CHECK(Layout::PreferredSize(node, 1) == 30);
    // The higher element says nothing about the width, so the lower one is asked in spite of its
    // priority.
    CHECK(Layout::PreferredSize(node, 0) == 70);
}

TEST_CASE_FIXTURE(StageTest, "A grid fills rows from the upper left corner")
{
    auto const grid = AddBox(Root, "Grid", 0, 0, 320, 400);
    auto const group = grid->AddComponent<GridLayoutGroup>();
    group->SetSpacing({10, 20});
    for (int i = 0; i < 4; ++i)
        Node::Create("Cell", grid);
    Step();
    // Three cells of 100 with two gaps of 10 fill the 320 exactly, so the third still fits at 220
    // and the fourth begins the next row at 100 + 20 = 120.
    CHECK(PlaceOf(grid->Child(2)) == Rect{220, 0, 100, 100});
    CHECK(PlaceOf(grid->Child(3)) == Rect{0, 120, 100, 100});
    // Two rows and the gap between them: 100 + 20 + 100.
    CHECK(Layout::PreferredSize(grid, 1) == 220);
}

TEST_CASE_FIXTURE(StageTest, "The aspect ratio is width by height")
{
    auto const frame = AddBox(Root, "Frame", 0, 0, 400, 200);
    auto const picture = Node::Create("Picture", frame);
    auto const fitter = picture->AddComponent<AspectRatioFitter>();
    fitter->SetAspectRatio(1);
    fitter->SetMode(AspectMode::FitInParent);
    // Fitting takes the smaller side of 400 x 200 for the square, enveloping the larger.
    CHECK(picture->Size() == Vec2{200, 200});
    fitter->SetMode(AspectMode::EnvelopeParent);
    CHECK(picture->Size() == Vec2{400, 400});
    frame->SetSize({100, 300});
    // The fitter follows a new size of the parent at once, without a frame: the larger side of 100
    // x 300 is 300.
    CHECK(picture->Size() == Vec2{300, 300});
}

TEST_CASE_FIXTURE(StageTest, "After any changes the layout is the same as one done from scratch")
{
    // The fixed seed repeats the same sequence of changes in every run, so a failure can be
    // reproduced.
    std::mt19937 random(7);
    auto const pick = [&](int count) { return int(random() % unsigned(count)); };
    std::vector<Node*> nodes{AddBox(Root, "Top", 0, 0, 900, 1500)};
    nodes[0]->AddComponent<VerticalLayoutGroup>();
    auto const add = [&] {
        auto const node = Node::Create("Node", nodes[std::size_t(pick(int(nodes.size())))]);
        // Kinds 4 and 5 both give a label, which makes labels twice as frequent as any other kind.
        auto const kind = pick(6);
        if (kind == 0)
            node->AddComponent<HorizontalLayoutGroup>()->SetSpacing(float(pick(20)));
        else if (kind == 1)
            node->AddComponent<VerticalLayoutGroup>()->SetPadding({3, 3, 3, 3});
        else if (kind == 2)
            node->Stretch();
        else if (kind == 3)
            node->AddComponent<LayoutElement>();
        else
            node->AddComponent<Label>();
        if (kind < 2 && pick(3) == 0)
            node->AddComponent<ContentSizeFitter>()->SetFit(FitMode::Unconstrained, FitMode::PreferredSize);
        nodes.push_back(node);
    };
    for (int i = 0; i < 60; ++i)
        add();
    // Hidden nodes are left out. Nothing is shown, hidden or added between the two calls in a
    // round, so equal indices mean the same node.
    auto const sizes = [&] {
        std::vector<Rect> result;
        for (auto const node : nodes) {
            if (node->IsActiveInHierarchy())
                result.push_back(node->WorldRect());
        }
        return result;
    };
    int different = 0;
    for (int round = 0; round < 300; ++round) {
        // Makes one to three changes. Index 0 is never picked below, so the top node keeps its
        // size and stays visible.
        for (int i = pick(3); i >= 0; --i) {
            auto const node = nodes[std::size_t(1 + pick(int(nodes.size()) - 1))];
            auto const change = pick(6);
            // The kind of node goes before the kind of change: an element gets a new height
            // whatever was drawn, and a label a new text for half of the draws. For other nodes,
            // draws below 3 change nothing.
            if (auto const label = node->GetComponent<Label>(); label && change < 3)
                label->SetText(std::string(std::size_t(pick(60)), 'w') + " " + std::string(std::size_t(pick(60)), 'i'));
            else if (auto const element = node->GetComponent<LayoutElement>())
                element->SetPreferredHeight(float(pick(200)));
            else if (change == 3)
                node->SetActive(!node->IsSelfActive());
            else if (change == 4)
                node->SetSize({float(50 + pick(300)), float(50 + pick(300))});
            else if (change == 5)
                add();
        }
        Step();
        auto const own = sizes();
        // The reference is rebuilt twice, to give sizes that depend on each other a second pass.
        // The next round then starts from this state.
        Layout::Rebuild(nodes[0]);
        Layout::Rebuild(nodes[0]);
        auto const whole = sizes();
        for (std::size_t i = 0; i < own.size(); ++i) {
            // A node counts once per round, however many of its four values are off by more than
            // 0.05.
            different += std::fabs(own[i].X - whole[i].X) > 0.05f || std::fabs(own[i].Y - whole[i].Y) > 0.05f
                || std::fabs(own[i].Width - whole[i].Width) > 0.05f
                || std::fabs(own[i].Height - whole[i].Height) > 0.05f;
        }
    }
    CHECK(different == 0);
}
