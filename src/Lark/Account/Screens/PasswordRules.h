#pragma once

#include <string>
#include <string_view>

#include "Core/Error.h"
#include "Core/Task.h"

// What all screens that set a password share.
namespace Lark::Account::PasswordRules {

// Whether an account came from Google or Apple and has no password yet: all others are named by their address.
bool HasNoPassword(std::string_view account);
// Such an account from a provider that Lark no longer offers. Its golfer needs a password.
bool IsLegacy(std::string_view account);
bool IsLongEnough(std::string_view password);
Task<ErrorPtr> Change(std::string oldPassword, std::string newPassword); // Empty for an account without one.
void ShowFailure(ErrorPtr const& error); // Shows why the server rejected the change.

}
