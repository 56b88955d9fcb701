#pragma once

#include <algorithm>
#include <chrono>
#include <utility>

namespace Lark::Benchmarks {

// Each prints what it measured and tells whether the goal was met.
bool MeasureRecords();
bool MeasureStorage();
bool MeasureScores();
bool MeasureGameSession();
bool MeasureStage();
bool MeasureCourses();

template<typename Fn>
double Seconds(Fn const& fn)
{
    auto const start = std::chrono::steady_clock::now();
    fn();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// The fastest run of each counts, and the two take turns: other programs slow down both.
template<typename First, typename Second>
std::pair<double, double> Compare(int runs, First const& first, Second const& second)
{
    double firstBest = 1e9;
    double secondBest = 1e9;
    for (int i = 0; i < runs; ++i) {
        firstBest = std::min(firstBest, Seconds(first));
        secondBest = std::min(secondBest, Seconds(second));
    }
    return {firstBest, secondBest};
}

}
