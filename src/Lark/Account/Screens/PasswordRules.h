#pragma once

#include <string>
#include <string_view>

#include "Core/Error.h"
#include "Core/Task.h"

// What all screens that set a password share.
namespace Lark::Account::PasswordRules {

// Recognises, by its name, an account that came from an external provider and has no password yet.
bool HasNoPassword(std::string_view account);
bool IsLongEnough(std::string_view password);
Task<ErrorPtr> Change(std::string oldPassword, std::string newPassword); // Empty for an account without one.
void ShowFailure(ErrorPtr const& error); // Shows why the server rejected the change.

}
