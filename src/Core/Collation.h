#pragma once

#include <string_view>

namespace Lark {

// The order in which people of a language look for words: "Å" is an A in English, and comes after Z in Swedish.
//
//     std::ranges::stable_sort(countries, Collation("sv"), &CountryObject::CountryName);
class Collation {
public:
    explicit Collation(char const* language = ""); // Empty fits all languages about as well.

    int Compare(std::string_view left, std::string_view right) const;
    bool operator()(std::string_view left, std::string_view right) const { return Compare(left, right) < 0; }

private:
    void const* _collator; // Kept for as long as the program runs.
};

}
