/*
 * Starts timed number changes and a fade on a live stage, lets its clock run with Wait or Step,
 * and checks what the callbacks have written by then. The waits are chosen against duration plus
 * delay, so they have to change together. The last case needs no stage and checks colour and
 * vector arithmetic.
 */
#include "Stage/TweenHelpers.h"

#include "Stage/Drawing/Box.h"
#include "Stage/GraphicExtensions.h"
#include "Stage/StageTest.h"

#include <doctest/doctest.h>

using namespace Lark::Stage;

TEST_CASE_FIXTURE(StageTest, "A context has one moving number at a time")
{
    std::vector<std::string> ends;
    int last = 0;
    float half = 0;
    TweenHelpers::To(
        0, 1, 1, 0,
        [&](float value, bool isCompleted) {
            half = value;
            if (isCompleted)
                ends.emplace_back("first");
        },
        Root);
    Wait(0.5f);
    CHECK(half == doctest::Approx(0.5).epsilon(0.05));
    TweenHelpers::To<int>(
        0, 10, 0.2f, 0.1f,
        [&](int value, bool isCompleted) {
            last = value;
            if (isCompleted)
                ends.emplace_back("second");
        },
        Root, Ease::Linear,
        [&] {
            ends.emplace_back("callback");
        // What begins here goes on: the context is free again.
            TweenHelpers::To(0, 1, 0.1f, 0, [](float, bool) {}, Root);
        });
    CHECK(TweenHelpers::IsTweening(Root));
    // 0.1 s of delay and 0.2 s of duration end at 0.3 s. The 0.1 s change begun in the callback is
    // then only about half done, so Root still counts as busy.
    Wait(0.35f);
    CHECK(last == 10);
    CHECK(ends == std::vector<std::string>{"second", "callback"});
    CHECK(TweenHelpers::IsTweening(Root));
    TweenHelpers::Kill(Root);
    CHECK_FALSE(TweenHelpers::IsTweening(Root));
}

TEST_CASE_FIXTURE(StageTest, "A moving number ends with its destroyed context")
{
    auto const node = Node::Create("Context", Root);
    int calls = 0;
    TweenHelpers::To(0, 1, 1, 0, [&](float, bool) { ++calls; }, node);
    Step(3);
    node->DestroyNow();
    auto const before = calls;
    // Without this, a change that never began would pass the comparison below.
    CHECK(before > 0);
    Wait(1.5f);
    CHECK(calls == before);
}

TEST_CASE_FIXTURE(StageTest, "A fade clamps its ends, begins at once and isn't stopped by its context")
{
    auto const box = Node::Create("Box", Root)->AddComponent<Box>();
    TweenHelpers::Alpha(box, 1.5f, -0.2f, 0.2f, 0.5f, Root);
    CHECK(box->Color().A == 1);
    TweenHelpers::Kill(Root);
    // The two times add up to 0.7 s, so the fade is over by now.
    Wait(0.8f);
    CHECK(box->Color().A == 0);
}

TEST_CASE("Colours are compared, measured and mixed")
{
    CHECK(GraphicExtensions::IsSame({0.5f, 0, 0, 1}, {0.5f + 1e-7f, 0, 0, 1}));
    CHECK_FALSE(GraphicExtensions::IsSame({0, 0, 0, 0}, {0, 0, 0, 0.000001f}));
    CHECK(ColorExtensions::Luminance(Color::White()) == doctest::Approx(1));
    Color const gray{0.5f, 0.5f, 0.5f, 1};
    CHECK(ColorExtensions::InverseLerpPerChannel(Color::Black(), Color::White(), gray, true) == 0.5f);
    // Alpha is 1 at both ends and adds 0, yet counts in the mean: (0.5 + 0.5 + 0.5 + 0) / 4 =
    // 0.375.
    CHECK(ColorExtensions::InverseLerpPerChannel(Color::Black(), Color::White(), gray, false) == 0.375f);
    CHECK(VectorExtensions::Rotate({1, 0}, 90).Y == doctest::Approx(1));
}
