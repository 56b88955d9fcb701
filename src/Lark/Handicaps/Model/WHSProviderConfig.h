#pragma once

#include <string>
#include <vector>

#include "Core/Record.h"
#include "Lark/Handicaps/Model/WHSProvider.h"

namespace Lark::Handicaps {

// What the screens show of a provider. Texts are terms.
struct WHSTheme {
    std::string WhsInfoText; // Its text is the address of a page about handicap rounds.
    std::string RoundToggleTitleKey;
    std::string RoundToggleInfoKey;
    std::string RoundInfoTitleKey;
    std::string RoundInfoTextKey;
    std::vector<std::string> RoundInfoRules;
    std::string ScorecardSubmittedKey;

    static MemberTable const& Members();
};

// How the providers differ.
class WHSProviderConfig {
public:
    struct Config {
        WHSProvider Type = WHSProvider::Lark;
        WHSTheme Theme;
        std::string EnabledSettingsKey; // The setting that switches handicap rounds off. Without one they are on.
        std::string ServiceTemporarilyDisabledKey;
        std::string ServiceTemporarilyDisabledInfoTitleTerm;
        std::string ServiceTemporarilyDisabledInfoContentTerm;
        bool UsePCC = false; // Its rounds have a value for the playing conditions.
        bool UsePoints = false; // Results are shown in points, not in strokes.
        bool ClientHCPRoundsDisabled = false; // It takes no rounds from Lark.
        bool IsLiteProvider = false; // Only its handicap is shown, no history.

        static MemberTable const& Members();
    };

    explicit WHSProviderConfig(std::vector<Config> configs) : _configs(std::move(configs)) {}
    static WHSProviderConfig Load(); // From resources/WHSProviderConfig.json.

    Config const& GetConfig(WHSProvider type) const; // All defaults for a provider that isn't listed.

    bool ShouldUsePoints(WHSProvider type) const { return GetConfig(type).UsePoints; }
    bool ShouldShowPCC(WHSProvider type) const { return GetConfig(type).UsePCC; }
    bool ShouldAllowClientHCPRounds(WHSProvider type) const { return !GetConfig(type).ClientHCPRoundsDisabled; }
    bool IsLiteProvider(WHSProvider type) const { return GetConfig(type).IsLiteProvider; }
    std::string const& GetHCPGamesEnabledKey(WHSProvider type) const { return GetConfig(type).EnabledSettingsKey; }
    std::string const& GetDisabledKey(WHSProvider type) const { return GetConfig(type).ServiceTemporarilyDisabledKey; }
    std::string const& GetDisabledTitleTerm(WHSProvider type) const
    {
        return GetConfig(type).ServiceTemporarilyDisabledInfoTitleTerm;
    }
    std::string const& GetDisabledContentTerm(WHSProvider type) const
    {
        return GetConfig(type).ServiceTemporarilyDisabledInfoContentTerm;
    }
    WHSTheme const& GetTheme(WHSProvider type) const { return GetConfig(type).Theme; }

private:
    std::vector<Config> _configs;
};

}
