/*
 * Checks how nodes are taken from pools and given back, with one small component and two templates
 * that stand for a card and a list of rows. A pool can be asked for by template name, by a node
 * within a template or by a field that holds another template. The fixture defines the templates
 * and empties the pools, which are shared by all cases, and a counter in OnCreate tells fresh
 * components from reused ones. Nodes are compared by pointer, so the order in which they come back
 * matters to the checks.
 */
#include "Stage/PoolingSystem.h"

#include "Stage/Controls/Control.h"
#include "Stage/Layout/LayoutGroups.h"
#include "Stage/StageTest.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/Label.h"

#include <doctest/doctest.h>

using namespace Lark::Stage;

namespace {

int Creations = 0;

// A list as screens write them: with a row in a file of its own and one within the same template.
class PoolTestList : public Component {
public:
    Lark::Handle<PoolTestList> _card; // The card's own component.
    Lark::Handle<Node> _row;
    int Chosen = 0;
    void OnClick_Row(int value) { Chosen = value; }

    static Lark::MemberTable const& Members()
    {
        static auto const table = Lark::MemberTable::Of<PoolTestList>({
            Lark::Field<&PoolTestList::_card>(),
            Lark::Field<&PoolTestList::_row>(),
            Lark::Field<&PoolTestList::Chosen>(),
            Lark::Handler<&PoolTestList::OnClick_Row>(),
        });
        return table;
    }

protected:
    void OnCreate() override { ++Creations; }
};
// Runs before the first case, so the tag PoolTestList is known when the fixture's templates are
// read.
ComponentType const Registered = ComponentType::Add<PoolTestList>("PoolTestList");

struct PoolTest : StageTest {
    PoolTest()
    {
        // Pools outlive a case. Without this, a card left by an earlier case could be handed out
        // again and the counts of Creations would be off.
        PoolingSystem::ResetAll();
        Creations = 0;
        Templates::Define("PoolTest/Card", R"xml(<Node Width="300" Height="80"><PoolTestList Chosen="7"/></Node>)xml");
        // _card names a template while _row names a node further down in this same one. The
        // delimiter xml is needed because OnClick_Row(3)" contains the two characters that would
        // end a plain raw string.
        Templates::Define("PoolTest/List", R"xml(
            <Node>
                <PoolTestList _card="PoolTest/Card" _row="Row"/>
                <Node Name="Rows"><VerticalLayoutGroup/></Node>
                <Node Name="Row" Height="120" Active="false">
                    <HorizontalLayoutGroup/>
                    <Button OnClick="OnClick_Row(3)"/>
                    <Box Color="#FFFFFF"/>
                    <Node Name="Title" Width="50"><Label Text="first"/></Node>
                </Node>
            </Node>)xml");
    }
};

}

TEST_CASE_FIXTURE(PoolTest, "A node that was given back comes again, unless somebody destroyed it")
{
    CHECK(PoolingSystem::Get("") == nullptr);
    CHECK(PoolingSystem::Get("PoolTest/Missing") == nullptr);

    auto const first = PoolingSystem::Get("PoolTest/Card");
    auto const second = PoolingSystem::Get("PoolTest/Card");
    REQUIRE(second);
    CHECK(first != second);
    // A node comes inactive and without a parent, so whoever takes it must place it and switch it
    // on.
    CHECK_FALSE(first->IsSelfActive());
    CHECK(first->Parent() == nullptr);

    first->SetParent(Root);
    first->SetActive(true);
    PoolingSystem::Release(first);
    // Had it counted twice, the pool would hold first, first, second. The Get below would take one
    // first, and the next Get would hand out the same node while it is in use.
    PoolingSystem::Release(first); // Twice counts once.
    CHECK(first->Parent() == nullptr);
    CHECK_FALSE(first->IsSelfActive());
    PoolingSystem::Release(second);
    CHECK(PoolingSystem::Get("PoolTest/Card") == first);

    // Destroyed while it waits in the pool, so the next Get has to pass over it and build a new
    // card. That makes three creations: first, second and third.
    second->DestroyNow();
    auto const third = PoolingSystem::Get<PoolTestList>("PoolTest/Card");
    REQUIRE(third);
    CHECK(third->GetNode() != first);
    CHECK(third->Chosen == 7);
    CHECK(Creations == 3);

    PoolingSystem::ResetAll();
    // The reset came while first was in use, so its release no longer brings it back under the
    // card's name.
    PoolingSystem::Release(first);
    CHECK(PoolingSystem::Get("PoolTest/Card") != first);
}

TEST_CASE_FIXTURE(PoolTest, "Children are given back from the last to the first, and what isn't pooled is destroyed")
{
    auto const list = Templates::Instantiate<PoolTestList>("PoolTest/List", Root);
    auto const rows = list->GetNode()->FindDeep("Rows");
    std::vector<Node*> children;
    for (int i = 0; i < 3; ++i)
        children.push_back(PoolingExtensions::AddChildren(rows, list->_row.Get()));
    // A handle, since it turns null when the node is destroyed, where a plain pointer couldn't be
    // checked.
    Lark::Handle<Node> const plain = Node::Create("Plain", rows);
    PoolingSystem::ReleaseChildren(rows);
    CHECK(rows->ChildCount() == 0);
    CHECK_FALSE(plain);
    // The pool hands out what was released earliest. The children went back as 2, 1, 0 and so come
    // out as 2, 1, 0.
    for (int i = 2; i >= 0; --i)
        CHECK(PoolingSystem::Get(list->_row) == children[std::size_t(i)]);
}

TEST_CASE_FIXTURE(PoolTest, "A row within a template is copied as it was written, and calls whom it stands in")
{
    auto const list = Templates::Instantiate<PoolTestList>("PoolTest/List", Root);
    auto const rows = list->GetNode()->FindDeep("Rows");
    // Changes the live row after the list was built. The copy must still say "first", because it
    // is made from the template and not from this node.
    list->_row->FindDeep("Title")->GetComponent<Label>()->SetText("changed");

    auto const row = PoolingExtensions::AddChildren(rows, list->_row.Get());
    CHECK(row->Name() == "Row");
    CHECK(row->FindDeep("Title")->GetComponent<Label>()->Text() == "first");
    Step();
    CHECK(row->Height() == 120); // Though its own layout asks for less.
    Tap(row);
    CHECK(list->Chosen == 3);

    // In another list it calls that one.
    auto const other = Templates::Instantiate<PoolTestList>("PoolTest/List", Root);
    row->SetParent(other->GetNode()->FindDeep("Rows"));
    // Cleared so that a call that still went to the former list would show up as 3.
    list->Chosen = 0;
    Step();
    Tap(row);
    CHECK(other->Chosen == 3);
    CHECK(list->Chosen == 0);
}

TEST_CASE_FIXTURE(PoolTest, "A field can hold another template, which is never shown itself")
{
    auto const list = Templates::Instantiate<PoolTestList>("PoolTest/List", Root);
    REQUIRE(list->_card);
    // The field holds a model with the values of its template, yet OnCreate hasn't run for it, as
    // the count below shows.
    CHECK(list->_card->Chosen == 7);
    CHECK(Creations == 1); // The list's own.
    Step();
    CHECK_FALSE(list->_card->IsActiveAndEnabled());

    // Asked with a component's handle, the pool answers with the same component on a new copy, and
    // this one does run OnCreate.
    auto const card = PoolingSystem::Get(list->_card);
    REQUIRE(card);
    CHECK_FALSE(card->GetNode()->IsSelfActive());
    CHECK(card->GetNode()->Name() == "Card");
    CHECK(Creations == 2);
    card->GetNode()->SetParent(Root);
    card->GetNode()->SetActive(true);
    Step();
    CHECK(card->IsActiveAndEnabled());
}

TEST_CASE_FIXTURE(PoolTest, "A row with a canvas of its own keeps its place while it is in the pool")
{
    Templates::Define("Test/CanvasRow", R"(<Node Top="20" Height="160"><Canvas/></Node>)");
    auto const row = PoolingSystem::Get("Test/CanvasRow");
    PoolingSystem::Release(row);
    // In the pool the row has no parent, like the root canvas that fills the screen. A new screen
    // size at that moment must not replace its height of 160.
    TheScene.SetScreen({1080, 2400});
    auto const again = PoolingExtensions::AddChildren(Root, "Test/CanvasRow");
    again->SetActive(true);
    CHECK(again == row);
    CHECK(again->Height() == 160);
    // Y points up, so Top="20" becomes -20.
    CHECK(again->AnchoredPosition().Y == -20);
    PoolingSystem::Release(again);
    CHECK(again->SizeDelta().Y == 160);

    // The same template again, this time by its model node instead of its name.
    auto const copy = PoolingExtensions::AddChildren(Root, Templates::Model("Test/CanvasRow"));
    CHECK(copy->Height() == 160);
    CHECK(copy->AnchoredPosition().Y == -20);
}
