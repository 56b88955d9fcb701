/*
 * Turns each account operation into a request to version 2 of the core API. Blank credentials and
 * invalid providers are answered at once with a finished task, and nothing is sent. The other
 * calls fill in a request and end in Do when they expect session data or in DoError when only
 * success matters. The device's identifier goes along with every login and registration.
 */
#include "Lark/Api/AccountAPI.h"

#include "Core/JsonValue.h"
#include "Core/QueryUtils.h"
#include "Core/Text.h"
#include "Device/SystemInfo.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"

namespace Lark::Api {

namespace {

constexpr int Version = 2;

std::string DeviceId() { return Device::SystemInfo::Get().DeviceId(); }

// Keeps the first ten characters, the length of a date such as 2000-05-17, and drops the time.
std::string ToDateText(DateTime date) { return date.ToText().substr(0, 10); }

// The provider names its own fields, so a new way of signing in needs no change here.
void SetConfig(RequestWrapper& request, SessionProvider const& provider)
{
    for (auto const& [key, value] : provider.Config)
        request.SetField(key, value);
}

}

Task<Result<SessionData>> AccountAPI::Login(std::string account, std::string password)
{
    if (Text::IsBlank(account) || Text::IsBlank(password))
        return Task<Result<SessionData>>::FromValue(Error::InvalidParameters());
    return APIRequest::Post("login", Version)
        .SetField("account", account)
        .SetField("password", password)
        .SetField("uuid", DeviceId())
        .Do<SessionData>();
}

Task<Result<SessionData>> AccountAPI::Login(SessionProvider provider)
{
    if (!provider.IsValid())
        return Task<Result<SessionData>>::FromValue(Error::InvalidParameters());
    // The name becomes one segment of the path, so it is encoded: a slash in it would otherwise
    // start another segment.
    auto request = APIRequest::Post("login/" + QueryUtils::UrlEncode(provider.Name), Version);
    request.SetField("uuid", DeviceId());
    SetConfig(request, provider);
    return request.Do<SessionData>();
}

Task<ErrorPtr> AccountAPI::LogOut()
{
    // Without a valid session there is nothing to end on the server, so this counts as success: a
    // null error.
    if (!_session.Data().IsValid())
        return Task<ErrorPtr>::FromValue(ErrorPtr());
    return APIRequest::Post("logout", Version).DoError();
}

// Email and password aren't checked here, unlike the provider in the other overload; the server's
// answer decides.
Task<Result<SessionData>> AccountAPI::Register(
    std::string password, std::string firstName, std::string lastName, std::string email, RegistrationData data)
{
    return APIRequest::Post("register", Version)
        .SetField("email", email)
        .SetField("password", password)
        .SetField("uuid", DeviceId())
        .SetField("firstName", firstName)
        .SetField("lastName", lastName)
        .SetField("hcp", data.Hcp)
        .SetField("countryId", data.CountryId)
        .SetField("stateId", data.StateId)
        .SetField("homeClubId", data.ClubId)
        .SetField("birthday", ToDateText(data.Birthday))
        .SetField("gender", data.Gender)
        .Do<SessionData>();
}

Task<Result<SessionData>> AccountAPI::Register(SessionProvider provider, RegistrationData data)
{
    if (!provider.IsValid())
        return Task<Result<SessionData>>::FromValue(Error::InvalidParameters());
    auto request = APIRequest::Post("register/" + QueryUtils::UrlEncode(provider.Name), Version);
    request.SetField("uuid", DeviceId())
        .SetField("countryId", data.CountryId)
        .SetField("homeClubId", data.ClubId)
        .SetField("hcp", data.Hcp)
        .SetField("birthday", ToDateText(data.Birthday))
        .SetField("stateId", data.StateId);
    // An unknown gender is left out here, whereas registration with a password sends the field in
    // any case.
    if (data.Gender != Gender::unknown)
        request.SetField("gender", data.Gender);
    SetConfig(request, provider);
    return request.Do<SessionData>();
}

Task<Result<SessionData>> AccountAPI::ValidateSession()
{
    // The token that APIRequest adds tells the server which session is meant, so there are no
    // parameters.
    return APIRequest::Get("sessioninfo", Version).Do<SessionData>();
}

Task<ErrorPtr> AccountAPI::ResetPassword(std::string email)
{
    return APIRequest::Post("resetpassword", Version).SetField("email", email).DoError();
}

Task<ErrorPtr> AccountAPI::ChangePassword(std::string oldPassword, std::string newPassword)
{
    // These names are capitalised and go out as a JSON body, unlike the single fields of the other
    // calls.
    auto const body = JsonValue::Object({{"OldPassword", oldPassword}, {"NewPassword", newPassword}});
    // The "user/me/" prefix makes APIRequest put in the user's id and refuse the call when nobody
    // is signed in.
    return APIRequest::Post("user/me/changepassword", Version).SetBodyJSON(body).DoError();
}

}
