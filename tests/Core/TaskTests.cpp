/*
 * Drives coroutines by hand and checks when they go on, how they end and what releases them. Tests
 * hold a TaskSource to decide when a wait ends, or a SteeredLoop to let time pass frame by frame.
 * A shared log string shows the order in which the coroutines ran.
 */
#include "Core/MainLoop.h"
#include "Core/Task.h"
#include "Core/SteeredLoop.h"

#include <doctest/doctest.h>

#include <stdexcept>
#include <string>

using namespace Lark;
using Lark::Testing::SteeredLoop;

namespace {

// Takes its tasks by value, so the coroutine keeps them through its waits. A failed or cancelled
// one makes co_await throw, which ends this task the same way.
Task<int> Add(Task<int> left, Task<int> right)
{
    int const first = co_await left;
    int const second = co_await right;
    co_return first + second;
}

Task<int> FailAfter(Task<> wait)
{
    co_await wait;
    throw std::runtime_error("broken");
}

// The log is held by reference and must outlive the wait; the name is copied into the coroutine.
Task<> Record(std::string& log, std::string name, Task<> wait)
{
    log += name + " begins, ";
    co_await wait;
    log += name + " ends, ";
}

// Its base ties the coroutines of its methods to its lifetime: they aren't resumed once it is
// gone.
struct Screen : Trackable {
    Task<> Load(Task<> answer, std::string& log)
    {
        // Its destructor runs when the coroutine ends or is released, so the log shows that the
        // locals were cleaned up.
        struct Farewell {
            std::string& Log;
            ~Farewell() { Log += "released"; }
        } const farewell{log};
        co_await answer;
        log += "shown ";
    }
};

}

TEST_CASE("A task runs at once, goes on when what it waits for ends, and can be awaited and read by several")
{
    TaskSource<int> const left;
    auto const sum = Add(left.GetTask(), Task<int>::FromValue(2));
    // Waits for the same task twice, so a value has to stay readable after the first reader: 42 +
    // 42 is 84.
    auto const more = Add(sum, sum);
    CHECK_FALSE(sum.IsCompleted());

    left.SetValue(40);

    CHECK(sum.Value() == 42);
    CHECK(more.Value() == 84);
}

TEST_CASE("Success, failure and cancellation of a task stay apart")
{
    TaskSource<> const wait;
    auto const failing = FailAfter(wait.GetTask());
    TaskSource<int> const cancelled;
    auto const afterCancelled = Add(cancelled.GetTask(), Task<int>::FromValue(1));

    wait.SetCompleted();
    cancelled.SetCancelled();

    CHECK(failing.IsFaulted());
    CHECK_THROWS_WITH_AS(failing.Value(), "broken", std::runtime_error);
    CHECK(afterCancelled.IsCancelled());
    CHECK_THROWS_AS(afterCancelled.Value(), TaskCancelled);
}

TEST_CASE("A component's coroutine ends at its next wait once the component is destroyed")
{
    TaskSource<> const answer;
    std::string log;
    auto screen = std::make_unique<Screen>();
    auto const loading = screen->Load(answer.GetTask(), log);

    // The component goes before the answer comes, so "shown" must not reach the log.
    screen.reset();
    answer.SetCompleted();

    CHECK(log == "released");
    CHECK(loading.IsCancelled());
}

TEST_CASE("Tear-down releases every coroutine that still waits, also those that wait for each other")
{
    SteeredLoop const loop;
    std::string log;
    Screen screen;
    TaskSource<> const never;
    auto const inner = screen.Load(never.GetTask(), log);
    // Waits for the inner coroutine, so releasing one touches the other, and each must still be
    // released once.
    auto const outer = screen.Load(inner, log);

    // The screen is still alive here, so it is the tear-down that cancels both. The loop's
    // destructor calls Shutdown again, which has to do no harm.
    MainLoop::Shutdown();

    CHECK(log == "releasedreleased");
    CHECK(inner.IsCancelled());
    CHECK(outer.IsCancelled());
}

TEST_CASE("No wait ends in the frame that began it, and none before its time")
{
    SteeredLoop const loop;
    std::string log;
    // Posted so that the waits begin inside a frame, where ending them in that same frame would be
    // possible.
    MainLoop::Post([&log] {
        Record(log, "posted", MainLoop::NextFrame());
        Record(log, "short", MainLoop::Delay(0));
        // Frames last 100 ms: after the second frame 100 ms have passed, after the third 200, so
        // 150 ms end in the third.
        Record(log, "long", MainLoop::Delay(150));
    });

    MainLoop::StepFrame();
    CHECK(log == "posted begins, short begins, long begins, ");
    log.clear();
    MainLoop::StepFrame();
    CHECK(log == "posted ends, short ends, ");
    log.clear();
    MainLoop::StepFrame();
    CHECK(log == "long ends, ");
}

TEST_CASE("A cancelled wait ends early, as cancelled")
{
    SteeredLoop const loop;
    CancellationSource source;
    auto const wait = MainLoop::Delay(60'000, source.GetToken());

    source.Cancel();
    // Cancel doesn't resume the waiting code itself; that happens in the next frame.
    CHECK_FALSE(wait.IsCompleted());
    MainLoop::StepFrame();

    CHECK(wait.IsCancelled());
}

TEST_CASE("Background work hands its value or its failure back on the UI thread")
{
    auto const value = MainLoop::RunInBackground([] { return MainLoop::IsUiThread() ? "here" : "elsewhere"; });
    auto const failure = MainLoop::RunInBackground([]() -> int { throw std::runtime_error("broken"); });

    // Runs the loop until the task has ended, since the result comes back through it. Comparing
    // with a std::string compares the characters, not the pointers.
    CHECK(MainLoop::RunUntilEnd(value) == std::string("elsewhere"));
    CHECK_THROWS_AS(MainLoop::RunUntilEnd(failure), std::runtime_error);
}
