#pragma once

#include <functional>
#include <vector>

#include "Lark/Courses/Model/Course.h"

namespace Lark::Courses {

// The catalogue in the order of a list. It is sorted once, so that a keystroke only picks from it.
class CourseOrder {
public:
    using Key = std::pair<int, float>; // Ascending. Courses that tie keep the catalogue's order.

    // Leaves out invalid courses and, unless the name is blank, those of other countries.
    void Sort(std::vector<CoursePtr> const& catalogue, std::string_view country,
        std::function<Key(Course const&)> const& getKey);

    // Lists only these, which come in the catalogue's order, as a search finds them. False if one of them has come
    // or changed since Sort: sort again.
    bool Keep(std::vector<CoursePtr> const& found);
    int Count() const { return int(_listed.size()); }
    CoursePtr const& At(int index) const { return _sorted[_listed[size_t(index)]]; }

private:
    std::vector<CoursePtr> _catalogue;
    std::vector<int> _ranks; // For each of those, its index in _sorted; -1 if it is left out.
    std::vector<CoursePtr> _sorted;
    std::vector<size_t> _listed; // Indices in _sorted.
};

}
