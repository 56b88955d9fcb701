#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Lark::SearchUtils {

// Trimmed and in small letters.
std::string Normalize(std::string_view text);

// The texts by which one item can be found.
class Matcher {
public:
    explicit Matcher(std::vector<std::string> texts);

    // How many of the texts contain the query, which has to be normalized; 1 for an empty one.
    float Match(std::string_view normalizedQuery) const;

private:
    std::vector<std::string> _texts;
};

}
