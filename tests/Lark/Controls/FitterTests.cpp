/*
 * Checks components that work out sizes and positions from limits, texts, other elements, pictures
 * or the shape of the screen. Build makes a page from markup and runs three steps so that layouts
 * depending on one another can settle, and Find searches that page. Some components follow a
 * change at once, some need a further step and some are told to update by a direct call, and the
 * tests keep to these differences.
 */
#include "Lark/Controls/Layout/ContentFitters.h"
#include "Lark/Controls/Layout/LayoutElements.h"
#include "Lark/Controls/Layout/RectMatching.h"
#include "Lark/Controls/Layout/ScreenShape.h"

#include <doctest/doctest.h>

#include "Device/ScreenArea.h"
#include "Lark/Shell/ShellTest.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;
using doctest::Approx;

namespace {

struct FitterTest : Shell::ShellTest {
    void Build(std::string const& content)
    {
        Templates::Define("Test/Fitters", "<Node>" + content + "</Node>");
        Page = Templates::Instantiate("Test/Fitters", Root);
        Step(3);
    }
    // Searches below the latest page and not below Root, because a test may build several pages
    // that use the same names.
    Node* Find(std::string_view name) const { return Page->FindDeep(name); }
    Node* Page = nullptr;
};

}

TEST_CASE_FIXTURE(FitterTest, "Sizes within limits")
{
    // The element has a minimum of 20, prefers 50, starts at 400 and stands in a parent 300 high.
    // The limits raise 50 to 80 or lower it to 30, and without a mode the height of 400 is left
    // alone.
    struct {
        std::string Fields;
        float Expected;
    } const cases[] = {
        {R"(VerticalFit="PreferredSizeWithLimits" _minSize="80")", 80},
        {R"(VerticalFit="PreferredSizeWithLimits" _maxSize="30")", 30},
        {R"(VerticalFit="PreferredSize")", 50},
        {R"(VerticalFit="MinSize")", 20},
        {R"(VerticalFit="EnvelopeParent")", 300},
        {"", 400},
    };
    for (auto const& one : cases) {
        Build(
            R"(<Node Width="500" Height="300"><Node Name="Fitted" Width="100" Height="400"><LayoutElement MinHeight="20" PreferredHeight="50"/>
            <CustomContentSizeFitter )"
            + one.Fields + "/></Node></Node>");
        // Names the failing case in the report, as the loop shares one check.
        CAPTURE(one.Fields);
        CHECK(Find("Fitted")->Height() == one.Expected);
    }
}

TEST_CASE_FIXTURE(FitterTest, "Elements that follow a text or another element")
{
    // The line breaks are escaped because they stand inside an attribute; the label receives them
    // as tags.
    Build(R"(<Node Width="500" Height="900"><VerticalLayoutGroup/>
        <Node Name="Limited"><Label Size="40" LineHeight="50" Text="one&lt;br&gt;two&lt;br&gt;three"/><TextLayoutMax maxHeight="120"/><PreferLayoutGroup/></Node>
        <Node Name="Tall"><LayoutElement PreferredHeight="10" LayoutPriority="5"/><Label Size="40" LineHeight="50" Text="one&lt;br&gt;two"/><AutoMinHeightFromTextLayoutElement/></Node>
        <Node Name="Group"><VerticalLayoutGroup Padding="30"/><LayoutElement PreferredHeight="500" LayoutPriority="5"/><PreferLayoutGroup/></Node></Node>
        <Node Name="Source" Width="100" Height="70"><ParentContentSizeFitter _rectToAdjust="Copy" _setY="true"/></Node><Node Name="Copy" Width="10" Height="10"/>
        <Node Name="List" Top="0" Bottom="0"/><Node Name="X" Width="40" Height="40"/><Node Name="Y" Width="40" Height="40"/>
        <Node Name="Fit"><ListScrollRectLayoutFitter _scrollRectTransform="List" _elementsForOffset="X, Y" _padding="10"/></Node>
        <Node Name="Plate" Width="10" Height="10"><TextBackgroundScaler _horizontalBaseSize="20" _verticalBaseSize="40"/></Node>)");
    // Three lines of 50 make 150, which the maximum cuts to 120.
    CHECK(Find("Limited")->Height() == 120);
    // Two lines of 50 become the minimum height, which wins over the preferred 10 in spite of its
    // higher priority.
    CHECK(Find("Tall")->Height() == 100);
    // The empty group needs only its padding, 30 above and 30 below. It is preferred to the layout
    // element that asks for 500 with priority 5.
    CHECK(Find("Group")->Height() == 60);
    Find("Source")->SetHeight(90);
    // Copy follows without a step, and in height only, since just _setY is set.
    CHECK(Find("Copy")->Height() == 90);
    CHECK(Find("Copy")->Width() == 10);
    Find("Fit")->GetComponent<ListScrollRectLayoutFitter>()->CalculateLayout();
    // X and Y take 40 each and the padding 10, so the top of the list moves down by 90.
    CHECK(Find("List")->OffsetMax().Y == -90);
    // Beyond the base of 20 the width is 66.6, or 22.2 for each of three letters. The first letter
    // takes two bytes in UTF-8, so counting bytes instead would give another width.
    Find("Plate")->GetComponent<TextBackgroundScaler>()->UpdateSize("äbc");
    CHECK(Find("Plate")->Width() == Approx(86.6f));
}

TEST_CASE_FIXTURE(FitterTest, "Elements that are as large as others, or as the texts in them")
{
    Build(R"(<Node Name="Target" Width="150" Height="70"/>
        <Node Name="Auto"><AutoLayoutElement _targetRectTransform="Target" _autoFitHorizontal="true"/></Node>
        <Node Name="Line"><Label Size="40" Text="one two three"/><AutoMinWidthFromTextLayoutElement/></Node>
        <Node Name="Above"><LayoutElement/><ElementHeightToMinHeight _targetElement="Target" _targetLayoutElement="." _heightOffset="20"/></Node>
        <Node Name="Card" Height="10"><ElementSizeByTextContentScaler _baseHeight="30" _rect="." _texts="One, Two"/>
        <Node Name="One"><Label Size="40" LineHeight="50" Text="a"/></Node><Node Name="Two"><Label Size="40" LineHeight="50" Text="a&lt;br&gt;b"/></Node></Node>)");
    CHECK(Find("Auto")->GetComponent<LayoutElement>()->MinWidth() == 150);
    // Only the width is fitted, and -1 is what an unset minimum reads as.
    CHECK(Find("Auto")->GetComponent<LayoutElement>()->MinHeight() == -1);
    // Axis 0 is the width. A minimum equal to the preferred width keeps the text from being
    // squeezed onto more lines.
    CHECK(Layout::MinSize(Find("Line"), 0) == Find("Line")->GetComponent<Label>()->PreferredWidth());
    Find("Target")->SetHeight(90);
    // Above takes over the target's new height during a step: 90 and the offset of 20 make 110.
    Step();
    CHECK(Find("Above")->GetComponent<LayoutElement>()->MinHeight() == 110);
    Find("Card")->GetComponent<ElementSizeByTextContentScaler>()->UpdateLayout();
    // The base of 30 plus one line of 50 and two lines of 50: the heights of the texts are added
    // up.
    CHECK(Find("Card")->Height() == 180);
}

TEST_CASE_FIXTURE(FitterTest, "Elements know the shape of the screen")
{
    // Put in place before the page is built, so that the first layout already meets the inset.
    Device::StandIn<Device::SimulatedScreenArea> area;
    area->SetSafeInsets({.Bottom = 34});
    Build(R"(<Node Name="Bar"><LayoutElement/><AutoMinHeightFromSafeAreaType _layoutElement="." _minHeight="20"/></Node>
        <Node Name="Place" Height="10"><AspectRatioPositioner _shortDeviceLocalY="1" _tallDeviceLocalY="2" _extraTallDeviceLocalY="3"/></Node>
        <Node Name="Grown" Height="10"><LerpHeightWithAspectRatio _minHeight="100" _maxHeight="200"/></Node>
        <Node Name="Button" Height="10"><BottomButtonAspectRatioFitter _aspectRatio="1.9" _buttonRect="." _lowerAspectRatioButtonHeight="120" _higherAspectRatioButtonHeight="150"/></Node>)");
    // The larger of inset and minimum counts: 34 against 20, and 20 once the inset is gone.
    CHECK(Find("Bar")->GetComponent<LayoutElement>()->MinHeight() == 34);
    area->SetSafeInsets({});
    // Changing the simulated area alone does not tell the elements; this call announces it.
    Shell::DisplayManager::OnSafeAreaChanged({});
    CHECK(Find("Bar")->GetComponent<LayoutElement>()->MinHeight() == 20);
    // The test's screen counts as short, so the first of the three positions is taken. The button
    // gets its lower height for the same reason, a ratio below 1.9, and the interpolated height
    // stays near its minimum of 100.
    CHECK(Find("Place")->AnchoredPosition().Y == 1);
    CHECK(Find("Grown")->Height() == Approx(102).epsilon(0.01));
    CHECK(Find("Button")->Height() == 120);
}

TEST_CASE_FIXTURE(FitterTest, "Elements that follow another one or a picture")
{
    Build(R"(<Node Name="Half" Scale="0.5"><Node Name="Target" X="100" Y="60" Width="200" Height="80"/></Node>
        <Node Name="Follower" Width="10" Height="10"><MatchRectTransform _rectTransform="." _target="Target" _useWorldPos="true"/></Node>
        <Node Name="Wide" Width="10" Height="10"><MatchRectTransformDimensions _rectTransform="." _target="Target" _xAxis="true" _offset="20 0"/></Node>
        <Node Name="Level"><MatchYPosition _target="Target"/></Node>
        <Node Name="Frame" Width="200" Height="100"/><Node Name="Photo"><RawImage/><FitTextureInRect _fittingRect="Frame"/></Node>)");
    // The target stands in a node scaled by half while the follower does not, so comparing world
    // rectangles shows that the scale is taken into account.
    CHECK(Find("Follower")->WorldRect() == Find("Target")->WorldRect());
    // The offset is added before the scale: 200 and 20 make 220, and half of that is 110. The
    // height is untouched, as only the X axis is asked for.
    CHECK(Find("Wide")->Size() == Vec2{110, 10});
    CHECK(Find("Level")->WorldPosition().Y == Find("Target")->WorldPosition().Y);
    // The texture needs one value per pixel, and 300 times 400 is 120000.
    Find("Photo")->GetComponent<RawImage>()->SetTexture(
        std::make_shared<Texture>(300, 400, std::vector<uint32_t>(120000)));
    Step();
    // Filling the frame's height of 100 would make the picture 75 by 100. It gets four fifths of
    // that, which leaves a margin and keeps the ratio of 3 to 4.
    CHECK(Find("Photo")->Width() == Approx(60));
    CHECK(Find("Photo")->Height() == Approx(80));
}

TEST_CASE_FIXTURE(FitterTest, "Pictures that are repeated, or whose corners grow with them")
{
    Build(R"(<Node Name="Balls" Width="32" Height="32"><Image Sprite="mark"/><TiledIcon _tileCount="3"/></Node>
        <Node Name="Plate" Width="100" Height="150"><Image/>
        <InterpolatePixelsPerUnitMultiplierWithHeight _rect="." _image="." _minHeight="100" _maxHeight="200" _minValue="1" _maxValue="3"/></Node>)");
    auto const balls = Find("Balls")->GetComponent<Image>();
    // Three tiles of 32 side by side. The multiplier below shrinks the sprite to a width of 32, so
    // that exactly three fit.
    CHECK(Find("Balls")->Size() == Vec2{96, 32});
    CHECK(balls->Type() == ImageType::Tiled);
    CHECK(balls->PixelsPerUnitMultiplier() == balls->GetSprite()->Size.X / 32);
    auto const plate = Find("Plate")->GetComponent<Image>();
    // 150 is half way between 100 and 200, so the value is half way between 1 and 3. A height of
    // 500 lies beyond the range and stays at 3.
    CHECK(plate->PixelsPerUnitMultiplier() == 2);
    Find("Plate")->SetHeight(500);
    CHECK(plate->PixelsPerUnitMultiplier() == 3);
}

}
