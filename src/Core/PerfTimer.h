#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <vector>

namespace Lark {

struct PerfTimerResult {
    std::string Location;
    int64_t ElapsedMilliseconds = 0;
    int64_t ElapsedTicks = 0; // Nanoseconds.

    std::string ToString() const;
};

enum class PerfTimerResultSortType { Milliseconds, Ticks, Location };

// Measures the time until the end of its scope and logs it. Results are kept from InitResults on.
class PerfTimer {
public:
    explicit PerfTimer(std::string prefix);
    ~PerfTimer();
    PerfTimer(PerfTimer const&) = delete;
    PerfTimer& operator=(PerfTimer const&) = delete;

    static void InitResults();
    static void ClearResults();
    static std::vector<PerfTimerResult> GetSortedResults(PerfTimerResultSortType order);
    static std::string GetResultsString(PerfTimerResultSortType order); // A line for each.
    // Never replaces a file: "perf.txt" is followed by "perf_1.txt". Writes nothing without results.
    static void SaveResultsToFile(std::string const& path, PerfTimerResultSortType order);

private:
    std::string _prefix;
    std::chrono::steady_clock::time_point _start;
};

}
