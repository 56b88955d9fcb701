/*
 * Checks how the typed text, the stored number and the shown text of a handicap turn into each
 * other. The stored number has the opposite sign to the typed one: 18 is stored as -18, +2 as 2.
 */
#include <doctest/doctest.h>

#include "Lark/Handicaps/Model/Handicap.h"

using namespace Lark::Handicaps;

TEST_CASE("A typed handicap is kept negated, within the allowed range")
{
    struct {
        std::string Typed;
        std::string Kept;
        std::string Shown;
    } const cases[]{
        {"18", "-18", "18.0"},
        {"18,5", "-18.5", "18.5"},
        {"+2", "2", "+2.0"},
        {"-2", "2", "+2.0"},
        {"54.5", "-54", "54.0"},
        {"+10.5", "10", "+10.0"},
        {"+0", "0", "0.0"},
        {"abc", "0", "0.0"},
        {"", "0", "0.0"},
    };
    for (auto const& test : cases) {
        CAPTURE(test.Typed);
        CHECK(Handicap::UserToServerString(test.Typed) == test.Kept);
        CHECK(Handicap::ValidateUserString(test.Typed) == test.Shown);
        CHECK(Handicap::ServerToUserString(test.Kept) == test.Shown);
    }
    // 18 keeps its sign and is cut to the upper limit of 10.
    CHECK(Handicap::FromServerString("18").Value == 10); // The server's text is never negated.
    // The plus follows the unrounded value, while an exact zero gets no sign.
    CHECK(Handicap::HcpToUserString(0.04f, "N1") == "+0.0");
    CHECK(Handicap::HcpToUserString(-60, "N1") == "54.0");
    // A playing handicap isn't cut to 54.
    CHECK(Handicap::PlayingHcpToString(-60) == "60");
    CHECK(Handicap::PlayingHcpToString(3) == "+3");
    CHECK(Handicap::PlayingHcpToString(0) == "0");
}

TEST_CASE("A handicap keeps its decimal value")
{
    // -12.7f widened to double isn't exactly -12.7, so the conversion has to round.
    CHECK(Handicap(-12.7f, false).ToDecimal() == -12.7);
    CHECK(Handicap(-36.4f, false).ToServerString() == "-36.4");
}

TEST_CASE("The classes of handicaps begin where analytics expects them")
{
    CHECK(HCPUtils::GroupByHcp(5) == "-5 - 4,4");
    CHECK(HCPUtils::GroupByHcp(-4.5f) == "4,5 - 11,4");
    CHECK(HCPUtils::GroupByHcp(-18.5f) == "18,5 - 26,5");
    // 26.5 still belongs to the lower class, though the next label begins with it too.
    CHECK(HCPUtils::GroupByHcp(-26.5f) == "18,5 - 26,5");
    CHECK(HCPUtils::GroupByHcp(-26.6f) == "26,5 - 36,9");
    CHECK(HCPUtils::GroupByHcp(-37) == "37 - 54");
}
