#pragma once

#include "Lark/Api/AppleService.h"
#include "Lark/Api/GoogleService.h"
#include "Lark/Api/Model/SessionData.h"

namespace Lark::Account::SocialSignIn {

// What the application's server gets to see of a sign-in elsewhere.
Api::SessionProvider ToProvider(Api::AppleAuthCredential const& credential);
Api::SessionProvider ToProvider(Api::GoogleSignInInfo const& info);

bool IsAppleSupported();
bool IsGoogleSupported();

// True when the last sign-in with Apple failed for want of a connection. Then the user has been told.
bool TryShowNoAppleConnection();

}
