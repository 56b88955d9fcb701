#include "Core/Folding.h"

#include <doctest/doctest.h>

using namespace Lark;

TEST_CASE("A name is found however its letters are typed")
{
    for (auto const* const search : {"", "ake sorby", " Åke SØR", "A\u030Ake"}) {
        CAPTURE(search);
        CHECK(Text::IsFoundBy("Åke Sørby", search));
    }
    CHECK(Text::IsFoundBy("Æsa Weiß", "aesa weiss"));
    CHECK_FALSE(Text::IsFoundBy("Åke Sørby", "sarby"));
}
