#pragma once

#include <cstdint>
#include <string>

namespace Lark::Testing {

std::string TestWorldFolder(); // The packaged files that the world is made from.

// Puts a server's database with a fresh world into the folder, unless it has one, and returns its path.
std::string CopyTestWorld(std::string const& folder);

// While it exists, the world is made at this time and a new phone starts at it, and the server goes by the phone's
// clock. So a test runs the same on every day. The time must be in the past, as files have the real one.
class FixedDate {
public:
    explicit FixedDate(int64_t unixTime);
    ~FixedDate();
    FixedDate(FixedDate const&) = delete;

    static int64_t Get(); // 0 for none.
};

}
