/*
 * Checks the bars, headers, faders and scrollbars that surround a page and react to routes,
 * scrolling or typed text. Most tests build a page with Build, which returns the component under
 * test, then scroll by dragging or by moving the content node, and read the positions, colours and
 * visibility that result. WithScroll supplies the scrolled page where a component has to sit
 * beside a ScrollView. Page and News are small helpers that record what the bars ask of them.
 */
#include "Lark/Controls/Labels/TextElement.h"
#include "Lark/Controls/Lists/FloatingHeader.h"
#include "Lark/Controls/Lists/ScrollFades.h"
#include "Lark/Controls/Lists/ScrollHeader.h"
#include "Lark/Controls/Tabs/MainBottomBar.h"
#include "Lark/Controls/Tabs/NavigationWidget.h"
#include "Lark/Controls/Tabs/TopBarWidget.h"

#include <doctest/doctest.h>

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

struct BarTest : Shell::ShellTest {
    BarTest()
    {
        for (auto const name : {"UI/Home/LandingPage", "UI/Social/Feed", "UI/Challenges/Challenges"})
            DefineView(name);
    }
    // Wraps the markup in one root node and returns the T found beneath it. The tests use the
    // pointer unchecked, so the markup must contain a T. Components written at the top level of
    // the markup sit on that root node itself.
    template<typename T>
    T* Build(std::string const& content)
    {
        Templates::Define("Test/Bars", "<Node>" + content + "</Node>");
        return Templates::Instantiate("Test/Bars", Root)->template GetComponentInChildren<T>(true);
    }
};

// Supports the widget Photos alone and remembers the last name it was asked to open, so a test can
// see both which buttons are offered and where a tap leads.
struct Page : Component, IWidgetController {
    void OpenWidget(std::string_view name) override { Opened = name; }
    bool IsWidgetSupported(std::string_view name) const override { return name == "Photos"; }
    std::string Opened;
};

struct News : Component, IRefreshable {
    void Refresh() override { ++Count; }
    int Count = 0;
};
// Makes the element Test.News known to the templates. As a constant at namespace scope it is set
// up before the tests run, and the markup that uses the name depends on that.
ComponentType const Registered = ComponentType::Add<News>("Test.News");

// A page of 4000 units with a bar that knows how far it is scrolled.
std::string const Scrolled =
    R"(<Node Name="Page"><Box/><ScrollView Content="Content"/>{0}<Node Name="Content" Top="0" Height="4000"/></Node>)";

// Puts the component on the same node as the ScrollView, which is why the markup can say
// _scrollRect="." for it. The placeholder is three characters long, and a copy is changed, so
// Scrolled keeps it for the next test.
std::string WithScroll(std::string const& component)
{
    return std::string(Scrolled).replace(Scrolled.find("{0}"), 3, component);
}

}

TEST_CASE_FIXTURE(BarTest, "The bottom bar marks the place of the open view")
{
    auto const bar = Build<MainBottomBar>(R"(<Use Template="Controls/MainBottomBar" Bottom="0"/>)");
    auto const isMarked = [&](std::string_view name) {
        return bar->GetNode()->FindDeep(name)->FindDeep("Label")->GetComponent<Label>()->Style().Weight == 700;
    };
    // Feed must be marked for a route with an id behind it too. The empty name matches none of the
    // four buttons, so for a profile all of them have to be unmarked.
    std::pair<char const*, std::string_view> const places[] = {{"/landingpage", "Home"}, {"/feed/7", "Feed"},
        {"/challenges", "Challenges"}, {"/mainmenu", "MainMenu"}, {"/profile/7", ""}};
    for (auto const& [route, marked] : places) {
        bar->Open(route, {});
        for (auto const name : {"Home", "Feed", "Challenges", "MainMenu"})
            CHECK(isMarked(name) == (name == marked));
    }
    bar->Close();
    CHECK_FALSE(bar->GetNode()->IsSelfActive());
}

TEST_CASE_FIXTURE(BarTest, "What has news in the bottom bar looks for it each time that a view opens")
{
    auto const bar =
        Build<MainBottomBar>(R"(<MainBottomBar _refreshables="Feed"/><Node Name="Feed"><Test.News/></Node>)");
    bar->Open("/feed", {});
    bar->Open("/mainmenu", {});
    // Both openings count, although only the first route is that of the feed.
    CHECK(bar->GetNode()->GetComponentInChildren<News>()->Count == 2);
}

TEST_CASE_FIXTURE(BarTest, "The top bar slides away while a page is scrolled down")
{
    auto const bar = Build<TopBarWidget>(R"(<Use Template="Controls/TopBarWidget" Name="Bar" Text="Feed"/>)"
        + WithScroll(R"(<TopBarVisibilityController _topBar="Bar" _scrollRect="."/>)"));
    // Flags that are not named stay false, which is why the community button is expected to be
    // hidden.
    bar->Setup({.Back = true, .Notifications = true});
    CHECK(bar->GetNode()->FindDeep("BackButton")->IsSelfActive());
    CHECK_FALSE(bar->GetNode()->FindDeep("CommunityButton")->IsSelfActive());
    Step();
    // Y grows upwards, so a finger that moves from 500 to 900 pushes the content up and scrolls
    // the page down by about 400.
    Drag({500, 500}, {500, 900});
    Wait(0.3f);
    CHECK(bar->GetNode()->AnchoredPosition().Y > 100);
    // Twenty units in the other direction bring the bar back, although the page is still far from
    // its top.
    Drag({500, 500}, {500, 480});
    Wait(0.3f);
    CHECK(bar->GetNode()->AnchoredPosition().Y == 0);
}

TEST_CASE_FIXTURE(BarTest, "An element hides while a page is scrolled down")
{
    auto const element = Build<ScrollToHideElement>(R"(<Node Name="Bar" Bottom="0" Height="150"/>)"
        + WithScroll(R"(<ScrollToHideElement _rect="Bar" _scrollRect="."/>)"));
    // The bar is a sibling of the page that holds the component, so the search has to start one
    // level up.
    auto const bar = element->GetNode()->Parent()->FindDeep("Bar");
    Step();
    Drag({500, 500}, {500, 900});
    Wait(0.3f);
    // The element moves down by its own height, 150, which takes it just below the lower edge.
    CHECK(bar->AnchoredPosition().Y == -150);
    // Show brings the element back without any scrolling; the page stays where the drag left it.
    element->Show();
    Wait(0.3f);
    CHECK(bar->AnchoredPosition().Y == 0);
}

TEST_CASE_FIXTURE(BarTest, "A header blends between its two looks")
{
    Templates::Define("Test/Swatch", R"(<Node><ScrollHeaderSwatch _threshold="200" _scaleChange="0.5" _posChange="40">
        <_swatches swatchType="HeaderImage" start="black" end="white"/></ScrollHeaderSwatch></Node>)");
    auto const header =
        Build<ScrollHeader>(R"(<Node Name="Title"><Box/></Node>)" + WithScroll(R"(<ScrollHeader _swatches="Test/Swatch">
        <_gfxs graphic="Title" swatchType="HeaderImage"/><_gfxScale trs="Title"/><_gfxScale trs="Title" modification="PositionY"/></ScrollHeader>)"));
    Step();
    auto const title = header->GetNode()->Parent()->FindDeep("Title");
    auto const content = header->GetComponent<ScrollView>()->Content;
    CHECK(title->GetComponent<Box>()->Color() == Color::Black());
    // Scrolled 100 of the threshold of 200, the blend is at 0.5: grey between black and white, a
    // scale of 1 - 0.5 * 0.5 = 0.75, and 40 * 0.5 = 20 units of movement.
    content->SetAnchoredY(100);
    Step();
    CHECK(title->GetComponent<Box>()->Color().R == Approx(0.5f));
    CHECK(title->LocalScale().X == Approx(0.75f));
    CHECK(title->AnchoredPosition().Y == Approx(20));
    // Far beyond the threshold the blend stops at its end, so the colour is plain white and does
    // not overshoot.
    content->SetAnchoredY(900);
    Step();
    CHECK(title->GetComponent<Box>()->Color() == Color::White());
}

TEST_CASE_FIXTURE(BarTest, "The head of the section in view stays above the list")
{
    Templates::Define("Test/Head",
        R"(<Node Height="100"><Box/><TextElement _text="Text" _background="."/><Node Name="Text"><Label/></Node></Node>)");
    auto const floating = Build<FloatingHeader>(
        R"(<Node Name="Page"><Box/><ScrollView Content="Content"/><Node Name="Content" Top="0" Height="4000">
            <Use Template="Test/Head" Name="A" Top="0"/><Use Template="Test/Head" Name="B" Top="1000"/></Node></Node>
        <Use Template="Test/Head" Name="Floating" Top="0"><FloatingHeader _textElement="."/></Use>)");
    Step();
    std::vector<Handle<TextElement>> heads;
    for (auto const name : {"A", "B"}) {
        // The heads have to be in the order in which they stand in the list, and each gets its own
        // name as text so that shown can tell which one is floating.
        heads.emplace_back(Root->FindDeep(name)->GetComponent<TextElement>());
        heads.back()->Setup(name, Color::White(), Color::Black());
    }
    auto const content = Root->FindDeep("Content");
    floating->Setup(heads, Root->FindDeep("Page")->GetComponent<ScrollView>());
    // Calls UpdateElement itself after moving the content, so no frame has to pass between two
    // positions. An inactive header gives an empty string, which sets it apart from one that shows
    // a text.
    auto const shown = [&](float scrolled) -> std::string {
        content->SetAnchoredY(scrolled);
        floating->UpdateElement();
        return floating->GetNode()->IsSelfActive() ? floating->GetComponent<TextElement>()->TextComponent()->Text()
                                                   : "";
    };
    // At the very top the first head is in its own place, so nothing has to float.
    CHECK(shown(0).empty());
    CHECK(shown(500) == "A");
    CHECK(shown(1010) == "B");
    // B is at 1000, exactly 100 below the upper edge and just as far as the floating head is high.
    // They touch without overlapping, so the offset is still 0; at 950 they overlap by 50.
    CHECK(shown(900) == "A");
    CHECK(floating->GetNode()->AnchoredPosition().Y == 0);
    CHECK(shown(950) == "A");
    CHECK(floating->GetNode()->AnchoredPosition().Y == 50); // The next one pushes it away.
}

TEST_CASE_FIXTURE(BarTest, "Graphics fade when a point is passed")
{
    auto const fader = Build<OnScrollFader>(
        R"(<OnScrollFader _imagesToFade="A" _imagesToColor="B" _fadeDuration="0.1" _fadeInColor="black" _fadeOutColor="white">
        <_objectsToFade Image="C" FadeInPosition="100" FadeDuration="0.1"/></OnScrollFader>
        <Node Name="A"><Box/></Node><Node Name="B"><Box/></Node><Node Name="C"><Box/></Node>)");
    auto const colorOf = [&](std::string_view name) {
        return fader->GetNode()->FindDeep(name)->GetComponent<Box>()->Color();
    };
    fader->Reset();
    CHECK(colorOf("A").A == 0);
    CHECK(colorOf("C").A == 0);
    int calls = 0;
    fader->SetFade(true, [&] { ++calls; });
    // The second request goes in the direction already taken. One of the two callbacks has run
    // before any time passes, and the other follows by the time the fade is over, which makes
    // calls 2 further down.
    fader->SetFade(true, [&] { ++calls; });
    CHECK(calls == 1);
    // No time has passed yet, so the images to colour have taken their new colour at once.
    CHECK(colorOf("B") == Color::Black());
    fader->SetFadersBasedOnPosition(101);
    // The position 101 has started a fade of C. The reset has to stop it as well, or C would be
    // visible after 0.2 seconds, twice the length of the fade.
    fader->ResetFadeObjects();
    Wait(0.2f);
    CHECK(colorOf("C").A == 0);
    // A position equal to FadeInPosition does not count as passed; 100.5 does.
    fader->SetFadersBasedOnPosition(100);
    Wait(0.2f);
    CHECK(calls == 2);
    CHECK(colorOf("A").A == 1);
    CHECK(colorOf("C").A == 0);
    fader->SetFadersBasedOnPosition(100.5f);
    Wait(0.2f);
    CHECK(colorOf("C").A == 1);
}

TEST_CASE_FIXTURE(BarTest, "The scrollbar of a text shows while the text grows")
{
    auto const bar = Build<FadingScrollbar>(
        R"(<Node Name="Field" Width="400" Height="100"><Box/><InputField TextArea="Area" Lines="Multiple"/><Node Name="Area"><Mask/><Node Name="Text"><Label Size="40"/></Node></Node></Node>
        <Node Name="Track"><Box/></Node><Node Name="Thumb"><Box/></Node><Node><FadingScrollbar _inputField="Field" _scrollbarBG="Track" _scrollbarHandle="Thumb"/></Node>)");
    auto const find = [&](std::string_view name) { return bar->GetNode()->Parent()->FindDeep(name); };
    auto const alpha = [&] { return find("Thumb")->GetComponent<Box>()->Color().A; };
    auto const field = find("Field")->GetComponent<InputField>();
    Step(2);
    field->SetText("one");
    Wait(0.3f);
    CHECK(alpha() == 0);
    // One line of size 40 fits into the field of 100 units, but four do not. Only a text that
    // overflows brings the scrollbar out.
    field->SetText("one\ntwo\nthree\nfour");
    Wait(0.3f);
    CHECK(alpha() == 1);
    // Without further changes the scrollbar goes away by itself, and scrolling alone is enough to
    // bring it back.
    Wait(1.2f);
    CHECK(alpha() == 0);
    field->ScrollTo({0, 40});
    Wait(0.3f);
    CHECK(alpha() == 1);
}

TEST_CASE_FIXTURE(BarTest, "Only buttons that lead somewhere are shown")
{
    Templates::Define("Test/NavButton",
        R"(<Node Width="300" Height="100"><Box/><Button OnClick="OnClick"/><NavigationWidgetButton _text="Text" _divider="Divider"/>
        <Node Name="Text"><Label/></Node><Node Name="Divider"><Box CatchesPointer="false"/></Node></Node>)");
    auto const widget = Build<NavigationWidget>(
        R"(<NavigationWidget _buttonTemplate="Test/NavButton" _buttonHolder="Row" _horizontalLayoutGroup="Row" _selectionLine="Line"/>
        <Node Name="Row" Left="0" Width="1080" Top="0" Height="100"><HorizontalLayoutGroup Padding="20 0"/></Node><Node Name="Line" Left="0" Width="10" Height="8"/>)");
    auto const page = Root->AddComponent<Page>();
    // The widget asks the controller about Photos and checks the other targets by their type: no
    // view is defined for /nowhere, and "no address" cannot be opened as a URL.
    widget->Setup(page,
        {{"", "Photos", ButtonActionType::Widget, "Photos"}, {"", "Nowhere", ButtonActionType::View, "/nowhere"},
            {"", "Call", ButtonActionType::Telephone, "tel:1"}, {"", "Bad", ButtonActionType::Url, "no address"}},
        0, true);
    CHECK(Shows("Photos"));
    CHECK(Shows("Call"));
    CHECK_FALSE(Shows("Nowhere"));
    CHECK_FALSE(Shows("Bad"));
    Tap("Photos");
    CHECK(page->Opened == "Photos");
    // The number 2 is the place of Call in the list given to Setup, where the hidden Nowhere still
    // takes up place 1.
    widget->SetSelectedLine(2);
    Wait(0.5f);
    auto const line = widget->GetNode()->FindDeep("Line");
    CHECK(line->Width() == 240);
    CHECK(line->AnchoredPosition().X == Approx(770));
}

}
