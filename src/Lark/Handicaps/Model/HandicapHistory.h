#pragma once

#include <optional>
#include <string>
#include <cstdint>
#include <span>

#include "Core/DateTime.h"
#include "Lark/Handicaps/Model/WHSRecords.h"

namespace Lark::Handicaps {

// What the screens work out from a federation's rounds, which come with the latest first.
namespace HandicapHistory {

using Rounds = std::span<WHSRound const>;

inline constexpr std::size_t FullRecord = 20; // So many of the latest rounds make up the index.

// Charts and differences use the sign that golfers know: 18 is 18, plus 2 is -2. A missing value is 0.
inline float Shown(std::optional<float> stored) { return 0 - stored.value_or(0); }

// The vertical axis of a chart.
struct ChartScale {
    float Origin = 0;
    float Size = 1;
    int Step = 1; // From one line of the grid to the next.

    float ShareOf(float value) const { return (value - Origin) / Size; }
    bool operator==(ChartScale const&) const = default;
};

// These two need at least one round.
ChartScale PageScale(Rounds rounds);
ChartScale WidgetScale(Rounds rounds); // Fits the latest seven.

std::optional<float> ChangeInLastYear(Rounds rounds, DateTime now); // None without a round in that time.
int CountPlayedToHandicap(Rounds rounds);
int CountInYear(Rounds rounds, int year);
std::string SeasonStart(Rounds rounds, int year); // The index that the year began with, or "-".

int SumOfStrokes(WHSRound const& round);

}

}
