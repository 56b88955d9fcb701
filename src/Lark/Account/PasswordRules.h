#pragma once

#include <string_view>

#include "Core/Error.h"

// What all screens that set a password share.
namespace Lark::Account::PasswordRules {

bool IsLongEnough(std::string_view password);
void ShowFailure(ErrorPtr const& error); // The server has refused the change.

}
