/*
 * Reduces texts to plain small letters, so that names and searches can be compared byte by byte.
 * IsFoundBy folds both sides alike and looks for each word anywhere in the text, also in the
 * middle of a word. A search without words finds everything.
 */
#include "Core/Folding.h"

#include <algorithm>
#include <iterator>
#include <sstream>
#include <utility>

#include <unicode/normalizer2.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>

#include "Core/Text.h"

namespace Lark::Text {

std::string Fold(std::string_view text)
{
    if (std::ranges::none_of(text, [](char letter) { return letter & 0x80; }))
        return ToLower(text);
    // Letters of their own, which Unicode doesn't take apart, and signs that phones and web pages put for plain ones.
    static constexpr std::pair<UChar32, char const*> Letters[] = {{U'ø', "o"}, {U'æ', "ae"}, {U'œ', "oe"}, {U'ð', "d"},
        {U'đ', "d"}, {U'þ', "th"}, {U'ł', "l"}, {U'ı', "i"}, {U'’', "'"}, {U'‘', "'"}, {U'ʼ', "'"}, {U'\u00a0', " "}};
    UErrorCode error = U_ZERO_ERROR;
    auto apart = icu::Normalizer2::getNFDInstance(error)->normalize(
        icu::UnicodeString::fromUTF8({text.data(), int32_t(text.size())}), error);
    // Comes before the table, which has small letters only: "Ærø" becomes "ærø" here and "aero"
    // below.
    apart.foldCase();
    icu::UnicodeString letters;
    // Steps by whole code points, as a letter may take two UTF-16 units.
    for (int32_t i = 0; i < apart.length(); i = apart.moveIndex32(i, 1)) {
        auto const letter = apart.char32At(i);
        auto const own = std::ranges::find(Letters, letter, &std::pair<UChar32, char const*>::first);
        // What remains of an accent after taking letters apart is a non-spacing mark, which is
        // left out.
        if (own != std::end(Letters))
            letters.append(icu::UnicodeString(own->second));
        else if (u_charType(letter) != U_NON_SPACING_MARK)
            letters.append(letter);
    }
    std::string folded;
    return letters.toUTF8String(folded);
}

std::vector<std::string> SearchWords(std::string_view search)
{
    std::istringstream words(Fold(search));
    return {std::istream_iterator<std::string>(words), {}};
}

bool IsFoundBy(std::string_view text, std::string_view search)
{
    return std::ranges::all_of(SearchWords(search),
        [folded = Fold(text)](std::string const& word) { return folded.find(word) != std::string::npos; });
}

}
