/*
 * Translates between values and names by searching the entries in list order, so the first match
 * wins where a name or value occurs twice.
 */
#include "Core/EnumNames.h"

#include <algorithm>
#include <charconv>

namespace Lark {

std::optional<std::string_view> EnumNames::NameOf(int64_t value) const
{
    auto const entry = std::ranges::find(_entries, value, &Entry::Value);
    return entry == _entries.end() ? std::nullopt : std::optional(entry->Name);
}

std::optional<int64_t> EnumNames::Find(std::string_view name, bool ignoreCase) const
{
    auto const lower = [](char character) {
        // Folds ASCII letters only; other bytes must match exactly.
        return character >= 'A' && character <= 'Z' ? char(character + ('a' - 'A')) : character;
    };
    for (auto const& entry : _entries) {
        if (entry.Name == name)
            return entry.Value;
    }
    // A second pass, so that an exact name further down the list beats an earlier one in another
    // case.
    for (auto const& entry : _entries) {
        if (ignoreCase
            && std::equal(name.begin(), name.end(), entry.Name.begin(), entry.Name.end(),
                [&](char a, char b) { return lower(a) == lower(b); }))
            return entry.Value;
    }
    int64_t value = 0;
    auto const [end, error] = std::from_chars(name.data(), name.data() + name.size(), value);
    // Rejects empty text, overflow and trailing characters such as "12a", but a number needs no
    // entry of its own.
    if (error != std::errc() || end != name.data() + name.size())
        return std::nullopt;
    return value;
}

std::string EnumText(EnumNames const& names, int64_t value)
{
    auto const name = names.NameOf(value);
    return name ? std::string(*name) : std::to_string(value);
}

}
