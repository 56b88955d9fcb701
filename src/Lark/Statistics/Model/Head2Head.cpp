/*
 * Builds the rows of a comparison between two golfers. StatisticsOf lists what a tab shows, each
 * entry with a getter, a number pattern and the direction that wins; CompareOne applies an entry
 * to both records, formats the values and picks the winner. The getters decide when a missing
 * figure reads as 0 and when it has no value. Nothing is kept between calls.
 */
#include "Lark/Statistics/Model/Head2Head.h"

#include "Core/Format.h"
#include "Lark/Statistics/Model/ComparisonData.h"

#include <algorithm>
#include <optional>
#include <string_view>

namespace Lark::Statistics {

using namespace Head2Head;

namespace {

using S = StatsObject;
using Value = std::optional<float>;
using Getter = std::function<Value(S const&)>;

enum class Better { Neither, Higher, Lower };

constexpr char Whole[] = "0";
constexpr char Average[] = "0.0";
constexpr char Rate[] = "0%";
// A marker rather than a number pattern: CompareOne hands such values to Options::DistanceText.
constexpr char Distance[] = "distance";

struct Statistic {
    char const* Term;
    // Takes a pointer to a member or a lambda. Whole numbers become float on the way out.
    Getter Get;
    Better Best;
    std::string_view Pattern;
    bool BeginsSection = false;
    // Such figures depend on the holes in a round, so CompareOne names a winner only when both
    // golfers have the same HolesPerRound.
    bool IsPerRound = false;
};

Statistic PerRound(Statistic statistic)
{
    statistic.IsPerRound = true;
    return statistic;
}

Statistic NewSection(Statistic statistic)
{
    statistic.BeginsSection = true;
    return statistic;
}

// A missing value counts as 0, provided that the golfer has entered one of the things that it depends on.
Getter OrZero(Getter value, std::vector<Getter> dependsOn = {})
{
    // A dependency without a value isn't above 0, so it counts as not entered. With an empty list,
    // a missing value is 0 in any case.
    return [value = std::move(value), dependsOn = std::move(dependsOn)](S const& stats) -> Value {
        if (!dependsOn.empty()
            && std::ranges::none_of(dependsOn, [&](Getter const& other) { return other(stats) > 0; }))
            return {};
        return value(stats).value_or(0);
    };
}

// The share of one side among the hits and both misses, not among FairwayEntries: 6 hits, 3 left
// and 1 right make 3 / 10 for the left. The side has to be one of the two misses checked here, as
// it is read without a check of its own.
Getter FairwayMiss(std::optional<int> S::* side)
{
    return [side](S const& stats) -> Value {
        // Negated so that a missing number of entries ends here too.
        if (!(stats.FairwayEntries >= 1) || !stats.FairwayHits || !stats.FairwayMissLefts || !stats.FairwayMissRights)
            return {};
        int const shots = *stats.FairwayHits + *stats.FairwayMissLefts + *stats.FairwayMissRights;
        return shots > 0 ? Value(float(*(stats.*side)) / float(shots)) : std::nullopt;
    };
}

// One direction above 0 is enough for the others to read as 0% when they are missing.
Getter GreenMiss(Getter side)
{
    return OrZero(std::move(side),
        {&S::GreenMissLongRate, &S::GreenMissShortRate, &S::GreenMissLeftRate, &S::GreenMissRightRate});
}

// The entries that two tabs share are built first, so that both show them by the same rule.
std::vector<Statistic> StatisticsOf(Tab tab)
{
    using enum Better;
    Statistic const scoring = PerRound({"ScoringAverage", &S::StrokesPerRound, Lower, Average});
    Statistic const fairways{"FairwayHits", OrZero(&S::FairwayHitRate, {&S::FairwayEntries}), Higher, Rate};
    Statistic const greens{"GreenHits", &S::GIRRate, Higher, Rate};
    Statistic const upAndDowns{"UpAndDowns", OrZero(&S::UpAndDownRate, {&S::ChipsPerRound}), Higher, Rate};
    Statistic const sandSaves{"SandSaves", OrZero(&S::BunkerSaveRate, {&S::SandsPerRound}), Higher, Rate};
    Statistic const putting = PerRound({"PuttingAverage", &S::PuttsPerRound, Lower, Average});
    Statistic const drive{"LongestDrive", &S::LongestDrive, Higher, Distance};

    switch (tab) {
    case Tab::Overview:
        return {scoring, fairways, greens, upAndDowns, sandSaves, putting,
            PerRound({"Penalties", &S::PenaltiesPerRound, Lower, Average}), drive};
    case Tab::Scoring:
        // The counts of results grow with the rounds played, so they name no winner.
        return {
            scoring,
            PerRound({"AverageToPar", &S::ToParPerRound, Lower, "+0.00;-0.00;±0.00"}),
            PerRound({"BestScore", &S::StrokesLow, Lower, Whole}),
            PerRound({"WorstScore", &S::StrokesHigh, Lower, Whole}),
            NewSection({"HIO", OrZero(&S::HoleInOnes), Neither, Whole}),
            {"Eagles", OrZero(&S::Eagles), Neither, Whole},
            {"Birdies", OrZero(&S::Birdies), Neither, Whole},
            {"Pars", OrZero(&S::Pars), Neither, Whole},
            {"Bogeys", OrZero(&S::Bogeys), Neither, Whole},
            {"DoubleBogeys", OrZero(&S::DoubleBogeys), Neither, Whole},
            {"Worse", OrZero(&S::TripleBogeysOrWorse), Neither, Whole},
            {"Penalties", &S::PenaltiesPerRound, Neither, Average},
        };
    case Tab::Accuracy:
        return {
            fairways,
            {"MissLeft", FairwayMiss(&S::FairwayMissLefts), Lower, Rate},
            {"MissRight", FairwayMiss(&S::FairwayMissRights), Lower, Rate},
            drive,
            NewSection(greens),
            PerRound({"GIRPerRound", &S::GIRsPerRound, Higher, Average}),
            {"MissLong", GreenMiss(&S::GreenMissLongRate), Lower, Rate},
            {"MissShort", GreenMiss(&S::GreenMissShortRate), Lower, Rate},
            {"MissLeft", GreenMiss(&S::GreenMissLeftRate), Lower, Rate},
            {"MissRight", GreenMiss(&S::GreenMissRightRate), Lower, Rate},
        };
    case Tab::ShortGame:
        return {
            {"PuttsPerHole", &S::PuttsPerHole, Lower, "0.00"},
            putting,
            NewSection(upAndDowns),
            sandSaves,
            {"Scrambling", OrZero(&S::ScrambleRate, {&S::SandsPerRound, &S::ChipsPerRound}), Higher, Rate},
        };
    }
    // Reached only by a value outside the enumerators, which gives no rows.
    return {};
}

Row CompareOne(Statistic const& statistic, S const& left, S const& right, Options const& options)
{
    // Without a round played there is no value, not even the 0 that OrZero would give.
    auto const valueOf = [&](S const& stats) { return stats.RoundsPlayed >= 1 ? statistic.Get(stats) : std::nullopt; };
    auto const textOf = [&](Value value) -> std::string {
        if (!value)
            return "N/A";
        return statistic.Pattern == Distance ? options.DistanceText(*value) : Format::Number(*value, statistic.Pattern);
    };
    auto const leftValue = valueOf(left);
    auto const rightValue = valueOf(right);
    Row row{statistic.Term, textOf(leftValue), textOf(rightValue), Winner::None, statistic.BeginsSection};
    bool const isFair =
        !statistic.IsPerRound || HolesPerRound(left) == HolesPerRound(right); // Nine take fewer strokes.
    // The texts are compared, not just the values: averages of 31.42 and 31.44 both read 31.4 and
    // have no winner. Otherwise the two tests below have to agree: where lower is better, 82
    // against 85 gives false == false, so the left wins.
    if (isFair && statistic.Best != Better::Neither && leftValue && rightValue && row.Left != row.Right)
        row.Winner = (leftValue > rightValue) == (statistic.Best == Better::Higher) ? Winner::Left : Winner::Right;
    return row;
}

}

std::vector<Row> Head2Head::Compare(Tab tab, StatsObject const& left, StatsObject const& right, Options const& options)
{
    std::vector<Row> rows;
    if (tab == Tab::Overview && options.ComparesRoundCounts)
        rows.push_back(CompareOne({"Rounds", &S::RoundsPlayed, Better::Higher, Whole}, left, right, options));
    for (auto const& statistic : StatisticsOf(tab))
        rows.push_back(CompareOne(statistic, left, right, options));
    return rows;
}

}
