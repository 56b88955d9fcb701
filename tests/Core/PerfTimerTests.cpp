/*
 * Follows timers from their log lines to the collected results and the files saved from these. The
 * collection is state shared by all timers: InitResults begins it and ClearResults empties it, so
 * the order of the steps matters.
 */
#include <regex>

#include <doctest/doctest.h>

#include "Core/IOUtils.h"
#include "Core/Log.h"
#include "Core/PerfTimer.h"
#include "Core/TemporaryFolder.h"

using namespace Lark;

TEST_CASE("Measured times are logged, and collected once somebody asked for that")
{
    Lark::Testing::TemporaryFolder const folder;
    auto const path = folder.Path + "/perf.txt";
    auto const byLocation = PerfTimerResultSortType::Location;
    std::string log;
    // The sink writes to a local string, so the former one has to be back before the test ends.
    auto const former = Log::SetSink([&](LogLevel, std::string_view text) { log += text; });

    {
        PerfTimer const timer("before");
    }
    CHECK(std::regex_search(log, std::regex("^before [0-9]+msec, ")));
    PerfTimer::SaveResultsToFile(path, byLocation);
    CHECK_FALSE(IOUtils::FileExists(path));

    PerfTimer::InitResults();
    {
        PerfTimer const outer("b");
        // Ends first, being declared last, so "b" encloses it and has the longer time.
        PerfTimer const inner("a");
    }
    Log::SetSink(former);

    auto const text = PerfTimer::GetResultsString(byLocation);
    CHECK(std::regex_search(text, std::regex("^a, [0-9]+msec, .*\nb, [0-9]+msec, ")));
    CHECK(PerfTimer::GetSortedResults(PerfTimerResultSortType::Ticks).back().Location == "b");

    PerfTimer::SaveResultsToFile(path, byLocation);
    PerfTimer::SaveResultsToFile(path, byLocation);
    PerfTimer::SaveResultsToFile(path, byLocation);
    // A save doesn't overwrite an earlier file, so the third one lands under the number 2.
    CHECK(IOUtils::FileRead(folder.Path + "/perf_2.txt") == text);
    PerfTimer::ClearResults();
    CHECK(PerfTimer::GetResultsString(byLocation) == "");
}
