/*
 * Pins down the rules for joining JSON that two clients changed independently. MergeChanges gets
 * the common base and both later states; KeepUnknown changes its second argument in place, adding
 * what the sender left out.
 */
#include <doctest/doctest.h>

#include "Backend/Games/ThreeWayMerge.h"

using namespace Lark::Backend;

TEST_CASE("Changes of two clients are joined")
{
    struct {
        char const* Rule;
        char const* Base;
        // Where both sides changed the same value, this side wins: from base 1, Theirs 2 and
        // Current 3 become 2. An object whose Id changed is taken whole, so format 13 with 100
        // never mixes with the 90 that belonged to another format.
        char const* Theirs;
        char const* Current;
        char const* Merged;
    } const cases[] = {
        {"each changed another member", R"({"a":1,"b":1})", R"({"a":2,"b":1})", R"({"a":1,"b":2})", R"({"a":2,"b":2})"},
        {"both changed one member", R"({"a":1})", R"({"a":2})", R"({"a":3})", R"({"a":2})"},
        {"each closed another group", R"([{"Id":1,"s":0},{"Id":2,"s":0}])", R"([{"Id":1,"s":1},{"Id":2,"s":0}])",
            R"([{"Id":1,"s":0},{"Id":2,"s":1}])", R"([{"Id":1,"s":1},{"Id":2,"s":1}])"},
        {"each added a player", R"([{"UserId":1}])", R"([{"UserId":1},{"UserId":2}])", R"([{"UserId":1},{"UserId":3}])",
            R"([{"UserId":1},{"UserId":2},{"UserId":3}])"},
        {"one removed what the other left alone", R"([{"Id":1},{"Id":2}])", R"([{"Id":1},{"Id":2},{"Id":3}])",
            R"([{"Id":2}])", R"([{"Id":2},{"Id":3}])"},
        {"one adjusted the format that the other replaced", R"({"f":{"Id":2,"%":100,"n":1}})",
            R"({"f":{"Id":2,"%":90,"n":1}})", R"({"f":{"Id":13,"%":100,"n":3}})", R"({"f":{"Id":13,"%":100,"n":3}})"},
        {"each chose another format", R"({"f":{"Id":2,"%":100}})", R"({"f":{"Id":13,"%":100}})",
            R"({"f":{"Id":24,"%":90}})", R"({"f":{"Id":13,"%":100}})"},
        {"a list of plain values is one value", R"({"a":[1]})", R"({"a":[1,2]})", R"({"a":[3]})", R"({"a":[1,2]})"},
    };
    for (auto const& [rule, base, theirs, current, merged] : cases) {
        CAPTURE(rule);
        CHECK(MergeChanges(Parse(base), Parse(theirs), Parse(current)) == Parse(merged));
    }
}

TEST_CASE("A client of an older version doesn't take away what it doesn't know")
{
    // Round 1 comes second here but first in the stored state, so it must be matched by Id, not by
    // position. It gains Wind, while its null Tee stays null because the member was sent. Round 2
    // stays removed, and Rule isn't carried over because the format's Id went from 2 to 13.
    Json theirs = Parse(R"({"Name":"Cup","Format":{"Id":13},"Rounds":[{"Id":3},{"Id":1,"Holes":9,"Tee":null}]})");
    KeepUnknown(Parse(R"({"Name":"Game","Colour":"red","Format":{"Id":2,"Rule":5},
        "Rounds":[{"Id":1,"Holes":18,"Tee":4,"Wind":{"Knots":8}},{"Id":2}]})"),
        theirs);
    CHECK(theirs == Parse(R"({"Name":"Cup","Colour":"red","Format":{"Id":13},
        "Rounds":[{"Id":3},{"Id":1,"Holes":9,"Tee":null,"Wind":{"Knots":8}}]})"));
}
