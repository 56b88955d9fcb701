#pragma once

#include <memory>
#include <string_view>
#include <vector>

typedef struct _PangoFont PangoFont;
typedef struct _PangoFontDescription PangoFontDescription;
typedef struct _PangoGlyphString PangoGlyphString;

namespace Lark::Stage {

// Most labels are one line from left to right, in one size and weight. Shaping that directly gives the same glyphs as a
// paragraph layout does, without its search for line breaks and its reading of every glyph's outline. Screens repeat
// their texts, so the latest few thousand lines are kept.
class SimpleLine {
public:
    struct Free {
        void operator()(PangoFont* font) const;
        void operator()(PangoGlyphString* glyphs) const;
    };
    // What one font shows of the line: an emoji has its own.
    struct Run {
        std::unique_ptr<PangoFont, Free> Font;
        std::unique_ptr<PangoGlyphString, Free> Glyphs;
        int Offset; // In the text.
    };

    // Whether the text has nothing but printable ASCII and accented Latin letters.
    static bool IsLatin(std::string_view text);

    // None if the text needs a paragraph layout. It is valid UTF-8, and the description lives for the whole run.
    static std::shared_ptr<SimpleLine const> Shape(std::string_view text, PangoFontDescription const* description);

    std::vector<Run> Runs;
    int Width = 0; // In Pango's units.
};

}
