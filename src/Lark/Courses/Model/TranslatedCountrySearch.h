#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

namespace Lark::Courses {

struct Course;

// Finds courses by their country as the rows name it: "Schweden" for a reader of German. It serves one search.
class TranslatedCountrySearch {
public:
    explicit TranslatedCountrySearch(std::string_view query) : _query(query) {}

    static bool IsNeeded(); // In English the rows show the server's names.
    bool Matches(Course const& course);

private:
    std::string _query;
    std::unordered_map<std::string, bool> _answers; // By country code.
};

}
