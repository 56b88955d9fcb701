/*
 * Sets up Fontconfig and Pango for text shaping and measures font families. The first call of
 * Context or MetricsOf builds the one System, which loads the font list, makes a font map on it
 * and then a context for each base direction. MetricsOf loads its fonts through the same
 * left-to-right context, so measured and shaped text share one font list.
 */
#include "Stage/Text/Fonts.h"

#include "Stage/Resources.h"

#include <fmt/format.h>
#include <fontconfig/fontconfig.h>
#include <map>
#include <pango/pangocairo.h>
#include <pango/pangofc-fontmap.h>
#include <stdexcept>

namespace Lark::Stage::Fonts {

namespace {

// Families are tried in this order for each character. The system's copies of our own fonts are left out,
// since they may be of another version.
constexpr auto Configuration = R"(<?xml version="1.0"?>
<!DOCTYPE fontconfig SYSTEM "fonts.dtd">
<fontconfig>
  <dir>{}</dir>
  <dir>/usr/share/fonts/truetype</dir>
  <dir>/usr/share/fonts/opentype</dir>
  <dir>/system/fonts</dir>
  <cachedir>/var/cache/fontconfig</cachedir>
  <cachedir prefix="xdg">fontconfig</cachedir>
  <selectfont>
    <rejectfont><glob>/usr/share/fonts/*/inter/*</glob></rejectfont>
    <rejectfont><glob>/usr/share/fonts/*/material-design-icons-iconfont/*</glob></rejectfont>
    <rejectfont><glob>/usr/share/fonts/*/urw-base35/*</glob><glob>*Mono*</glob><glob>*DejaVuSerif*</glob></rejectfont>
    <rejectfont><pattern><patelt name="scalable"><bool>false</bool></patelt><patelt name="color"><bool>false</bool></patelt></pattern></rejectfont>
  </selectfont>
  <alias binding="strong"><family>emoji</family><prefer><family>Noto Color Emoji</family></prefer></alias>
  <match target="pattern">
    <edit name="family" mode="append_last" binding="strong">
      <string>Inter</string>
      <string>Material Icons</string>
      <string>Noto Sans</string>
      <string>DejaVu Sans</string>
      <string>Droid Sans Fallback</string>
      <string>Noto Color Emoji</string>
    </edit>
  </match>
  <match target="font">
    <test name="outline"><bool>false</bool></test>
    <edit name="pixelsizefixupfactor" mode="assign">
      <divide><name target="pattern">pixelsize</name><name target="font">pixelsize</name></divide>
    </edit>
    <edit name="matrix" mode="assign">
      <times>
        <name>matrix</name>
        <matrix><name>pixelsizefixupfactor</name><double>0</double><double>0</double><name>pixelsizefixupfactor</name></matrix>
      </times>
    </edit>
    <edit name="size" mode="assign"><divide><name>size</name><name>pixelsizefixupfactor</name></divide></edit>
  </match>
</fontconfig>
)";

struct System {
    PangoFontMap* Map = nullptr;
    PangoContext* LeftToRight = nullptr;
    PangoContext* RightToLeft = nullptr;

    System()
    {
        auto* const config = FcConfigCreate();
        // The {} in the first folder is the only placeholder. Any other brace added to the XML has
        // to be doubled, or the formatting fails.
        auto const text = fmt::format(Configuration, Resources::Folder() + "/fonts");
        // The parsing has to come first: building scans the folders and applies the rejections
        // that the parsed text names.
        if (!FcConfigParseAndLoadFromMemory(config, reinterpret_cast<FcChar8 const*>(text.c_str()), FcTrue)
            || !FcConfigBuildFonts(config))
            throw std::runtime_error("The fonts can't be read.");

        Map = pango_cairo_font_map_new_for_font_type(CAIRO_FONT_TYPE_FT);
        // At 72 dots per inch a point is one pixel, so a font of size 12 is 12 canvas units high.
        // At 96 it would be 16.
        pango_cairo_font_map_set_resolution(PANGO_CAIRO_FONT_MAP(Map), 72);
        // Comes before the contexts, so that their fonts are looked up in our list and not in the
        // system's configuration.
        pango_fc_font_map_set_config(PANGO_FC_FONT_MAP(Map), config);
        // The map holds its own reference; this gives up ours.
        FcConfigDestroy(config);
        LeftToRight = NewContext(PANGO_DIRECTION_LTR);
        RightToLeft = NewContext(PANGO_DIRECTION_RTL);
    }

    PangoContext* NewContext(PangoDirection direction)
    {
        auto* const context = pango_font_map_create_context(Map);
        auto* const options = cairo_font_options_create();
        cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
        // Hinted metrics would round advances to whole pixels, and line widths would then change
        // with the scale.
        cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
        cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
        pango_cairo_context_set_font_options(context, options);
        cairo_font_options_destroy(options);
        // Pango rounds positions to whole units unless told otherwise, which would undo the
        // subpixel positions.
        pango_context_set_round_glyph_positions(context, FALSE);
        pango_context_set_base_dir(context, direction);
        // Without a fixed language Pango takes the one of the user's locale, which can change the
        // choice of fonts and glyphs.
        pango_context_set_language(context, pango_language_from_string("en"));
        return context;
    }
};

System& Instance()
{
    static auto* const system = new System;     // Lives as long as the program.
    return *system;
}

}

// The contexts belong to System; callers borrow them and must not unref them.
PangoContext* Context(bool isRightToLeft) { return isRightToLeft ? Instance().RightToLeft : Instance().LeftToRight; }

// Measures a family on the first request and keeps the result. The reference stays valid, since a
// map doesn't move its entries and none is removed.
Metrics const& MetricsOf(std::string const& family)
{
    static std::map<std::string, Metrics> known;
    auto const [place, isNew] = known.try_emplace(family);
    if (isNew) {
        constexpr float Size = 1000;
        auto* const description = pango_font_description_new();
        pango_font_description_set_family(description, family.c_str());
        pango_font_description_set_weight(description, PANGO_WEIGHT_MEDIUM);
        pango_font_description_set_absolute_size(description, Size * PANGO_SCALE);
        auto* const font = pango_context_load_font(Context(), description);
        auto* const metrics = pango_font_get_metrics(font, nullptr);
        // From Pango's units at size 1000 to size 1: an ascent of 992000 is 968.75 pixels and
        // becomes 0.96875.
        auto const unit = [](int value) { return float(value) / PANGO_SCALE / Size; };
        place->second = {unit(pango_font_metrics_get_ascent(metrics)), unit(pango_font_metrics_get_descent(metrics)),
            unit(pango_font_metrics_get_underline_position(metrics)),
            unit(pango_font_metrics_get_underline_thickness(metrics))};
        pango_font_metrics_unref(metrics);
        g_object_unref(font);
        pango_font_description_free(description);
    }
    return place->second;
}

}
