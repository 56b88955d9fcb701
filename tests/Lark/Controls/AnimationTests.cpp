/*
 * Checks components that move, scale or fade nodes by time, by scroll position or by copying
 * another node. Each test builds a small page from markup, lets time run with Step and Wait, and
 * then reads scale, alpha or position from the nodes. The components are not called directly, so
 * the markup attributes and the waiting times together decide the expected numbers.
 */
#include "Lark/Controls/Layout/Followers.h"
#include "Lark/Controls/Motion/LoopingAnimations.h"

#include <doctest/doctest.h>

#include "Stage/Controls/SnapPager.h"
#include "Stage/Drawing/Box.h"
#include "Stage/StageTest.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;
using doctest::Approx;

namespace {

struct AnimationTest : StageTest {
    // Redefines the same template name on each call and points Page at the new instance. Find
    // therefore searches the newest page only, while an earlier one stays under Root. The Step
    // lets the components run once before a test reads anything.
    void Build(std::string const& content)
    {
        Templates::Define("Test/Animation", "<Node>" + content + "</Node>");
        Page = Templates::Instantiate("Test/Animation", Root);
        Step();
    }
    Node* Find(std::string_view name) const { return Page->FindDeep(name); }
    float AlphaOf(std::string_view name) const { return Find(name)->GetComponent<Graphic>()->Color().A; }
    Node* Page = nullptr;
};

}

TEST_CASE_FIXTURE(AnimationTest, "Rings spread one after the other, and a hidden one begins anew")
{
    std::string const rings = R"(<Node Name="A"><Box/></Node><Node Name="B"><Box/></Node>)";
    Build(R"(<RippleAnimation _ripples="A, B" _rippleSpacing="0.5" _loopInterval="0.5"/>)" + rings);
    // A ring grows from 0.5 to 1 while its alpha falls from 0.25 to 0, so halfway it stands at
    // 0.75 and 0.125. B starts 0.5 later and has barely left 0.5.
    Wait(0.5f);
    CHECK(Find("A")->LocalScale().X == Approx(0.75).epsilon(0.03));
    CHECK(AlphaOf("A") == Approx(0.125).epsilon(0.2));
    CHECK(Find("B")->LocalScale().X == Approx(0.5).epsilon(0.05));
    Wait(0.8f);
    CHECK(AlphaOf("A") == 0);
    Wait(1); // The next cycle.
    CHECK(AlphaOf("A") > 0);
    Page->SetActive(false);
    // Exact comparison works here because switching the page off puts the starting values back,
    // whatever point the cycle had reached.
    CHECK(Find("A")->LocalScale().X == 0.5f);
    CHECK(AlphaOf("B") == 0.25f);

    Build(R"(<RippleAnimation _mode="Yoyo" _ripples="A" _loops="1"/>)" + rings);
    // With Yoyo the ring is fully out after half a second and back at 0.5 by 1.1 seconds, where
    // the single loop ends.
    Wait(0.5f);
    CHECK(Find("A")->LocalScale().X == Approx(1).epsilon(0.05));
    Wait(0.6f);
    CHECK(Find("A")->LocalScale().X == Approx(0.5));
}

TEST_CASE_FIXTURE(AnimationTest, "Two lines take turns")
{
    Templates::Define(
        "Test/Roller", R"(<Node><Use Template="Controls/TextRoller" First="Birdies" Second="Bogeys"/></Node>)");
    auto const page = Templates::Instantiate("Test/Roller", Root);
    auto const y = [&](std::string_view name) { return page->FindDeep(name)->LocalPosition().Y; };
    Wait(1);
    CHECK(y("First") == 0);
    CHECK(y("Second") == -64);
    Wait(1.5f);
    CHECK(y("First") == Approx(64));
    CHECK(y("Second") == Approx(0));
    Wait(4);
    CHECK(y("First") == Approx(0));
    CHECK(y("Second") == Approx(-64));
}

TEST_CASE_FIXTURE(AnimationTest, "Pages shrink and fade beside the middle of their pager")
{
    Build(R"(<Node Name="Pager"><Box/><SnapPager Content="Pages"/>
        <ScaleXY _min="1" _max="0.5" _displacementMax="1080"/><ScaleAlpha _min="1" _max="0" _displacementMax="2160"/>
        <Node Name="Pages"><Node Name="A" Width="1080"><Box/></Node><Node Name="B" Width="1080"><Box/></Node></Node></Node>)");
    Step(2);
    CHECK(Find("A")->LocalScale().X == 1);
    // B lies one page width, 1080, from the middle. That is the whole of the scale range, giving
    // 0.5, but half of the alpha range of 2160, giving 0.5 as well.
    CHECK(Find("B")->LocalScale().X == Approx(0.5));
    CHECK(AlphaOf("B") == Approx(0.5));
    Find("Pager")->GetComponent<SnapPager>()->JumpTo(1);
    Step(2);
    CHECK(Find("A")->LocalScale().X == Approx(0.5));
    CHECK(AlphaOf("B") == 1);
}

TEST_CASE_FIXTURE(AnimationTest, "Graphics that look like another one, and what follows a text")
{
    Build(R"(<Node Name="Model" X="70"><Label Size="40" Color="red" Text="Fore"/></Node>
        <Node Name="Copy"><Label Size="20" Text="Me"/><MimicGraphic _targetGraphic="Model" _mimicColor="true" _mimicFontSize="true" _mimicRectTransform="true"/></Node>
        <Node Name="Shade"><Box/><MimicTargetAlpha _targetImage="Model"/></Node>
        <Node Name="Pulse"><PulseAnimation _curve="0 1 1 2"/></Node>
        <Node Name="Tail"><TrailText _rectTransform="." _trailText="Model" _paddingOffset="4 9"/></Node>
        <Node Name="Near"><TrailText _rectTransform="." _trailText="Model" _useMaxX="true" _maxX="5"/></Node>)");
    auto const model = Find("Model")->GetComponent<Label>();
    model->SetAlpha(0.5f);
    Step(2);
    auto const copy = Find("Copy")->GetComponent<Label>();
    CHECK(copy->Color() == model->Color());
    CHECK(copy->Style().Size == 40);
    CHECK(copy->Text() == "Me");
    CHECK(Find("Copy")->LocalPosition() == Find("Model")->LocalPosition());
    CHECK(AlphaOf("Shade") == 0.5f);
    CHECK(Find("Tail")->AnchoredPosition() == Vec2{model->PreferredWidth() + 4, 9});
    // The text is wider than 5 units, so the limit of _maxX replaces the width that Tail follows.
    CHECK(Find("Near")->AnchoredPosition().X == 5);
    Wait(0.5f);
    // The curve rises from 1 to 2 within a second, so after about half of it the scale is near
    // 1.5.
    CHECK(Find("Pulse")->LocalScale().X > 1.4f);
    CHECK(Find("Pulse")->LocalScale().X < 1.7f);
}

}
