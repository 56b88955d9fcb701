/*
 * Lets a setting be read from a GameFormatConfig by its enum value, with one function for switches
 * and one for numbers. Stableford and tie-break rules are texts in the configuration but numbers
 * in the scoring engine, so they are converted on the way out, and two more functions turn the
 * numbers back into texts.
 */
#include "Lark/Game/Model/Formats/GameFormatSettingType.h"

#include "Scoring/GameDocument.h"

namespace Lark::Game::GameFormatSettingTypeExtensions {

bool GetConfigBoolValue(GameFormatSettingType type, GameFormatConfig const& config)
{
    switch (type) {
    case GameFormatSettingType::UseHandicaps:
        return config.UseHandicaps;
    case GameFormatSettingType::UsePlayingHandicaps:
        return config.UsePlayingHandicaps;
    case GameFormatSettingType::SkinsCarryOver:
        // The optional switches read as false when unset, so a caller can't tell "unset" from
        // "off" here.
        return config.SkinsUseCarryOver.value_or(false);
    case GameFormatSettingType::UseMatchplayHandicaps:
        return config.UseMatchplayHandicaps.value_or(false);
    default:
        return false;
    }
}

int GetConfigIntValue(GameFormatSettingType type, GameFormatConfig const& config)
{
    switch (type) {
    case GameFormatSettingType::StablefordType:
        // An unset type goes in as an empty text, and the engine's conversion decides on its
        // number.
        return Scoring::Document::GetStablefordNumber(config.StablefordType.value_or(""));
    case GameFormatSettingType::TieBreakRule:
        return Scoring::Document::GetTieBreakNumber(config.TieBreakRule.value_or(""));
    case GameFormatSettingType::HandicapPercentage:
        return config.HandicapPercentage;
    case GameFormatSettingType::RudevLives9:
        // For the optional numbers, 0 can mean either unset or a stored 0.
        return config.RudevLivesFor9.value_or(0);
    case GameFormatSettingType::RudevLives18:
        return config.RudevLivesFor18.value_or(0);
    case GameFormatSettingType::SkinsWagerValue:
        return config.SkinsWagerValue.value_or(0);
    case GameFormatSettingType::NumOfResultsToSelect:
        return config.NumOfResultsToSelect.value_or(0);
    default:
        return 0;
    }
}

std::string ConvertStablefordRuleToString(int value)
{
    // The number isn't the suffix: 3 gives "modified_2" and 4 gives "modified_3". Whatever isn't
    // listed, 2 included, gives "regular".
    return value == 1 ? "modified" : value == 3 ? "modified_2" : value == 4 ? "modified_3" : "regular";
}

std::string ConvertTiebreakRuleToString(int value)
{
    // Numbers other than 2 and 3 fall back to "handicap".
    return value == 2 ? "countback" : value == 3 ? "playingHandicap" : "handicap";
}

std::string_view GetGeParamKey(GameFormatSettingType type)
{
    // The views point to literals, so callers may keep them.
    switch (type) {
    case GameFormatSettingType::UseHandicaps:
        return "HCP";
    case GameFormatSettingType::UsePlayingHandicaps:
        return "SLOPEHCP";
    case GameFormatSettingType::StablefordType:
        return "STABLEFORDTYPE";
    case GameFormatSettingType::HandicapPercentage:
        return "HCP_PERCENTAGE";
    case GameFormatSettingType::TieBreakRule:
        return "TIEBREAK";
    case GameFormatSettingType::RudevLives9:
        return "rudevLivesFor9";
    case GameFormatSettingType::RudevLives18:
        return "rudevLivesFor18";
    case GameFormatSettingType::SkinsWagerValue:
        return "SKINS-1";
    case GameFormatSettingType::SkinsCarryOver:
        return "SKINS-2";
    case GameFormatSettingType::UseMatchplayHandicaps:
        return "MATCHPLAY_HANDICAPS_INDIVIDUAL";
    case GameFormatSettingType::NumOfResultsToSelect:
        return "NUMTOSELECT";
    default:
        return {};
    }
}

}
