/*
 * Checks how a query is cut off an address, split into pairs and built again with its encoding.
 */
#include <doctest/doctest.h>

#include "Core/QueryUtils.h"

using namespace Lark;

TEST_CASE("Addresses are compared without their query")
{
    CHECK(QueryUtils::RemoveQuery("a?b?c") == "a");
    CHECK(QueryUtils::CompareUrlWithoutQuery("http://a/b.jpg?sig=1", "http://a/b.jpg?sig=2"));
    // A fragment isn't part of the query, so it still counts in the comparison.
    CHECK_FALSE(QueryUtils::CompareUrlWithoutQuery("http://a/b.jpg#1", "http://a/b.jpg#2"));
}

TEST_CASE("ParseQuery takes the pairs and skips the rest")
{
    using Values = std::map<std::string, std::string>;
    // The last of two equal names wins, and an empty value is kept. A name without "=", like b in
    // the next check, is skipped.
    CHECK(QueryUtils::ParseQuery("?x=1&y=&x=3") == Values{{"x", "3"}, {"y", ""}});
    CHECK(QueryUtils::ParseQuery("lark://game/12?a=1&b&c=3") == Values{{"a", "1"}, {"c", "3"}});
    // The unencoded "=" signs at the end of the value are lost.
    CHECK(QueryUtils::ParseQuery("q=ab==") == Values{{"q", "ab"}});
    CHECK(QueryUtils::ParseQuery("") == Values());
}

TEST_CASE("CreateQuery encodes names and values")
{
    CHECK(QueryUtils::CreateQuery({{"a", "1 2"}, {"b", "x&y"}}) == "?a=1%202&b=x%26y");
    CHECK(QueryUtils::CreateQuery({}) == "");
    // Encoding goes by UTF-8 bytes, so ä becomes two escapes.
    CHECK(QueryUtils::UrlEncode("A-z_0.9~ä+") == "A-z_0.9~%C3%A4%2B");
}
