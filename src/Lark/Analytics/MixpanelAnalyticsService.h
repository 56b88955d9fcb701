/*
 * Declares an analytics back-end whose behaviour hangs on one derived state. The state isn't
 * stored but computed from the client and _isIdentified at each call, so a changed tracking
 * permission takes effect at once. The overrides consult it before they pass profile values or
 * events on to Client.
 */
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "Core/Handle.h"
#include "Core/Log.h"
#include "Core/Task.h"
#include "Lark/Analytics/AnalyticsService.h"
#include "Lark/Analytics/MixpanelClient.h"

namespace Lark {

class AppConfig;

}

namespace Lark::Api {
class UserAPI;
}

namespace Lark::Analytics {

class AdjustManager;

// The analytics back-end that receives all events and the user's properties.
class MixpanelAnalyticsService final : public IAnalyticsService, public Trackable {
public:
    // The order matters: IsTracking compares with >=, so states that allow tracking must come
    // after WaitingForIdentification.
    enum class State { NotInitialized = 0, TrackingDisabled = 1, WaitingForIdentification = 2, Identified = 3 };

    MixpanelAnalyticsService(
        AdjustManager& adjust, std::string systemVersion, AppConfig const& config, Api::UserAPI& users);

    // Asked each time a user is registered, so it should be set before SetUser. It may stay empty.
    std::function<bool()> HasLocation; // Whether the device knows where it is.

    State GetTrackingState() const;

    void Initialize() override;
    void SetUser(Api::UserObject const& user) override;
    void OnLoggedIn(int64_t userId) override;
    void OnLoggedOut() override;
    void SendPushToken(std::string const& provider, std::string const& id, bool isRegistered) override;
    void SetUserProp(std::string const& key, std::string const& value) override;
    void RegisterSuperProp(std::string const& key, std::string const& value) override;
    void LogEvent(std::string const& category, Properties const& properties) override;

    // Holds the permission to track, which can be changed here directly.
    MixpanelClient Client;

    // The bands in which numbers are reported.
    static std::string_view GetGroupByCommunity(int count);
    static std::string_view GetGroupByRoundCount(int count);

private:
    // True before a user is identified, too: events may then be sent without one.
    bool IsTracking() const { return GetTrackingState() >= State::WaitingForIdentification; }
    bool TryIdentifyUser(int64_t userId);
    void TrackOpenAppEventIfNeeded();
    void RegisterUser(Api::UserObject const& user);
    void SetGeneralUserInfo(Api::UserObject const& user);
    void TrySetExtraProps(Api::UserObject const& user);
    void SetBoth(std::string const& key, std::string const& value);
    Task<> SetAdjustAttribution();
    // For builds that debug analytics.
    void Debug(std::string const& text, LogLevel level = LogLevel::Info) const;
    bool CheckTracking(std::string const& operation, LogLevel level) const;

    // The references are kept, not copied, so these three objects must outlive the service.
    AdjustManager& _adjust;
    std::string const _systemVersion;
    AppConfig const& _config;
    Api::UserAPI& _users;
    // Set by TryIdentifyUser and cleared by OnLoggedOut.
    bool _isIdentified = false;
    // Never cleared, so openApp is logged at most once for each service object.
    bool _isOpenAppEventSent = false;
};

EnumNames const& NamesOf(MixpanelAnalyticsService::State);

}
