#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Core/Error.h"
#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Record.h"
#include "Core/Task.h"
#include "Lark/Base/Services.h"

namespace Lark::Api {

// Bytes that are written as Base64 in JSON.
struct Bytes {
    std::string Data;
};

std::string ToText(Bytes const& bytes);
bool FromText(std::string_view text, Bytes& bytes);

// The user data from Apple. Names and email only come with the first sign-in.
struct AppleAuthCredential {
    std::string User;
    std::string Password; // Only of saved passwords.
    Bytes IdentityToken;
    Bytes AuthorizationCode; // Sent to Lark's server as proof of the sign-in.
    std::string State;
    std::vector<std::string> AuthorizedScopes;
    std::string FirstName;
    std::string LastName;
    std::string Email;

    bool HasValidInformationForRegistration() const;

    static MemberTable const& Members();
};

// Signs in with Apple. What Apple tells only once is kept on the device, but nothing that signs anybody in.
class AuthenticationController : public Trackable {
public:
    // Yields no credential if the sign-in can't start, fails or is cancelled.
    using LoginHandler = std::function<void(std::optional<AppleAuthCredential> const&)>;

    bool IsAuthSupported() const;

    std::optional<AppleAuthCredential> Credentials() const; // Without tokens.
    // Completes the stored credential of the same user; that of another one is replaced. None deletes it.
    void SetCredentials(std::optional<AppleAuthCredential> const& credential);
    void CredentialsRevoked() { SetCredentials(std::nullopt); }

    void Login(LoginHandler onLogin);
    ErrorPtr const& LastError() const { return _lastError; } // Why the last sign-in gave no credential.

    static std::optional<AppleAuthCredential> MergeCredentials(
        std::optional<AppleAuthCredential> orig, std::optional<AppleAuthCredential> const& other);

private:
    Task<> Run(LoginHandler onLogin);

    bool _isLoggingIn = false;
    ErrorPtr _lastError;
};

enum class ATTPermissionStatus { NotDetermined = 0, Restricted = 1, Denied = 2, Authorized = 3 };

// Whether the user lets us read the device's advertising identifier. Only iOS asks; elsewhere no answer comes.
class IDFAController {
public:
    using StatusHandler = std::function<void(ATTPermissionStatus)>;

    bool IsIDFAAccessible = false;
    Event<bool> OnIDFAAccessUpdated;

    void RequestATTAuthorization(StatusHandler onStatus);
    void HandleATTStatus(ATTPermissionStatus status); // The system's answer.

private:
    StatusHandler _onPermissionStatusReceived;
};

class AppleService final : public IAppService {
public:
    AuthenticationController Auth;
    IDFAController Idfa;
};

}
