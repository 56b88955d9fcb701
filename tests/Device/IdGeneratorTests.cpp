/*
 * Checks that ids are negative, drop by one and fit into 32 bits.
 */
#include <doctest/doctest.h>

#include "Device/IdGenerator.h"

using namespace Lark::Device;

TEST_CASE("Local ids count down, and the scoring engine can take them")
{
    int64_t const first = IdGenerator::Next();
    CHECK(first < 0);
    CHECK(IdGenerator::Next() == first - 1);
    CHECK(int32_t(first) == first);
}
