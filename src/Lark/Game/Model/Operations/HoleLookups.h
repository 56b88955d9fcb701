#pragma once

#include <cstdint>

#include "Core/IdExtensions.h"

// Searches in lists of records, or of pointers to records, that have a HoleNumber member or accessor: course holes,
// scores, results. Null pointers are skipped.
namespace Lark::Game {

namespace IHoleExtensions {

template<typename T>
int HoleNumberOf(T const& record)
{
    if constexpr (requires { record.HoleNumber(); })
        return record.HoleNumber();
    else
        return record.HoleNumber;
}

// The default value when there is none.
template<std::ranges::range Items>
auto FindHole(Items const& items, int holeNumber)
{
    return Detail::GetRecord(items, [holeNumber](auto const& record) { return HoleNumberOf(record) == holeNumber; });
}

// -1 when there is none.
template<std::ranges::range Items>
int FindIndexByHole(Items const& items, int holeNumber)
{
    auto const found =
        Detail::FindRecord(items, [holeNumber](auto const& record) { return HoleNumberOf(record) == holeNumber; });
    return found == std::ranges::end(items) ? -1 : int(std::ranges::distance(std::ranges::begin(items), found));
}

}

// What one player (or team) did on one hole of one round: these three are its key, RoundId, PlayerId and HoleNumber.
namespace HoleResultExtensions {

template<typename T>
int64_t PlayerIdOf(T const& record)
{
    if constexpr (requires { record.PlayerId(); })
        return record.PlayerId();
    else
        return record.PlayerId;
}

template<typename T>
bool IsResultOf(T const& record, int64_t roundId, int64_t playerId, int holeNumber)
{
    return IHoleExtensions::HoleNumberOf(record) == holeNumber && PlayerIdOf(record) == playerId
        && record.RoundId == roundId;
}

template<std::ranges::range Items>
auto FindResult(Items const& items, int64_t roundId, int64_t playerId, int holeNumber)
{
    return Detail::GetRecord(
        items, [=](auto const& record) { return IsResultOf(record, roundId, playerId, holeNumber); });
}

template<std::ranges::range Items, typename T>
auto FindResult(Items const& items, T const& result)
{
    return FindResult(items, result.RoundId, PlayerIdOf(result), IHoleExtensions::HoleNumberOf(result));
}

template<std::ranges::range Items, typename T>
int FindIndexForResult(Items const& items, T const& result)
{
    auto const found = Detail::FindRecord(items, [&](auto const& record) {
        return IsResultOf(record, result.RoundId, PlayerIdOf(result), IHoleExtensions::HoleNumberOf(result));
    });
    return found == std::ranges::end(items) ? -1 : int(std::ranges::distance(std::ranges::begin(items), found));
}

}

}
