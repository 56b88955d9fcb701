// Describes at run time the types that records are made of. Only files that define a member table need this.
#pragma once

#include <concepts>
#include <cstddef>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

#include "Core/Record.h"
#include "Core/Variant.h"

namespace Lark {

class DateTime;
class JsonValue;
class TimeSpan;

enum class ValueKind : uint8_t {
    Bool,
    Int32,
    Int64,
    Float,
    Double,
    Text,
    DateTime,
    TimeSpan,
    Enum, // EnumType
    TextForm, // TextFormType: a type of its own that is written as text, a colour for instance
    Json, // JsonValue
    Object, // ObjectType: has a member table
    Optional, // HolderType
    Pointer, // HolderType: std::shared_ptr or std::unique_ptr
    List, // ListType
    Map, // MapType
    Foreign, // A type described elsewhere in the program and opaque here. Never in JSON.
};

struct ValueType {
    ValueKind Kind;

    // Bool to TextForm: a single value.
    bool IsScalar() const { return Kind <= ValueKind::TextForm; }
};

struct EnumType : ValueType {
    uint8_t Size; // In bytes.
    bool IsSigned;
    EnumNames const& (*Names)(); // None when the enumeration has no names.
};

struct TextFormType : ValueType {
    std::string (*ToText)(void const* value);
    bool (*FromText)(std::string_view text, void* value);
};

struct ObjectType : ValueType {
    MemberTable const& (*Members)();
};

// Holds a value or none.
struct HolderType : ValueType {
    ValueType const* Item;
    void const* (*Get)(void const* holder); // Null when it is empty.
    void* (*Fill)(void* holder); // Makes a default value unless there is one.
    void (*Clear)(void* holder);
};

struct ListType : ValueType {
    ValueType const* Item;
    size_t (*Count)(void const* list);
    void const* (*At)(void const* list, size_t index);
    void* (*Append)(void* list);
    void (*Clear)(void* list);
};

// Keys are text, also those that are numbers or enumerations.
struct MapType : ValueType {
    ValueType const* Item;
    size_t (*Count)(void const* map);
    void (*ForEach)(
        void const* map, void* context, void (*visit)(void* context, std::string_view key, void const* value));
    void* (*Insert)(void* map, std::string_view key); // Null when the text is no key.
    void (*Clear)(void* map);
};

// ---- From C++ types to their descriptions ----

// If the compiler says that this is undefined for a type: give the type a member table, or a text form (see below).
template<typename T>
struct ValueTypeOf;

// The description of T. It is a constant, so a table costs nothing at start.
template<typename T>
inline constexpr ValueType const* TypeOf = &ValueTypeOf<std::remove_cv_t<T>>::Type;

template<ValueKind K>
struct PlainValueType {
    static constexpr ValueType Type{K};
};
// clang-format off
template<> struct ValueTypeOf<bool> : PlainValueType<ValueKind::Bool> {};
template<> struct ValueTypeOf<int> : PlainValueType<ValueKind::Int32> {};
template<> struct ValueTypeOf<long> : PlainValueType<ValueKind::Int64> {};
template<> struct ValueTypeOf<long long> : PlainValueType<ValueKind::Int64> {};
template<> struct ValueTypeOf<float> : PlainValueType<ValueKind::Float> {};
template<> struct ValueTypeOf<double> : PlainValueType<ValueKind::Double> {};
template<> struct ValueTypeOf<std::string> : PlainValueType<ValueKind::Text> {};
template<> struct ValueTypeOf<DateTime> : PlainValueType<ValueKind::DateTime> {};
template<> struct ValueTypeOf<TimeSpan> : PlainValueType<ValueKind::TimeSpan> {};
template<> struct ValueTypeOf<JsonValue> : PlainValueType<ValueKind::Json> {};
// clang-format on

template<typename T>
concept NamedEnum = std::is_enum_v<T> && requires(T value) { NamesOf(value); };

template<typename T>
    requires std::is_enum_v<T>
struct ValueTypeOf<T> {
    static constexpr EnumNames const& (*Names())()
    {
        if constexpr (NamedEnum<T>)
            return []() -> EnumNames const& { return NamesOf(T()); };
        else
            return nullptr;
    }
    static constexpr EnumType Type{{ValueKind::Enum}, sizeof(T), std::is_signed_v<std::underlying_type_t<T>>, Names()};
};

template<typename T>
concept HasMembers = requires {
    { T::Members() } -> std::same_as<MemberTable const&>;
};

template<HasMembers T>
struct ValueTypeOf<T> {
    static constexpr ObjectType Type{{ValueKind::Object}, &T::Members};
};

// A type with a text form of its own has two functions beside it, in its namespace:
//     std::string ToText(Color const& color);
//     bool FromText(std::string_view text, Color& color);   // False when the text is no colour.
template<typename T>
concept HasTextForm = !HasMembers<T> && std::is_class_v<T> && requires(T& value, std::string_view text) {
    { FromText(text, value) } -> std::same_as<bool>; // Asked first: fewer functions have this name.
    { ToText(std::as_const(value)) } -> std::same_as<std::string>;
};

template<HasTextForm T>
struct ValueTypeOf<T> {
    static std::string Write(void const* value) { return ToText(*static_cast<T const*>(value)); }
    static bool Read(std::string_view text, void* value) { return FromText(text, *static_cast<T*>(value)); }
    static constexpr TextFormType Type{{ValueKind::TextForm}, Write, Read};
};

template<typename T>
struct OptionalValueType {
    using Holder = std::optional<T>;

    static void const* Get(void const* holder)
    {
        auto const& value = *static_cast<Holder const*>(holder);
        return value ? &*value : nullptr;
    }
    static void* Fill(void* holder)
    {
        auto& value = *static_cast<Holder*>(holder);
        return value ? &*value : &value.emplace();
    }
    static void Clear(void* holder) { static_cast<Holder*>(holder)->reset(); }

    static constexpr HolderType Type{{ValueKind::Optional}, TypeOf<T>, Get, Fill, Clear};
};

template<typename Holder, typename T>
struct PointerValueType {
    static void const* Get(void const* holder) { return static_cast<Holder const*>(holder)->get(); }
    static void* Fill(void* holder)
    {
        auto& pointer = *static_cast<Holder*>(holder);
        if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>) {
            if (!pointer)
                pointer.reset(new T());
        }
        return pointer.get();
    }
    static void Clear(void* holder) { static_cast<Holder*>(holder)->reset(); }

    static constexpr HolderType Type{{ValueKind::Pointer}, TypeOf<T>, Get, Fill, Clear};
};
// clang-format off
template<typename T> struct ValueTypeOf<std::optional<T>> : OptionalValueType<T> {};
template<typename T> struct ValueTypeOf<std::shared_ptr<T>> : PointerValueType<std::shared_ptr<T>, T> {};
template<typename T> struct ValueTypeOf<std::unique_ptr<T>> : PointerValueType<std::unique_ptr<T>, T> {};
// clang-format on

template<typename T>
struct ListValueType {
    static_assert(!std::is_same_v<T, bool>, "std::vector<bool> has no elements to point to: use std::vector<int>");
    using List = std::vector<T>;

    static size_t Count(void const* list) { return static_cast<List const*>(list)->size(); }
    static void const* At(void const* list, size_t index) { return static_cast<List const*>(list)->data() + index; }
    static void* Append(void* list)
    {
        auto& items = *static_cast<List*>(list);
        items.resize(items.size() + 1);
        return items.data() + items.size() - 1;
    }
    static void Clear(void* list) { static_cast<List*>(list)->clear(); }

    static constexpr ListType Type{{ValueKind::List}, TypeOf<T>, Count, At, Append, Clear};
};
template<typename T>
struct ValueTypeOf<std::vector<T>> : ListValueType<T> {};

// A single value to be stored in a field, from JSON, a template or another field.
struct Scalar {
    enum class Kind : uint8_t { None, Bool, Integer, Real, Text };

    Scalar() = default;
    Scalar(bool value) : Type(Kind::Bool), Integer(value) {}
    Scalar(int64_t value) : Type(Kind::Integer), Integer(value) {}
    Scalar(double value) : Type(Kind::Real), Real(value) {}
    Scalar(float value) : Type(Kind::Real), IsFloat(true), Real(value) {}
    Scalar(std::string_view value) : Type(Kind::Text), Text(value) {}

    Kind Type = Kind::None;
    bool IsFloat = false; // As text it has fewer digits.
    int64_t Integer = 0; // Also 0 and 1 for a bool.
    double Real = 0;
    std::string_view Text;
};

Scalar ToScalar(Variant const& value);

enum class Conversion {
    General, // Reals are rounded to integers, halves to the even neighbour. Names of enumerations are exact.
    Json, // Reals with a fraction are no integers. Names of enumerations ignore the letter case.
};

// Stores a scalar in a value of a scalar type. When it can't be converted the answer is false and nothing has changed.
bool StoreScalar(ValueType const& type, void* value, Scalar const& scalar, Conversion conversion = Conversion::General);

// Reads a value of a scalar type. `buffer` holds the text of types that have to be written as one.
Scalar LoadScalar(ValueType const& type, void const* value, std::string& buffer);

int64_t LoadEnum(EnumType const& type, void const* value);

// The shortest text that reads back as the same number: "12.7", "5", "1E+16".
std::string NumberText(double value);
std::string NumberText(float value);

// Keys of maps as text.
std::string_view KeyText(std::string const& key, std::string& buffer);
std::string_view KeyText(int64_t key, std::string& buffer);
bool ReadKey(std::string_view text, std::string& key);
bool ReadKey(std::string_view text, int64_t& key);

template<typename Map, typename Key, typename T>
struct MapValueType {
    using StoredKey = std::conditional_t<std::is_same_v<Key, std::string>, std::string, int64_t>;

    static size_t Count(void const* map) { return static_cast<Map const*>(map)->size(); }
    static void ForEach(void const* map, void* context, void (*visit)(void*, std::string_view, void const*))
    {
        std::string buffer;
        for (auto const& [key, value] : *static_cast<Map const*>(map)) {
            if constexpr (std::is_enum_v<Key>)
                visit(context, KeyText(int64_t(key), buffer), &value);
            else
                visit(context, KeyText(key, buffer), &value);
        }
    }
    static void* Insert(void* map, std::string_view text)
    {
        StoredKey stored{};
        if (!ReadKey(text, stored))
            return nullptr;
        Key const key = Key(stored);
        if constexpr (std::is_integral_v<Key>) {
            if (key != stored)
                return nullptr;
        }
        auto& entries = *static_cast<Map*>(map);
        if constexpr (std::is_same_v<Map, std::vector<std::pair<Key, T>>>) {
            for (auto& entry : entries) {
                if (entry.first == key)
                    return &entry.second;
            }
            return &entries.emplace_back(key, T()).second;
        } else {
            return &entries[key];
        }
    }
    static void Clear(void* map) { static_cast<Map*>(map)->clear(); }

    static constexpr MapType Type{{ValueKind::Map}, TypeOf<T>, Count, ForEach, Insert, Clear};
};
// clang-format off
template<typename Key, typename T, typename Less> struct ValueTypeOf<std::map<Key, T, Less>> : MapValueType<std::map<Key, T, Less>, Key, T> {};
template<typename Key, typename T> struct ValueTypeOf<std::unordered_map<Key, T>> : MapValueType<std::unordered_map<Key, T>, Key, T> {};
// A list of pairs is a map that keeps the order in which its entries came.
template<typename Key, typename T> struct ValueTypeOf<std::vector<std::pair<Key, T>>> : MapValueType<std::vector<std::pair<Key, T>>, Key, T> {};

// The most frequent ones are compiled once, in ValueType.cpp.
template<> struct ValueTypeOf<std::optional<bool>> { static HolderType const Type; };
template<> struct ValueTypeOf<std::optional<int>> { static HolderType const Type; };
template<> struct ValueTypeOf<std::optional<int64_t>> { static HolderType const Type; };
template<> struct ValueTypeOf<std::optional<float>> { static HolderType const Type; };
template<> struct ValueTypeOf<std::optional<double>> { static HolderType const Type; };
template<> struct ValueTypeOf<std::optional<std::string>> { static HolderType const Type; };
template<> struct ValueTypeOf<std::optional<DateTime>> { static HolderType const Type; };
template<> struct ValueTypeOf<std::vector<int>> { static ListType const Type; };
template<> struct ValueTypeOf<std::vector<int64_t>> { static ListType const Type; };
template<> struct ValueTypeOf<std::vector<std::string>> { static ListType const Type; };
template<> struct ValueTypeOf<std::map<std::string, std::string>> { static MapType const Type; };
template<> struct ValueTypeOf<std::map<std::string, int>> { static MapType const Type; };
// clang-format on

}
