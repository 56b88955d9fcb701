/*
 * Stands in for the Mixpanel service by keeping its data in memory and writing to the developer
 * log. Profile changes are written at once, while super properties appear only as part of a
 * tracked event. The permission to track lives in the preferences, and it is up to the caller to
 * check it.
 */
#include "Lark/Analytics/MixpanelClient.h"

#include "Device/Preferences.h"

namespace Lark::Analytics {

namespace {

constexpr char Name[] = "Mixpanel";
constexpr char OptOutKey[] = "mixpanel-opt-out";

// The names and the address of the golfer. The log outlives the sign-out, so it only tells that they are known.
bool IsPersonal(std::string const& key) { return key.starts_with('$'); }

}

bool MixpanelClient::IsTracking() const { return Device::Preferences::Get().GetInt(OptOutKey) == 0; }

void MixpanelClient::SetTracking(bool isTracking)
{
    Device::Preferences::Get().SetInt(OptOutKey, isTracking ? 0 : 1);
    Device::Preferences::Get().Save();
}

void MixpanelClient::Identify(std::string const& userId)
{
    // The old profile goes, but super properties registered before the sign-in stay. Reset clears
    // both.
    _userId = userId;
    _profile.clear();
    DeveloperLog::Write(Name, "user " + userId);
}

void MixpanelClient::Reset()
{
    _userId.clear();
    _profile.clear();
    _superProperties.clear();
    DeveloperLog::Write(Name, "no user");
}

void MixpanelClient::Track(std::string const& event, DeveloperLog::Properties const& properties)
{
    auto all = properties;
    // Insert doesn't replace existing keys, so the event's own value wins: "hcp" 12.4 in the event
    // beats a registered 13.0.
    all.insert(_superProperties.begin(), _superProperties.end());
    DeveloperLog::Write(Name, "event " + event, all);
}

void MixpanelClient::SetProfile(std::string const& key, std::string const& value)
{
    auto const [place, isNew] = _profile.try_emplace(key, value);
    // The comparison needs the old value, so the new one is stored afterwards. An email is written
    // as "...", but an empty one stays empty, which shows that it is missing.
    if (isNew || place->second != value)
        DeveloperLog::Write(Name, "profile", {{key, IsPersonal(key) && !value.empty() ? "..." : value}});
    place->second = value;
}

void MixpanelClient::SetProfileOnce(std::string const& key, std::string const& value)
{
    // An empty value that was set before counts as existing.
    if (!_profile.contains(key))
        SetProfile(key, value);
}

void MixpanelClient::Register(std::string const& key, std::string const& value)
{
    _superProperties.insert_or_assign(key, value);
}

void MixpanelClient::RegisterOnce(std::string const& key, std::string const& value)
{
    _superProperties.try_emplace(key, value);
}

}
