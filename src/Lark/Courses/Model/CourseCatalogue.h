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

// All courses that the device knows, and how far they were fetched. Courses are replaced, never changed in place.
class CourseCatalogue {
public:
    std::string Cursor; // Where the server's list goes on. Empty at its start.

    std::vector<CoursePtr> const& GetCourses() const { return _courses; }
    CoursePtr Find(int64_t courseId) const;
    CoursePtr FindByClub(std::string const& clubId) const; // The club's first course.
    void Set(CoursePtr course); // Takes the place of the course with its id.
    void Remove(int64_t courseId);

    // What CourseExtensions::FilterByAll finds among all courses, fast enough for every keystroke.
    std::vector<CoursePtr> Search(std::string_view query) const;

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

    std::vector<CoursePtr> _courses;
    std::vector<std::size_t> _namesOf; // The index into _names for each place.
    std::unordered_map<int64_t, std::size_t> _places; // By id.
    std::unordered_map<std::string, std::vector<int64_t>> _clubs; // The ids of each club's courses.
    std::string _text; // A search goes through it in one pass. The names of courses that are gone are blanked out.
    std::vector<Names> _names;
};

}
