#pragma once

#include "Stage/Drawing/Atlas.h"

#include <cstdint>

typedef struct _PangoFont PangoFont;

namespace Lark::Stage {

// One glyph as a picture in the shared atlas. Lengths are pixels; the origin is the pen's place on the baseline.
struct Glyph {
    Atlas::Entry Picture;
    float Left = 0;
    float Top = 0;              // Above the baseline.
    float Width = 0;            // 0 = nothing to draw.
    float Height = 0;
    bool IsColored = false;     // Emoji keep their own colours.
};

// A font's glyphs at one scale (pixels per canvas unit), rendered on first use.
class GlyphFont {
public:
    static constexpr int Phases = 4; // Glyphs are positioned in quarters of a pixel.

    static GlyphFont& Get(PangoFont* font, float pixelsPerUnit);
    virtual Glyph const& Find(uint32_t glyph, int phase) = 0;

protected:
    ~GlyphFont() = default;
};

}
