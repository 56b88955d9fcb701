#pragma once

#include <string_view>

#include "Core/Error.h"

// What all screens that set a password share.
namespace Lark::Account::PasswordRules {

// By their names one knows the accounts that came from another service and have none yet.
bool HasNoPassword(std::string_view account);
bool IsLongEnough(std::string_view password);
void ShowFailure(ErrorPtr const& error); // The server has refused the change.

}
