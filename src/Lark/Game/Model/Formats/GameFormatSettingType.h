#pragma once

#include <string>
#include <string_view>

#include "Lark/Game/Model/Formats/GameFormatConfig.h"

namespace Lark::Game {

// The single settings of a format, as screens name them.
enum class GameFormatSettingType {
    UseHandicaps = 0,
    UsePlayingHandicaps = 1,
    StablefordType = 2,
    HandicapPercentage = 3,
    TieBreakRule = 4,
    RudevLives9 = 5,
    RudevLives18 = 6,
    SkinsWagerValue = 7,
    SkinsCarryOver = 8,
    UseMatchplayHandicaps = 9,
    NumOfResultsToSelect = 10,
    RyderCupEnabled = 11,
    UseCustomHcpPercentages = 12,
    CustomHcpPercentages = 13,
    ShowTiedPositions = 14,
    UseLowestSlope = 15,
};

namespace GameFormatSettingTypeExtensions {

// The value of a switch; false for settings that are none.
bool GetConfigBoolValue(GameFormatSettingType type, GameFormatConfig const& config);
// The value of all others, a tie-break or Stableford type by its number in the scoring engine; 0 for switches.
int GetConfigIntValue(GameFormatSettingType type, GameFormatConfig const& config);

// The other way round.
std::string ConvertStablefordRuleToString(int value);
std::string ConvertTiebreakRuleToString(int value);

// What the scoring engine calls the setting, and so do its texts and its options. Empty for what isn't shown.
std::string_view GetGeParamKey(GameFormatSettingType type);

}

}
