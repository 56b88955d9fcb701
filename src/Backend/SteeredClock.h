#pragma once

#include <cstdint>
#include <functional>

namespace Lark::Backend {

// For tests: where UnixNow and SQL's unixepoch() get the time from. An empty function brings the real time back.
void SteerClock(std::function<int64_t()> now);

}
