#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "Lark/Base/Services.h"
#include "Lark/Handicaps/Model/WHSProviderConfig.h"
#include "Lark/Handicaps/Services/WHSAnalytics.h"
#include "Lark/Handicaps/Services/WHSGameUtils.h"
#include "Lark/Handicaps/Services/WHSProviderManager.h"
#include "Lark/Handicaps/Services/WHSRoundController.h"

namespace Lark::Handicaps {

// The entrance to official handicaps (the World Handicap System):
//
//     Services::Need<WHSService>().GameUtils.IsOwnHCPRound(game, roundId)
class WHSService final : public IAppService {
    // Before the members below, which use them while they are made.
    Settings::AppSettingsService& _settings;
    Shell::CurrentUser& _currentUser;
    WHSProviderConfig const _config;
    bool const _logsEnabled;

public:
    // Where a federation's login was opened from.
    static constexpr char RoutingIdentifierUserSettings[] = "larksettings";
    static constexpr char RoutingIdentifierScoreEntry[] = "enterscore";
    static constexpr char RoutingIdentifierRoundSummary[] = "roundsummaryview";
    static constexpr char RoutingIdentifierScorecard[] = "sendscorecard";
    static constexpr char RoutingIdentifierRegistration[] = "registration";
    static constexpr char FGUGolferID[] = "FGUgolferID";

    WHSService(Settings::AppSettingsService& settings, Api::ISession& session, Shell::CurrentUser& currentUser,
        Lark::Analytics::AnalyticsService& analytics, WHSProviderConfig config, bool logsEnabled);

    WHSProviderManager Manager;
    WHSAnalytics Analytics;
    WHSRoundController Rounds;
    WHSGameUtils const GameUtils;

    // Of the current provider.
    bool UsePoints() const { return _config.ShouldUsePoints(Manager.ProviderType()); }
    bool UsePCC() const { return _config.ShouldShowPCC(Manager.ProviderType()); }
    bool AllowClientHCPRounds() const { return _config.ShouldAllowClientHCPRounds(Manager.ProviderType()); }
    bool IsLiteProvider() const { return _config.IsLiteProvider(Manager.ProviderType()); }
    WHSTheme const& Theme() const { return _config.GetTheme(Manager.ProviderType()); }

    bool IsLoginEnabled() const; // The settings switch some on.
    void OpenProvider(std::string const& fromView = {}) const;
    void OpenHistory() const;
    // If the settings switch the provider's login off, nothing opens and the callback is called.
    void OpenProviderLogin(std::string const& fromView, std::function<void()> const& onRouteNotFound = {}) const;

    // Whether a finished round may still be sent in.
    bool IsGameEligibleForHCPRound(WHSGameUtils::GamePtr const& game, int64_t roundId, int64_t currentRoundId) const;

    void Log(std::string_view message) const; // Only with the debug flag of the configuration.
};

}
