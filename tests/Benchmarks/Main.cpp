// Speeds as ratios within one run. Build and run them with
//     tools/build run benchmarks && out/run/benchmarks
#include "Benchmarks/Benchmarks.h"

using namespace Lark::Benchmarks;

int main()
{
    bool const results[] = {MeasureRecords(), MeasureStorage(), MeasureScores(), MeasureCourses(), MeasureStage()};
    return std::all_of(std::begin(results), std::end(results), [](bool isGood) { return isGood; }) ? 0 : 1;
}
