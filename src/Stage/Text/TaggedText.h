#pragma once

#include "Stage/Color.h"
#include "Stage/Text/TextLayout.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Lark::Stage {

// A run of plain text with one style. Unset values come from the label.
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

// Parsed rich text. Tags may be unclosed, overlapping or closed without being opened: each kind has its own stack, an
// unclosed tag lasts to the end of the text, and known tags are never shown. Anything else that looks like a tag stays
// in the text.
struct TaggedText {
    std::string Text;                    // Valid UTF-8 without tags.
    std::vector<TextSpan> Spans; // Empty if the whole text has one style; otherwise the first starts at 0.
    std::vector<std::string> Links;      // The links' ids, such as "route:/profile/5".

    static TaggedText Parse(std::string_view text);
    static TaggedText Literal(std::string_view text);

    TextSpan const* SpanAt(int byteIndex) const;
};

// A copy in which bytes that are no UTF-8 have become U+FFFD, and without control characters but line breaks and tabs.
std::string CleanText(std::string_view text);

}
