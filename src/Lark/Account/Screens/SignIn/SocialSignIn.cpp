/*
 * Brings the sign-ins of Apple and Google into one form for the server and explains their failures
 * to the user. Both conversions fill the same keys for the user, the names, the e-mail address and
 * the token, so that only the provider's name and Google's platform differ. A refusal is first
 * checked for a connection failure, then for the two cases that have a message here; the rest is
 * left to the caller.
 */
#include "Lark/Account/Screens/SignIn/SocialSignIn.h"

#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Account/Screens/SignIn/NoConnection.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Account {

using namespace Api;

// The token is Apple's authorization code, whereas Google's is an ID token.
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

// The error must not be null: TryShowNoConnection answers null with false, and the next test
// dereferences it. The popup isn't awaited, so true comes back while it may still be open.
bool SocialSignIn::TryShowRefusal(ErrorPtr const& error, SessionProvider const& provider)
{
    using namespace Texts::ScriptLocalization;
    if (TryShowNoConnection(error))
        return true;
    if (error->CompareTo(Error::AppleEmailTaken())) // The server says so of every provider.
        TaskUtils::Forget(Shell::PopupManager::Ok(Get("SignInWithApple_CantRegister_Title"),
            Get("SignInWithApple_CantRegister_Content", "", StringExtensions::UppercaseFirst(provider.Name))));
    else if (error->CompareTo(Error::InactiveUser()))
        Shell::PopupManager::Error(error);
    else
        return false;
    return true;
}

bool SocialSignIn::IsAppleSupported() { return Services::Need<AppleService>().Auth.IsAuthSupported(); }

// Needs no argument, as the Apple service keeps its last error; if there is none, the result is
// false.
bool SocialSignIn::TryShowNoAppleConnection()
{
    return TryShowNoConnection(Services::Need<AppleService>().Auth.LastError());
}

bool SocialSignIn::IsGoogleSupported() { return Services::Need<IGoogleService>().IsSignInSupported(); }

}
