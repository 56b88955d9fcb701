/*
 * Drives a FramePacer with a steered clock, so that seconds of idling or animation pass without
 * real waiting. Run plays the main loop: it runs a frame, moves the clock on by the sleep the
 * pacer asks for, and counts the wake-ups. The cases judge the pacer by that count and by the time
 * at which a waiting action ran.
 */
#include "Stage/FramePacer.h"

#include "Stage/StageTest.h"
#include "Stage/Tween.h"

#include <doctest/doctest.h>

using namespace Lark;
using namespace Lark::Stage;

namespace {

class PacerTest : public StageTest {
public:
    PacerTest()
    {
        MainLoop::SteerClock(1e-6); // Time passes in sleep.
        Run(1);
    }

    // Returns how often the loop woke.
    int Run(double seconds)
    {
        int wakeUps = 0;
        for (auto const end = MainLoop::Now() + seconds; MainLoop::Now() < end; ++wakeUps) {
            Pacer.RunFrame();
            // The least step of a millisecond keeps the clock moving when the pacer wants no
            // sleep; otherwise the loop might hardly advance.
            MainLoop::AdvanceClock(std::max(Pacer.SecondsToSleep(), 0.001));
        }
        return wakeUps;
    }

    FramePacer Pacer{TheScene};
};

struct Counter : Component {
    int Updates = 0;
    void OnUpdate() override { ++Updates; }
};

Routine After(float seconds, std::function<void()> action)
{
    co_await WaitSeconds(seconds);
    action();
}

}

TEST_CASE_FIXTURE(PacerTest, "An idle scene is updated once a second, and at the frame rate after input")
{
    auto const counter = Root->AddComponent<Counter>();
    Tweens::Value(0.f, 1.f, 1, [](float) {})->SetLoops(Tween::Endless); // Draws nothing.
    Tweens::Value(0.f, 1.f, 1, [](float) {})->Pause();
    // Lets the activity of the setup die down before the updates are counted.
    Run(1);
    counter->Updates = 0;
    CHECK(Run(29.5) == 30); // Ends between two wake-ups, where rounding decides nothing.
    CHECK(counter->Updates == 30);

    Pacer.NoteInput();
    CHECK(Run(0.4) >= 24);
}

TEST_CASE_FIXTURE(
    PacerTest, "What moves is drawn as often as the screen refreshes, whether or not drawing waits for it")
{
    Tweens::Value(0.f, 1.f, 10, [this](float) { TheScene.RequestDraw(); });
    SUBCASE("it doesn't")
    {
        auto const drawn = Run(2);
        // Two seconds at sixty frames make 120; the upper bound catches a loop that spins faster
        // than the screen.
        CHECK(drawn >= 120);
        CHECK(drawn <= 124);
    }
    SUBCASE("it does")
    {
        // Now the clock moves by a whole refresh without any sleep, as when drawing waits for the
        // screen, so the pacer has nothing left to add.
        MainLoop::SteerClock(1 / Pacer.RefreshRate);
        for (int i = 0; i < 100; ++i) {
            Pacer.RunFrame();
            CHECK(Pacer.SecondsToSleep() < 1e-9);
        }
    }
}

TEST_CASE_FIXTURE(PacerTest, "Whatever waits for a time wakes an idle scene then")
{
    auto const start = MainLoop::Now();
    double waited = 0;
    auto const note = [&] { waited = MainLoop::Now() - start; };
    SUBCASE("a task") { MainLoop::Delay(2300).OnEnd(note); }
    SUBCASE("a routine") { Root->AddComponent<Counter>()->StartRoutine(After(2.3f, note)); }
    SUBCASE("a delayed tween")
    {
        // Delay and duration add up to the same 2.3 seconds as in the other two cases.
        Tweens::Value(0.f, 1.f, 0.1f, [](float) {})->SetDelay(2.2f)->OnComplete(note);
    }
    auto const wakeUps = Run(4);
    CHECK(waited > 2.29);
    CHECK(waited < 2.35);
    // Sixty frames a second would make about 240 wake-ups in these four seconds, so the wait
    // itself must not keep the scene busy.
    CHECK(wakeUps < 50);
}
