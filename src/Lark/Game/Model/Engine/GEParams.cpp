/*
 * Translates settings between the app's terms and those of the scoring engine. One half picks the
 * key for a setting or a match play format; the other turns flags and rule names into numbers
 * written as text, and numbers back into names. Input without a case of its own gets a default or
 * an empty text, not an error.
 */
#include "Lark/Game/Model/Engine/GEParams.h"

#include "Lark/Game/Model/Formats/GameFormat.h"

namespace Lark::Game {

namespace GEParamNames {

std::string_view GetMatchplayHandicapKey(int64_t formatId)
{
    switch (formatId) {
    case GameFormat::MatchPlayBetterBall:
        return UseMatchplayHcpBetterBall;
    case GameFormat::MatchPlayScramble:
        return UseMatchplayHcpScramble;
    case GameFormat::MatchPlayGreensome:
        return UseMatchplayHcpGreensome;
    case GameFormat::MatchPlayFoursome:
        return UseMatchplayHcpFoursome;
    // Every other format id gets the individual key, even one that isn't match play.
    default:
        return UseMatchplayHcpIndividual;
    }
}

std::string_view GetGeParamKey(GameFormatSettingType type)
{
    switch (type) {
    case GameFormatSettingType::UseHandicaps:
        return UseHandicaps;
    case GameFormatSettingType::UsePlayingHandicaps:
        return UsePlayingHandicaps;
    case GameFormatSettingType::StablefordType:
        return StablefordType;
    case GameFormatSettingType::HandicapPercentage:
        return HcpPercentage;
    case GameFormatSettingType::TieBreakRule:
        return Tiebreak;
    case GameFormatSettingType::RudevLives9:
        return RudevLives9Holes;
    case GameFormatSettingType::RudevLives18:
        return RudevLives18Holes;
    case GameFormatSettingType::SkinsWagerValue:
        return SkinsWagerValue;
    case GameFormatSettingType::SkinsCarryOver:
        return SkinsUseCarryover;
    // The type alone doesn't tell the format, so this is the individual key.
    // GetMatchplayHandicapKey chooses by format.
    case GameFormatSettingType::UseMatchplayHandicaps:
        return UseMatchplayHcpIndividual;
    case GameFormatSettingType::NumOfResultsToSelect:
        return NumOfResultsToSelect;
    default:
        return {};
    }
}

}

namespace XMLConverterUtils {

std::string_view ConvertToGEBool(GameFormatSettingType type, bool flag)
{
    switch (type) {
    // For these two, 2 is on and 1 is off.
    case GameFormatSettingType::UseHandicaps:
    case GameFormatSettingType::UsePlayingHandicaps:
        return flag ? "2" : "1";
    // The other way round: 1 is on and 2 is off. Sharing the case above would flip the setting.
    case GameFormatSettingType::SkinsCarryOver:
        return flag ? "1" : "2";
    case GameFormatSettingType::UseMatchplayHandicaps:
    case GameFormatSettingType::UseCustomHcpPercentages:
    case GameFormatSettingType::ShowTiedPositions:
    case GameFormatSettingType::UseLowestSlope:
        return flag ? "1" : "0";
    default:
        return {};
    }
}

std::string ConvertTiebreakRuleForGE(std::string const& rule)
{
    return std::to_string(GameFormatSettingTypeExtensions::ConvertTiebreakRuleStringToIntValue(rule));
}

std::string ConvertTiebreakRuleToString(int value)
{
    // Just 2 and 3 have names of their own; 0, 1 or an unknown number reads as "handicap".
    if (value == 2)
        return "countback";
    return value == 3 ? "playingHandicap" : "handicap";
}

std::string ConvertStablefordValueForGE(std::string const& type)
{
    return std::to_string(GameFormatSettingTypeExtensions::ConvertStablefordStringToIntValue(type));
}

std::string ConvertStablefordRuleToString(int value)
{
    // The suffix isn't the number: 3 is "modified_2" and 4 is "modified_3". 2 has no case and
    // reads as "regular".
    switch (value) {
    case 1:
        return "modified";
    case 3:
        return "modified_2";
    case 4:
        return "modified_3";
    default:
        return "regular";
    }
}

}

}
