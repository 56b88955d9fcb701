/*
 * Counts how many stored texts contain a query that the caller has normalized.
 */
#include <doctest/doctest.h>

#include "Core/SearchUtils.h"

using namespace Lark;

TEST_CASE("A matcher counts the texts that contain the query")
{
    SearchUtils::Matcher const matcher({" Old Course ", "Old Lakeside Golf Club", ""});

    CHECK(matcher.Match(SearchUtils::Normalize(" OLD ")) == 2);
    CHECK(matcher.Match("lake") == 1);
    // Match doesn't normalize the query itself, so a capital finds nothing.
    CHECK(matcher.Match("Old") == 0);
    CHECK(matcher.Match("") == 1);
}
