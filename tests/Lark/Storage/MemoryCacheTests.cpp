/*
 * Drives the shared key-value store through its static calls, from storing a value, over peeking
 * at it, to taking it out.
 */
#include <doctest/doctest.h>

#include "Lark/Storage/MemoryCache.h"

using namespace Lark::Storage;

TEST_CASE("A value is handed over once, as the type that the reader wants")
{
    MemoryCache::Clear();
    MemoryCache::Set("number", 5);
    CHECK(MemoryCache::Get<int>("number") == 5);
    // Stored as int, read as int64_t: Get left the entry in place, this call removes it, and the
    // next finds nothing and returns 0.
    CHECK(MemoryCache::Consume<int64_t>("number") == 5);
    CHECK(MemoryCache::Consume<int64_t>("number") == 0);

    MemoryCache::Set("text", "abc");
    CHECK(MemoryCache::Consume<int>("text") == 0);
    CHECK(MemoryCache::Has("text")); // No number, so it stays.
    CHECK(MemoryCache::Consume<std::string>("text") == "abc");

    auto const players = std::make_shared<std::vector<int>>(3);
    MemoryCache::Set("players", players);
    CHECK(MemoryCache::Consume<int>("players") == 0);
    CHECK(MemoryCache::Consume<std::shared_ptr<std::vector<int>>>("players") == players);

    MemoryCache::Set(" ", 1);
    CHECK(!MemoryCache::Has(" "));
}
