/*
 * Drives an ItemList through its loading, empty, failed and filled states and checks what the
 * golfer can read, tap and scroll. Tests hand over rows directly with Show, or call ShowPagesFrom,
 * whose pager sends requests that Answer serves with runs of numbers, which a lambda turns into
 * rows. The two server flags are shared between the test and the handler, so set them before the
 * step that triggers a fetch. Shows suits what must hold at once, Sees what first has to arrive
 * from the server.
 */
#include "Lark/Controls/Lists/ItemList.h"

#include <atomic>
#include <numeric>

#include <doctest/doctest.h>
#include <fmt/format.h>
#include <fmt/ranges.h>

#include "Lark/Api/ApiFixture.h"
#include "Lark/Api/Pager.h"
#include "Lark/Controls/Labels/TextElement.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Box.h"
#include "Stage/StageTest.h"
#include "Stage/Templates/Template.h"

using namespace Lark;
using namespace Lark::Controls;
using namespace Lark::Stage;
using Testing::ScriptedServer;

namespace {

// A list of numbers. The server has three pages of 30, which begin at the number that the endpoint names.
struct ListTest : Testing::ApiFixture, StageTest {
    ListTest() : ApiFixture([this](auto& connection, auto const& request) { Answer(connection, request.Target); })
    {
        Templates::Define("Test/List", R"(<Use Template="Controls/List" CanPull="true" TitleTerm="Search_Nothing"/>)");
        List = Templates::Instantiate<ItemList>("Test/List", Root);
        // It counts and loads nothing, so after a reload the list stays in its loading state until
        // the test shows something.
        List->OnReload.Add(List, [this] { ++Reloads; });
    }

    void Answer(ScriptedServer::Connection& connection, std::string const& target) const
    {
        // Blocks while the flag is true. Clearing the flag isn't enough to wake a waiting handler:
        // the test must also call notify_all.
        IsServerHeld.wait(true);
        if (IsServerDown)
            return connection.Answer(503, "", "Content-Type: text/plain\r\n");
        auto const cursor = target.find("cursor=");
        int const page = cursor == std::string::npos ? 0 : std::stoi(target.substr(cursor + 7));
        std::vector<int> numbers(30);
        // For a target with "/api/1/100" and "cursor=2", the size less its closing null is 7, stoi
        // reads 100 up to the first character that isn't a digit, and the page holds 160 to 189.
        std::iota(numbers.begin(), numbers.end(), std::stoi(target.substr(std::size("/api/1/") - 1)) + page * 30);
        // Pages 0 and 1 name their successor as the cursor; page 2 sends an empty one, which ends
        // the paging.
        connection.Answer(200,
            fmt::format(R"({{"Success":true,"Data":[{}],"Paging":{{"Next":"{}"}}}})", fmt::join(numbers, ","),
                page < 2 ? std::to_string(page + 1) : ""));
    }

    std::shared_ptr<Api::Pager<int>> ShowPagesFrom(int first, int smallestShown = 0)
    {
        auto pager = std::make_shared<Api::Pager<int>>(std::to_string(first), 30, 1);
        // The lambda reads Row when it runs, so a test that wants another kind of row must assign
        // Row before it calls this.
        List->ShowPages(pager, [this, smallestShown](RowList& rows, std::vector<int> const& numbers) {
            // The dot closes the number in the text: "#3." isn't part of "#30.", so a search can't
            // mistake one row for another.
            for (int const number : numbers) {
                if (number >= smallestShown)
                    rows.Add(Row, fmt::format("#{}.", number));
            }
        });
        return pager;
    }
    bool Sees(std::string_view text)
    {
        return WaitUntil([&] { return Shows(text); });
    }
    bool ShowsSkeleton()
    {
        // What was shown or tapped just before may need a frame to take effect, hence the step
        // before the look.
        Step();
        return Root->FindDeep("Loading")->IsActiveInHierarchy();
    }
    void ScrollToEnd()
    {
        // The count is read anew at each call, as pages add rows. An empty list would give index
        // -1, so callers wait for rows first.
        List->Scroll().ScrollToListItem(List->Scroll().ItemCount() - 1, 0, 0);
        Step(3);
    }

    std::atomic<bool> IsServerDown = false;
    // Atomic, because a held handler waits on another thread while the test goes on and later
    // changes the flag.
    std::atomic<bool> IsServerHeld = false;
    ItemList* List = nullptr;
    Handle<TextElement> Row = Templates::Model("Controls/SectionPlate")->GetComponent<TextElement>();
    int Reloads = 0;
};

}

TEST_CASE_FIXTURE(ListTest, "A list without rows is loading, empty or failed, and never blank")
{
    CHECK(ShowsSkeleton());
    CHECK_FALSE(Shows("Nothing found"));

    List->ShowFailed(Error::NetworkError());
    CHECK(Shows("No connection"));
    CHECK_FALSE(ShowsSkeleton());
    Tap("Try again");
    CHECK(Reloads == 1);
    CHECK(ShowsSkeleton());
    CHECK_FALSE(Shows("Try again"));

    List->Show({});
    CHECK(Shows("Nothing found"));
    CHECK_FALSE(ShowsSkeleton());
    // Y grows upwards, so this finger moves down by 1200 and pulls the list, which CanPull in the
    // template allows.
    Drag({540, 1500}, {540, 300});
    CHECK(Reloads == 2);
}

TEST_CASE_FIXTURE(ListTest, "A list on a closed page shows its latest rows in the frame in which the page opens")
{
    auto const show = [this](std::string const& text) {
        RowList rows;
        rows.Add(Row, text);
        List->Show(std::move(rows));
    };
    show("First.");
    REQUIRE(Shows("First."));
    Root->GetComponent<Canvas>()->SetEnabled(false);
    show("Second.");
    Step(2);
    MainLoop::Post([this] { Root->GetComponent<Canvas>()->SetEnabled(true); });
    // Shows and not Sees: waiting here would hide a frame that still has the old row.
    CHECK(Shows("Second."));
    CHECK_FALSE(Shows("First."));
}

TEST_CASE_FIXTURE(
    ListTest, "New rows wait until a finger has left the list, so that a tap gets the row that it was meant for")
{
    std::string tapped;
    Templates::Define("Test/Chat",
        R"(<Node Height="100"><Box Color="white"/><Button/><TextElement _text="Text"/><Node Name="Text"><Label/></Node></Node>)");
    Handle<TextElement> const chat = Templates::Model("Test/Chat")->GetComponent<TextElement>();
    auto const show = [&](std::vector<std::string> const& names) {
        RowList rows;
        for (auto const& name : names) {
            // Both lambdas copy the name, since they outlive this loop.
            rows.AddWith(chat, [&tapped, name](TextElement& row) {
                row.Setup(name);
                // A reused row still has the handler of its former item. Without this, one tap
                // would run both, and the order would decide which name is left.
                row.GetComponent<Button>()->OnClick.RemoveAll();
                row.GetComponent<Button>()->OnClick.Add(&row, [&tapped, name] { tapped = name; });
            });
        }
        List->Show(std::move(rows));
        Step();
    };
    show({"Aino", "Jonas"});
    // Both rows are 100 high, so after the swap the same point lies on the other name.
    auto const place = ScreenReader::FindText(TheScene, "Aino").at(0).Area.Center();
    Press(place);
    show({"Jonas", "Aino"});
    Release(place);
    CHECK(tapped == "Aino");
    Tap(place);
    CHECK(tapped == "Jonas");

    Press(place);
    Move(place - Vec2{0, 100}); // It scrolls.
    show({"Priya", "Jonas", "Aino"});
    // The finger is still down, but its press has become a drag. No tap can go astray any more, so
    // the new rows needn't wait.
    CHECK(Shows("Priya"));
}

TEST_CASE_FIXTURE(ListTest, "Rows of several types are reused, each only for its own type")
{
    Templates::Define("Test/Divider", R"(<Node Height="20"/>)");
    RowList rows;
    for (int i = 0; i < 1000; ++i) {
        // Ten numbers in a row give the same title, as 37 / 10 * 10 is 30. A repeated title adds
        // no second header, which makes 100 headers and 2100 rows.
        rows.AddHeader(fmt::format("From {}.", i / 10 * 10));
        rows.Add(Row, fmt::format("#{}.", i));
        rows.Add(Handle<Node>(Templates::Model("Test/Divider")));
    }
    CHECK(rows.Count() == 2100);
    List->Show(std::move(rows));
    CHECK(Shows("From 0."));
    CHECK(Shows("#3."));
    ScrollToEnd();
    CHECK(Shows("From 990."));
    CHECK(Shows("#999."));
    // The list has gone from one end to the other by now, so a list that made new objects instead
    // of reusing them would exceed this.
    CHECK(Root->FindDeep("Rows")->Children().size() < 60);
}

TEST_CASE_FIXTURE(ListTest, "Pages are fetched when the golfer gets near them, and a failed one can be tried again")
{
    auto const pager = ShowPagesFrom(0);
    REQUIRE(Sees("#0."));
    Wait(0.5f);
    // At the top the second page is still too far away to be fetched.
    CHECK(Server.Requests().size() == 1);

    IsServerDown = true;
    ScrollToEnd();
    REQUIRE(WaitUntil([&] { return pager->HasError(); }));
    ScrollToEnd();
    CHECK(Shows("Our server has a problem"));
    CHECK(Shows("#29."));
    Wait(0.5f);
    // The golfer still stands at the end, yet the failed page isn't requested again without a tap.
    CHECK(Server.Requests().size() == 2);

    IsServerDown = false;
    Tap("Try again");
    CHECK(Sees("#30."));
    CHECK(Shows("#29."));
    CHECK_FALSE(Shows("Try again"));
    // For a later page the button asks the pager to go on. OnReload, which would start the whole
    // list afresh, must stay silent.
    CHECK(Reloads == 0);

    pager->RemoveItem(29);
    CHECK_FALSE(Shows("#29."));
}

TEST_CASE_FIXTURE(ListTest, "A finger that rests at the end of a list fetches the next page, not all of them")
{
    Templates::Define("Test/Tappable",
        R"(<Node Height="100"><Box Color="white"/><Button/><TextElement _text="Text"/><Node Name="Text"><Label/></Node></Node>)");
    Row = Templates::Model("Test/Tappable")->GetComponent<TextElement>();
    auto const pager = ShowPagesFrom(0);
    REQUIRE(Sees("#0."));
    // Holds back the second page, so that it arrives while the finger is down.
    IsServerHeld = true;
    ScrollToEnd();
    Wait(0.5f); // A press on a list that moves only stops it.
    auto const place = ScreenReader::FindText(TheScene, "#29.").at(0).Area.Center();
    Press(place);
    REQUIRE(List->Scroll().IsRowPressed());
    IsServerHeld = false;
    IsServerHeld.notify_all();
    REQUIRE(WaitUntil([&] { return pager->FetchedCount() > 30; }));
    // These frames give the list the chance to ask for a third page. Its new rows still wait for
    // the finger, so it still ends with #29. and would look as if it needed more.
    Step(3);
    CHECK_FALSE(pager->IsFetching());
    Release(place);
    CHECK(Sees("#30."));
}

TEST_CASE_FIXTURE(ListTest, "Pages whose items are all filtered out don't make a list empty")
{
    ShowPagesFrom(0, 70);
    // The first two pages, 0 to 59, give no row. Waiting for either text lets a wrongly empty list
    // fail at the next check, without a timeout.
    CHECK(WaitUntil([&] { return Shows("#70.") || Shows("Nothing found"); }));
    CHECK(Shows("#70."));
}

TEST_CASE_FIXTURE(ListTest, "A list follows only its latest pager, and keeps its rows when that one fails")
{
    auto const former = ShowPagesFrom(100);
    ShowPagesFrom(200);
    REQUIRE(Sees("#200."));
    // Lets the former pager's answer come in as well, so that a list that still listened to it
    // would have changed by now.
    REQUIRE(WaitUntil([&] { return !former->IsFetching(); }));
    former->AddItem(99);
    CHECK(Shows("#200."));

    IsServerDown = true;
    ShowPagesFrom(300);
    CHECK(Sees("Our server has a problem"));
    CHECK(Shows("#200."));
    IsServerDown = false;
    Tap("Try again");
    CHECK(Sees("#300."));
    CHECK_FALSE(Shows("Try again"));
}

TEST_CASE_FIXTURE(ListTest, "Who has scrolled far keeps the place when the list loads again")
{
    ShowPagesFrom(0);
    REQUIRE(Sees("#0."));
    for (char const* const first : {"#30.", "#60."}) {
        ScrollToEnd();
        REQUIRE(Sees(first));
    }
    List->Scroll().ScrollToListItem(70, 0, 0);
    Step(3);
    REQUIRE(Shows("#72."));
    // Item 72 of the new pager is on its third page, so the list has to fetch all three before it
    // can restore the place: 3 + 3 requests.
    ShowPagesFrom(1000);
    CHECK(Sees("#1072."));
    CHECK_FALSE(Shows("#1000."));
    CHECK(Server.Requests().size() == 6);
}

TEST_CASE_FIXTURE(ListTest, "The rows of a section make one card, which is round at its ends")
{
    Templates::Define("Test/Person",
        R"(<Node Height="100"><Box Color="white"/><CardRow/><TextElement _text="Text"/><Node Name="Text"><Label/></Node><Use Template="Controls/Line"/></Node>)");
    Handle<TextElement> const person = Templates::Model("Test/Person")->GetComponent<TextElement>();
    RowList rows;
    rows.AddHeader("Friends");
    for (auto const name : {"Aino", "Jonas", "Priya"})
        rows.Add(person, std::string(name));
    rows.AddHeader("Others");
    rows.Add(person, std::string("Oskar"));
    List->Show(std::move(rows));
    Step();
    auto const check = [this](int index, float top, float bottom) {
        auto const row = List->Scroll().Pool.GetInUse(index)->Obj.Get();
        CHECK(row->GetComponent<Box>()->GetCorners() == Corners{{top, top, bottom, bottom}});
        // The line parts a row from the one above it, so a row with a round top has none.
        CHECK(row->Find("Line")->IsSelfActive() == (top == 0));
    };
    // The headers count as rows: "Friends" is 0, its people are 1 to 3, "Others" is 4, and Oskar
    // at 5 is a card alone, round at both ends.
    check(1, 40, 0);
    check(2, 0, 0);
    check(3, 0, 40);
    check(5, 40, 40);
}
