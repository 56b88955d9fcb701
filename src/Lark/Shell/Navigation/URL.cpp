/*
 * Decides by the scheme of a link how it is opened. URL::Open logs it without secrets, hands links
 * that AdjustManager recognises to the DeeplinkManager, turns companion links into the application
 * or its store page, and otherwise accepts only web, mail and phone links. What is left may be
 * moved to another site by the settings before the device opens it. The support functions go
 * through Open, while OpenStorePage calls the device directly.
 */
#include "Lark/Shell/Navigation/URL.h"

#include <algorithm>
#include <array>
#include <utility>

#include "Core/Log.h"
#include "Core/Text.h"
#include "Device/Links.h"
#include "Device/SystemInfo.h"
#include "Lark/Analytics/AdjustManager.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Base/Services.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Shell/Navigation/DeeplinkManager.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Shell {

namespace {

// The rows for "randarules" and "corvelapp" have to stay, since Relocate and OpenStorePage use
// them without a null check.
constexpr std::array Bundles = {
    UriBundle{"golfersdeeplink", "1000000001", "example.federation.golfer", "https://golfer.federation.example/"},
    UriBundle{"randarules", "1000000002", "example.rules.golf", "https://rules.golf.example/"},
    UriBundle{"corvelapp", "1000000003", "com.halvard.corvelInter", "https://www.corvel.example/"},
    UriBundle{"ebirdie", "1000000004", "example.federation.ebirdie", "https://ebirdie.federation.example/"},
};

// Empty without a colon, which fits no companion and no accepted kind. The case is kept, so
// GetBundle finds only schemes in lower case.
std::string_view SchemeOf(std::string_view link)
{
    auto const colon = link.find(':');
    return colon == std::string_view::npos ? std::string_view() : link.substr(0, colon);
}

// In the store of this platform, or on the web where there is none.
std::string FindPage(UriBundle const& bundle)
{
    auto const platform = Device::SystemInfo::Get().PlatformName();
    if (platform == "Android")
        return "market://details?id=" + std::string(bundle.TargetAndroid);
    if (platform == "iOS")
        return "itms-apps://app/id" + std::string(bundle.TargetIOS);
    return std::string(bundle.TargetOther);
}

void LogOpening(std::string const& url, std::string_view analyticsEvent)
{
    Analytics::Log(
        Text::IsBlank(analyticsEvent) ? "OpenURL" : analyticsEvent, {{"event_action", URL::WithoutSecrets(url)}});
}

// The settings may say that a site of ours is elsewhere.
std::string Relocate(std::string url)
{
    auto const settings = Services::Get<Settings::AppSettingsService>();
    auto const config = Services::Get<AppConfig>();
    if (!settings || !config)
        return url;
    std::pair<std::string_view, char const*> const sites[] = {
        {config->LinkSettings.ProductSite, "product_site_url"},
        {config->LinkSettings.WebStore, "web_store_url"},
        {URL::GetBundle("randarules:")->TargetOther, "rules_of_golf_url"},
    };
    // The first site that the link starts with and that has a new place wins. Only that beginning
    // is exchanged, and the path and query after it stay. An empty setting leaves the site where
    // it is.
    for (auto const& [site, key] : sites) {
        if (auto const place = settings->GetString(key); !place.empty() && url.starts_with(site))
            return place + url.substr(site.size());
    }
    return url;
}

// Some mail programs attach the files that a link names, and golfers write links for others.
std::string KeepText(std::string const& mailLink)
{
    auto const question = mailLink.find('?');
    auto kept = mailLink.substr(0, question);
    char separator = '?';
    // Start is the place of the separator before each part. From "?cc=x&Subject=Hi&body=Yo" this
    // keeps "?Subject=Hi&body=Yo": the first part kept gets the question mark, each later one an
    // ampersand.
    for (auto start = question; start != std::string::npos; start = mailLink.find('&', start + 1)) {
        auto const part = mailLink.substr(start + 1, mailLink.find('&', start + 1) - start - 1);
        auto const name = Text::ToLower(part.substr(0, part.find('=')));
        if (name == "subject" || name == "body")
            kept += std::exchange(separator, '&') + part;
    }
    return kept;
}

std::string FindTarget(UriBundle const& bundle, std::string url)
{
    auto const platform = Device::SystemInfo::Get().PlatformName();
    // Android is asked by package and iOS by scheme. Elsewhere the text is empty, which leads to
    // the web page.
    auto const application = platform == "Android" ? std::string(bundle.TargetAndroid)
        : platform == "iOS"                        ? std::string(bundle.Scheme) + "://"
                                                   : "";
    return !application.empty() && Device::Links::Get().IsInstalled(application) ? url : FindPage(bundle);
}

}

UriBundle const* URL::GetBundle(std::string_view link)
{
    auto const found = std::ranges::find(Bundles, SchemeOf(link), &UriBundle::Scheme);
    return found == Bundles.end() ? nullptr : found;
}

// The return from a sign-in has a secret in its query, and a shared leaderboard's link ends in the game's view code.
std::string URL::WithoutSecrets(std::string_view link)
{
    constexpr std::string_view BeforeCode = "/leaderboards/link/";
    link = link.substr(0, link.find_first_of("?#"));
    auto const found = link.find(BeforeCode);
    return found == link.npos ? std::string(link) : std::string(link.substr(0, found + BeforeCode.size())) + "****";
}

void URL::OpenStorePage()
{
    auto const page = FindPage(*GetBundle("corvelapp:"));
    LogOpening(page, {});
    // Not through URL::Open, which would refuse the schemes of the stores.
    Device::Links::Get().Open(page);
}

void URL::ShowNotOpened() { PopupManager::Error(Texts::ScriptLocalization::Get("URL_NoApplication")); }

void URL::Open(std::string url, std::string_view analyticsEvent)
{
    if (Text::IsBlank(url))
        return;
    LogOpening(url, analyticsEvent);
    // Comes before the checks of the scheme, and such a link goes no further here.
    if (auto const adjust = Services::Get<Analytics::AdjustManager>(); adjust && adjust->IsAdjustDeeplink(url))
        return Services::Need<DeeplinkManager>().OnDeeplink(url); // One that Lark has shared.

    if (auto const bundle = GetBundle(url)) {
        Log::Info("URL::Open:Bundle:" + WithoutSecrets(url));
        // May return a store link, whose scheme isn't in the list below. That list is therefore
        // applied only to links that belong to no companion.
        url = FindTarget(*bundle, std::move(url));
    } else {
        constexpr std::array<std::string_view, 4> opened = {"https", "http", "mailto", "tel"};
        // Compared in lower case, so "HTTPS:" passes. A link without a scheme is refused.
        if (std::ranges::find(opened, Text::ToLower(SchemeOf(url))) == opened.end()) {
            Log::Warning("This kind of link isn't opened: " + WithoutSecrets(url));
            return ShowNotOpened();
        }
        Log::Info("URL::Open:URL:" + WithoutSecrets(url));
        if (Text::ToLower(SchemeOf(url)) == "mailto")
            url = KeepText(url);
    }
    // Comes after both branches, so the web page of a companion that isn't installed can be
    // relocated too.
    if (!Device::Links::Get().Open(Relocate(std::move(url))))
        ShowNotOpened();
}

void Support::OpenSupport() { OpenSupport("support_lark_enabled", "support_lark_url", "https://help.corvel.example/"); }

void Support::OpenSupport(std::string const& enabledKey, std::string const& urlKey, std::string_view defaultUrl)
{
    // Without the settings service the help centre counts as switched on and the default address
    // is used.
    auto const settings = Services::Get<Settings::AppSettingsService>();
    if (settings && !settings->GetBool(enabledKey, true))
        return;
    URL::Open(settings ? settings->GetString(urlKey, defaultUrl) : std::string(defaultUrl), "OpenSupport");
}

// Takes the companion's way through Open: the application if it is installed, else its store or
// web page.
void Support::OpenRules() { URL::Open("randarules://", "OpenRulesOfGolf"); }

}
