#include "Lark/Game/Model/Formats/GameFormatSettingType.h"

namespace Lark::Game::GameFormatSettingTypeExtensions {

bool GetConfigBoolValue(GameFormatSettingType type, GameFormatConfig const& config)
{
    switch (type) {
    case GameFormatSettingType::UseHandicaps:
        return config.UseHandicaps;
    case GameFormatSettingType::UsePlayingHandicaps:
        return config.UsePlayingHandicaps;
    case GameFormatSettingType::SkinsCarryOver:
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
        return ConvertStablefordStringToIntValue(config.StablefordType);
    case GameFormatSettingType::TieBreakRule:
        return ConvertTiebreakRuleStringToIntValue(config.TieBreakRule);
    case GameFormatSettingType::HandicapPercentage:
        return config.HandicapPercentage;
    case GameFormatSettingType::RudevLives9:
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

int ConvertStablefordStringToIntValue(std::optional<std::string> const& type)
{
    return type == "modified" ? 1 : type == "modified_2" ? 3 : type == "modified_3" ? 4 : 2;
}

int ConvertTiebreakRuleStringToIntValue(std::optional<std::string> const& tiebreakRule)
{
    return tiebreakRule == "countback" ? 2 : tiebreakRule == "playingHandicap" ? 3 : 1;
}

}
