#pragma once

#include <span>
#include <string>
#include <string_view>

namespace Lark::Game {

// Translates generated names, which begin with a known word: "Group 2".
class NameLocalizer {
public:
    // The first prefix that fits is replaced by its text, and a blank follows.
    std::string GetLocalisedName(std::string_view full, std::span<std::string_view const> prefixes) const;
};

}
