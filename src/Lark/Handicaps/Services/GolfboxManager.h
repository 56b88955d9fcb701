#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>

#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"
#include "Lark/Handicaps/Model/AuthTokens.h"

namespace Lark::Settings {
class AppSettingsService;
}

namespace Lark::Handicaps {

// Signs in at GolfBox, which runs the services of Iceland and Denmark: OAuth 2.0 with PKCE (RFC 7636), in the system's
// browser. The token goes to WHSProviderManager::Login.
class GolfboxManager final : public IAppService {
public:
    using OnLogin = std::function<void(std::optional<GolfboxAuthToken> const& token)>;

    static constexpr char RedirectUri[] = "corvelapp://golfbox";

    explicit GolfboxManager(Settings::AppSettingsService& settings) : _settings(settings) {}

    // The user comes back from the browser with a login that nobody waits for: Lark has ended meanwhile.
    std::function<void()> OnLoginLost;

    static bool IsSupported(int64_t countryId);

    // The callback is called once, without a token if the login fails. It is never called if the user doesn't come back
    // from the browser before the next login or the sign-out.
    void ShowLogin(int64_t userCountryId, OnLogin onLogin, bool isProduction);
    // False for a link that isn't the way back from the browser. The parameters are still percent-encoded.
    bool TryOpenAsGolfboxRedirect(std::string const& path, std::map<std::string, std::string> const& parameters);

private:
    struct PendingLogin {
        std::string CodeVerifier;
        std::string Scopes;
        OnLogin Callback;
    };

    std::string GetDomain(bool isProduction) const; // With its scheme.
    void DoLogin(std::string const& code);

    Settings::AppSettingsService& _settings;
    PerUser<PendingLogin> _pending;
};

}
