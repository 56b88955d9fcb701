#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Core/Record.h"
#include "Core/Result.h"
#include "Core/Task.h"

namespace Lark::Api {

// An account at an outside identity provider.
struct Identity {
    std::string User;
    std::string FirstName;
    std::string LastName;
    std::string Email;
    std::string Token; // A short-lived proof of the identity, for Lark's server.
    std::string Outcome; // What signing in with it leads to.

    static MemberTable const& Members();
};

// Replaces the phones' sign-in SDKs: the local server simulates Google and Apple, with an account for every outcome.
namespace LocalIdentityProvider {

// The status of a sign-in that the user cancelled.
constexpr int Cancelled = 16;

// Only while the application talks to the local server.
bool IsSupported();

Task<Result<std::vector<Identity>>> GetIdentities(std::string provider);

// Signs in with the account that `Choose` names. The error's code is the provider's own status.
Task<Result<Identity>> SignIn(std::string provider);

// Chooses the account to use. Unless a dialog is installed here, it is the one in the device preference
// "identity-PROVIDER", or else the first.
using Chooser = std::function<Task<std::string>(std::vector<Identity>)>;
void SetChooser(Chooser chooser);

}

}
