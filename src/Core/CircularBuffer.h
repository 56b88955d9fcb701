#pragma once

#include <algorithm>
#include <cstddef>
#include <utility>
#include <vector>

namespace Lark {

// Keeps the latest values: adding to a full buffer overwrites the oldest.
// Walking through it gives every slot, newest first; slots without a value yet give the default value.
template<typename T>
class CircularBuffer {
public:
    explicit CircularBuffer(int capacity) : _slots(std::size_t(capacity)) {}

    void Add(T value)
    {
        _newest = (_newest + 1) % _slots.size();
        _slots[_newest] = std::move(value);
        _count = std::min(_count + 1, int(_slots.size()));
    }

    void Clear()
    {
        std::ranges::fill(_slots, T());
        _count = 0;
    }

    int Count() const { return _count; }

    struct Iterator {
        using value_type = T;
        using difference_type = std::ptrdiff_t;

        CircularBuffer const* Buffer = nullptr;
        std::size_t Step = 0;

        T const& operator*() const
        {
            auto const size = Buffer->_slots.size();
            return Buffer->_slots[(Buffer->_newest + size - Step) % size];
        }
        Iterator& operator++()
        {
            ++Step;
            return *this;
        }
        Iterator operator++(int) { return {Buffer, Step++}; }
        friend bool operator==(Iterator const&, Iterator const&) = default;
    };

    Iterator begin() const { return {this, 0}; }
    Iterator end() const { return {this, _slots.size()}; }

private:
    std::vector<T> _slots;
    std::size_t _newest = 0;
    int _count = 0;
};

}
