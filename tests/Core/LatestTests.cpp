/*
 * Checks that of several coroutines waiting through one Latest only the newest goes on. The page's
 * coroutines log what they get, and a guard logs when one of them lets go, so the log shows the
 * order of both. The tests hold the sources of the answers and decide when, and in which order,
 * each arrives.
 */
#include "Core/Latest.h"

#include "Core/ScopeGuard.h"

#include <doctest/doctest.h>

#include <memory>
#include <stdexcept>
#include <string>

using namespace Lark;

namespace {

using Answer = TaskSource<std::string>;

struct Page : Trackable {
    explicit Page(std::string& log) : Log(log) {}

    Task<> Show(Task<std::string> answer)
    {
        // Logs when the coroutine ends, be it at its last line or because it was overtaken while
        // waiting.
        ScopeGuard const guard(this, [this] { Log += "released "; });
        try {
            auto const text = co_await Load.Only(answer);
            Log += text + " ";
        } catch (...) {
            // Reached by a failed answer only. If being overtaken were an exception, "caught"
            // would turn up in the logs of the other cases.
            Log += "caught ";
        }
    }
    Task<> Append(Task<std::string> answer)
    {
        // Also joins the waits that are running, while Only ends them first.
        auto const text = co_await Load.Also(answer);
        Log += text + " ";
    }

    std::string& Log;
    Latest Load;
};

struct LatestTest {
    std::string Log;
    Page Shown{Log};
    Answer Seven;
    Answer Eight;
};

}

TEST_CASE_FIXTURE(LatestTest, "An overtaken coroutine lets go at once and never goes on, not even in a catch block")
{
    auto const first = Shown.Show(Seven.GetTask());
    // Ends the first wait at once, which gives the first "released"; the other comes after the 8.
    // Seven's answer then finds nobody waiting.
    Shown.Show(Eight.GetTask());
    CHECK(Log == "released ");
    CHECK(first.IsCancelled());
    CHECK(Shown.Load.IsWaiting());

    Eight.SetValue("8");
    Seven.SetValue("7");
    CHECK(Log == "released 8 released ");
    CHECK_FALSE(Shown.Load.IsWaiting());
}

TEST_CASE_FIXTURE(LatestTest, "An answer from a cache overtakes one that is on its way")
{
    Shown.Show(Seven.GetTask());
    Shown.Show(Task<std::string>::FromValue("8"));
    Seven.SetValue("7");
    CHECK(Log == "released 8 released ");
}

TEST_CASE_FIXTURE(LatestTest, "A shared task still answers the others, and the newer wait for it")
{
    // Has a Latest of its own, so the Show below overtakes Shown's Append but not this one. Both
    // remaining waits get the same 7.
    Page other(Log);
    other.Append(Seven.GetTask());
    Shown.Append(Seven.GetTask());
    Shown.Show(Seven.GetTask());
    Seven.SetValue("7");
    CHECK(Log == "7 7 released ");
}

TEST_CASE_FIXTURE(LatestTest, "Further waits run side by side and are overtaken together")
{
    Answer const nine;
    Shown.Show(Seven.GetTask());
    Shown.Append(Eight.GetTask());
    Shown.Append(nine.GetTask());
    Eight.SetValue("8");
    // Ends the Show and the wait for nine together; only Show has a guard, hence one "released".
    Shown.Load.Cancel();
    Seven.SetValue("7");
    nine.SetValue("9");
    CHECK(Log == "8 released ");
}

TEST_CASE_FIXTURE(LatestTest, "The failure of the latest work reaches its coroutine")
{
    Shown.Show(Seven.GetTask());
    Seven.SetException(std::make_exception_ptr(std::runtime_error("broken")));
    CHECK(Log == "caught released ");
}

TEST_CASE_FIXTURE(LatestTest, "A coroutine that outlives its object doesn't run its guard")
{
    struct Widget : Trackable {
        Task<> Load(Task<std::string> answer, std::string& log)
        {
            ScopeGuard const guard(this, [&log] { log += "released"; });
            co_await answer;
        }
    };
    // The widget is a temporary and is gone at the end of this line, while its coroutine still
    // waits. The guard was given the widget and stays silent once that is destroyed.
    auto const load = std::make_unique<Widget>()->Load(Seven.GetTask(), Log);
    Seven.SetValue("7");
    CHECK(load.IsCancelled());
    CHECK(Log == "");
}
