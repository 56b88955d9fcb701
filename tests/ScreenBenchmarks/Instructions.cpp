/*
 * Counts the instructions of a piece of work under Callgrind, drives an app's frames up to their
 * triangles, and checks the figures against goals. A count zeroes the statistics, collects only
 * during the work, dumps them to a file and reads the sum back from it.
 */
#include "ScreenBenchmarks/Instructions.h"

#include <fmt/format.h>
#include <malloc.h>
#include <valgrind/callgrind.h>

#include <cstdlib>

#include "Core/IOUtils.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Drawing/DrawList.h"
#include "Stage/Scene.h"

namespace Lark::Benchmarks {

static int s_instrumentations = 0;

Instrumentation::Instrumentation()
{
    // Only the outermost instance switches, so a count inside a longer-lived instance leaves
    // instrumentation running.
    if (s_instrumentations++ == 0)
        CALLGRIND_START_INSTRUMENTATION;
}

Instrumentation::~Instrumentation()
{
    if (--s_instrumentations == 0)
        CALLGRIND_STOP_INSTRUMENTATION;
}

int64_t CountInstructions(std::function<void()> const& work)
{
    static int dumps = 0;
    auto const path = std::getenv("LARK_COUNTS");
    REQUIRE_MESSAGE((path && RUNNING_ON_VALGRIND), "Start this with tools/benchmark-screens");

    Instrumentation const instrumentation;
    CALLGRIND_ZERO_STATS;
    CALLGRIND_TOGGLE_COLLECT;
    work();
    CALLGRIND_TOGGLE_COLLECT;
    CALLGRIND_DUMP_STATS;

    // Not "totals": that adds up the functions, and those that the server uses too, SQLite's for instance, keep its part.
    constexpr std::string_view Mark = "\nsummary: ";
    // Callgrind numbers its dumps from 1, so this counter must advance once with each dump of the
    // process.
    auto const dump = IOUtils::FileRead(fmt::format("{}.{}", path, ++dumps)).value();
    return std::stoll(dump.substr(dump.rfind(Mark) + Mark.size()));
}

void DrawFrames(Testing::AppTest& app, int count)
{
    static Stage::DrawList list;
    auto& scene = app.GetScene();
    for (int i = 0; i < count; ++i) {
        auto const drawn = scene.DrawnFrames();
        app.Step();
        // A step that drew nothing adds no triangles to the cost.
        if (scene.DrawnFrames() != drawn)
            list.Build(scene, Stage::View::WholeScreen(scene));
    }
}

void DrawNow(Testing::AppTest& app)
{
    app.GetScene().RequestDraw();
    DrawFrames(app);
}

void OpenAndDraw(Testing::AppTest& app, std::string const& route)
{
    REQUIRE_MESSAGE(Shell::Router::Next(route), route);
    DrawFrames(app, 4);
    // The cost of coming to rest belongs to the opening, so it stays inside the caller's count.
    app.Settle();
    DrawNow(app);
}

int64_t HeapBytes()
{
    auto const heap = mallinfo2();
    // Blocks that malloc maps on their own are missing from uordblks.
    return int64_t(heap.uordblks + heap.hblkhd);
}

void CheckInstructions(std::string_view what, int64_t instructions, int64_t goal)
{
    fmt::print(
        "{}: {:.2f} million instructions (goal: at most {})\n", what, double(instructions) / 1e6, double(goal) / 1e6);
    CHECK(instructions <= goal);
}

void CheckRatio(std::string_view what, int64_t large, int64_t small, double goal)
{
    auto const ratio = double(large) / double(small);
    fmt::print("{}: {:.2f} against {:.2f} million instructions, ratio {:.2f} (goal: at most {})\n", what,
        double(large) / 1e6, double(small) / 1e6, ratio, goal);
    CHECK(ratio <= goal);
}

}
