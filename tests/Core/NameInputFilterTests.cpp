/*
 * Types names one character at a time through the filter, and compares what has been let through
 * with the name expected.
 */
#include <doctest/doctest.h>

#include <string>

#include "Core/NameInputFilter.h"
#include "Core/Text.h"

using namespace Lark;

TEST_CASE("A name comes out right however it is typed")
{
    struct Row {
        char32_t const* Typed;
        std::string Name;
    };
    for (auto const& row : std::initializer_list<Row>{
             {U"ANNA", "Anna"},
             {U"anna bo", "Anna Bo"},
             {U"Anna  Ek", "Anna Ek"},
             {U"o'brien", "O'brien"},
             {U"O'Brien", "O'Brien"},
             {U"O'Br'ien", "O'Brien"},
             {U"Anna--Li", "Anna-Li"},
             {U"j4n😀", "Jn"},
             {U"åsa ärlig", "Åsa Ärlig"},
             {U"'Anna", "Anna"},
         }) {
        std::string name;
        // The name so far goes into the next call, so the filter can tell a first letter from a
        // later one, or a second hyphen from the first.
        for (auto const* next = row.Typed; *next; ++next) {
            // A result of 0 means that the character is dropped, as with the 4 and the emoji in
            // "j4n😀".
            if (auto const character = FilterNameInput(name, Text::Length(name), *next))
                name += Text::ToUtf8(std::u16string(1, char16_t(character)));
        }
        CHECK(name == row.Name);
    }
}
