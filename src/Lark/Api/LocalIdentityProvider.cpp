/*
 * Signs in at the local server's simulated identity providers. SignIn settles on an account, by
 * the installed chooser, the device preference or the first in the list, and then posts its name
 * to get the full identity with its token. Listing and signing in share one address and differ in
 * the HTTP method.
 */
#include "Lark/Api/LocalIdentityProvider.h"

#include "Core/MemberTable.h"
#include "Core/QueryUtils.h"
#include "Device/Preferences.h"
#include "Lark/Api/APIRequest.h"

namespace Lark::Api {

MemberTable const& Identity::Members()
{
    static auto const table = MemberTable::Of<Identity>({
        Field<&Identity::User>(),
        Field<&Identity::FirstName>(),
        Field<&Identity::LastName>(),
        Field<&Identity::Email>(),
        Field<&Identity::Token>(),
        Field<&Identity::Outcome>(),
    });
    return table;
}

namespace LocalIdentityProvider {

namespace {

// Empty until SetChooser is called, and an empty function tests as false, which SignIn relies on.
Chooser& CurrentChooser()
{
    static Chooser chooser;
    return chooser;
}

RequestWrapper MakeRequest(HTTPMethod method, std::string const& provider)
{
    return RequestWrapper(
        ServerTypeExtensions::LocalStaticServerUrl() + "identities/" + QueryUtils::UrlEncode(provider), method,
        APILogging::Error);
}

}

bool IsSupported() { return APIRequest::GetServer() == ServerType::Local; }

void SetChooser(Chooser chooser) { CurrentChooser() = std::move(chooser); }

Task<Result<std::vector<Identity>>> GetIdentities(std::string provider)
{
    return MakeRequest(HTTPMethod::GET, provider).Do<std::vector<Identity>>();
}

Task<Result<Identity>> SignIn(std::string provider)
{
    std::string user = Device::Preferences::Get().GetString("identity-" + provider);
    // A preference alone spares the request for the list. With a chooser the list is always
    // fetched, and its answer replaces the preference.
    if (CurrentChooser() || user.empty()) {
        auto const identities = co_await GetIdentities(provider);
        if (identities.HasError())
            co_return identities.Error();
        if (CurrentChooser())
            user = co_await CurrentChooser()(identities.Value());
        else if (!identities.Value().empty())
            user = identities.Value().front().User;
    }
    // Reached when the chooser returned no name or, without a chooser, when the list was empty.
    // Both count as cancelled.
    if (user.empty())
        co_return Error::Make("No account was chosen", Cancelled);
    co_return co_await MakeRequest(HTTPMethod::POST, provider).SetField("user", user).Do<Identity>();
}

}

}
