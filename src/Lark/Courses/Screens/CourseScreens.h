#pragma once

#include <cstdint>
#include <string_view>

#include "Core/Error.h"
#include "Core/Task.h"

namespace Lark::Courses {

enum class CourseTag;

}

// Small things that the screens of courses and reviews all do.
namespace Lark::Courses::CourseScreens {

// Shows the error, reports it to analytics and logs it. False, and nothing else, for none.
bool ShowError(ErrorPtr const& error, std::string_view source);
void PlayHaptic();

// The mark changes at once. If the server refuses, it changes back and the golfer is told.
Task<> ToggleTag(int64_t courseId, CourseTag tag);
Task<> ToggleFavorite(int64_t courseId);

void OpenCourse(int64_t courseId);
void OpenReviews(int64_t courseId);

}
