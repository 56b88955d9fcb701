/*
 * Finds character and word boundaries in UTF-8 text with ICU, and converts between byte positions
 * and UTF-16 units. Positions are byte offsets and are clamped to the text first. The character
 * and word functions each point a static iterator at their text, so an iterator's place is valid
 * until the next call that uses the same one.
 */
#include "Stage/Text/TextBoundaries.h"

#include <algorithm>
#include <cassert>
#include <cstdint>
#include <memory>
#include <unicode/brkiter.h>
#include <unicode/utext.h>

namespace Lark::Stage::TextBoundaries {

namespace {

struct Iterator {
    explicit Iterator(icu::BreakIterator* (*create)(icu::Locale const&, UErrorCode&))
    {
        UErrorCode status = U_ZERO_ERROR;
        Breaks.reset(create(icu::Locale::getRoot(), status));
        assert(U_SUCCESS(status));
    }

    icu::BreakIterator& Over(std::string_view text)
    {
        UErrorCode status = U_ZERO_ERROR;
        // Opens the former UText again, or a new one on the first call. ICU reads the bytes in
        // place, so the text must outlive the use of the iterator.
        Text = utext_openUTF8(Text, text.data(), int64_t(text.size()), &status);
        Breaks->setText(Text, status);
        return *Breaks;
    }

    std::unique_ptr<icu::BreakIterator> Breaks;
    UText* Text = nullptr;                      // Used again for every text.
};

icu::BreakIterator& Characters(std::string_view text)
{
    static auto& iterator = *new Iterator(icu::BreakIterator::createCharacterInstance);
    return iterator.Over(text);
}

icu::BreakIterator& Words(std::string_view text)
{
    static auto& iterator = *new Iterator(icu::BreakIterator::createWordInstance);
    return iterator.Over(text);
}

int Clamp(std::string_view text, int position) { return std::clamp(position, 0, int(text.size())); }

}

int PreviousCharacter(std::string_view text, int position)
{
    // At the start ICU returns DONE, which is -1 and becomes 0 here.
    return std::max(0, Characters(text).preceding(Clamp(text, position)));
}

int NextCharacter(std::string_view text, int position)
{
    auto const next = Characters(text).following(Clamp(text, position));
    return next == icu::BreakIterator::DONE ? int(text.size()) : next;
}

int PreviousWord(std::string_view text, int position)
{
    auto& words = Words(text);
    for (int start = words.preceding(Clamp(text, position)); start != icu::BreakIterator::DONE;
        start = words.preceding(start)) {
        words.following(start);                 // The status tells about the stretch before a boundary.
        // Lower values mark spaces and punctuation. In "one, two" the search from 5 passes over
        // the space and the comma and returns 0.
        if (words.getRuleStatus() >= UBRK_WORD_NONE_LIMIT)
            return start;
    }
    return 0;
}

int NextWord(std::string_view text, int position)
{
    auto& words = Words(text);
    // In "one, two" the search from 3 passes over the comma and the space and returns 8, the end
    // of "two".
    for (int end = words.following(Clamp(text, position)); end != icu::BreakIterator::DONE; end = words.next()) {
        if (words.getRuleStatus() >= UBRK_WORD_NONE_LIMIT)
            return end;
    }
    return int(text.size());
}

std::pair<int, int> WordAt(std::string_view text, int position)
{
    if (text.empty())
        return {0, 0};
    auto& words = Words(text);
    position = Clamp(text, position);
    if (position < int(text.size())) {
        int const end = words.following(position);
        bool const isWord = words.getRuleStatus() >= UBRK_WORD_NONE_LIMIT;
        // Directly behind a word the stretch before the position is taken instead: in "one, two",
        // 3 gives (0, 3) and 5 gives (5, 8). At 0 nothing lies before, so the first stretch is the
        // answer.
        if (isWord || position == 0)
            return {words.previous(), end};
    }
    int const start = words.preceding(position);
    return {start, words.next()};
}

int ToUnits(std::string_view text, int position)
{
    int units = 0;
    for (auto const c : text.substr(0, size_t(Clamp(text, position)))) {
        auto const byte = uint8_t(c);
        // A four-byte character counts as two units, and continuation bytes count as none.
        units += byte >= 0xF0 ? 2 : (byte & 0xC0) != 0x80 ? 1 : 0;
    }
    return units;
}

int FromUnits(std::string_view text, int units)
{
    int at = 0;
    int const size = int(text.size());
    while (at < size) {
        auto const byte = uint8_t(text[size_t(at)]);
        units -= byte >= 0xF0 ? 2 : 1;
        // Units that end inside a character give its start: for "a" and a four-byte emoji, 2 units
        // give 1 and 3 units give 5.
        if (units < 0)
            return at;
        at += byte >= 0xF0 ? 4 : byte >= 0xE0 ? 3 : byte >= 0xC0 ? 2 : 1;
    }
    return size;
}

}
