#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <ranges>
#include <vector>

// Searches in lists of records or of pointers to records. A record needs no base class, only an Id, UserId or IsDeleted
// member or accessor. Null pointers are skipped.
//
// Records made on this device have negative ids until the server has stored them.

namespace Lark {

namespace Detail {

template<typename Item>
auto const* RecordOf(Item const& item)
{
    if constexpr (requires { *item; })
        return item ? std::addressof(*item) : nullptr;
    else
        return std::addressof(item);
}

template<typename Items, typename Predicate>
auto FindRecord(Items const& items, Predicate predicate)
{
    return std::ranges::find_if(items, [&](auto const& item) {
        auto const* const record = RecordOf(item);
        return record && predicate(*record);
    });
}

// A copy of the item, or a default value (null for a pointer) if it isn't found.
template<typename Items, typename Predicate>
std::ranges::range_value_t<Items> GetRecord(Items const& items, Predicate predicate)
{
    auto const found = FindRecord(items, predicate);
    return found == std::ranges::end(items) ? std::ranges::range_value_t<Items>() : *found;
}

template<typename Items, typename Predicate>
bool HasRecord(Items const& items, Predicate predicate)
{
    return FindRecord(items, predicate) != std::ranges::end(items);
}

}

namespace IdExtensions {

template<typename T>
int64_t IdOf(T const& record)
{
    if constexpr (requires { record.Id(); })
        return record.Id();
    else
        return record.Id;
}

template<std::ranges::range Items>
auto FindById(Items const& items, int64_t id)
{
    return Detail::GetRecord(items, [id](auto const& record) { return IdOf(record) == id; });
}

// -1 when there is none.
template<std::ranges::range Items>
int FindIndexById(Items const& items, int64_t id)
{
    auto const found = Detail::FindRecord(items, [id](auto const& record) { return IdOf(record) == id; });
    return found == std::ranges::end(items) ? -1 : int(std::ranges::distance(std::ranges::begin(items), found));
}

template<std::ranges::range Items>
bool HasId(Items const& items, int64_t id)
{
    return Detail::HasRecord(items, [id](auto const& record) { return IdOf(record) == id; });
}

template<std::ranges::range Items>
bool HasNegativeIds(Items const& items)
{
    return Detail::HasRecord(items, [](auto const& record) { return IdOf(record) < 0; });
}

}

namespace UIdExtensions {

template<typename T>
int64_t UserIdOf(T const& record)
{
    if constexpr (requires { record.UserId(); })
        return record.UserId();
    else
        return record.UserId;
}

template<std::ranges::range Items>
auto FindById(Items const& items, int64_t userId)
{
    return Detail::GetRecord(items, [userId](auto const& record) { return UserIdOf(record) == userId; });
}

template<std::ranges::range Items>
bool HasUser(Items const& items, int64_t userId)
{
    return Detail::HasRecord(items, [userId](auto const& record) { return UserIdOf(record) == userId; });
}

template<std::ranges::range Items>
bool HasNegativeIds(Items const& items)
{
    return Detail::HasRecord(items, [](auto const& record) { return UserIdOf(record) < 0; });
}

}

// A deleted record stays in its list until the deletion has been sent to the server.
namespace IDeletableExtensions {

template<typename T>
bool IsDeleted(T const& record)
{
    if constexpr (requires { record.IsDeleted(); })
        return record.IsDeleted();
    else
        return record.IsDeleted;
}

template<std::ranges::range Items>
auto Deleted(Items const& items, bool isDeleted = true)
{
    std::vector<std::ranges::range_value_t<Items>> chosen;
    for (auto const& item : items) {
        auto const* const record = Detail::RecordOf(item);
        if (record && IsDeleted(*record) == isDeleted)
            chosen.push_back(item);
    }
    return chosen;
}

template<std::ranges::range Items>
auto NonDeleted(Items const& items)
{
    return Deleted(items, false);
}

}

}
