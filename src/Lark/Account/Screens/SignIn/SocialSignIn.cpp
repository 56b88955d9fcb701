#include "Lark/Account/Screens/SignIn/SocialSignIn.h"

#include "Lark/Account/Screens/SignIn/NoConnection.h"

namespace Lark::Account {

using namespace Api;

SessionProvider SocialSignIn::ToProvider(AppleAuthCredential const& credential)
{
    return {"apple",
        {{"user", credential.User}, {"firstName", credential.FirstName}, {"lastName", credential.LastName},
            {"email", credential.Email}, {"token", credential.AuthorizationCode.Data}}};
}

SessionProvider SocialSignIn::ToProvider(GoogleSignInInfo const& info)
{
    return {"google",
        {{"user", info.UserId}, {"firstName", info.GivenName}, {"lastName", info.FamilyName}, {"email", info.Email},
            {"token", info.IdToken}, {"platform", info.Platform}}};
}

bool SocialSignIn::IsAppleSupported() { return Services::Need<AppleService>().Auth.IsAuthSupported(); }

bool SocialSignIn::TryShowNoAppleConnection()
{
    return TryShowNoConnection(Services::Need<AppleService>().Auth.LastError());
}

bool SocialSignIn::IsGoogleSupported() { return Services::Need<IGoogleService>().IsSignInSupported(); }

}
