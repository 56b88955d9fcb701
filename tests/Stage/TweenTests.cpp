/*
 * Checks easing and keyed curves by value, and tweens and sequences by running them on a stage.
 * Callbacks record values and events in locals, and Wait moves time to points picked between the
 * expected events, so durations, delays and waits belong together.
 */
#include "Stage/StageTest.h"

#include "Stage/Tween.h"

#include <doctest/doctest.h>

using namespace Lark::Stage;

TEST_CASE("Eases run from 0 to 1 and have the curves of their names")
{
    // Eases are walked by number, so InOutBounce has to stay the last enumerator for all of them
    // to be covered.
    for (int i = 0; i <= int(Ease::InOutBounce); ++i) {
        CHECK(Evaluate(Ease(i), 0) == doctest::Approx(0).epsilon(0.001));
        CHECK(Evaluate(Ease(i), 1) == doctest::Approx(1).epsilon(0.001));
    }
    // This is 1 - 0.5^2. OutCubic gives 1 - 0.5^3 = 0.875, and InOutCubic at 0.75 gives 1 - 0.5^3
    // / 2 = 0.9375.
    CHECK(Evaluate(Ease::Default, 0.5f) == doctest::Approx(0.75));
    CHECK(Evaluate(Ease::OutCubic, 0.5f) == doctest::Approx(0.875));
    CHECK(Evaluate(Ease::InOutCubic, 0.75f) == doctest::Approx(0.9375));
    CHECK(Evaluate(Ease::OutBack, 0.8f) > 1);
}

TEST_CASE_FIXTURE(StageTest, "A tween writes nothing during its delay and the exact end at last")
{
    std::vector<float> values;
    std::string events;
    Tweens::Value(3, 7, 0.1f, [&](float value) { values.push_back(value); })
        ->SetDelay(0.1f)
        ->OnStart([&] { events += "start "; })
        ->OnComplete([&] { events += "end"; });
    Wait(0.08f);
    CHECK(values.empty());
    Wait(0.2f);
    REQUIRE(values.size() > 4);
    CHECK(values.front() < 4.5f);
    CHECK(values.back() == 7);
    CHECK(std::is_sorted(values.begin(), values.end()));
    CHECK(events == "start end");
}

TEST_CASE_FIXTURE(StageTest, "Killed, or with its owner destroyed, a tween ends without a callback")
{
    bool isCompleted = false;
    auto const node = Node::Create("Node", Root);
    Tweens::AnchoredX(node, 100, 0.1f)->OnComplete([&] { isCompleted = true; });
    TweenPtr self;
    int steps = 0;
    self = Tweens::Value(0.f, 1.f, 1, [&](float) {
        if (++steps == 2)
            self->Kill();
    });
    self->OnComplete([&] { isCompleted = true; });
    Step(2);
    node->DestroyNow();
    Wait(1.2f);
    CHECK_FALSE(isCompleted);
    CHECK(steps == 2);
    CHECK_FALSE(self->IsActive());
}

TEST_CASE_FIXTURE(StageTest, "A sequence plays its parts at their times, and again in every loop")
{
    std::string events;
    float x = 0;
    float y = 0;
    auto const sequence = Tweens::NewSequence();
    // In each loop x runs from 0 to 0.1 s. Join starts y's part at 0 too, but its delay moves the
    // change to 0.1 to 0.2 s. The callback follows at 0.2 s and the interval lasts until 0.3 s.
    // The checks come at about 0.12, 0.22 and 0.72 s, the last one after both loops.
    sequence->Append(Tweens::Value(0.f, 1.f, 0.1f, [&](float value) { x = value; }))
        ->Join(Tweens::Value(0.f, 1.f, 0.1f, [&](float value) { y = value; })->SetDelay(0.1f))
        ->AppendCallback([&] { events += "call "; })
        ->AppendInterval(0.1f);
    sequence->SetLoops(2)->OnComplete([&] { events += "end"; });
    Wait(0.12f);
    CHECK(x == 1);
    CHECK(y < 0.7f);
    Wait(0.1f);
    CHECK(y == 1);
    CHECK(events == "call ");
    Wait(0.5f);
    CHECK(events == "call call end");
}

TEST_CASE("A curve keeps its ends outside of its keys")
{
    auto const curve = AnimationCurve::EaseInOut(1, 10, 2, 20);
    CHECK(curve.Evaluate(0) == 10);
    CHECK(curve.Evaluate(1.5f) == 15);
    CHECK(curve.Evaluate(9) == 20);
    // Counted from 0 to the last key at 2, not from the first key at 1.
    CHECK(curve.Duration() == 2);
}
