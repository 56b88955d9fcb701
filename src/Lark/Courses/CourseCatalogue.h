#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "Core/Error.h"
#include "Lark/Courses/Course.h"

namespace Lark::Courses {

// All courses that the device knows, and how far they were fetched.
class CourseCatalogue {
public:
    std::string Cursor; // Where the server's list goes on. Empty at its start.

    std::vector<CoursePtr> const& GetCourses() const { return _courses; }
    CoursePtr Find(int64_t courseId) const;
    void Set(CoursePtr course); // Takes the place of the course with its id.
    void Remove(int64_t courseId);

    // What CourseExtensions::FilterByAll finds among all courses, fast enough for every keystroke.
    std::vector<CoursePtr> Search(std::string_view query) const;

    // A gzip file with a line for each course, without its scorecard, and one for the cursor. On any thread.
    static std::string Save(std::vector<CoursePtr> const& courses, std::string_view cursor);
    // Adds what the file holds. After an error the courses before the damage are there, and no cursor.
    ErrorPtr Load(std::string_view file);

private:
    ErrorPtr LoadLine(std::string_view line);
    void IndexNames() const;

    std::vector<CoursePtr> _courses;
    std::unordered_map<int64_t, std::size_t> _places; // By id.
    // The names of all courses in one text, and where those of each course end. Empty until a search needs them.
    mutable std::string _names;
    mutable std::vector<std::size_t> _nameEnds;
};

}
