/*
 * Checks the components that make up single rows: rows that are swiped aside and deleted, rows
 * that snap open, rows to choose, headers, and rows that lead elsewhere. Build instantiates a
 * small template and returns the component under test, which is then driven by touches or direct
 * calls. For the swipe tests Rounds fills a real ListScrollRect and keeps the callbacks that
 * SlideToDelete hands out, so that a test can confirm or cancel as a dialog would. The animations
 * take time, hence the waits before the checks.
 */
#include "Lark/Controls/Lists/ListElementSidewaysSwipeComponent.h"
#include "Lark/Controls/Lists/ListRows.h"

#include <doctest/doctest.h>

#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Controls/Motion/DragComponents.h"
#include "Lark/Shell/ShellTest.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;
using doctest::Approx;

namespace {

// Three rows that can be swiped away.
struct Rounds : Component, IContentFiller {
    int GetItemCount() override { return int(Rows.size()); }
    int GetItemType(int) override { return 0; }
    Node* GetListItem(int index, int, Node* obj) override
    {
        // Null means that the list has no row to reuse. A reused one goes through Setup again
        // below, as it still belongs to another item.
        if (!obj)
            obj = Templates::Instantiate("Test/SwipeRow");
        Shown[std::size_t(index)] = obj;
        // A copy, because OnDelete runs much later and must name the item that the row had at
        // Setup.
        auto const name = Rows[std::size_t(index)];
        obj->GetComponent<SlideToDelete>()->Setup(
            {.InitButton = [this](auto yes, auto no) { Confirm = yes, Cancel = no; },
                .OnDelete = [this, name] { Events += "gone " + name + " "; }},
            List);
        return obj;
    }

    ListScrollRect* List = nullptr;
    std::vector<std::string> Rows{"a", "b", "c"};
    // Three null pointers: a 3 can't become a Node*, so the braces choose the constructor that
    // takes a size, unlike the list of strings above.
    std::vector<Node*> Shown{3};
    std::function<void()> Confirm; // Of the last row.
    std::function<void()> Cancel;
    std::string Events;
};
// Runs before the tests, so that their templates can use Test.Rounds as a tag.
ComponentType const Registered = ComponentType::Add<Rounds>("Test.Rounds");

struct RowTest : Shell::ShellTest {
    template<typename T>
    T* Build(std::string const& content)
    {
        // Each call defines the same name again, and the latest content counts, so a test may
        // build several rows in turn.
        Templates::Define("Test/Row", content);
        return Templates::Instantiate("Test/Row", Root)->template GetComponentInChildren<T>(true);
    }
};

}

TEST_CASE_FIXTURE(RowTest, "A row is swiped aside, and slides out of its list when it is deleted")
{
    Templates::Define(
        "Test/SwipeRow", R"(<Node Height="200"><Box/><DragEventSender/><ListElementSidewaysSwipeComponent/>
        <SlideToDelete _slider="." _dragEventSender="."/></Node>)");
    auto const rounds = Build<Rounds>(
        R"(<Node><Test.Rounds/><Node Name="List"><Mask/><ListScrollRect Content="Rows" contentFillerInterface="root"/>
        <Node Name="Rows"/></Node></Node>)");
    // GetListItem passes List on to Setup, so it has to be set before the steps in which the list
    // asks for its rows.
    rounds->List = rounds->GetNode()->GetComponentInChildren<ListScrollRect>();
    Step(3);
    auto const row = rounds->Shown[2];
    auto const x = [&] { return row->AnchoredPosition().X; };
    // The middle of the third row, which spans 400 to 600 from the top of a screen 1920 high.
    auto const y = 1920 - 500.f;
    Drag({800, y}, {692, y}); // A tenth of the screen is not enough.
    Wait(0.3f);
    CHECK(x() == 0);
    Drag({800, y}, {600, y});
    Wait(0.3f);
    // The finger went 200, but the row comes to rest at its open place of 300, not where it was
    // released.
    CHECK(x() == -300);
    rounds->Cancel();
    Wait(0.3f);
    CHECK(x() == 0);
    Drag({800, y}, {700, y + 400}); // Along the list.
    Wait(0.3f);
    CHECK(x() == 0);

    // Deletion has an order: the row slides out, then shrinks to a height of 1, and then OnDelete
    // is told. After the first 0.3 seconds nothing has been reported yet.
    rounds->Confirm();
    Wait(0.3f);
    CHECK(rounds->Events.empty());
    CHECK(x() < -1080);
    Wait(0.3f);
    CHECK(row->Height() == 1);
    CHECK(rounds->Events == "gone c ");
    // The list may reuse this object for another item, so Init must undo both the slide and the
    // shrinking.
    row->GetComponent<ListElementSidewaysSwipeComponent>()->Init();
    CHECK(row->Height() == 200);
    CHECK(x() == 0);

    row->GetComponent<SlideToDelete>()->Disable(); // Of another golfer's rounds.
    Drag({800, y}, {600, y});
    Wait(0.3f);
    CHECK(x() == 0);
}

TEST_CASE_FIXTURE(RowTest, "A touch stops a list of rows that can be swiped, and opens none")
{
    Templates::Define("Test/SwipeRow",
        R"(<Node Height="200"><Box/><Button/><DragEventSender/><ListElementSidewaysSwipeComponent/>
        <SlideToDelete _slider="." _dragEventSender="."/></Node>)");
    auto const rounds = Build<Rounds>(
        R"(<Node><Test.Rounds/><Node Name="List"><Mask/><ListScrollRect Content="Rows" contentFillerInterface="root"/>
        <Node Name="Rows"/></Node></Node>)");
    rounds->List = rounds->GetNode()->GetComponentInChildren<ListScrollRect>();
    // Both vectors grow together, because GetListItem indexes both without checking the range.
    rounds->Rows.resize(100);
    rounds->Shown.resize(100);
    Step(3);
    Drag({500, 400}, {500, 1000}, 5);
    auto const rolling = rounds->List->ViewportPosition();
    Step(3);
    // Makes sure that the list still rolls by itself after the finger has left; otherwise the
    // press would have nothing to stop.
    REQUIRE(rounds->List->ViewportPosition() > rolling + 50);
    Press({500, 900});
    auto const stopped = rounds->List->ViewportPosition();
    // The row has a Button here. The press that stops the list must not count as a click on it.
    CHECK_FALSE(TheScene.GetInput().HeldPointers().at(0)->IsEligibleForClick);
    Wait(0.2f);
    CHECK(rounds->List->ViewportPosition() == stopped);
}

TEST_CASE_FIXTURE(RowTest, "A row with its own scroll view snaps open or closed")
{
    auto const row = Build<UISlideableListElement>(
        R"(<Node Top="0" Height="200"><Box/><ScrollView Content="Content" IsVertical="false" IsHorizontal="true" HasInertia="false"/>
        <UISlideableListElement/><Node Name="Content" Left="0" Width="1480"/></Node>)");
    auto const view = row->GetComponent<ScrollView>();
    Step(2);
    // The content is 400 wider than a screen of 1080. A drag of 300 is past the middle and snaps
    // to 1, while the drag of 100 below falls back to 0.
    Drag({800, 1820}, {500, 1820});
    Wait(0.3f);
    CHECK(view->HorizontalPosition() == Approx(1));
    Tap({500, 500}); // Elsewhere.
    Wait(0.3f);
    CHECK(view->HorizontalPosition() == Approx(0));
    Drag({800, 1820}, {700, 1820});
    Wait(0.3f);
    CHECK(view->HorizontalPosition() == Approx(0));
}

TEST_CASE_FIXTURE(RowTest, "Rows to choose")
{
    auto const object =
        Build<UIListObject>(R"(<Node><UIListObject titleText="Title" subtitleText="Subtitle" _selectedIcon="Check"/>
        <Node Name="Title"><Label/></Node><Node Name="Subtitle"><Label/></Node><Node Name="Check"/></Node>)");
    int taps = 0;
    object->SetData("Bogey", "One over par", [&] { ++taps; }, true);
    CHECK(Shows("One over par"));
    CHECK(object->GetNode()->FindDeep("Check")->IsSelfActive());
    object->OnClick_Select();
    // The second click finds the choice already made: the callback runs once for one SetData.
    object->OnClick_Select();
    CHECK(taps == 1);
    object->SetData("Par", "", {}, false);
    // An empty subtitle hides its node, and an empty callback is accepted.
    CHECK_FALSE(object->GetNode()->FindDeep("Subtitle")->IsSelfActive());

    auto const header = Build<ListHeader>(
        R"(<Node><ListHeader _text="Title" _viewAllButton="All"/><Node Name="Title"><Label/></Node><Node Name="All"/></Node>)");
    header->Setup("Friends", "/nowhere", true);
    CHECK(Shows("FRIENDS"));
    CHECK_FALSE(header->GetNode()->FindDeep("All")->IsSelfActive());
    header->Setup("Friends", "/landingpage");
    CHECK(header->GetNode()->FindDeep("All")->IsSelfActive());
}

TEST_CASE_FIXTURE(RowTest, "Rows that lead on")
{
    auto const button = Build<UIListButton>(
        R"(<Node><UIListButton targetId="privacy" listButtonTitleObjectLocalize="Title"/><Node Name="Title"><Label/></Node></Node>)");
    std::string opened;
    // Must do nothing as long as SettingsViewReference is unset.
    button->ChangeSubView(); // Nobody listens yet.
    button->SettingsViewReference = [&](std::string const& id) { opened = id; };
    button->ChangeSubView();
    CHECK(opened == "privacy");
    button->SetTitle("Cancel");
    CHECK(Shows("Cancel"));

    auto const end = Build<EndofListElement>(
        R"(<Node><EndofListElement/><Node Name="Search"><Box/><InputField/><Node><Label/></Node></Node></Node>)");
    auto const search = end->GetNode()->FindDeep("Search")->GetComponent<InputField>();
    end->SetData(search);
    // A click on the end of the list leads the golfer back to the search field that SetData was
    // given.
    end->OnClickThis();
    CHECK(search->IsSelected());
}

}
