#pragma once

#include "Stage/Color.h"
#include "Stage/Text/TextLayout.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Lark::Stage {

// A stretch of plain text that looks the same throughout. What is not set comes from the label.
struct TextSpan {
    int Start = 0;                       // In bytes of the plain text; a span reaches to the next one.
    std::optional<Color> Ink;
    float Size = 0;                      // In canvas units; 0 = the label's own size.
    float SizeFactor = 1;                // Of the label's size, where Size is 0.
    int Weight = 0;                      // 0 = the label's own weight.
    bool IsItalic = false;
    bool IsUnderlined = false;
    std::optional<TextAlign> Align;      // Holds for the line that begins in this span.
    std::string Font;                    // Empty = the label's own font.
    int Link = -1;                       // Index into TaggedText::Links.

    bool HasSameLook(TextSpan const& other) const;
};

// A text with tags, taken apart. The tags arrive unclosed, crossed and closed without having been opened:
// each kind has its own stack, an open tag lasts to the end of the text, and a known tag never shows.
// What only looks like a tag stays in the text.
struct TaggedText {
    std::string Text;                    // Valid UTF-8 without tags.
    std::vector<TextSpan> Spans;         // Empty for a text in one look; else the first one starts at 0.
    std::vector<std::string> Links;      // The links' ids, such as "route:/profile/5".

    static TaggedText Parse(std::string_view text);
    static TaggedText Literal(std::string_view text);

    TextSpan const* SpanAt(int byteIndex) const;
};

// A copy in which bytes that are no UTF-8 have become U+FFFD, and without control characters but line breaks and tabs.
std::string CleanText(std::string_view text);

}
