#pragma once

#include <string_view>

namespace Lark::EmojiCounter {

struct Count {
    int NonEmoji = 0;
    int Emoji = 0;

    friend bool operator==(Count, Count) = default;
};

// For the length limits of text inputs. A character counts together with the marks that follow it.
Count CountCharacters(std::string_view text);

}
