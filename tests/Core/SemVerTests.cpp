/*
 * Compares versions by their parts as numbers and sees that unreadable texts rank lowest.
 */
#include <doctest/doctest.h>

#include "Core/SemVer.h"

using namespace Lark;

TEST_CASE("Versions are compared number by number")
{
    // As text, "1.10" would come before "1.2".
    CHECK(SemVer("1.2") < SemVer("1.10"));
    CHECK(SemVer("1.2") == SemVer("1.2.0"));
    CHECK(SemVer("2") > SemVer("1.9.9"));
    CHECK(SemVer(" 3 . 4 ").ToString() == "3.4");
    CHECK(SemVer("1..2").ToString() == "1.0.2");
}

TEST_CASE("What isn't a version is below every version")
{
    for (auto const* const text : {"", " ", "2.0-beta", "version 2"}) {
        CAPTURE(text);
        CHECK(SemVer(text).IsZero());
        // An unreadable text isn't the same as version 0, but less than it.
        CHECK(SemVer(text) < SemVer("0"));
        CHECK(SemVer(text) == SemVer());
    }
}
