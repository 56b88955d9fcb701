#include "Lark/Statistics/Model/ComparisonGroupManager.h"

#include <algorithm>
#include <cmath>

#include "Core/Json.h"
#include "Stage/Resources.h"

namespace Lark::Statistics::ComparisonGroupManager {

namespace {

ComparisonStat Count(float min, float max, float average)
{
    return {.IsSmallBetter = true, .Min = min, .Max = max, .Average = average, .ShowDecimals = true};
}

ComparisonStat Rate(float min, float max, float average)
{
    return {.IsRate = true, .Min = min, .Max = max, .Average = average};
}

}

std::vector<ComparisonData> const& Groups()
{
    static std::vector<ComparisonData> groups;
    if (groups.empty()) {
        auto const read = Json::Read<std::vector<ComparisonData>>(
            Stage::Resources::Read(Stage::Resources::Find("ComparisonGroupManager.json")));
        if (read.HasError())
            read.Error()->DebugLog("ComparisonGroupManager");
        else
            groups = read.Value();
    }
    return groups;
}

ComparisonData GetGroupByOrder(int order)
{
    auto const& groups = Groups();
    auto const found = std::ranges::find(groups, order, &ComparisonData::Order);
    return found == groups.end() ? ComparisonData() : *found;
}

ComparisonData GetGroupByHcp(float hcp)
{
    auto const& groups = Groups();
    auto const found = std::ranges::find_if(groups, [hcp](ComparisonData const& group) { return group.IsMatch(hcp); });
    if (found != groups.end())
        return *found;
    return groups.empty() ? ComparisonData() : groups.front();
}

ComparisonData GetExactByHcp(float hcp)
{
    return {.StrokesPerRound = GetStrokesPerRound(hcp),
        .FairwayHitRate = GetFHR(hcp),
        .GIRRate = GetGHR(hcp),
        .PuttsPerRound = GetPuttsPerRound(hcp),
        .UpDowns = GetUpDowns(hcp),
        .Penalties = GetPenalties(hcp)};
}

ComparisonStat GetStrokesPerRound(float hcp) { return Count(0.95f * hcp + 66, 1.15f * hcp + 84, 1.05f * hcp + 75); }

ComparisonStat GetFHR(float hcp) { return Rate(-0.005f * hcp + 0.35f, -0.0037f * hcp + 0.77f, -0.006f * hcp + 0.58f); }

ComparisonStat GetGHR(float hcp)
{
    double const x = std::max(1.0f, hcp + 10);
    return Rate(float(std::max(-0.3 * std::log10(0.04 * x) + 0.08, 0.005)),
        float(std::min(-0.7 * std::log10(0.4 * x) + 1.2, 0.9)),
        float(std::clamp(-0.85 * std::log10(0.4 * x) + 1.1, 0.05, 0.8)));
}

ComparisonStat GetPuttsPerRound(float hcp) { return Count(0.3f * hcp + 24, 0.5f * hcp + 32, 0.4f * hcp + 28); }

ComparisonStat GetUpDowns(float hcp)
{
    float const rate = std::max(
        std::min(-0.006f * hcp + 0.55f, -0.02f * hcp + 0.55f), std::max(-0.005f * hcp + 0.25f, -0.03f * hcp + 0.25f));
    return Rate(std::max(0.6f * rate, 0.0f), std::max(1.4f * rate, 0.1f), std::max(rate, 0.05f));
}

ComparisonStat GetPenalties(float hcp)
{
    return Count(std::max(0.05f * hcp - 0.5f, 0.0f), 0.15f * hcp + 3, 0.08f * hcp + 1.5f);
}

}
