#include "Lark/Statistics/Model/ComparisonData.h"

#include <cmath>

#include "Core/Format.h"
#include "Core/MemberTable.h"
#include "Core/Text.h"
#include "Lark/Statistics/Model/StatsObject.h"

namespace Lark::Statistics {

namespace {

float RoundAs(float value, std::string_view format)
{
    if (format.empty())
        return value;
    float const multiplier = format.front() == 'P' || format.front() == 'p' ? 100 : 1;
    double const scale = std::pow(10.0, Text::ParseInt(format.substr(1)).value_or(2));
    // In single precision 93.95 x 10 is a half, as it is for the reader.
    return float(std::round(float(multiplier * value * scale)) / scale) / multiplier;
}

// The number of holes that a figure per round is about, or 0.
float Ratio(std::optional<float> perRound, std::optional<float> perHole)
{
    return perRound && perHole > 0 ? *perRound / *perHole : 0;
}

}

bool ComparisonStat::IsInputBetterThanTarget(float value) const
{
    return IsSmallBetter ? value <= Average : value >= Average;
}

bool ComparisonStat::IsInputBetterThanRoundedTarget(float value, std::string_view format) const
{
    auto rounded = *this;
    rounded.Average = RoundAs(Average, format);
    return rounded.IsInputBetterThanTarget(RoundAs(value, format));
}

MemberTable const& ComparisonStat::Members()
{
    static auto const table = MemberTable::Of<ComparisonStat>({
        Field<&ComparisonStat::IsSmallBetter>(),
        Field<&ComparisonStat::IsRate>(),
        Field<&ComparisonStat::Min>(),
        Field<&ComparisonStat::Max>(),
        Field<&ComparisonStat::Average>(),
        Field<&ComparisonStat::ShowDecimals>(),
    });
    return table;
}

MemberTable const& GroupRange::Members()
{
    static auto const table = MemberTable::Of<GroupRange>({
        Field<&GroupRange::Value>(),
        Field<&GroupRange::HasValue>(),
    });
    return table;
}

ComparisonData ComparisonData::For(StatsObject const& record) const
{
    auto norms = *this;
    auto const scale = [](ComparisonStat& norm, float holes) {
        norm.Min *= holes / 18;
        norm.Max *= holes / 18;
        norm.Average *= holes / 18;
    };
    // Of a single round the other figures are those of the holes on which they were entered.
    float const holesOfOne = record.RoundsPlayed == 1 ? Ratio(record.PuttsPerRound, record.PuttsPerHole) : 0;
    float const holes = float(HolesPerRound(record));
    scale(norms.StrokesPerRound, holes);
    scale(norms.PuttsPerRound, holesOfOne > 0 ? holesOfOne : holes);
    scale(norms.Penalties, holesOfOne > 0 ? holesOfOne : holes);
    return norms;
}

bool ComparisonData::IsMatch(float myGroupVal) const
{
    constexpr double tolerance = 0.001;
    return (GroupRangeMin.HasValue || GroupRangeMax.HasValue)
        && (!GroupRangeMin.HasValue || myGroupVal + tolerance >= GroupRangeMin.Value)
        && (!GroupRangeMax.HasValue || myGroupVal <= GroupRangeMax.Value);
}

std::string ComparisonData::ToString() const
{
    if (!GroupRangeMin.HasValue)
        return Format::Text("plus - {0}", GroupRangeMax.Value);
    return GroupRangeMax.HasValue ? Format::Text("{0} - {1}", GroupRangeMin.Value, GroupRangeMax.Value)
                                  : Format::Text("{0} ->", GroupRangeMin.Value);
}

MemberTable const& ComparisonData::Members()
{
    static auto const table = MemberTable::Of<ComparisonData>({
        Field<&ComparisonData::Order>(),
        Field<&ComparisonData::GroupRangeMin>(),
        Field<&ComparisonData::GroupRangeMax>(),
        Field<&ComparisonData::StrokesPerRound>(),
        Field<&ComparisonData::FairwayHitRate>(),
        Field<&ComparisonData::GIRRate>(),
        Field<&ComparisonData::PuttsPerRound>(),
        Field<&ComparisonData::UpDowns>(),
        Field<&ComparisonData::Penalties>(),
        Field<&ComparisonData::RoundsPerYear>(),
    });
    return table;
}

int HolesPerRound(StatsObject const& record)
{
    float const byStrokes = Ratio(record.StrokesPerRound, record.StrokesPerHole);
    float const holes = byStrokes > 0 ? byStrokes : Ratio(record.PuttsPerRound, record.PuttsPerHole);
    return holes > 0 && holes < 13.5f ? 9 : 18;
}

}
