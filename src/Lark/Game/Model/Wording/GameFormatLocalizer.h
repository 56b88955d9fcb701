#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Lark/Game/Model/Formats/GameFormatConfig.h"
#include "Lark/Game/Model/Formats/GameFormatSettingType.h"

namespace Lark::Game {

// The display texts of game formats. All are empty for format 0, which means no format.
class GameFormatLocalizer {
public:
    std::string GetTitle(int64_t formatId) const;
    std::string GetSubTitle(int64_t formatId) const;
    std::string GetHeaderText(int64_t formatId) const;
    std::string GetDescription(int64_t formatId, std::string_view defaultValue = {}) const;
    std::string GetFullTitle(int64_t formatId) const; // "Stroke play Better ball"
    std::string GetGameSetupTitle(int64_t formatId) const; // Ends in a blank when the setup shows no subtitle.
    std::string GetTournamentTitle(int64_t formatId) const;
    std::string GetTournamentSubTitle(int64_t formatId) const;
    std::string GetPlayersModeText(int64_t formatId) const;

    // A line for each setting that the format has: "Tie-break: <b>Countback</b>".
    std::string BuildGameFormatOptionsList(
        int64_t formatId, GameFormatConfig const& config, bool isEighteenHoles) const;

    std::string GetLocalizedOption(GameFormatSettingType type) const;
    std::string GetLocalizedValueForOption(GameFormatSettingType type, GameFormatConfig const& config) const;
    // {0} is the setting, {1} its value.
    std::string GetLocalizedOptionWithValue(
        std::string_view pattern, GameFormatSettingType type, GameFormatConfig const& config) const;
};

}
