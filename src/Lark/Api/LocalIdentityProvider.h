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
    std::string Token;   // Proves it to the application's server for a while.
    std::string Outcome; // What signing in with it leads to.

    static MemberTable const& Members();
};

// Stands in for the sign-in kits of phones: the local server plays Google and Apple, with accounts for every outcome.
namespace LocalIdentityProvider {

// The status of a sign-in that its user has given up.
constexpr int Cancelled = 16;

// Only while the application talks to the local server.
bool IsSupported();

Task<Result<std::vector<Identity>>> GetIdentities(std::string provider);

// Signs in with the account that `Choose` names. The error's code is the provider's own status.
Task<Result<Identity>> SignIn(std::string provider);

// Asks which account to use. Unless somebody puts a dialog here it is the one in the device preference
// "identity-PROVIDER", else the first.
using Chooser = std::function<Task<std::string>(std::vector<Identity>)>;
void SetChooser(Chooser chooser);

}

}
