#pragma once

#include <memory>
#include <string_view>

typedef struct _PangoFont PangoFont;
typedef struct _PangoFontDescription PangoFontDescription;
typedef struct _PangoGlyphString PangoGlyphString;

namespace Lark::Stage {

// Most labels are one line of Latin letters in one font. Shaping that directly gives the same glyphs as a paragraph
// layout does, without its search for fonts, directions and line breaks, and reuses the memory of the former text.
class SimpleRun {
public:
    // Whether the text has nothing but printable ASCII and accented Latin letters.
    static bool IsSimple(std::string_view text);

    // False if the font lacks one of the characters. The text is simple, and the description lives for the whole run.
    bool Shape(std::string_view text, PangoFontDescription const* description);

    PangoFont* Font() const { return _font; }
    PangoGlyphString* Glyphs() const { return _glyphs.get(); }

private:
    struct Free {
        void operator()(PangoGlyphString* glyphs) const;
    };

    PangoFont* _font = nullptr;
    std::unique_ptr<PangoGlyphString, Free> _glyphs;
};

}
