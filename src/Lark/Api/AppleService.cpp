/*
 * Signs the user in with Apple, keeps the profile on the device, and tracks whether the
 * advertising identifier may be read. Login passes to Run, which stores the new credential through
 * SetCredentials and then gives the handler the stored profile merged with the fresh tokens.
 * HandleATTStatus answers the waiting handler first and raises the access event afterwards, so
 * attribution starts before the change is reported.
 */
#include "Lark/Api/AppleService.h"

#include <openssl/evp.h>

#include "Core/Json.h"
#include "Core/Log.h"
#include "Core/MemberTable.h"
#include "Core/Text.h"
#include "Device/Preferences.h"
#include "Device/SystemInfo.h"
#include "Lark/Api/LocalIdentityProvider.h"

namespace Lark::Api {

namespace {

constexpr char const* CredentialsKey = "AppleCredentials";

}

std::string ToText(Bytes const& bytes)
{
    // Every started group of three bytes takes four characters. Four bytes give 2 * 4 + 1 = 9;
    // EVP_EncodeBlock writes eight and a terminating zero, returns 8, and the resize cuts the zero
    // off.
    std::string text((bytes.Data.size() + 2) / 3 * 4 + 1, '\0'); // One more for the end that is written too.
    auto const length = EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
        reinterpret_cast<unsigned char const*>(bytes.Data.data()), int(bytes.Data.size()));
    text.resize(std::size_t(length));
    return text;
}

bool FromText(std::string_view text, Bytes& bytes)
{
    std::string data(text.size() / 4 * 3, '\0');
    auto const length = EVP_DecodeBlock(reinterpret_cast<unsigned char*>(data.data()),
        reinterpret_cast<unsigned char const*>(text.data()), int(text.size()));
    // Malformed text, such as a length that isn't a multiple of four, leaves the caller's bytes as
    // they were.
    if (length < 0)
        return false;
    // EVP_DecodeBlock counts padding as decoded bytes: "Zg==" returns 3, and taking off 2 leaves
    // the single byte "f".
    auto const padding = std::size_t(text.ends_with("==") ? 2 : text.ends_with("=") ? 1 : 0);
    data.resize(std::size_t(length) - padding);
    bytes.Data = std::move(data);
    return true;
}

MemberTable const& AppleAuthCredential::Members()
{
    static auto const table = MemberTable::Of<AppleAuthCredential>({
        Field<&AppleAuthCredential::User>(),
        Field<&AppleAuthCredential::Password>(),
        Field<&AppleAuthCredential::IdentityToken>(),
        Field<&AppleAuthCredential::AuthorizationCode>(),
        Field<&AppleAuthCredential::State>(),
        Field<&AppleAuthCredential::AuthorizedScopes>(),
        Field<&AppleAuthCredential::FirstName>(),
        Field<&AppleAuthCredential::LastName>(),
        Field<&AppleAuthCredential::Email>(),
    });
    return table;
}

// A credential straight from Credentials() doesn't pass, since its tokens are never stored. The
// merged one that Login hands over can.
bool AppleAuthCredential::HasValidInformationForRegistration() const
{
    return !Text::IsBlank(User) && !Text::IsBlank(FirstName) && !Text::IsBlank(LastName) && !Text::IsBlank(Email)
        && !IdentityToken.Data.empty() && !AuthorizationCode.Data.empty();
}

bool AuthenticationController::IsAuthSupported() const { return LocalIdentityProvider::IsSupported(); }

std::optional<AppleAuthCredential> AuthenticationController::Credentials() const
{
    auto const text = Device::Preferences::Get().GetString(CredentialsKey);
    // Where sign-in isn't supported, a stored credential is hidden but not deleted.
    if (!IsAuthSupported() || text.empty())
        return {};
    auto const credential = Json::Read<AppleAuthCredential>(text);
    // Stored text that can't be read counts as no credential.
    return credential.HasError() ? std::nullopt : std::optional(credential.Value());
}

void AuthenticationController::SetCredentials(std::optional<AppleAuthCredential> const& credential)
{
    auto& preferences = Device::Preferences::Get();
    if (credential) {
        // The merge has a value whenever one side has, so it can be dereferenced here. The secrets
        // are cleared after it, so neither old nor new ones reach the preferences.
        auto kept = *MergeCredentials(Credentials(), credential);
        kept.Password.clear();
        kept.IdentityToken = kept.AuthorizationCode = {};
        preferences.SetString(CredentialsKey, Json::Write(kept));
    } else {
        preferences.DeleteKey(CredentialsKey);
    }
    preferences.Save();
}

std::optional<AppleAuthCredential> AuthenticationController::MergeCredentials(
    std::optional<AppleAuthCredential> orig, std::optional<AppleAuthCredential> const& other)
{
    if (!orig || !other)
        return orig ? orig : other;
    // Without a matching user the stored data may belong to somebody else, so nothing of it is
    // carried over.
    if (orig->User.empty() || orig->User != other->User)
        return other;
    // An empty new value doesn't overwrite: a stored "Ann" survives a later sign-in that brings no
    // first name.
    auto const take = [](auto& value, auto const& newValue) {
        if (!newValue.empty())
            value = newValue;
    };
    take(orig->FirstName, other->FirstName);
    take(orig->LastName, other->LastName);
    take(orig->Email, other->Email);
    take(orig->AuthorizedScopes, other->AuthorizedScopes);
    take(orig->IdentityToken.Data, other->IdentityToken.Data);
    take(orig->AuthorizationCode.Data, other->AuthorizationCode.Data);
    return orig;
}

void AuthenticationController::Login(LoginHandler onLogin)
{
    if (!onLogin)
        return;
    // A second call during a sign-in gets its empty answer at once; the running one goes on, and
    // LastError stays as it was.
    if (_isLoggingIn || !IsAuthSupported()) {
        onLogin(std::nullopt);
        return;
    }
    _isLoggingIn = true;
    Run(std::move(onLogin));
}

Task<> AuthenticationController::Run(LoginHandler onLogin)
{
    auto const identity = co_await LocalIdentityProvider::SignIn("apple");
    // Cleared before the handler is called, so the handler may start another sign-in.
    _isLoggingIn = false;
    _lastError = identity.Error();
    if (identity.HasError()) {
        auto const& error = *identity.Error();
        Log::Warning("AppleService::Login: " + error.Source + " " + std::to_string(error.Code) + " " + error.Message);
        onLogin(std::nullopt);
        co_return;
    }
    auto const& user = identity.Value();
    // The provider yields one token, which fills both fields that registration requires.
    AppleAuthCredential const credential{
        .User = user.User,
        .IdentityToken = {user.Token},
        .AuthorizationCode = {user.Token},
        .FirstName = user.FirstName,
        .LastName = user.LastName,
        .Email = user.Email,
    };
    SetCredentials(credential);
    // The stored copy has lost its tokens but may hold the names from an earlier sign-in; merging
    // the new credential in again gives the handler both.
    onLogin(MergeCredentials(Credentials(), credential));
}

void IDFAController::RequestATTAuthorization(StatusHandler onStatus)
{
    // A new request replaces a handler that is still waiting.
    if (Device::SystemInfo::Get().PlatformName() == "iOS")
        _onPermissionStatusReceived = std::move(onStatus);
}

void IDFAController::HandleATTStatus(ATTPermissionStatus status)
{
    // The handler is taken out before it runs, so it is called once and may itself make a new
    // request.
    if (auto const onStatus = std::exchange(_onPermissionStatusReceived, nullptr))
        onStatus(status);
    bool const isAccessible = status == ATTPermissionStatus::Authorized;
    // The event is raised only on a change, so a first answer of Denied is silent. The flag
    // already has its new value when listeners run.
    if (std::exchange(IsIDFAAccessible, isAccessible) != isAccessible)
        OnIDFAAccessUpdated(isAccessible);
}

}
