/*
 * Sorts the catalogue once by a caller's key and then narrows that order to search results without
 * sorting again. Sort gives a rank to each course that stays, and Keep turns found courses into
 * ranks, which it lists in ascending order.
 */
#include "Lark/Courses/Model/CourseOrder.h"

#include <algorithm>

#include "Core/Text.h"

namespace Lark::Courses {

void CourseOrder::Sort(
    std::vector<CoursePtr> const& catalogue, std::string_view country, std::function<Key(Course const&)> const& getKey)
{
    _catalogue = catalogue;
    auto const wanted = Text::IsBlank(country) ? std::string() : Text::ToLower(country);
    std::vector<std::pair<Key, size_t>> keyed;
    for (size_t place = 0; place < catalogue.size(); ++place) {
        auto const& course = *catalogue[place];
        if (course.IsValid() && (wanted.empty() || Text::ToLower(course.Country) == wanted))
            keyed.emplace_back(getKey(course), place);
    }
    // Where keys are equal the place decides, which keeps the catalogue's order.
    std::ranges::sort(keyed);
    _ranks.assign(catalogue.size(), -1);
    _sorted.clear();
    _listed.clear();
    for (auto const& [key, place] : keyed) {
        _ranks[place] = int(_sorted.size());
        _listed.push_back(_sorted.size());
        _sorted.push_back(catalogue[place]);
    }
}

bool CourseOrder::Keep(std::vector<CoursePtr> const& found)
{
    std::string isListed(_sorted.size(), 0); // By rank. A string skips to the next mark quickly.
    auto place = _catalogue.begin();
    for (auto const& course : found) {
        // The search goes on from the last hit, so all of found takes one pass. Pointers are
        // compared, so a replaced course isn't found, and _listed then stays as it was.
        place = std::find(place, _catalogue.end(), course);
        if (place == _catalogue.end())
            return false;
        if (int const rank = _ranks[size_t(place - _catalogue.begin())]; rank >= 0)
            isListed[size_t(rank)] = 1;
    }
    _listed.clear();
    // With ranks 2, -1 and 0, finding the first two courses lists only rank 2.
    for (auto rank = isListed.find(1); rank != std::string::npos; rank = isListed.find(1, rank + 1))
        _listed.push_back(rank);
    return true;
}

}
