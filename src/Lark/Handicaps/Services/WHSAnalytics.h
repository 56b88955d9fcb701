#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "Core/Event.h"
#include "Core/Result.h"
#include "Lark/Analytics/AnalyticsService.h"

namespace Lark::Handicaps {

class WHSProviderManager;

// Keeps analytics informed of the user's provider, and logs what happens with it.
class WHSAnalytics {
public:
    WHSAnalytics(WHSProviderManager& manager, Analytics::AnalyticsService& analytics);

    // Logs nothing for a user without a federation.
    void LogWHSEvent(
        std::string_view eventName, int64_t currentRoundId, std::optional<EmptyResult> const& response = {});
    void Log(std::string_view eventName, Analytics::AnalyticsService::Properties const& pairs = {});
    void LogError(ErrorPtr const& error);

private:
    void OnProviderChanged();
    void OnLinkChanged();
    void SetBothProperties(std::string const& key, std::string const& value);

    WHSProviderManager const& _manager;
    Analytics::AnalyticsService& _analytics;
    Subscriptions _subscriptions;
};

}
