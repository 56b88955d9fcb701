/*
 * Fails the run when pointers aren't eight bytes wide.
 */
#include <doctest/doctest.h>

#include <cstdint>

TEST_CASE("The build is for a machine with 64-bit addresses") { CHECK(sizeof(void*) == sizeof(std::int64_t)); }
