/*
 * Judges a character by its neighbours in the name: letters may change case, while spaces, hyphens
 * and apostrophes must not pile up. Everything else is rejected.
 */
#include "Core/NameInputFilter.h"

#include <algorithm>
#include <string>

#include <unicode/uchar.h>

#include "Core/Text.h"

namespace Lark {

char32_t FilterNameInput(std::string_view text, int index, char32_t character)
{
    auto const name = Text::ToUtf16(text);
    auto const near = [&](int position, char16_t otherwise) {
        // Positions past the end give the last character, so appending to "Anna" compares with
        // 'a'. An empty name acts as if a space came before, so its first letter becomes a
        // capital.
        return name.empty() ? otherwise : name[std::size_t(std::clamp(position, 0, int(name.size()) - 1))];
    };
    auto const at = near(index, ' ');
    auto const after = near(index + 1, '\n');

    auto const letter = UChar32(character);
    if (u_isalpha(letter)) {
        if (u_islower(letter) && at == ' ')
            return char32_t(u_toupper(letter));
        // After an apostrophe or a hyphen both cases are kept.
        if (u_isupper(letter) && at != ' ' && at != '\'' && at != '-')
            return char32_t(u_tolower(letter));
        return character;
    }

    bool isAllowed = false;
    if (character == ' ')
        isAllowed = at != ' ' && at != '\'' && after != ' ' && after != '\'';
    else if (character == '-')
        isAllowed = at != '\'' && at != '-' && after != '\'' && after != '-';
    else if (character == '\'')
        isAllowed = at != ' ' && name.find(u'\'') == std::u16string::npos;
    return isAllowed ? character : 0;
}

}
