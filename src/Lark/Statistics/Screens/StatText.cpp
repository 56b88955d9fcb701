/*
 * Turns figures into text and chart amounts, and looks up records so that the caller gets a
 * reference even when there is no list or no match.
 */
#include "Lark/Statistics/Screens/StatText.h"

#include "Lark/Base/ServerTime.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Texts/ScriptLocalization.h"

#include <algorithm>

namespace Lark::Statistics {

using Texts::ScriptLocalization::Get;

std::string HcpText(std::optional<float> storedHcp)
{
    return storedHcp ? Handicaps::Handicap::HcpToUserString(*storedHcp, "N1") : "-";
}

std::string RoundCountToReadableString(int rounds)
{
    // So -1 gives "-", 0 the text for all rounds, 1 the text for the last round, and 20 the word
    // for "Last" followed by 20.
    if (rounds < 0)
        return "-";
    if (rounds == 0)
        return Get("AllRounds");
    return rounds == 1 ? Get("LastRound") : Format::Text("{0} {1}", Get("Last"), rounds);
}

std::vector<float> Amounts(std::initializer_list<std::optional<float>> values)
{
    std::vector<float> amounts;
    for (auto const& value : values)
        amounts.push_back(value.value_or(0));
    return amounts;
}

bool IsAnyPositive(std::vector<float> const& values)
{
    return std::ranges::any_of(values, [](float value) { return value > 0; });
}

StatsObject const& RecordOf(StatsListPtr const& stats, StatsListType type, std::string_view group)
{
    // Static, because a reference to it is returned and has to outlive the call.
    static StatsObject const none;
    auto const record = stats ? stats->GetByTypeGroupAndPath(type, group) : nullptr;
    return record ? *record : none;
}

StatsObject const& ThisSeason(StatsListPtr const& stats)
{
    // A season's group is its year written as text.
    return RecordOf(stats, StatsListType::Season, std::to_string(ServerTime::ThisYear()));
}

}
