#pragma once

#include <cstdint>

#include "Core/DateTime.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Courses/Model/Course.h"

// What is proposed for a new round of a tournament or of a Red-vs-Blue event.
namespace Lark::Tournaments::NewRounds {

// The first valid one of: the former course, a course of the user's home club, the fallback, any course. It comes with
// its scorecard. The former course may be 0, and the fallback null.
Task<Result<Courses::CoursePtr>> FetchDefaultCourse(int64_t formerCourseId, Courses::CoursePtr fallback);

DateTime GetDefaultStartTime(Courses::Course const& course); // The next full hour, with the club's offset.

}
