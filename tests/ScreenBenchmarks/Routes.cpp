// Every route of the table, in its order, in one run of the application. LARK_ROUTES=/rvb takes only those that begin so,
// which also shows what a screen costs when no other has made its glyphs and read its templates.
#include <cstdlib>

#include <fmt/format.h>

#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Whole/Tour.h"
#include "ScreenBenchmarks/Instructions.h"

using namespace Lark;
using namespace Lark::Benchmarks;

namespace {

struct RouteBenchmark : Testing::Tour {
    static bool IsWanted(Shell::RouteObject const& route)
    {
        auto const start = std::getenv("LARK_ROUTES");
        return !start || route.Path.starts_with(start);
    }

    // A screen is opened from the menu, and the menu from the home page.
    void StandBefore(Shell::RouteObject const& route)
    {
        PressBack();
        Shell::Router::Next(route.Path == "/mainmenu" ? "/landingpage" : "/mainmenu", /*ignoreIfAlreadyOpen=*/true);
        REQUIRE(Prepare(route));
        Settle();
        DrawNow(*this);
    }
};

}

TEST_CASE_FIXTURE(RouteBenchmark, "Opening each route")
{
    Instrumentation const instrumentation;
    for (auto const& route : Routes) {
        if (!IsWanted(route))
            continue;
        auto const count = [&] {
            StandBefore(route);
            return CountInstructions([this, uri = UriOf(route)] { OpenAndDraw(*this, uri); });
        };
        CheckInstructions(route.Path + ", opened the first time", count(), FirstOpeningGoal);
        CheckInstructions(route.Path + ", opened again", count(), LaterOpeningGoal);
    }
}

TEST_CASE_FIXTURE(RouteBenchmark, "The memory after opening all routes five times")
{
    auto const bytesAfter = [this](int passes) {
        for (int pass = 0; pass < passes; ++pass) {
            for (auto const& route : Routes) {
                if (!IsWanted(route))
                    continue;
                StandBefore(route);
                OpenAndDraw(*this, UriOf(route));
            }
        }
        return HeapBytes();
    };
    auto const second = bytesAfter(2);
    auto const fifth = bytesAfter(3);
    auto const ratio = double(fifth) / double(second);
    fmt::print("The heap: {:.1f} MB after two passes, {:.1f} MB after five, ratio {:.3f} (goal: at most 1.05)\n",
        double(second) / 1e6, double(fifth) / 1e6, ratio);
    CHECK(ratio <= 1.05);
}
