#pragma once

#include <string_view>

namespace Lark {

// Sort order by language: "Å" sorts as A in English, and after Z in Swedish.
//
//     std::ranges::stable_sort(countries, Collation("sv"), &CountryObject::CountryName);
class Collation {
public:
    explicit Collation(char const* language = ""); // An empty language gives a neutral order.

    int Compare(std::string_view left, std::string_view right) const;
    bool operator()(std::string_view left, std::string_view right) const { return Compare(left, right) < 0; }

private:
    void const* _collator; // Kept for as long as the program runs.
};

}
