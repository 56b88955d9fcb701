/*
 * Checks the search for names across accents, case, apostrophes and the order of words.
 */
#include "Core/Folding.h"

#include <doctest/doctest.h>

using namespace Lark;

TEST_CASE("A name is found however its letters are typed")
{
    // An empty search finds everyone, and a no-break space separates words too.
    for (auto const* const search : {"", "ake sorby", " Åke SØR", "A\u030Ake", "sorby\u00a0ake "}) {
        CAPTURE(search);
        CHECK(Text::IsFoundBy("Åke Sørby", search));
    }
    CHECK(Text::IsFoundBy("Æsa Weiß", "aesa weiss"));
    CHECK(Text::IsFoundBy("Aoife O'Brannick", "o’bran")); // As a phone's keyboard writes it.
    // Every word must match; one is not enough.
    CHECK_FALSE(Text::IsFoundBy("Åke Sørby", "ake sarby"));
}
