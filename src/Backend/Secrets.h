#pragma once

#include <string>
#include <string_view>

namespace Lark::Backend {

// A new secret of letters and digits that nobody can guess.
std::string MakeToken();

// What is stored in place of a token: the token can't be had back from it.
std::string Digest(std::string_view token);

// Slow on purpose. The result holds its own salt.
std::string HashPassword(std::string_view password);
bool IsPassword(std::string_view password, std::string_view hash);

}
