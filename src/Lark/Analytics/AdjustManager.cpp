/*
 * Wraps an attribution client: it starts the client, passes on consent and events, and builds,
 * recognises and resolves tracked links. Init has to run before consent changes, because earlier
 * ones are dropped. Trackers and events are turned into codes through the maps in the settings.
 * Queries for attribution and ids first ask the client whether it is enabled, and return an empty
 * result if it isn't.
 */
#include "Lark/Analytics/AdjustManager.h"

#include <algorithm>

#include "Core/Format.h"
#include "Core/QueryUtils.h"
#include "Device/SystemInfo.h"
#include "Lark/Analytics/DeveloperLog.h"

namespace Lark::Analytics {

namespace {

constexpr char Name[] = "Adjust";

// A code without an entry gives an empty text instead of an error. Track relies on this to skip
// such events.
template<typename Code>
std::string FindCode(std::map<Code, std::string> const& codes, Code code)
{
    auto const found = codes.find(code);
    return found == codes.end() ? "" : found->second;
}

// "lark.links.corvel.example" of "https://lark.links.corvel.example/profile/7".
std::string_view HostOf(std::string_view uri)
{
    // The order of the cuts matters. The path goes first, so that an "@" or ":" in it isn't taken
    // for part of the host: "name@host:80/a@b" becomes "name@host:80", then "host:80", then
    // "host".
    auto const scheme = uri.find("://");
    uri.remove_prefix(scheme == std::string_view::npos ? 0 : scheme + 3);
    uri = uri.substr(0, uri.find_first_of("/\\?#"));
    // Without an "@", rfind returns npos, and npos + 1 wraps to 0, so nothing is removed.
    uri.remove_prefix(uri.rfind('@') + 1); // Behind a name, or all of it.
    return uri.substr(0, uri.find(':'));
}

std::string PathAndQuery(std::string_view uri)
{
    auto const scheme = uri.find("://");
    // The search starts behind the scheme, whose own slashes would otherwise match first.
    auto const path = uri.find_first_of("/?", scheme == std::string_view::npos ? 0 : scheme + 3);
    // "/profile/7?ref=a#top" gives "/profile/7?ref=a". Without a "#" the count is huge, and substr
    // stops at the end of the text.
    return path == std::string_view::npos ? "/" : std::string(uri.substr(path, uri.find('#') - path));
}

}

void AdjustClient::Start(AdjustSettings const&) { DeveloperLog::Write(Name, "start"); }

void AdjustClient::ShareWithPartners(std::optional<bool> isEnabled, std::map<std::string, std::string> const& options)
{
    auto properties = options;
    // Without a value the key is left out, so the call reports just the options.
    if (isEnabled)
        properties["enabled"] = *isEnabled ? "1" : "0";
    DeveloperLog::Write(Name, "consent google_dma", properties);
}

void AdjustClient::Track(std::string const& eventCode) { DeveloperLog::Write(Name, "event " + eventCode); }

void AdjustClient::Reattribute(std::string const& deeplink)
{
    DeveloperLog::Write(Name, "link " + std::string(QueryUtils::RemoveQuery(deeplink)));
}

// The client must not be null, since the methods use it without a check.
AdjustManager::AdjustManager(AdjustSettings settings, std::unique_ptr<AdjustClient> client)
    : _settings(std::move(settings)), _client(std::move(client))
{
}

void AdjustManager::Init()
{
    if (_isInitialized)
        return;
    // Set before the client starts, so that a link reported during the start already reaches the
    // listeners.
    _client->OnDeferredDeeplink = [this](std::string const& deeplink) { OnDeferredDeeplinkReceived(deeplink); };
    _client->Start(_settings);
    _isInitialized = true;
    // Both ad permissions begin as refused. SetGoogleDMA changes them one at a time afterwards.
    _client->ShareWithPartners(/*isEnabled=*/true, {{"eea", "1"}, {"ad_personalization", "0"}, {"ad_user_data", "0"}});
}

void AdjustManager::SetGoogleDMA(DMAConsentType type, bool hasConsent)
{
    if (!_isInitialized)
        return;
    auto const option = type == DMAConsentType::EEA ? "eea"
        : type == DMAConsentType::PersonalizedAds   ? "ad_personalization"
                                                    : "ad_user_data";
    // Sends the one option that changed and leaves the enabled state out.
    _client->ShareWithPartners(std::nullopt, {{option, hasConsent ? "1" : "0"}});
}

std::string AdjustManager::GenerateLink(TrackerCode tracker, std::string_view route,
    std::initializer_list<std::pair<std::string_view, std::string_view>> extraParams) const
{
    // The route follows the host directly, so it must be empty or begin with a slash. The text
    // already ends with "&", which is why the first extra parameter has no separator:
    // "?adj_t=profileqr&ref=key". Without extra parameters the "&" stays at the end.
    auto link = Format::Text("https://{0}{1}?adj_t={2}&", _settings.ShortLinkHost, route, GetTrackerCode(tracker));
    std::string_view separator;
    for (auto const& [key, value] : extraParams) {
        link.append(separator).append(key).append("=").append(value);
        separator = "&";
    }
    return link;
}

std::string AdjustManager::GetTrackerCode(TrackerCode tracker) const
{
    return FindCode(_settings.TrackerCodes, tracker);
}

std::string AdjustManager::GetEventCode(EventCode event) const { return FindCode(_settings.EventCodes, event); }

bool AdjustManager::IsAdjustDeeplink(std::string_view uri) const
{
    auto const host = HostOf(uri);
    // The added dot limits the match to real subdomains: for "b.example", "a.b.example" matches
    // and "ab.example" doesn't.
    return std::ranges::any_of(_settings.DeeplinkDomains,
        [host](std::string const& domain) { return host == domain || host.ends_with("." + domain); });
}

Task<> AdjustManager::ResolveDeeplink(std::string uri, std::function<void(std::string const&)> onResolved)
{
    // An empty link never reaches the callback, so the caller can't count on being called.
    if (uri.empty())
        co_return;
    auto link = PathAndQuery(uri);
    // Links of other hosts skip the client and are reported by their own path and query.
    if (IsAdjustDeeplink(uri))
        link = co_await _client->Resolve(link);
    onResolved(link);
}

Task<std::optional<Attribution>> AdjustManager::TryGetAttribution()
{
    if (!co_await _client->IsEnabled())
        co_return std::nullopt;
    co_return co_await _client->GetAttribution();
}

Task<std::vector<EventProperty>> AdjustManager::GetAttributionAnalytics()
{
    std::vector<EventProperty> properties;
    if (auto const attribution = co_await TryGetAttribution()) {
        properties.emplace_back("[Adjust]Campaign", attribution->Campaign);
        properties.emplace_back("[Adjust]Network", attribution->Network);
        properties.emplace_back("[Adjust]Adgroup", attribution->AdGroup);
        properties.emplace_back("[Adjust]Creative", attribution->Creative);
    } else {
        // The list is never empty: this flag stands in for the four values, both when the service
        // is off and when it has no data.
        properties.emplace_back("[Adjust]NoAttributionAvailable", true);
    }
    co_return properties;
}

Task<std::string> AdjustManager::GetAdjustUserId()
{
    if (!co_await _client->IsEnabled())
        co_return "";
    co_return co_await _client->GetUserId();
}

Task<std::string> AdjustManager::GetAdvertisingId()
{
    if (!co_await _client->IsEnabled())
        co_return "";
    co_return co_await _client->GetAdvertisingId();
}

void AdjustManager::Track(EventCode event)
{
    if (auto const code = GetEventCode(event); !code.empty())
        _client->Track(code);
}

}
