#pragma once

#include <algorithm>
#include <functional>
#include <random>
#include <ranges>
#include <set>
#include <type_traits>
#include <utility>
#include <vector>

// What the standard algorithms lack. All take any range and return a new vector.
namespace Lark::CollectionExtensions {

std::mt19937& RandomNumbers(); // For games of chance, not for secrets.

template<std::ranges::input_range Items>
std::vector<std::ranges::range_value_t<Items>> ToVector(Items&& items)
{
    std::vector<std::ranges::range_value_t<Items>> copy;
    for (auto&& item : items)
        copy.push_back(item);
    return copy;
}

// In random order. To mix only what is equal in some order, shuffle first and sort stably after.
template<std::ranges::input_range Items>
auto Shuffle(Items&& items)
{
    auto shuffled = ToVector(items);
    std::ranges::shuffle(shuffled, RandomNumbers());
    return shuffled;
}

// Items of equal keys stay in their order, also when descending.
template<std::ranges::input_range Items, typename Key>
auto OrderByFlag(Items&& items, Key key, bool descending)
{
    auto ordered = ToVector(items);
    std::ranges::stable_sort(
        ordered, [descending](auto const& left, auto const& right) { return descending ? right < left : left < right; },
        key);
    return ordered;
}

// The first item of each key.
template<std::ranges::input_range Items, typename Key>
auto DistinctBy(Items&& items, Key key)
{
    std::vector<std::ranges::range_value_t<Items>> distinct;
    std::set<std::remove_cvref_t<std::invoke_result_t<Key&, std::ranges::range_reference_t<Items>>>> keys;
    for (auto&& item : items) {
        if (keys.insert(std::invoke(key, item)).second)
            distinct.push_back(item);
    }
    return distinct;
}

template<std::ranges::input_range Items, typename Key>
bool HasDuplicates(Items&& items, Key key)
{
    return std::ranges::distance(items) != std::ranges::ssize(DistinctBy(items, key));
}

// Consecutive chunks; the last may be shorter. Empty input gives one empty chunk.
template<std::ranges::input_range Items>
auto Split(Items&& items, std::size_t chunkSize)
{
    std::vector<std::vector<std::ranges::range_value_t<Items>>> chunks(1);
    for (auto&& item : items) {
        if (chunks.back().size() == chunkSize)
            chunks.emplace_back();
        chunks.back().push_back(item);
    }
    return chunks;
}

template<typename T, typename... Candidates>
bool In(T const& item, Candidates const&... candidates)
{
    return ((item == candidates) || ...);
}

// The first match, else the first item, else the default value.
template<std::ranges::forward_range Items, typename Predicate>
std::ranges::range_value_t<Items> MatchOrFirst(Items&& items, Predicate predicate)
{
    auto match = std::ranges::find_if(items, predicate);
    if (match == std::ranges::end(items))
        match = std::ranges::begin(items);
    return match == std::ranges::end(items) ? std::ranges::range_value_t<Items>() : *match;
}

// Sorts 0 before everything else: players without an order number come first.
struct ZeroComparer {
    bool operator()(int left, int right) const
    {
        return left == 0 || right == 0 ? left == 0 && right != 0 : left < right;
    }
};

}
