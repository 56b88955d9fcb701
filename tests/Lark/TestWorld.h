#pragma once

#include <cstdint>
#include <string>

namespace Lark::Testing {

std::string TestWorldFolder(); // The packaged files that the world is made from.

// Puts a server's database with a fresh world into the folder, unless it has one, and returns its path. From then on the
// server goes by the phone's clock.
std::string CopyTestWorld(std::string const& folder);

// The time at which a world is made and a new phone starts: noon of one and the same day, so that a test runs alike at
// every hour. While an object exists, it is another time. It must be in the past, as files have the real one.
class WorldDate {
public:
    explicit WorldDate(int64_t unixTime);
    ~WorldDate();
    WorldDate(WorldDate const&) = delete;

    static int64_t Get();
};

}
