/*
 * Turns pages in several kinds of pagers and checks what goes along with them: dots, sizes,
 * colours and texts. The pages are as wide as the screen, 1080, so three of them make a content of
 * 3240. Most cases build a template, let a few steps pass for layout and then move the pager by
 * touch or by code. The last one runs a whole view behind a route, because its pager is the view
 * itself.
 */
#include "Lark/Controls/Tabs/PagingFollowers.h"
#include "Lark/Controls/Tabs/UIPageView.h"
#include "Lark/Controls/Tabs/UIPagingSliderComponent.h"

#include <doctest/doctest.h>

#include "Lark/Shell/ShellTest.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Controls/SnapPager.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Effects/UIGradient.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;
using doctest::Approx;

namespace {

std::string const ThreePages =
    R"(<Node Width="1080"><Box/></Node><Node Width="1080"><Box/></Node><Node Width="1080"><Box/></Node>)";
std::string const Dots = R"(<Node Name="Dots" Top="400" Height="40"><HorizontalLayoutGroup/></Node>)";

struct VariantTest : StageTest {
    template<typename T>
    T* Build(std::string const& content)
    {
        Templates::Define("Test/Variants", "<Node>" + content + "</Node>");
        // The steps let the layout and the pagers settle; positions and dots read straight after
        // instantiation would be too early.
        auto const result = Templates::Instantiate("Test/Variants", Root)->template GetComponentInChildren<T>();
        Step(3);
        return result;
    }
    Node* Find(std::string_view name) const { return Root->FindDeep(name); }
    // Gives the first dot whose Active child is switched on, or -1 if there is none.
    int ActiveDot() const
    {
        for (int i = 0; i < Find("Dots")->ChildCount(); ++i)
            if (Find("Dots")->Child(i)->FindDeep("Active")->IsSelfActive())
                return i;
        return -1;
    }
};

}

TEST_CASE_FIXTURE(VariantTest, "A slider moves its content by whole pages")
{
    auto const slider = Build<UIPagingSliderComponent>(R"(<Node Name="View" Top="0" Height="400"><Box/>
        <UIPagingSliderComponent _viewport="." _content="Content" pageIndicatorObject="Controls/PageDot" pageIndicatorHolder="Dots"/>
        <Node Name="Content" Left="0" Width="3240"><HorizontalLayoutGroup/>)"
        + ThreePages + "</Node></Node>" + Dots);
    // Positions are those of the content: two pages of 1080 to the left.
    CHECK(slider->GetPosForPage(2) == -2160);
    // 500 to the left is less than half a page, but enough to turn it. The content must then rest
    // at exactly -1080.
    Drag({800, 1700}, {300, 1700}, 5);
    Wait(0.4f);
    CHECK(Find("Content")->AnchoredPosition().X == -1080);
    CHECK(ActiveDot() == 1);
    slider->SetPage(2);
    // SetPage jumps, so there is no wait before the check.
    CHECK(Find("Content")->AnchoredPosition().X == -2160);
}

TEST_CASE_FIXTURE(VariantTest, "Indicators follow a pager that rests by itself")
{
    // The indicators sit on a node beside the pager and have no field for it, so they learn of it
    // through RefreshPages.
    auto const indicators =
        Build<ScrollSnapIndicators>(R"(<Node Name="View" Top="0" Height="400"><Box/><SnapPager Content="Content"/>
        <Node Name="Content" Left="0" Width="1080">)"
            + ThreePages + R"(</Node></Node>
        <Node><ScrollSnapIndicators pageIndicatorObject="Controls/PageDot" pageIndicatorHolder="Dots"/></Node>)"
            + Dots);
    auto const pager = Find("View")->GetComponent<SnapPager>();
    indicators->RefreshPages(pager);
    CHECK(Find("Dots")->ChildCount() == 3);
    CHECK(ActiveDot() == 0);
    // The pager is moved directly and the indicators aren't told. They have to notice within two
    // steps.
    pager->JumpTo(2);
    Step(2);
    CHECK(ActiveDot() == 2);
}

TEST_CASE_FIXTURE(VariantTest, "Sizes, colours and texts follow the pages")
{
    auto const texts = Build<UiPagingTextChanger>(
        R"(<Node Name="View" Top="0" Height="400"><Box/><ScrollView Content="Content" IsHorizontal="true" IsVertical="false"/>
        <UIPagingComponent/><UIPagingScaler/><UiPagingColorChanger _targetEffect="Sky" _pagingComponent="." _colorBlendEase="Linear"/>
        <UiPagingTextChanger _targetText="Title" _pagingComponent="."/>
        <Node Name="Content" Left="0" Width="3240"><HorizontalLayoutGroup/>)"
        + ThreePages + R"(</Node></Node>
        <Node Name="Sky"><Box/><UIGradient/></Node><Node Name="Title"><Label/></Node>)");
    // The last two texts are the same on purpose, for the check halfway between them at the end.
    texts->SetTexts({"Gold", "Green", "Green"});
    Color const red{1, 0, 0, 1};
    Color const blue{0, 0, 1, 1};
    // One pair of gradient colours for each page. The start colours go from red to blue, so the
    // red part tells how far the blend has come.
    texts->GetComponent<UiPagingColorChanger>()->SetColors({{red, blue}, {blue, red}, {blue, blue}});
    auto const title = Find("Title")->GetComponent<Label>();
    CHECK(title->Text() == "Gold");
    auto const view = Find("View")->GetComponent<ScrollView>();
    // Three pages have two gaps, so 0.125 * 2 = 0.25 of a page.
    view->SetHorizontalPosition(0.125f); // A quarter of the way to the second page.
    Step(2);
    // The blend is linear: a quarter on the way from red to blue leaves 1 - 0.25 = 0.75 of the
    // red.
    CHECK(Find("Sky")->GetComponent<UIGradient>()->StartColor.R == Approx(0.75f));
    // A page shrinks by 0.2 over the distance of one page: 1 - 0.25 * 0.2 = 0.95. The third page
    // is 1.75 pages away and stays at the smallest size, 0.8.
    CHECK(Find("Content")->Child(0)->LocalScale().X == Approx(0.95f));
    CHECK(Find("Content")->Child(2)->LocalScale().X == Approx(0.8f));
    CHECK(title->Text() == "Gold");
    // The old text fades out over the first half of the way: 1 - 2 * 0.25 = 0.5.
    CHECK(title->Color().A == Approx(0.5f));
    // 0.75 * 2 = 1.5, right between the second and third page, where a changing text would be
    // invisible. Both texts are "Green", so it stays opaque.
    view->SetHorizontalPosition(0.75f);
    Step(2);
    CHECK(title->Text() == "Green");
    CHECK(title->Color().A == 1);
}

TEST_CASE("A screen of pages turns them by drags and swipes")
{
    // The scroll view allows neither direction, so the turning has to come from the page view and
    // not from ordinary scrolling.
    Templates::Define("Test/PageView",
        R"(<Node><UIPageView scrollRect="View"/><Node Name="View"><Box/><ScrollView Content="Content" IsHorizontal="false" IsVertical="false"/>
        <Node Name="Content" Left="0" Width="3240"><HorizontalLayoutGroup/>)"
            + ThreePages + "</Node></Node></Node>");
    Shell::ShellTest test({.DefaultRoute = "/pages", .Routes = {{.Path = "/pages", .Template = "Test/PageView"}}});
    std::string changes;
    // The event belongs to the class, so it can be listened to before the view exists.
    auto const listener = UIPageView::OnPageChanged.Add(
        [&](int last, int now) { changes += std::to_string(last) + ">" + std::to_string(now) + " "; });
    Shell::Router::Next("/pages");
    test.Step(3);
    auto const view = dynamic_cast<UIPageView*>(Shell::RouteViewController::CurrentView());
    REQUIRE(view);
    view->NextPage();
    // Ignored and not queued: after the wait there is one change and not two.
    view->NextPage(); // It is still moving.
    test.Wait(1.2f);
    CHECK(changes == "0>1 ");
    test.Drag({800, 900}, {500, 900}, 5);
    test.Wait(1.2f);
    CHECK(changes == "0>1 1>2 ");
    // Already on the last page, so nothing moves and nothing is told.
    view->NextPage();
    test.Wait(1.2f);
    CHECK(changes == "0>1 1>2 ");
}

}
