#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Lark {

// The names of an enumeration's values, for JSON, templates and texts. The header that defines the enumeration declares
//
//     EnumNames const& NamesOf(Gender);
//
// next to it, in the same namespace, and its .cpp file defines
//
//     EnumNames const& NamesOf(Gender)
//     {
//         static EnumNames const names { { "unknown", Gender::unknown }, { "male", Gender::male } };
//         return names;
//     }
class EnumNames {
public:
    struct Entry {
        std::string_view Name;
        int64_t Value;

        template<typename Enum>
        constexpr Entry(char const* name, Enum value) : Name(name), Value(int64_t(value))
        {
        }
    };

    EnumNames(std::initializer_list<Entry> entries) : _entries(entries) {}

    // Nullopt when the value has no name. A name may be empty: "nothing entered" is one.
    std::optional<std::string_view> NameOf(int64_t value) const;

    // The value of a name, or of a number written as text. The exact name comes before one that differs in its letter
    // case.
    std::optional<int64_t> Find(std::string_view name, bool ignoreCase = false) const;

    std::vector<Entry> const& Entries() const { return _entries; }

private:
    std::vector<Entry> _entries;
};

// The name of a value, or its number when it has none.
std::string EnumText(EnumNames const& names, int64_t value);

template<typename Enum>
    requires requires(Enum value) { NamesOf(value); }
std::string EnumText(Enum value)
{
    return EnumText(NamesOf(value), int64_t(value));
}

}
