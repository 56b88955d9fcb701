// Speeds as ratios within one run. Build and run them with
//     tools/build run benchmarks && out/run/benchmarks [NAME]
#include <string_view>

#include "Benchmarks/Benchmarks.h"

using namespace Lark::Benchmarks;

int main(int count, char** arguments)
{
    std::pair<std::string_view, bool (*)()> const benchmarks[] = {{"Records", MeasureRecords},
        {"Storage", MeasureStorage}, {"Scores", MeasureScores}, {"GameSession", MeasureGameSession},
        {"Courses", MeasureCourses}, {"Stage", MeasureStage}};
    bool isGood = true;
    for (auto const& [name, measure] : benchmarks) {
        if (count < 2 || name == arguments[1])
            isGood &= measure();
    }
    return isGood ? 0 : 1;
}
