#include "Core/Folding.h"

#include <algorithm>
#include <utility>

#include <unicode/normalizer2.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>

#include "Core/Text.h"

namespace Lark::Text {

std::string Fold(std::string_view text)
{
    // Letters of their own, which Unicode doesn't take apart.
    static constexpr std::pair<UChar32, char const*> Letters[] = {
        {U'ø', "o"}, {U'æ', "ae"}, {U'œ', "oe"}, {U'ð', "d"}, {U'đ', "d"}, {U'þ', "th"}, {U'ł', "l"}, {U'ı', "i"}};
    UErrorCode error = U_ZERO_ERROR;
    auto apart = icu::Normalizer2::getNFDInstance(error)->normalize(
        icu::UnicodeString::fromUTF8({text.data(), int32_t(text.size())}), error);
    apart.foldCase();
    icu::UnicodeString letters;
    for (int32_t i = 0; i < apart.length(); i = apart.moveIndex32(i, 1)) {
        auto const letter = apart.char32At(i);
        auto const own = std::ranges::find(Letters, letter, &std::pair<UChar32, char const*>::first);
        if (own != std::end(Letters))
            letters.append(icu::UnicodeString(own->second));
        else if (u_charType(letter) != U_NON_SPACING_MARK)
            letters.append(letter);
    }
    std::string folded;
    return letters.toUTF8String(folded);
}

bool IsFoundBy(std::string_view text, std::string_view search)
{
    return Fold(text).find(Fold(Trim(search))) != std::string::npos;
}

}
