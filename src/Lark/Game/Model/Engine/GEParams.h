#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Lark/Game/Model/Formats/GameFormatSettingType.h"

namespace Lark::Game {

// What the scoring engine calls the settings of a round.
namespace GEParamNames {

inline constexpr std::string_view UseHandicaps = "HCP";
inline constexpr std::string_view UsePlayingHandicaps = "SLOPEHCP";
inline constexpr std::string_view HcpPercentage = "HCP_PERCENTAGE";
inline constexpr std::string_view Tiebreak = "TIEBREAK";
inline constexpr std::string_view ShowTiedPositions = "show_tied_positions";
inline constexpr std::string_view UseLowestSlope = "use_lowest_slope";
inline constexpr std::string_view RudevLives9Holes = "rudevLivesFor9";
inline constexpr std::string_view RudevLives18Holes = "rudevLivesFor18";
inline constexpr std::string_view SkinsWagerValue = "SKINS-1";
inline constexpr std::string_view SkinsUseCarryover = "SKINS-2";
inline constexpr std::string_view StablefordType = "STABLEFORDTYPE";
inline constexpr std::string_view UseCustomHcpPercentages = "use_custom_hcp_percentages";
inline constexpr std::string_view CustomHcpPercentageValues = "custom_hcp_percentages";
inline constexpr std::string_view NumOfResultsToSelect = "NUMTOSELECT";
inline constexpr std::string_view UseMatchplayHcpScramble = "MATCHPLAY_HANDICAPS_SCRAMBLE";
inline constexpr std::string_view UseMatchplayHcpFoursome = "MATCHPLAY_HANDICAPS_FOURSOME";
inline constexpr std::string_view UseMatchplayHcpBetterBall = "MATCHPLAY_HANDICAPS_BETTER_BALL";
inline constexpr std::string_view UseMatchplayHcpGreensome = "MATCHPLAY_HANDICAPS_GREENSOME";
inline constexpr std::string_view UseMatchplayHcpIndividual = "MATCHPLAY_HANDICAPS_INDIVIDUAL";

std::string_view GetMatchplayHandicapKey(int64_t formatId);
// The key under which screens look up a setting's texts. Empty if it has none.
std::string_view GetGeParamKey(GameFormatSettingType type);

}

// The engine's numbers for the values of settings. Which number means "on" differs from setting to setting.
namespace XMLConverterUtils {

std::string_view ConvertToGEBool(GameFormatSettingType type, bool flag); // Empty for what isn't a flag.
std::string ConvertTiebreakRuleForGE(std::string const& rule);
std::string ConvertTiebreakRuleToString(int value);
std::string ConvertStablefordValueForGE(std::string const& type);
std::string ConvertStablefordRuleToString(int value);

}

}
