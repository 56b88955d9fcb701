#pragma once

#include <string>
#include <string_view>

typedef struct _PangoContext PangoContext;

namespace Lark::Stage {

struct TextStyle;

// The fonts in resources/fonts, with the system's as fallback for missing characters. Text layout doesn't depend on
// system settings or the screen: there is no hinting, and glyphs have subpixel positions.
namespace Fonts {

inline constexpr std::string_view Text = "Inter";
inline constexpr std::string_view Icons = "Material Icons";

// For shaping. One pixel of the context is one canvas unit.
PangoContext* Context(bool isRightToLeft = false);

// Of a font at size 1.
struct Metrics {
    float Ascent = 0;
    float Descent = 0;
    float UnderlinePosition = 0;    // Of the line's upper edge, above the baseline: negative.
    float UnderlineThickness = 0;

    float Height() const { return Ascent + Descent; }
};
Metrics const& MetricsOf(std::string const& family);

}

}
