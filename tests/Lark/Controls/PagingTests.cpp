/*
 * Tests one pager with its row of dots, by drags, swipes and calls from code, and the arithmetic
 * that maps many pages to few dots. The fixture builds the pager from a number of pages and a
 * string of extra fields, and its derived fixtures differ just in these two. Each page change is
 * logged as "last>now/count", so a case can tell how often a change was reported as well as where
 * the pager came to rest. The steps at the end of the constructor let the layout and the dots
 * settle before a case starts.
 */
#include "Lark/Controls/Tabs/UIPagingComponent.h"

#include <doctest/doctest.h>

#include "Stage/Controls/ScrollView.h"
#include "Stage/StageTest.h"
#include "Stage/Templates/Template.h"

namespace Lark::Controls {

using namespace Stage;
using doctest::Approx;

namespace {

struct PagingTest : StageTest {
    // The fields are pasted into the tag of the paging component, so they must be written as
    // attributes.
    explicit PagingTest(int pages = 3, std::string const& fields = R"(_useDragEvents="true")")
    {
        std::string content;
        for (int i = 0; i < pages; ++i)
            content += R"(<Node Width="1080" Height="400"><Box/></Node>)";
        Templates::Define("Test/Pages",
            R"(<Node>
            <Node Name="View" Top="0" Height="400"><Box/><ScrollView Content="Content" IsVertical="false"/>
                <UIPagingComponent pageIndicatorObject="Controls/PageDot" pageIndicatorHolder="Dots" )"
                + fields + R"(/>
                <Node Name="Content" Left="0" Width="1080"><HorizontalLayoutGroup/><ContentSizeFitter HorizontalFit="PreferredSize"/>)"
                + content + R"(</Node></Node>
            <Node Name="Dots" Top="400" Height="40"><HorizontalLayoutGroup ChildAlignment="MiddleCenter"/></Node></Node>)");
        Pager = Templates::Instantiate("Test/Pages", Root)->GetComponentInChildren<UIPagingComponent>();
        Pager->OnPageChanged.Add(Pager, [this](int last, int now, int count) {
            Changes.push_back(std::to_string(last) + ">" + std::to_string(now) + "/" + std::to_string(count));
        });
        Step(2);
    }
    // Zero on the first page and 1080 less for each page after it.
    float X() const { return Root->FindDeep("Content")->AnchoredPosition().X; }
    Node* Dots() const { return Root->FindDeep("Dots"); }
    // Gives -1 if no dot is active.
    int ActiveDot() const
    {
        for (int i = 0; i < Dots()->ChildCount(); ++i)
            if (Dots()->Child(i)->FindDeep("Active")->IsSelfActive())
                return i;
        return -1;
    }

    UIPagingComponent* Pager;
    std::vector<std::string> Changes;
};

struct SwipeTest : PagingTest {
    // Leaves the fields empty, so _useDragEvents isn't set and the speed of the movement decides.
    SwipeTest() : PagingTest(3, {}) {}
};

struct ManyPagesTest : PagingTest {
    ManyPagesTest() : PagingTest(10, R"(_maxIndicators="5")") {}
};

}

TEST_CASE_FIXTURE(PagingTest, "A drag turns the page when it is long enough")
{
    CHECK(Dots()->ChildCount() == 3);
    // Positions are shares of the scroll range: with three pages the second lies at 1 / (3 - 1) =
    // 0.5.
    CHECK(Pager->GetPosForPage(1) == 0.5f);
    // The view fills the upper 400 of the screen, so y has to be above 1520 to touch it.
    Press({600, 1700});
    Move({550, 1700});
    Move({400, 1700});
    CHECK(X() < -100); // It follows the finger.
    Release({400, 1700});
    Wait(0.4f);
    CHECK(X() == Approx(-1080));
    CHECK(ActiveDot() == 1);
    CHECK(Changes == std::vector<std::string>{"0>1/3"});

    // 40 is too short and the page springs back, while 100 in the next drag is enough to turn it.
    Drag({500, 1700}, {540, 1700});
    Wait(0.4f);
    CHECK(X() == Approx(-1080));
    Drag({500, 1700}, {600, 1700});
    Wait(0.4f);
    CHECK(X() == Approx(0));
    // There is no page before the first, so the call has no effect.
    Pager->PrevPage();
    CHECK(Pager->CurrentPage == 0);

    // A jump cuts a movement short and tells it once.
    Changes.clear();
    Pager->ScrollToPage(1);
    Step(3);
    // Comes while the scroll to page 1 is still under way. Page 1 must not be reported, just the
    // change from 0 to 2.
    Pager->SetPage(2);
    Wait(0.4f);
    CHECK(Changes == std::vector<std::string>{"0>2/3"});
    CHECK(X() == Approx(-2160));

    // Pages that go.
    Root->FindDeep("Content")->Child(2)->SetActive(false);
    Pager->RefreshPageCount();
    CHECK(Pager->CurrentPage == 1);
    CHECK(Dots()->ChildCount() == 2);
}

TEST_CASE_FIXTURE(SwipeTest, "A swipe turns the page, a slow drag doesn't")
{
    // Both drags cover the same 300; one takes 5 moves and the other 120, so speed alone makes the
    // difference.
    Drag({600, 1700}, {300, 1700}, 5);
    Wait(0.4f);
    CHECK(Pager->CurrentPage == 1);
    CHECK(X() == Approx(-1080));
    Drag({600, 1700}, {300, 1700}, 120);
    Wait(0.4f);
    CHECK(Pager->CurrentPage == 1);
    CHECK(X() == Approx(-1080));
    // y 600 is below the view, so even a quick swipe must not turn the page.
    Drag({600, 600}, {300, 600}, 5); // Elsewhere.
    Wait(0.4f);
    CHECK(Pager->CurrentPage == 1);
}

TEST_CASE("Indicators stand for more pages than there are of them")
{
    PageIndicatorRow row;
    // Joins the indicators for pages 0 to 9 into one string, a digit for each page.
    auto const all = [&](int count) {
        row.MaxIndicators = count;
        std::string result;
        for (int page = 0; page < 10; ++page)
            result += std::to_string(row.IndicatorFor(page, 10));
        return result;
    };
    // The ends of the row go with the ends of the pages: 0 and 1 are the first two, 8 and 9 the
    // last two, and the middle dot stands for 2 to 7.
    CHECK(all(5) == "0122222234");
    // An even number has two dots in the middle, which share pages 1 to 8 evenly.
    CHECK(all(4) == "0111122223");
    // Zero means no limit, so every page has its own dot, just as with a limit equal to the number
    // of pages.
    CHECK(all(0) == "0123456789");
    CHECK(all(10) == "0123456789");
}

TEST_CASE_FIXTURE(ManyPagesTest, "The row of indicators moves along in the middle")
{
    CHECK(Dots()->ChildCount() == 5);
    Pager->SetPage(2);
    CHECK(ActiveDot() == 2);
    // Pages 2 and 3 share the middle dot, so the active place can't show the step. Instead the row
    // moves along, and its first dot is put at the end.
    auto const first = Dots()->Child(0);
    Pager->NextPage();
    Wait(1);
    CHECK(ActiveDot() == 2);
    CHECK(Dots()->Child(4) == first);
}

}
