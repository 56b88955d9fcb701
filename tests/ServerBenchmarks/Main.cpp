// What the local server's calls cost. Build and run it with
//     tools/build run server-benchmarks && out/run/server-benchmarks [Growth|LargeWorld]
#include <string_view>

#include "Core/Log.h"
#include "ServerBenchmarks/LocalServer.h"

using namespace Lark::Benchmarks;

int main(int count, char** arguments)
{
    Lark::Log::SetSink([](Lark::LogLevel, std::string_view) {});
    auto const isWanted = [&](std::string_view name) { return count < 2 || name == arguments[1]; };
    bool isGood = true;
    if (isWanted("Growth"))
        isGood &= MeasureGrowth();
    if (isWanted("LargeWorld"))
        isGood &= MeasureLargeWorld();
    return isGood ? 0 : 1;
}
