/*
 * Checks effect components on small node trees that come from AddBox or, through Build, from
 * template markup. The cases change a component or its node, let frames pass with Step or Wait
 * where the effect needs time, and read the result off what the effect acts on, such as a mesh, an
 * alpha, a text or a height. Some effects act within the call or the activation itself and are
 * read before the next frame.
 */
#include "Stage/Effects/Animations.h"
#include "Stage/Effects/Fades.h"
#include "Stage/Effects/Triggers.h"
#include "Stage/Effects/UIGradient.h"

#include <doctest/doctest.h>

#include "Stage/StageTest.h"
#include "Stage/Templates/Template.h"

using namespace Lark::Stage;

namespace {

Color const Red{1, 0, 0, 1};
Color const Blue{0, 0, 1, 1};

struct EffectsTest : StageTest {
    // Calls define the same template name anew, so one case can build several trees. T may sit on
    // the top node or deeper.
    template<typename T>
    T* Build(std::string const& content)
    {
        Templates::Define("Test/Effect", content);
        return Templates::Instantiate("Test/Effect", Root)->template GetComponentInChildren<T>(true);
    }
};

}

TEST_CASE_FIXTURE(EffectsTest, "A gradient colours the corners")
{
    auto const node = AddBox(Root, "Box", 0, 0, 200, 100);
    auto const image = node->AddComponent<Image>();
    auto const gradient = node->AddComponent<UIGradient>();
    // Y counts down from the upper edge, so 100 and -50 split the 200 x 100 box into its four
    // corners.
    auto const at = [&](bool isRight, bool isTop) {
        for (auto const& vertex : image->GetMesh(1).Vertices) {
            if ((vertex.Position.X > 100) == isRight && (vertex.Position.Y > -50) == isTop)
                return vertex.Color;
        }
        return Color32();
    };
    gradient->ApplyChanges(Red, Blue);
    CHECK(at(false, true) == Color32(Red));
    CHECK(at(true, false) == Color32(Blue));
    // Empty colours keep the two that were set, and just the angle changes: red now has the right
    // side, blue the left.
    gradient->ApplyChanges({}, {}, 90);
    CHECK(at(false, true) == Color32(Blue));
    CHECK(at(true, false) == Color32(Red));
    // It multiplies, alpha included.
    image->SetColor({1, 1, 1, 0.5f});
    // The mesh holds premultiplied colours: red 1 times alpha 0.5 gives 128, not 255.
    CHECK(at(true, true) == Color32(128, 0, 0, 128));
    gradient->SetEnabled(false);
    CHECK(at(true, true) == Color32(128, 128, 128, 128));
    gradient->SetEnabled(true);
    node->SetSize({0, 0});
    image->GetMesh(1); // Nothing to divide by.

    // A factor of 2 lies past the second gradient, yet the ends must be that gradient's colours.
    // Plain extrapolation would start at 2 x Blue - Red, with red at -1.
    auto const mixed = GradientLerp::Lerp(Gradient(Red, Red), Gradient(Blue, Red.WithAlpha(0)), 2);
    CHECK(mixed.ColorCount() == 8);
    CHECK(mixed.Evaluate(0) == Blue);
    CHECK(mixed.Evaluate(1) == Red.WithAlpha(0));
}

TEST_CASE_FIXTURE(EffectsTest, "Fades begin again with every activation")
{
    auto const fade =
        Build<FadeCanvasGroup>(R"(<Node><FadeCanvasGroup _fadeInOnEnable="true" _fadeDuration="0.5"/></Node>)");
    auto const group = fade->GetComponent<CanvasGroup>();
    CHECK(group->Alpha() == 0);
    Wait(0.6f);
    CHECK(group->Alpha() == 1);
    fade->FadeOutAndToggleActive();
    Wait(0.6f);
    CHECK_FALSE(fade->GetNode()->IsSelfActive());
    fade->GetNode()->SetActive(true);
    Wait(0.2f);
    fade->FadeOutAndToggleActive(); // While it still fades in.
    Wait(0.6f);
    // The fade-in, cut off at 0.2 of its 0.5 seconds, must not lift the alpha again.
    CHECK(group->Alpha() == 0);

    auto const flash =
        Build<FadeImageOnEnable>(R"(<Node><Image Color="#FF000080"/><FadeImageOnEnable _fadeDuration="0.5"/></Node>)");
    auto const image = flash->GetComponent<Image>();
    for (int i = 0; i < 2; ++i) {
        // The second round shows that the fade starts from the image's original alpha, 0x80 / 255
        // = 0.502, and not from the 0 that the first one left.
        CHECK(image->Color().A == doctest::Approx(0.5).epsilon(0.01));
        Wait(0.6f);
        CHECK(image->Color().A == 0);
        flash->GetNode()->SetActive(false);
        flash->GetNode()->SetActive(true);
    }
}

TEST_CASE_FIXTURE(EffectsTest, "Movements without an end")
{
    auto const swing = Build<SwingAnimation>(R"(<Node Width="10" X="0"><SwingAnimation _min="-3" _max="3"/></Node>)");
    std::vector<float> places;
    for (int i = 0; i < 12; ++i) {
        Step();
        places.push_back(swing->GetNode()->AnchoredPosition().X);
    }
    // The swing turns once it has passed a limit, not on reaching it: 3 is not beyond _max, so 4
    // follows before it goes back.
    CHECK(places == std::vector<float>{1, 2, 3, 4, 3, 2, 1, 0, -1, -2, -3, -4});

    auto const text = Build<TextAnimator>(R"(<Node><Label Text="A"/><TextAnimator _delay="0.5"/></Node>)");
    text->Setup({"A", "B", "C"});
    std::string shown;
    for (int i = 0; i < 4; ++i) {
        shown += text->GetComponent<Label>()->Text();
        // At sixty frames a second, 31 frames are just over the delay of half a second, so each
        // reading finds the next text, and the fourth the first again.
        Step(31);
    }
    CHECK(shown == "ABCA");

    auto const pulse = Build<SpriteFillPulse>(R"(<Node><Image/><SpriteFillPulse/></Node>)");
    float min = 1;
    float max = 0;
    for (int i = 0; i < 70; ++i) {
        Step();
        min = std::min(min, pulse->GetComponent<Image>()->FillAmount());
        max = std::max(max, pulse->GetComponent<Image>()->FillAmount());
    }
    CHECK(min == doctest::Approx(0.1));
    CHECK(max == doctest::Approx(0.9));

    auto const rotator = Build<Rotator>(R"(<Node><Rotator RotationSpeed="90"/></Node>)");
    Step(61);
    CHECK(rotator->GetNode()->EulerAngles().Z == doctest::Approx(-90).epsilon(0.03));
}

TEST_CASE_FIXTURE(EffectsTest, "A bar gives way to the content")
{
    auto const bar = Build<TopBarHeightController>(R"(
        <Node>
            <Canvas/>
            <TopBarHeightController _parentCanvas="." _topBarRect="Bar" _scrollViewRect="View" _contentRect="Content"/>
            <Node Name="Bar" Top="0" Height="215"/>
            <Node Name="View"><Node Name="Content" Top="0" Height="3000"/></Node>
        </Node>)")
                         ->GetNode();
    bar->FindDeep("Content")->SetAnchoredY(95);
    Step();
    // The bar gives up what the content has scrolled: 215 - 95 = 120. At 1000 that would be
    // negative, so the height stops at 25.
    CHECK(bar->Find("Bar")->Height() == 120);
    bar->FindDeep("Content")->SetAnchoredY(1000);
    Step();
    CHECK(bar->Find("Bar")->Height() == 25);
    CHECK(bar->Find("View")->OffsetMax().Y == doctest::Approx(-237.09).epsilon(0.001));
}

TEST_CASE_FIXTURE(EffectsTest, "Triggers wait for their clicks, or to be seen")
{
    // The counter sits on a child but listens to the button of the top node, and its third click
    // calls the method of the FadeCanvasGroup there. With no duration to the fade, two frames are
    // enough for the list to vanish.
    auto const list = Build<MultiClickButton>(R"xml(
        <Node>
            <Box/><Button/><FadeCanvasGroup _fadeDuration="0"/>
            <Node Name="Inner"><MultiClickButton _buttonRef="root" _requiredClicks="3" _onClick="FadeOutAndToggleActive"/></Node>
        </Node>)xml")
                          ->GetNode()
                          ->Parent();
    for (int i = 0; i < 3; ++i) {
        CHECK(list->IsSelfActive());
        list->GetComponent<Button>()->Click();
        Step(2);
    }
    CHECK_FALSE(list->IsSelfActive());

    auto const node = AddBox(Root, "Row", 0, 2500, 100, 100);
    auto const trigger = node->AddComponent<TriggerWhenInViewport>();
    auto const camera = Node::Create("Main Camera", Root)->AddComponent<Camera>();
    int calls = 0;
    trigger->Setup([&] { ++calls; }, camera, Root->GetComponent<Canvas>());
    // This Setup replaces the one before, or the row's arrival would count twice. It also has to
    // do without a camera.
    trigger->Setup([&] { ++calls; }, nullptr, Root->GetComponent<Canvas>());
    Wait(1);
    CHECK(calls == 0);
    node->SetAnchoredY(-500);
    Wait(0.3f);
    CHECK(calls == 1);
    // The row is in view already, so the callback runs within Setup, before any frame.
    trigger->Setup([&] { ++calls; }, camera, Root->GetComponent<Canvas>());
    CHECK(calls == 2);
}
