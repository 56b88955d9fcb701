#pragma once

#include <cassert>
#include <cstddef>
#include <initializer_list>
#include <iterator>
#include <type_traits>
#include <utility>
#include <vector>

#include "Core/IdExtensions.h"

namespace Lark {

template<typename T>
struct ValueTypeOf;

// A list whose deleted records stay in it until the server has been told. Whoever walks, counts or indexes it sees only
// the others; WithRemoved() is the whole list, for what must find or change the deleted ones too.
//
//     for (auto const& round : game.Rounds)                // Those that are still played.
//     std::erase_if(game.Rounds.WithRemoved(), isLocal);   // An edit of the list itself.
//
// The size and an index cost a walk. JSON has all records.
template<typename T>
class LiveList {
    template<typename Item>
    class Iterator {
    public:
        using iterator_category = std::bidirectional_iterator_tag;
        using value_type = std::remove_const_t<Item>;
        using difference_type = std::ptrdiff_t;
        using pointer = Item*;
        using reference = Item&;

        Iterator() = default;
        Iterator(Item* at, Item* end) : _at(at), _end(end) { SkipRemoved(); }

        Item& operator*() const
        {
            assert(_at != _end);
            return *_at;
        }
        Item* operator->() const { return &**this; }
        Iterator& operator++()
        {
            ++_at;
            SkipRemoved();
            return *this;
        }
        Iterator operator++(int) { return std::exchange(*this, std::next(*this)); }
        Iterator& operator--()
        {
            do
                --_at;
            while (IsRemoved(*_at));
            return *this;
        }
        Iterator operator--(int) { return std::exchange(*this, std::prev(*this)); }
        friend bool operator==(Iterator left, Iterator right) { return left._at == right._at; }

    private:
        void SkipRemoved()
        {
            while (_at != _end && IsRemoved(*_at))
                ++_at;
        }

        Item* _at = nullptr;
        Item* _end = nullptr;
    };

public:
    using value_type = T;

    LiveList() = default;
    LiveList(std::initializer_list<T> items) : _items(items) {}

    std::vector<T>& WithRemoved() { return _items; }
    std::vector<T> const& WithRemoved() const { return _items; }

    auto begin() { return Iterator<T>(_items.data(), _items.data() + _items.size()); }
    auto begin() const { return Iterator<T const>(_items.data(), _items.data() + _items.size()); }
    auto end() { return Iterator<T>(_items.data() + _items.size(), _items.data() + _items.size()); }
    auto end() const { return Iterator<T const>(_items.data() + _items.size(), _items.data() + _items.size()); }

    size_t size() const { return size_t(std::distance(begin(), end())); }
    bool empty() const { return begin() == end(); }
    T& front() { return *begin(); }
    T const& front() const { return *begin(); }
    T& back() { return *std::prev(end()); }
    T const& back() const { return *std::prev(end()); }
    T& operator[](size_t index) { return *std::next(begin(), std::ptrdiff_t(index)); }
    T const& operator[](size_t index) const { return *std::next(begin(), std::ptrdiff_t(index)); }

    void push_back(T item) { _items.push_back(std::move(item)); }

private:
    static bool IsRemoved(T const& item)
    {
        auto const* const record = Detail::RecordOf(item);
        return !record || IDeletableExtensions::IsDeleted(*record);
    }

    std::vector<T> _items;
};

// Read and written as the vector that it consists of.
template<typename T>
struct ValueTypeOf<LiveList<T>> : ValueTypeOf<std::vector<T>> {
    static_assert(std::is_standard_layout_v<LiveList<T>> && sizeof(LiveList<T>) == sizeof(std::vector<T>));
};

}
