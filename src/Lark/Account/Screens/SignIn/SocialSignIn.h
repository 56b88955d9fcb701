#pragma once

#include "Lark/Api/AppleService.h"
#include "Lark/Api/GoogleService.h"
#include "Lark/Api/Model/SessionData.h"

namespace Lark::Account::SocialSignIn {

// Converts an external sign-in into the data that Lark's server needs.
Api::SessionProvider ToProvider(Api::AppleAuthCredential const& credential);
Api::SessionProvider ToProvider(Api::GoogleSignInInfo const& info);

bool IsAppleSupported();
bool IsGoogleSupported();

// If the server has refused a sign-in or a registration for anything but a missing account, says how to go on and
// returns true.
bool TryShowRefusal(ErrorPtr const& error, Api::SessionProvider const& provider);

// If the last sign-in with Apple failed for lack of a connection, tells the user and returns true.
bool TryShowNoAppleConnection();

}
