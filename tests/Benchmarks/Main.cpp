// Speeds as ratios within one run. Build and run them with
//     tools/build run benchmarks && out/run/benchmarks [stage]
#include "Benchmarks/Benchmarks.h"

#include <string_view>

using namespace Lark::Benchmarks;

int main(int count, char** values)
{
    if (count > 1 && std::string_view(values[1]) == "stage")
        return MeasureStage() ? 0 : 1;
    bool const results[] = {
        MeasureRecords(), MeasureStorage(), MeasureScores(), MeasureCourses(), MeasureStage(), MeasureServer()};
    return std::all_of(std::begin(results), std::end(results), [](bool isGood) { return isGood; }) ? 0 : 1;
}
