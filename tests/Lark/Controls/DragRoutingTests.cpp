/*
 * Builds small pages from markup, moves a simulated finger over them and checks who takes the
 * drag: a page or the strip inside it, a text field or the page under it, or a row lifted out of a
 * list. Build puts the markup into a node called Page and lets it settle, and Find then looks
 * nodes up by name. Y counts upwards, so dragging a page up raises the Y of its content.
 */
#include "Lark/Controls/Lists/DragRouting.h"
#include "Lark/Controls/Lists/UIDraggableElement.h"

#include <doctest/doctest.h>

#include "Lark/Controls/Lists/ScrollRectEx.h"
#include "Stage/Drawing/Box.h"
#include "Stage/StageTest.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/InputField.h"

namespace Lark::Controls {

using namespace Stage;
using doctest::Approx;

namespace {

struct RoutingTest : StageTest {
    // The content is pasted inside the tag of Page, so components at its start, such as Box and
    // ScrollView, belong to Page itself, while nodes become its children.
    void Build(std::string const& content)
    {
        Templates::Define("Test/Routing", "<Node><Node Name=\"Page\">" + content + "</Node></Node>");
        Templates::Instantiate("Test/Routing", Root);
        Step(2);
    }
    Node* Find(std::string_view name) const { return Root->FindDeep(name); }
};

}

TEST_CASE_FIXTURE(RoutingTest, "A strip leaves the drags across it to the page")
{
    Build(R"(<Box/><ScrollView Content="Content"/><Node Name="Content" Top="0" Height="4000">
        <Node Name="Strip" Top="0" Height="400"><Box/><ScrollView Content="Cards" IsHorizontal="true" IsVertical="false" HasInertia="false"/><BlockScrollRect/>
            <Node Name="Cards" Left="0" Width="3000"/></Node></Node>)");
    Drag({500, 1600}, {500, 1800});
    CHECK(Find("Content")->AnchoredPosition().Y > 100);
    CHECK(Find("Cards")->AnchoredPosition().X == 0);
    // Ends what motion the first drag has left and puts the content back, so that the point at
    // 1600 lies on the strip again for the sideways drag.
    Find("Page")->GetComponent<ScrollView>()->StopMovement();
    Find("Content")->SetAnchoredY(0);
    Step();
    auto const y = Find("Content")->AnchoredPosition().Y;
    Drag({500, 1600}, {300, 1600});
    CHECK(Find("Cards")->AnchoredPosition().X < -100);
    CHECK(Find("Content")->AnchoredPosition().Y == Approx(y));
}

TEST_CASE_FIXTURE(RoutingTest, "A tap on a field edits it, a drag scrolls the page")
{
    Build(R"(<Box/><ScrollView Content="Content"/><Node Name="Content" Top="0" Height="4000">
        <Node Name="Field" Top="0" Height="200"><Box/><InputField/><ScrollRectInputFieldFixer/><Node Name="Text"><Label/></Node></Node></Node>)");
    auto const field = Find("Field")->GetComponent<InputField>();
    // Beside the fixer the field starts disabled. The drag must leave it unselected, so that the
    // page and not the field answers.
    CHECK_FALSE(field->IsEnabled());
    Drag({500, 1800}, {500, 1850});
    CHECK(Find("Content")->AnchoredPosition().Y > 10);
    CHECK_FALSE(field->IsSelected());
    Tap(Find("Field"));
    CHECK(field->IsSelected());
}

TEST_CASE_FIXTURE(RoutingTest, "A page creeps along until it is touched")
{
    Build(
        R"(<Box/><ScrollView Content="Content"/><ScrollRectAutoScroller _scrollSpeed="0.1"/><Node Name="Content" Top="0" Height="4000"/>)");
    auto const view = Find("Page")->GetComponent<ScrollView>();
    // Position 1 is the top. After half a second the page still rests there; a second later it has
    // crept more than a twentieth of the way.
    Wait(0.5f);
    CHECK(view->VerticalPosition() == 1);
    Wait(1);
    auto const position = view->VerticalPosition();
    CHECK(position < 0.95f);
    Tap({500, 500});
    auto const touched = view->VerticalPosition();
    Wait(1);
    CHECK(view->VerticalPosition() == Approx(touched));
    // Switching the page off and on must not set it creeping again once it has been touched.
    Find("Page")->SetActive(false);
    Find("Page")->SetActive(true);
    Wait(2);
    CHECK(view->VerticalPosition() == Approx(touched));
}

TEST_CASE_FIXTURE(RoutingTest, "Elements are dragged into another order")
{
    Templates::Define("Test/Gap", "<Node Height=\"200\"/>");
    std::string rows;
    for (auto const name : {"A", "B", "C"})
        rows += std::string("<Node Name=\"") + name
            + R"(" Height="200"><Box/><UIDraggableElement _placeHolderTemplate="Test/Gap" floaterParent="Floater"/></Node>)";
    Build(
        R"(<Node Name="List" Top="0" Height="600"><VerticalLayoutGroup/>)" + rows + R"(</Node><Node Name="Floater"/>)");
    // Joins the names of the active children from top to bottom. A lifted row is missing, as it
    // then belongs to Floater, and its placeholder counts as Gap.
    auto const order = [&] {
        std::string names;
        for (auto const& child : Find("List")->Children())
            names += child->IsSelfActive() ? child->Name() : "";
        return names;
    };
    // The rows are 200 high from 1920 down, so A has its centre at 1820 and is taken 30 above it.
    // At 1800 the centre is therefore 1770, and at 1600 it is 1570, below B's centre at 1620, so
    // the gap comes after B.
    Press({500, 1850});
    Move({500, 1800});
    CHECK(Find("A")->Parent()->Name() == "Floater");
    CHECK(Find("A")->WorldRect().Center().Y == Approx(1770)); // Held where it was taken.
    Move({500, 1600});
    CHECK(order() == "BGapC");
    Release({500, 1600});
    CHECK(order() == "BAC");
    // C now fills 1320 to 1520. It is taken near its lower edge and carried past both other rows.
    Drag({500, 1350}, {500, 1850});
    CHECK(order() == "CBA");
}

}
