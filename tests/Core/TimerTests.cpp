/*
 * Runs timers, a debouncer and delays on a clock that moves by a fixed step per frame, so the
 * exact sequence of callbacks can be compared. Callbacks may restart, reset or destroy their own
 * timer, and the run that called them must then stop touching it.
 */
#include <doctest/doctest.h>

#include <stdexcept>
#include <vector>

#include "Core/Debouncer.h"
#include "Core/SteeredLoop.h"
#include "Core/TaskUtils.h"
#include "Core/Timer.h"

using namespace Lark;
using Lark::Testing::SteeredLoop;

TEST_CASE("A timer reports its progress once a frame, then its end")
{
    SteeredLoop loop(0.5);
    Timer timer(1);
    std::vector<float> progress;
    int completed = 0;
    timer.OnProgress = [&] {
        progress.push_back(timer.Progress());
        // Holds for the report of progress 1 as well, since the end comes only after it.
        CHECK_FALSE(timer.IsCompleted());
    };
    timer.OnCompleted = [&] { ++completed; };

    timer.Start();
    // Start reports 0 twice before a frame has passed.
    CHECK(progress == std::vector<float>{0, 0});
    loop.Step(2);
    // Half a second per frame of a 1-second timer gives 0.5, then 1. The end is told one frame
    // later, after a second report of 1.
    CHECK(progress == std::vector<float>{0, 0, 0.5, 1});
    CHECK(completed == 0);
    loop.Step(2);
    CHECK(progress == std::vector<float>{0, 0, 0.5, 1, 1});
    CHECK(completed == 1);
    CHECK(timer.IsCompleted());

    timer.Start();
    CHECK_FALSE(timer.IsCompleted());
}

TEST_CASE("A stopped timer keeps its progress and says nothing more")
{
    SteeredLoop loop(0.5);
    Timer timer(2);
    timer.Start();
    loop.Step(1);
    // Replaced once the timer is running, so a call after Dispose fails the test.
    timer.OnProgress = timer.OnCompleted = [] { FAIL("called"); };

    timer.Dispose();
    loop.Step(10);

    // One frame of 0.5 out of 2 seconds.
    CHECK(timer.Progress() == 0.25);
    CHECK_FALSE(timer.IsCompleted());
}

TEST_CASE("A run that its own callback restarted, reset or destroyed changes nothing any more")
{
    SteeredLoop loop(0.5);

    Timer restarted(1);
    int completed = 0;
    restarted.OnCompleted = [&] {
        if (++completed == 1)
            restarted.Start();
    };
    restarted.Start();
    // The third frame ends the first run, and the restart inside the callback puts progress back
    // to 0. The old run mustn't mark the new one as completed.
    loop.Step(3);
    CHECK(completed == 1);
    CHECK_FALSE(restarted.IsCompleted());
    CHECK(restarted.Progress() == 0);
    loop.Step(3);
    CHECK(completed == 2);
    CHECK(restarted.IsCompleted());

    Timer reset(1);
    reset.OnCompleted = [&] { reset.Reset(); };
    reset.Start();
    loop.Step(5);
    CHECK(reset.Progress() == 0);
    CHECK_FALSE(reset.IsCompleted());

    // A full run reports progress five times, twice inside Start and three times in frames, so the
    // timer is destroyed at each of these points in turn.
    for (int destroyAt = 1; destroyAt <= 5; ++destroyAt) {
        auto timer = std::make_unique<Timer>(1);
        int calls = 0;
        timer->OnProgress = timer->OnCompleted = [&] {
            if (++calls == destroyAt)
                timer.reset();
        };
        timer->Start();
        loop.Step(5);
        CHECK(calls == destroyAt);
    }
}

TEST_CASE("A timer needs a positive time") { CHECK_THROWS_AS(Timer(0), std::invalid_argument); }

TEST_CASE("Of a burst of calls only the last runs")
{
    SteeredLoop loop(0.1);
    Debouncer debouncer(300);
    std::vector<int> calls;
    for (int i = 0; i < 5; ++i) {
        // The number is captured by value, because the call runs after the loop has moved on.
        debouncer.Do([&calls, i] { calls.push_back(i); });
        // 100 ms pass between calls, less than the 300 to wait, so each new call replaces the one
        // before.
        loop.Step(1);
    }
    loop.Step(5);
    CHECK(calls == std::vector{4});

    debouncer.Do([&] { calls.push_back(5); });
    debouncer.Cancel();
    loop.Step(10);
    CHECK(calls == std::vector{4});
}

TEST_CASE("SafeDelay always goes on in a later frame, and never later than asked for")
{
    SteeredLoop loop(0.1);
    auto const negative = TaskUtils::SafeDelay(-1);
    // 100,000 days are 8.64 trillion milliseconds, more than 32 bits hold; they mustn't turn into
    // a short wait.
    auto const endless = TaskUtils::SafeDelay(TimeSpan::FromDays(100'000));
    CancellationSource source;
    // Cancelled before the delay begins, and still the delay ends in a later frame, not at once.
    source.Cancel();
    auto const cancelled = TaskUtils::SafeDelay(1000, source.GetToken());
    CHECK_FALSE(negative.IsCompleted());
    CHECK_FALSE(cancelled.IsCompleted());

    loop.Step(1);

    CHECK(negative.IsCompleted());
    CHECK(cancelled.IsCancelled());
    CHECK_FALSE(endless.IsCompleted());
}
