/*
 * Turns the user's data and the program's events into calls to the Mixpanel client. Data passes
 * only while the client is initialized and the user allows tracking; super properties are the
 * exception, as they are merely stored for later events. A user is identified first, through
 * SetUser or OnLoggedIn, and then the profile is filled. Identification also starts a coroutine
 * that adds the Adjust attribution when it arrives. Logging out clears the client and lets the
 * next user be identified.
 */
#include "Lark/Analytics/MixpanelAnalyticsService.h"

#include <algorithm>
#include <array>
#include <utility>

#include "Core/Format.h"
#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Device/Notifications.h"
#include "Device/Preferences.h"
#include "Device/SystemInfo.h"
#include "Lark/Analytics/AdjustManager.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Handicaps/Model/Handicap.h"

namespace Lark::Analytics {

using StringExtensions::ToLowerStr;

namespace {

constexpr char InstallEventKey[] = "analytics-install-event";

// Last is the highest count that still belongs to the band.
struct Band {
    int Last;
    std::string_view Name;
};

// Takes the first band whose limit isn't below the count. The bands must ascend and end with
// INT32_MAX, since the result is used without a check for the end.
std::string_view FindBand(std::span<Band const> bands, int count)
{
    return std::ranges::find_if(bands, [count](Band const& band) { return count <= band.Last; })->Name;
}

}

EnumNames const& NamesOf(MixpanelAnalyticsService::State)
{
    using State = MixpanelAnalyticsService::State;
    static EnumNames const names{
        {"NotInitialized", State::NotInitialized},
        {"TrackingDisabled", State::TrackingDisabled},
        {"WaitingForIdentification", State::WaitingForIdentification},
        {"Identified", State::Identified},
    };
    return names;
}

// A count of 25 gives "11-25", 26 gives "26-50", and zero or less gives "<1".
std::string_view MixpanelAnalyticsService::GetGroupByCommunity(int count)
{
    static constexpr std::array bands{Band{0, "<1"}, Band{10, "1-10"}, Band{25, "11-25"}, Band{50, "26-50"},
        Band{100, "51-100"}, Band{200, "101-200"}, Band{500, "201-500"}, Band{1000, "501-1000"},
        Band{2000, "1000-2000"}, // Reports have known this band by that name from the start.
        Band{5000, "2001-5000"}, Band{INT32_MAX, ">5000"}};
    return FindBand(bands, count);
}

// Finer at the low end than the bands for communities: 5 gives "1-5" and 6 gives "6-20", where a
// community of either size is "1-10".
std::string_view MixpanelAnalyticsService::GetGroupByRoundCount(int count)
{
    static constexpr std::array bands{Band{0, "<1"}, Band{5, "1-5"}, Band{20, "6-20"}, Band{50, "21-50"},
        Band{100, "51-100"}, Band{200, "101-200"}, Band{500, "201-500"}, Band{1000, "501-1000"},
        Band{INT32_MAX, ">1000"}};
    return FindBand(bands, count);
}

MixpanelAnalyticsService::MixpanelAnalyticsService(
    AdjustManager& adjust, std::string systemVersion, AppConfig const& config, Api::UserAPI& users)
    : _adjust(adjust), _systemVersion(std::move(systemVersion)), _config(config), _users(users)
{
}

// The checks go from the outside in: a user who was identified and then forbids tracking is
// reported as TrackingDisabled, though _isIdentified stays set.
MixpanelAnalyticsService::State MixpanelAnalyticsService::GetTrackingState() const
{
    if (!Client.IsInitialized())
        return State::NotInitialized;
    if (!Client.IsTracking())
        return State::TrackingDisabled;
    return _isIdentified ? State::Identified : State::WaitingForIdentification;
}

void MixpanelAnalyticsService::Debug(std::string const& text, LogLevel level) const
{
    if (_config.DebugFlags.Analytics)
        Log::Write(level, "MixpanelAnalyticsService::" + text);
}

// The level only applies to the debug message about a refused operation. The result is the same
// whether debugging is on or not.
bool MixpanelAnalyticsService::CheckTracking(std::string const& operation, LogLevel level) const
{
    if (!IsTracking())
        Debug(operation + ": " + EnumText(GetTrackingState()), level);
    return IsTracking();
}

void MixpanelAnalyticsService::Initialize()
{
    Debug("Initialize");
    Client.Initialize();
}

// Identification must come before the properties, because Client.Identify empties the profile.
void MixpanelAnalyticsService::SetUser(Api::UserObject const& user)
{
    if (!CheckTracking("SetUser", LogLevel::Warning))
        return;
    if (!TryIdentifyUser(user.UserId)) {
        Debug("SetUser: Identify failed", LogLevel::Warning);
        return;
    }
    Debug("SetUser");
    RegisterUser(user);
    SetGeneralUserInfo(user);
    TrySetExtraProps(user);
    TrackOpenAppEventIfNeeded();
}

// Tells whether a user is identified after the call. An id below 1 identifies nobody. Once
// somebody is identified, other ids are ignored until OnLoggedOut, and the profile isn't emptied
// again.
bool MixpanelAnalyticsService::TryIdentifyUser(int64_t userId)
{
    if (_isIdentified || userId < 1)
        return _isIdentified;
    Client.Identify(std::to_string(userId));
    _isIdentified = true;
    Debug("Identify: User identified", LogLevel::Warning);
    // Started after Identify, which would otherwise clear the attribution from the profile. Nobody
    // waits for it.
    TaskUtils::Forget(SetAdjustAttribution());
    TrackOpenAppEventIfNeeded();
    return true;
}

// Zero stands for no user. Any other id is taken only in the waiting state; in the others, the
// state goes to the debug log.
void MixpanelAnalyticsService::OnLoggedIn(int64_t userId)
{
    if (userId == 0)
        OnLoggedOut();
    else if (GetTrackingState() == State::WaitingForIdentification)
        TryIdentifyUser(userId);
    else
        Debug("SetUser: " + EnumText(GetTrackingState()), LogLevel::Error);
}

void MixpanelAnalyticsService::OnLoggedOut()
{
    if (Client.IsInitialized())
        Client.Reset();
    // Cleared even if the client was never initialized. _isOpenAppEventSent stays, so the next
    // user doesn't cause a second openApp event.
    _isIdentified = false;
}

// The provider and the id aren't passed on, only whether push messages are allowed.
void MixpanelAnalyticsService::SendPushToken(std::string const&, std::string const&, bool isRegistered)
{
    if (CheckTracking("SendPushToken", LogLevel::Warning))
        SetBoth("push_allowed", ToLowerStr(isRegistered));
}

void MixpanelAnalyticsService::SetUserProp(std::string const& key, std::string const& value)
{
    if (CheckTracking("SetProp", LogLevel::Error))
        Client.SetProfile(key, value);
}

// Needs no tracking check: the client only stores the value, and it is written with an event,
// which LogEvent checks.
void MixpanelAnalyticsService::RegisterSuperProp(std::string const& key, std::string const& value)
{
    Debug(Format::Text("RegisterUserProp: {0}, {1}", key, value));
    Client.Register(key, value);
}

// For values that belong to the profile and also to each later event. Without tracking, only the
// second part takes effect.
void MixpanelAnalyticsService::SetBoth(std::string const& key, std::string const& value)
{
    SetUserProp(key, value);
    RegisterSuperProp(key, value);
}

void MixpanelAnalyticsService::LogEvent(std::string const& category, Properties const& properties)
{
    if (!CheckTracking("LogEvent", LogLevel::Error))
        return;
    auto sent = properties;
    // Properties without a value are left out: {"a": "1", "b": ""} is sent as {"a": "1"}.
    std::erase_if(sent, [](auto const& property) { return property.second.empty(); });
    Client.Track(category, sent);
}

void MixpanelAnalyticsService::TrackOpenAppEventIfNeeded()
{
    if (_isOpenAppEventSent || !CheckTracking("TrackOpenAppEventIfNeeded", LogLevel::Error))
        return;
    // Set only after the tracking check, so a refused attempt doesn't use up the one event.
    _isOpenAppEventSent = true;
    LogEvent("openApp", {});
}

void MixpanelAnalyticsService::RegisterUser(Api::UserObject const& user)
{
    Debug("RegisterUser: " + std::to_string(user.UserId));
    // Takes these keys off the properties attached to events. SetGeneralUserInfo puts the names
    // and the email into the profile alone.
    for (auto const key : {"App Name", "$email", "$first_name", "$last_name", "$name"})
        Client.Unregister(key);
    RegisterSuperProp("hcp", Format::Number(user.Hcp));
    RegisterSuperProp("hcp_class", Handicaps::HCPUtils::GroupByHcp(user.Hcp));
    RegisterSuperProp("Collect_Stats", ToLowerStr(user.CollectStats));
    RegisterSuperProp("Collect_Penalty_Stats", ToLowerStr(user.CollectPenaltyStats));
    RegisterSuperProp("Collect_Putt_Length_Stats", ToLowerStr(user.CollectPuttLengthStats));
    RegisterSuperProp("Collect_Green_Miss_Stats", ToLowerStr(user.CollectGreenMissStats));
    // HasLocation may be unset, which counts as not allowed.
    RegisterSuperProp("gps_allowed", ToLowerStr(HasLocation && HasLocation()));
    RegisterSuperProp("Environment", EnumText(Api::APIRequest::GetServer()));
}

void MixpanelAnalyticsService::SetGeneralUserInfo(Api::UserObject const& user)
{
    Debug("SetGeneralUserInfo: " + std::to_string(user.UserId));
    auto const& system = Device::SystemInfo::Get();
    // One of the three detailed statistics is enough.
    bool const collectsAdvanced = user.CollectPenaltyStats || user.CollectPuttLengthStats || user.CollectGreenMissStats;
    // A user without a birthday gets an empty year_of_birth. Unlike LogEvent, this path keeps
    // empty values, so one can replace an older value in the profile.
    std::initializer_list<std::pair<char const*, std::string>> const properties = {
        {"userid", std::to_string(user.UserId)},
        {"$email", user.Email},
        {"$first_name", user.FirstName()},
        {"$last_name", user.LastName()},
        {"$name", user.FullName()},
        {"gender", EnumText(user.Gender)},
        {"country", std::to_string(user.CountryId)},
        {"nationality", user.Country},
        {"year_of_birth", user.Birthday() ? std::to_string(user.Birthday()->Year()) : ""},
        {"is_developer", ToLowerStr(user.IsDeveloper())},
        {"Language", user.Language},
        {"Hide Advertising", ToLowerStr(user.HideAds)},
        {"uploaded_cover_image", ToLowerStr(user.HasCoverImg)},
        {"uploaded_profile_image", ToLowerStr(user.HasAvatar)},
        {"cover_image_type",
            _config.DefaultProfileSettings.GetCoverImageType(user.HasCoverImg ? user.CoverImgUrl : "")},
        {"SystemLanguage", system.Language()},
        {"hcp", Format::Number(user.Hcp)},
        {"hcp_class", Handicaps::HCPUtils::GroupByHcp(user.Hcp)},
        {"home_club", user.HomeClub},
        {"Collect_Stats", ToLowerStr(user.CollectStats)},
        {"Enter_Stats", ToLowerStr(user.EnterBasicStatsForOthers)},
        {"Enter_Advanced_Stats", ToLowerStr(user.EnterAdvancedStatsForOthers)},
        {"Collect_Penalty_Stats", ToLowerStr(user.CollectPenaltyStats)},
        {"Collect_Putt_Length_Stats", ToLowerStr(user.CollectPuttLengthStats)},
        {"Collect_Green_Miss_Stats", ToLowerStr(user.CollectGreenMissStats)},
        {"Collect_Advanced_Stats", ToLowerStr(collectsAdvanced)},
        {"partner_offers_allowed", ToLowerStr(user.ReceivePartnerOffers)},
        {"newsletters_from_cv_allowed", ToLowerStr(user.ReceiveNewsletter)},
        {"marketing_notifications_allowed", ToLowerStr(user.ReceiveMarketingPushNotifications)},
        {"Environment", EnumText(Api::APIRequest::GetServer())},
        {"notifications_enabled", ToLowerStr(Device::Notifications::Get().AreAllowed())},
        {"os_version_short", _systemVersion},
        {"platform", system.PlatformName()},
    };
    // The client writes a line only for a new or changed value, so calling SetUser again with the
    // same data adds none here.
    for (auto const& [key, value] : properties)
        SetUserProp(key, value);
}

void MixpanelAnalyticsService::TrySetExtraProps(Api::UserObject const& user)
{
    auto const extras = _users.GetExtrasByIDNoFetch(user.UserId);
    // Without extras the counts are left as they are, and the other properties aren't affected.
    if (extras.HasError())
        return;
    auto const& counts = extras.Value();
    SetBoth("friend_count", std::to_string(counts.FriendsCount));
    SetBoth("follower_count", std::to_string(counts.FollowersCount));
    SetBoth("following_count", std::to_string(counts.FollowingCount));
    SetBoth("rounds_count", std::to_string(counts.RoundCount));
    // The bands go to the profile only, while the exact counts above are attached to events too.
    SetUserProp("follower_count_class", std::string(GetGroupByCommunity(counts.FollowersCount)));
    SetUserProp("following_count_class", std::string(GetGroupByCommunity(counts.FollowingCount)));
    SetUserProp("rounds_count_class", std::string(GetGroupByRoundCount(counts.RoundCount)));
}

Task<> MixpanelAnalyticsService::SetAdjustAttribution()
{
    auto const attribution = co_await _adjust.TryGetAttribution();
    // Leaves before the install key is set, so a later identification can still count as the
    // first.
    if (!attribution)
        co_return;
    auto& preferences = Device::Preferences::Get();
    // Read before the key is written below. It survives a restart, so app-install isn't repeated
    // at each start.
    bool const isFirst = !preferences.HasKey(InstallEventKey);
    // The pairs refer to the strings of attribution, which must live until the loop is done.
    std::initializer_list<std::pair<char const*, std::string const&>> const properties = {
        {"[Adjust]Network", attribution->Network},
        {"[Adjust]Campaign", attribution->Campaign},
        {"[Adjust]Adgroup", attribution->AdGroup},
        {"[Adjust]Creative", attribution->Creative},
    };
    for (auto const& [key, value] : properties) {
        if (value.empty())
            continue;
        Client.SetProfileOnce(key, value);
        // Registered before app-install is logged, so that this event already carries the
        // attribution.
        if (isFirst)
            Client.RegisterOnce(key, value);
    }
    if (isFirst) {
        LogEvent("app-install", {});
        preferences.SetInt(InstallEventKey, 1);
        preferences.Save();
    }
}

}
