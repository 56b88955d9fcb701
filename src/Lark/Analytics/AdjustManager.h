#pragma once

#include <functional>
#include <initializer_list>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Analytics/AnalyticsService.h"
#include "Lark/Base/Services.h"

namespace Lark::Analytics {

// The kind of content that a shared link points to.
enum class TrackerCode {
    None = 0,
    GameCodeQR = 1,
    ProfileQR = 2,
    ViewCodeQR = 3,
    ProfileShare = 4,
    LeaderboardShare = 5,
    GameSummaryShare = 6,
    ScorecardShare = 7,
};
enum class EventCode { None = 0, Revenue = 1, StartGame = 2, Home = 3 };
enum class DMAConsentType { EEA = 0, PersonalizedAds = 1, AdIdAccess = 2 };

struct AdjustSettings {
    std::string AppToken = "lark-local";
    std::string ShortLinkHost = "lark.links.corvel.example";
    std::vector<std::string> DeeplinkDomains = {"links.corvel.example"};
    std::map<TrackerCode, std::string> TrackerCodes = {{TrackerCode::GameCodeQR, "gameqr"},
        {TrackerCode::ProfileQR, "profileqr"}, {TrackerCode::ViewCodeQR, "viewqr"},
        {TrackerCode::ProfileShare, "profile"}, {TrackerCode::LeaderboardShare, "leaderboard"},
        {TrackerCode::GameSummaryShare, "summary"}, {TrackerCode::ScorecardShare, "scorecard"}};
    std::map<EventCode, std::string> EventCodes = {
        {EventCode::Revenue, "revenue"}, {EventCode::StartGame, "startgame"}, {EventCode::Home, "home"}};
};

// The campaign or link that led to this installation.
struct Attribution {
    std::string Network;
    std::string Campaign;
    std::string AdGroup;
    std::string Creative;
};

// The client of the attribution service. This implementation has no install data, and writes the calls that it gets to
// the developer log.
class AdjustClient {
public:
    virtual ~AdjustClient() = default;

    virtual void Start(AdjustSettings const& settings);
    // What advertising partners may know.
    virtual void ShareWithPartners(std::optional<bool> isEnabled, std::map<std::string, std::string> const& options);
    virtual void Track(std::string const& eventCode);

    virtual Task<bool> IsEnabled() { co_return false; }
    virtual Task<std::optional<Attribution>> GetAttribution() { co_return std::nullopt; }
    virtual Task<std::string> GetUserId() { co_return ""; }
    virtual Task<std::string> GetAdvertisingId() { co_return ""; }
    virtual Task<std::string> Resolve(std::string deeplink) { co_return deeplink; }
    virtual void Reattribute(std::string const& deeplink);

    // Called with a link that the user followed before the application was installed.
    std::function<void(std::string const& deeplink)> OnDeferredDeeplink;
};

// Install attribution and tracked links. Starts once the user's privacy choices are known.
class AdjustManager final : public IAppService, public Trackable {
public:
    explicit AdjustManager(
        AdjustSettings settings = {}, std::unique_ptr<AdjustClient> client = std::make_unique<AdjustClient>());

    void Init();
    bool IsInitialized() const { return _isInitialized; }

    // Ignored until the service has started.
    void SetGoogleDMA(DMAConsentType type, bool hasConsent);

    // GenerateLink(TrackerCode::ProfileQR, "", {{"ref", key}})
    std::string GenerateLink(TrackerCode tracker, std::string_view route,
        std::initializer_list<std::pair<std::string_view, std::string_view>> extraParams = {}) const;
    std::string GetTrackerCode(TrackerCode tracker) const; // Empty for none.
    std::string GetEventCode(EventCode event) const;

    // Raised for a link followed before the installation, once the service has started.
    Event<std::string const&> OnDeferredDeeplinkReceived;

    bool IsAdjustDeeplink(std::string_view uri) const;
    std::string ShortLinkPrefix() const { return "https://" + _settings.ShortLinkHost; }
    // The path and query that a tracked link stands for.
    Task<> ResolveDeeplink(std::string uri, std::function<void(std::string const&)> onResolved);
    void ReattributeDeeplink(std::string const& deeplink) { _client->Reattribute(deeplink); }

    Task<std::optional<Attribution>> TryGetAttribution();
    Task<std::vector<EventProperty>> GetAttributionAnalytics();
    // Empty while the service is off.
    Task<std::string> GetAdjustUserId();
    Task<std::string> GetAdvertisingId();

    void LogHome() { Track(EventCode::Home); }
    void LogGameStart() { Track(EventCode::StartGame); }

private:
    void Track(EventCode event);

    AdjustSettings _settings;
    std::unique_ptr<AdjustClient> _client;
    bool _isInitialized = false;
};

}
