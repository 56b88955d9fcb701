#pragma once

#include <cstdint>
#include <string_view>

namespace Lark::Courses::PostActionsOverlayView {

// The menu that sets or removes a course's marks: favourite, played, on the bucket list.
void Open(int64_t courseId, std::string_view title);

}
