#pragma once

#include <optional>
#include <string>

// The accounts of the local server's sample data, in resources/World.
namespace Lark::App::Golfers {

// The address for "nora" or "nora.lindqvist"; none unless exactly one golfer fits. An address stands for itself.
std::optional<std::string> FindAccount(std::string const& name);
std::string Password(); // They all have the same.

}
