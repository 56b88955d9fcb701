#pragma once

#include <any>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "Core/ValueType.h"

// A global in-memory map for passing objects from one screen to the next, when they can't be route parameters. Nothing
// is saved.
namespace Lark::Storage::MemoryCache {

namespace Detail {

// Numbers, texts, flags and enumerations can be converted to each other.
template<typename T>
concept IsPlain = std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_same_v<T, std::string>;

struct Entry {
    std::any Value;
    ValueType const* Type = nullptr; // Of plain values.
    void const* (*Address)(std::any const& value) = nullptr;
};

void Set(std::string_view key, Entry entry);
Entry const* Find(std::string_view key);
void Remove(std::string_view key);
bool Convert(Entry const& entry, ValueType const& type, void* value);

// False when there is no value under the key that is a T or can become one.
template<typename T>
bool Read(std::string_view key, T& value)
{
    auto const entry = Find(key);
    if (!entry)
        return false;
    if (auto const same = std::any_cast<T>(&entry->Value)) {
        value = *same;
        return true;
    }
    if constexpr (IsPlain<T>)
        return Convert(*entry, *TypeOf<T>, &value);
    else
        return false;
}

}

// A blank key stores nothing.
template<typename T>
void Set(std::string_view key, T value)
{
    Detail::Entry entry{.Value = std::any(std::move(value))};
    if constexpr (Detail::IsPlain<T>) {
        entry.Type = TypeOf<T>;
        entry.Address = [](std::any const& stored) -> void const* { return std::any_cast<T>(&stored); };
    }
    Detail::Set(key, std::move(entry));
}
inline void Set(std::string_view key, char const* text) { Set(key, std::string(text)); }

// The default of T when there is no such value.
template<typename T>
T Get(std::string_view key)
{
    T value{};
    Detail::Read(key, value);
    return value;
}

// Reads a value and removes it. What can't be read as a T stays.
template<typename T>
T Consume(std::string_view key)
{
    T value{};
    if (Detail::Read(key, value))
        Detail::Remove(key);
    return value;
}

bool Has(std::string_view key);
void Clear();
void ResetAll(); // Called at start-up, before the first screen.

}
