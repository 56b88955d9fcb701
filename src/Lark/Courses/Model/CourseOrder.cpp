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
    std::ranges::sort(keyed);
    _sorted.clear();
    for (auto const& entry : keyed)
        _sorted.push_back(entry.second);
    _listed = _sorted;
}

void CourseOrder::Keep(std::vector<CoursePtr> const& found)
{
    std::vector<char> isFound(_catalogue.size());
    auto next = found.begin();
    for (size_t place = 0; place < _catalogue.size() && next != found.end(); ++place) {
        if (_catalogue[place] == *next) {
            isFound[place] = true;
            ++next;
        }
    }
    _listed.clear();
    for (auto const place : _sorted) {
        if (isFound[place])
            _listed.push_back(place);
    }
}

}
