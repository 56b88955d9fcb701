/*
 * Checks the collection helpers and the circular buffer on short literals whose results can be
 * worked out by hand. Where order matters, whole vectors are compared, so a lost, added or moved
 * item fails the test. The helpers that take a key are given a member pointer of a small record,
 * and those that search are given a predicate.
 */
#include <doctest/doctest.h>

#include <string>

#include "Core/CircularBuffer.h"
#include "Core/CollectionExtensions.h"

using namespace Lark;
using namespace Lark::CollectionExtensions;

namespace {

// Orders repeat in the tests while names don't. Equality compares both fields, so Anna and Cia
// stay distinguishable although they share Order 1.
struct Player {
    std::string Name;
    int Order = 0;

    friend bool operator==(Player const&, Player const&) = default;
};

}

TEST_CASE("Split cuts into chunks, and nothing into one empty chunk")
{
    using Chunks = std::vector<std::vector<int>>;
    // Seven items in threes leave one over: the last chunk is short, not padded.
    CHECK(Split(std::vector{1, 2, 3, 4, 5, 6, 7}, 3) == Chunks{{1, 2, 3}, {4, 5, 6}, {7}});
    CHECK(Split(std::vector{1, 2, 3, 4}, 2) == Chunks{{1, 2}, {3, 4}});
    CHECK(Split(std::vector<int>(), 3) == Chunks{{}});
}

TEST_CASE("DistinctBy keeps the first item of each key, in order")
{
    std::vector<Player> const players = {{"Anna", 1}, {"Bo", 2}, {"Cia", 1}, {"Dan", 3}};

    // Cia is dropped because Anna came first with Order 1.
    CHECK(DistinctBy(players, &Player::Order) == std::vector{players[0], players[1], players[3]});
    CHECK(HasDuplicates(players, &Player::Order));
    CHECK_FALSE(HasDuplicates(players, &Player::Name));
}

TEST_CASE("OrderByFlag keeps the order of equal keys in both directions")
{
    std::vector<Player> const players = {{"Anna", 1}, {"Bo", 2}, {"Cia", 1}};

    // The flag means descending. Anna stays before Cia either way, so merely reversing the
    // ascending result would be wrong: it would give Bo, Cia, Anna.
    CHECK(OrderByFlag(players, &Player::Order, false) == std::vector{players[0], players[2], players[1]});
    CHECK(OrderByFlag(players, &Player::Order, true) == std::vector{players[1], players[0], players[2]});
}

TEST_CASE("Shuffle keeps every item and changes the order")
{
    std::vector<int> numbers(100);
    for (int i = 0; i < 100; ++i)
        numbers[std::size_t(i)] = i;

    auto shuffled = Shuffle(numbers);

    // A hundred distinct numbers have 100! orders, so a fair shuffle practically never returns the
    // one it was given.
    CHECK(shuffled != numbers);
    // The input was ascending, so sorting must restore it exactly if nothing was lost or doubled.
    std::ranges::sort(shuffled);
    CHECK(shuffled == numbers);
}

TEST_CASE("MatchOrFirst falls back to the first item, then to the default")
{
    std::vector const numbers = {3, 5, 8};
    auto const isEven = [](int number) { return number % 2 == 0; };

    CHECK(MatchOrFirst(numbers, isEven) == 8);
    CHECK(MatchOrFirst(std::vector{3, 5}, isEven) == 3);
    CHECK(MatchOrFirst(std::vector<int>(), isEven) == 0);
}

TEST_CASE("ZeroComparer sorts zeros first")
{
    std::vector numbers = {3, 0, -2, 1, 0};
    std::ranges::sort(numbers, ZeroComparer());
    // Zeros go even before negative numbers; the others keep their usual order.
    CHECK(numbers == std::vector{0, 0, -2, 1, 3});
}

TEST_CASE("A circular buffer keeps the latest values, newest first")
{
    CircularBuffer<int> buffer(4);
    for (int const value : {7, 8, 9})
        buffer.Add(value);
    CHECK(buffer.Count() == 3);
    // The vector has the full capacity of 4, and the place not yet filled shows as 0.
    CHECK(ToVector(buffer) == std::vector{9, 8, 7, 0});

    buffer.Add(10);
    buffer.Add(11);
    CHECK(buffer.Count() == 4);
    // With four places taken, 11 pushes out 7, the oldest.
    CHECK(ToVector(buffer) == std::vector{11, 10, 9, 8});

    buffer.Clear();
    CHECK(buffer.Count() == 0);
    // Clear resets the values too, not just the count.
    CHECK(ToVector(buffer) == std::vector{0, 0, 0, 0});
}
