/*
 * Mirrors the manager's provider and login state into analytics properties, and adds both the
 * provider and the outcome to handicap events. The constructor sets the properties once and then
 * subscribes to the manager's events, which keep them up to date.
 */
#include "Lark/Handicaps/Services/WHSAnalytics.h"

#include "Core/Format.h"
#include "Lark/Handicaps/Services/WHSProviderManager.h"

namespace Lark::Handicaps {

using WHSProviderExtensions::ToServerString;

WHSAnalytics::WHSAnalytics(WHSProviderManager& manager, Analytics::AnalyticsService& analytics)
    : _manager(manager), _analytics(analytics)
{
    // The events only tell of later changes, so the present state has to be recorded here.
    OnProviderChanged();
    _subscriptions += manager.OnProviderChange.Add([this] { OnProviderChanged(); });
    _subscriptions += manager.OnLoggedIn.Add([this] { OnLinkChanged(); });
    _subscriptions += manager.OnLoggedOut.Add([this] { OnLinkChanged(); });
}

void WHSAnalytics::LogWHSEvent(
    std::string_view eventName, int64_t currentRoundId, std::optional<EmptyResult> const& response)
{
    if (_manager.ProviderType() == WHSProvider::Lark)
        return;
    std::string result;
    // Without a response the result stays empty, which differs from "OK" for a response without an
    // error. An error with code 5 and message "Busy" gives "[5] Busy".
    if (response) {
        auto const& error = response->Error();
        result = error ? Format::Text("[{0}] {1}", error->Code, error->Message) : "OK";
    }
    Log(eventName,
        {{"event_result", result}, {"provider", ToServerString(_manager.ProviderType())}, {"roundId", currentRoundId}});
}

void WHSAnalytics::Log(std::string_view eventName, Analytics::AnalyticsService::Properties const& pairs)
{
    _analytics.Log(eventName, pairs);
}

void WHSAnalytics::LogError(ErrorPtr const& error) { _analytics.LogError(error); }

void WHSAnalytics::OnProviderChanged()
{
    SetBothProperties("whs_provider_type", ToServerString(_manager.ProviderType()));
    // Another provider has a login state of its own, so both properties are renewed.
    OnLinkChanged();
}

void WHSAnalytics::OnLinkChanged()
{
    SetBothProperties("whs_provider_link_active", _manager.IsLoggedIn() ? "True" : "False");
}

void WHSAnalytics::SetBothProperties(std::string const& key, std::string const& value)
{
    _analytics.RegisterSuperProp(key, value);
    _analytics.SetUserProp(key, value);
}

}
