#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Core/Record.h"

namespace Lark::Game {

// How one game format is played in a round.
struct GameFormatConfig {
    enum class Type { PrimaryGame = 0, SecondaryGame = 1 };

    int64_t Id = 0; // Of the format.
    bool UseHandicaps = false;
    bool UsePlayingHandicaps = false; // Those of the course rather than plain ones.
    int HandicapPercentage = 0;
    std::optional<std::string> TieBreakRule; // "handicap", "playingHandicap" or "countback".
    std::optional<int> RudevLivesFor9;
    std::optional<int> RudevLivesFor18;
    std::optional<int> SkinsWagerValue;
    std::optional<bool> SkinsUseCarryOver;
    std::optional<bool> ShowTiedPositions;
    std::optional<bool> UseLowestSlope;
    std::optional<int> RudevLives;
    std::optional<bool> UseCustomHcpPercentages;
    std::optional<std::vector<int>> CustomHcpPercentages;
    std::optional<bool> UseMatchplayHandicaps;
    std::optional<int> NumOfResultsToSelect;
    std::optional<std::string> StablefordType; // "regular", "modified", "modified_2" or "modified_3".

    std::string GetRawFormatName() const; // For analytics.

    GameFormatConfig Clone() const { return *this; }

    // Whether both configure the same game. Settings that the format doesn't have are left out, and so is all that
    // only concerns the ranking.
    bool Equals(GameFormatConfig const* other) const;

    static MemberTable const& Members();
};

}
