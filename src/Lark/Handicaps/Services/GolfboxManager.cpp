/*
 * Logs a golfer in through the browser, by the OAuth code flow with PKCE. ShowLogin stores a fresh
 * verifier, the scopes and the callback, then opens the authorize page with the verifier's hash.
 * The redirect arrives in TryOpenAsGolfboxRedirect, and DoLogin pairs its code with the stored
 * verifier. The pending login links the two halves, and is emptied as soon as an answer comes.
 */
#include "Lark/Handicaps/Services/GolfboxManager.h"

#include <algorithm>
#include <utility>

#include "Core/Format.h"
#include "Core/Log.h"
#include "Core/QueryUtils.h"
#include "Core/StringExtensions.h"
#include "Device/Links.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Handicaps/Model/WHSProvider.h"
#include "Lark/Settings/AppSettingsService.h"

namespace Lark::Handicaps {

namespace {

struct Country {
    int64_t Id;
    char const* CountryCode;
    char const* Scopes;
    char const* ProductionClientId; // Public: the verifier takes the place of a client's secret.
    char const* TestClientId;
};

constexpr Country Countries[] = {
    {FederationCountry::Iceland, "IS", "get_player.information", "lark-is", "lark-is-test"},
    {FederationCountry::Denmark, "DK", "get_player.information none union", "lark-dk", "lark-dk"},
};

Country const* FindCountry(int64_t id)
{
    auto const found = std::ranges::find(Countries, id, &Country::Id);
    return found == std::end(Countries) ? nullptr : found;
}

}

bool GolfboxManager::IsSupported(int64_t countryId) { return FindCountry(countryId); }

std::string GolfboxManager::GetDomain(bool isProduction) const
{
    if (isProduction)
        return _settings.GetString("GolfboxHost", "https://auth.golfbox.example");
    // With a local API server, the test login defaults to the golfbox path under its static
    // address.
    bool const isLocal = Api::APIRequest::GetServer() == ServerType::Local;
    return _settings.GetString("GolfboxTestHost",
        isLocal ? ServerTypeExtensions::LocalStaticServerUrl() + "golfbox" : "https://auth-test.golfbox.example");
}

void GolfboxManager::ShowLogin(int64_t userCountryId, OnLogin onLogin, bool isProduction)
{
    auto const country = FindCountry(userCountryId);
    // An unsupported country is answered at once, before a login still pending is touched.
    if (!country)
        return onLogin(std::nullopt);
    *_pending = {StringExtensions::CreateRandomString(), country->Scopes, std::move(onLogin)};

    // The browser carries just the hash. The verifier is handed on later with the code, to prove
    // that both belong to the same login.
    auto const challenge = StringExtensions::ToURLSafeBase64(StringExtensions::EncodeSHA256(_pending->CodeVerifier));
    auto const url = Format::Text("{0}/connect/authorize?response_type=code&client_id={1}&redirect_uri={2}"
                                  "&code_challenge={3}&code_challenge_method=S256&country_iso_code={4}&scope={5}",
        GetDomain(isProduction), isProduction ? country->ProductionClientId : country->TestClientId, RedirectUri,
        challenge, country->CountryCode, QueryUtils::UrlEncode(country->Scopes));
    if (!Device::Links::Get().Open(url)) {
        Log::Error("GolfboxManager::ShowLogin: No browser could be opened");
        // The empty code ends the login as failed: the callback gets nullopt, and nothing stays
        // pending.
        DoLogin({});
    }
}

bool GolfboxManager::TryOpenAsGolfboxRedirect(
    std::string const& path, std::map<std::string, std::string> const& parameters)
{
    // Any path that holds /golfbox is taken as ours, and the answer is true even if the login
    // failed.
    if (path.find("/golfbox") == std::string::npos)
        return false;
    auto const found = parameters.find("code");
    auto const code = found == parameters.end() ? std::string() : QueryUtils::UrlDecode(found->second);
    if (code.empty() && _pending->Callback)
        Log::Error("GolfboxManager::OnURLSchemeMatchFound: No code found in the redirect URL");
    DoLogin(code);
    return true;
}

void GolfboxManager::DoLogin(std::string const& code)
{
    auto const login = std::exchange(*_pending, {}); // The callback may start the next one.
    // A code without a pending callback can't be redeemed, as its verifier is gone, so OnLoginLost
    // is called if set.
    if (!login.Callback && !code.empty() && OnLoginLost)
        OnLoginLost();
    if (!login.Callback)
        return;
    if (code.empty())
        login.Callback(std::nullopt);
    else
        login.Callback(GolfboxAuthToken(code, login.CodeVerifier, RedirectUri, login.Scopes));
}

}
