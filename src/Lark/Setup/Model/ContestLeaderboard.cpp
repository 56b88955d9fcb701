/*
 * Ranks one round's contest results for each hole. An object works on its own copies of the
 * configuration and the results. Get goes through three contest types and calls GetByHole for each
 * of their holes. GetByHole filters and sorts anew on each call, and GeneratePositions then writes
 * the position texts into the list that is returned, not into the stored results.
 */
#include "Lark/Setup/Model/ContestLeaderboard.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include <fmt/format.h>

namespace Lark::Setup {

namespace {

constexpr double DistanceLimit = 40'000; // Inches.
constexpr double EarliestClaim = 1'000'000'000; // Unix seconds.
constexpr double TieTolerance = 0.00001;

// A measured value is a distance, any other a time, and the two ranges don't overlap. So 312 drops
// out once the hole is no longer measured, and 1'700'000'000 drops out once it is.
bool IsPlausible(double value, bool isMeasured) { return isMeasured ? value < DistanceLimit : value > EarliestClaim; }

// Needs sorted input, since ties are looked for only among neighbours. Values of 120, 150, 150 and
// 200 give "1.", "T2.", "T2." and "4.".
void GeneratePositions(ContestResults& ordered)
{
    for (auto first = ordered.begin(); first != ordered.end();) {
        // Compares with the first of the run, not with the previous one, so small differences
        // can't add up to a long tie.
        auto const end = std::find_if(first + 1, ordered.end(),
            [&](Game::ContestResult const& result) { return std::abs(result.Value - first->Value) >= TieTolerance; });
        auto const position = fmt::format("{}{}.", end - first > 1 ? "T" : "", first - ordered.begin() + 1);
        for (; first != end; ++first)
            first->Position = position;
    }
}

}

ContestLeaderboard::ContestLeaderboard(Game::GameEvent const& game, Game::EventRound const& round)
    : ContestLeaderboard(round.PlayedContests(), game.ContestResults, round.Id())
{
    std::erase_if(_results, [&](Game::ContestResult const& result) {
        return !game.GetPlayer(result.PlayerId) || !game.GetGroupByUserId(round.Id(), result.PlayerId);
    });
}

ContestLeaderboard::ContestLeaderboard(Game::ContestConfig config, ContestResults const& results, int64_t roundId)
    : _config(std::move(config)), _roundId(roundId), _results(results)
{
    _config.SortConfigHoles();
}

std::vector<std::pair<Game::ContestType, ContestLeaderboard::Holes>> ContestLeaderboard::Get() const
{
    std::vector<std::pair<Game::ContestType, Holes>> standings;
    for (auto const type :
        {Game::ContestType::ClosestToPin, Game::ContestType::StraightestDrive, Game::ContestType::LongestDrive}) {
        auto& holes = standings.emplace_back(type, Holes()).second;
        for (int const hole : _config.GetHoles(type))
            holes[hole] = GetByHole(hole);
    }
    return standings;
}

ContestResults ContestLeaderboard::GetByHole(int hole) const
{
    auto const contest = _config.GetByHole(hole);
    if (contest.Type == Game::ContestType::None)
        return {};
    auto results = ContestResultExtensions::GetResults(_results, _roundId, hole);
    // A result without a type counts for whichever contest the hole has now.
    std::erase_if(results, [&](Game::ContestResult const& result) {
        return result.IsDeleted || !result.IsValid() || !IsPlausible(result.Value, contest.IsMeasured)
            || (result.Type != Game::ContestType::None && result.Type != contest.Type);
    });
    // Where nothing is measured, the latest claim wins.
    if (contest.IsMeasured && contest.Type != Game::ContestType::LongestDrive)
        std::ranges::stable_sort(results, std::less(), &Game::ContestResult::Value);
    else
        std::ranges::stable_sort(results, std::greater(), &Game::ContestResult::Value);
    GeneratePositions(results);
    return results;
}

}
