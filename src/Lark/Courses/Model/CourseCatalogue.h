#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "Core/Error.h"
#include "Lark/Courses/Model/Course.h"

namespace Lark::Courses {

// All courses on the device, and the cursor for fetching more. Courses are replaced, never changed in place.
class CourseCatalogue {
public:
    std::string Cursor; // Where to continue in the server's list. Empty at the start.

    std::vector<CoursePtr> const& GetCourses() const { return _courses; }
    CoursePtr Find(int64_t courseId) const;
    CoursePtr FindByClub(std::string const& clubId) const; // The club's oldest course.
    void Set(CoursePtr course); // Replaces the course with the same id.
    void Remove(int64_t courseId);
    void Arrange(std::vector<CoursePtr> sorted); // All of GetCourses, in the order that they get.

    // What CourseExtensions::FilterByAll finds among all courses, fast enough for every keystroke.
    std::vector<CoursePtr> Search(std::string_view query) const;

    // By the names of their clubs, then by their own. On any thread, as it takes long.
    static std::vector<CoursePtr> SortByName(std::vector<CoursePtr> const& courses);

    // A gzip file with a line for each course, without its scorecard, and one for the cursor. On any thread.
    static std::string Save(std::vector<CoursePtr> const& courses, std::string_view cursor);
    // Adds what the file holds. After an error the courses before the damage are there, and no cursor.
    ErrorPtr Load(std::string_view file);

private:
    // The names of one course, as a part of the text of all names. It begins where the part before it ends.
    struct Names {
        std::size_t End;
        std::size_t Place;
    };

    ErrorPtr LoadLine(std::string_view line);
    void Index(std::size_t place);
    void Unindex(std::size_t place);
    std::vector<std::size_t> FindPlaces(std::string const& normalizedQuery) const; // Ascending.

    std::vector<CoursePtr> _courses;
    std::vector<std::size_t> _namesOf; // The index into _names for each place.
    std::unordered_map<int64_t, std::size_t> _places; // By id.
    std::unordered_map<std::string, std::vector<int64_t>> _clubs; // The ids of each club's courses, ascending.
    // All names in one string, so that a search is a single pass. Names of removed courses are blanked out.
    std::string _text;
    std::vector<Names> _names;
};

}
