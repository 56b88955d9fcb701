#include <cstdlib>

#include <doctest/doctest.h>

#include "Core/DiskFault.h"
#include "Core/TemporaryFolder.h"
#include "Device/IdGenerator.h"
#include "Device/Preferences.h"

using namespace Lark::Device;

TEST_CASE("Local ids count down, and begin elsewhere after one that couldn't be stored or was lost")
{
    Lark::Testing::TemporaryFolder const folder;
    auto const path = folder.Path + "/preferences.json";
    // Chance brings two ids of 30 bits this close once in a hundred million runs.
    auto const isNear = [](int64_t left, int64_t right) { return std::abs(left - right) <= 5; };

    StandIn<FilePreferences> const preferences(path);
    int64_t const first = IdGenerator::Next();
    CHECK(first < 0);
    CHECK(IdGenerator::Next() == first - 1);
    CHECK(FilePreferences(path).GetInt("GlobalIdGenerator") == first - 1);
    {
        Lark::DiskFault const full(1);
        CHECK(!isNear(IdGenerator::Next(), first));
    }
    StandIn<MemoryPreferences> const lost;
    CHECK(!isNear(IdGenerator::Next(), first));
}
