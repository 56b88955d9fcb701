#include "Core/PerfTimer.h"

#include <algorithm>
#include <filesystem>
#include <optional>

#include <fmt/format.h>

#include "Core/IOUtils.h"
#include "Core/Log.h"

namespace Lark {

namespace {

std::optional<std::vector<PerfTimerResult>>& Results()
{
    static std::optional<std::vector<PerfTimerResult>> results;
    return results;
}

}

std::string PerfTimerResult::ToString() const
{
    return fmt::format("{}, {}msec, {}ticks", Location, ElapsedMilliseconds, ElapsedTicks);
}

PerfTimer::PerfTimer(std::string prefix) : _prefix(std::move(prefix)), _start(std::chrono::steady_clock::now()) {}

PerfTimer::~PerfTimer()
{
    int64_t const ticks = std::chrono::nanoseconds(std::chrono::steady_clock::now() - _start).count();
    Log::Info(fmt::format("{} {}msec, {}ticks", _prefix, ticks / 1'000'000, ticks));
    if (Results())
        Results()->push_back({std::move(_prefix), ticks / 1'000'000, ticks});
}

void PerfTimer::InitResults() { Results().emplace(); }

void PerfTimer::ClearResults()
{
    if (Results())
        Results()->clear();
}

std::vector<PerfTimerResult> PerfTimer::GetSortedResults(PerfTimerResultSortType order)
{
    auto results = Results().value_or(std::vector<PerfTimerResult>());
    if (order == PerfTimerResultSortType::Milliseconds)
        std::ranges::stable_sort(results, {}, &PerfTimerResult::ElapsedMilliseconds);
    else if (order == PerfTimerResultSortType::Ticks)
        std::ranges::stable_sort(results, {}, &PerfTimerResult::ElapsedTicks);
    else
        std::ranges::stable_sort(results, {}, &PerfTimerResult::Location);
    return results;
}

std::string PerfTimer::GetResultsString(PerfTimerResultSortType order)
{
    std::vector<std::string> lines;
    for (auto const& result : GetSortedResults(order))
        lines.push_back(result.ToString());
    return fmt::format("{}", fmt::join(lines, "\n"));
}

void PerfTimer::SaveResultsToFile(std::string const& path, PerfTimerResultSortType order)
{
    auto const text = GetResultsString(order);
    if (text.empty())
        return;
    std::filesystem::path const wanted(path);
    auto file = wanted;
    for (int i = 1; std::filesystem::exists(file); ++i)
        file.replace_filename(fmt::format("{}_{}{}", wanted.stem().string(), i, wanted.extension().string()));
    IOUtils::FileWrite(file, text);
}

}
