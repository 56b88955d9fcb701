/*
 * Draws glyphs into the shared atlas and remembers where they are. GlyphFont::Get picks the
 * DrawnFont for a font and scale, and its Find draws a glyph when it is first asked for at a
 * phase. Plain fonts go through FreeType, from outlines that all sizes share; the others go
 * through Cairo, after a try at the font's own picture if it is coloured. Fonts, outlines and
 * glyph records are kept for the whole run, so references to them stay valid.
 */
#include "Stage/Text/GlyphCache.h"

#include <algorithm>
#include <cairo-ft.h>
#include <cmath>
#include <freetype/ftglyph.h>
#include <functional>
#include <map>
#include <optional>
#include <pango/pangocairo.h>
#include <string>
#include <unordered_map>
#include <vector>

namespace Lark::Stage {

namespace {

// In the font's own units, so that all its sizes share them: reading one costs more than drawing it.
using Outlines = std::unordered_map<uint32_t, FT_Glyph>;

// Fonts with the same PostScript name share one table. Its address stays the same when other names
// are added, so DrawnFont can keep a pointer to it.
Outlines& OutlinesOf(std::string const& fontName)
{
    static auto& fonts = *new std::map<std::string, Outlines>;
    return fonts[fontName];
}

// In a variable font one glyph has different outlines for different axis values, so a table by
// name and index wouldn't do. Coloured glyphs would lose their colours as coverage.
bool HasPlainOutlines(FT_Face face)
{
    return FT_IS_SCALABLE(face) && !FT_HAS_COLOR(face) && !FT_HAS_MULTIPLE_MASTERS(face);
}

// Each pixel is the mean of nine that it covers. Cairo's filter takes several times as long.
std::vector<uint32_t> Shrink(FT_Bitmap const& bgra, int width, int height)
{
    constexpr int Samples = 3; // Along each side of a pixel.
    // Takes the source pixel under the middle of a sample. From 136 pixels to 34, samples 0, 1 and
    // 2 read columns 0, 2 and 3, and the last one, 101, reads 135, so the index stays inside the
    // source.
    auto const place = [](int sample, int size, unsigned sourceSize) {
        return (2 * sample + 1) * int(sourceSize) / (2 * Samples * size);
    };
    std::vector<uint32_t> pixels;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            uint32_t sums[4] = {};
            for (int row = y * Samples; row < (y + 1) * Samples; ++row) {
                auto const* const line = bgra.buffer + place(row, height, bgra.rows) * bgra.pitch;
                for (int column = x * Samples; column < (x + 1) * Samples; ++column) {
                    auto const* const pixel = line + 4 * place(column, width, bgra.width);
                    std::transform(sums, sums + 4, pixel, sums, std::plus());
                }
            }
            auto const mean = [&](int channel) { return sums[channel] / (Samples * Samples); };
            // FreeType's bytes are blue, green, red, alpha, so red and blue change places. The
            // colours are already multiplied by alpha, which is why a plain mean is right at the
            // edges.
            pixels.push_back(mean(2) | mean(1) << 8 | mean(0) << 16 | mean(3) << 24);
        }
    }
    return pixels;
}

class DrawnFont final : public GlyphFont {
public:
    DrawnFont(PangoFont* font, float pixelsPerUnit)
    {
        auto* const original = pango_cairo_font_get_scaled_font(PANGO_CAIRO_FONT(font));
        cairo_matrix_t size, identity;
        cairo_scaled_font_get_font_matrix(original, &size);
        // The scale goes into the font matrix and the other matrix stays the identity, so Cairo's
        // extents come out in pixels. A font of size 16 at 1.5 pixels per unit gets 24 here and
        // counts as large.
        cairo_matrix_scale(&size, pixelsPerUnit, pixelsPerUnit);
        _isLarge = size.yy >= 24;
        cairo_matrix_init_identity(&identity);
        auto* const options = cairo_font_options_create();
        cairo_scaled_font_get_font_options(original, options);
        _font = cairo_scaled_font_create(cairo_scaled_font_get_font_face(original), &size, &identity, options);
        cairo_font_options_destroy(options);

        // The face may be used only between lock and unlock; the name is copied into the table's
        // key before that ends.
        if (auto* const face = cairo_ft_scaled_font_lock_face(_font)) {
            _isColored = FT_HAS_COLOR(face);
            if (auto const name = FT_Get_Postscript_Name(face); name && HasPlainOutlines(face)) {
                _outlines = &OutlinesOf(name);
                // In 16.16 fixed point: size 24 with 2048 units per em gives 24 * 64 / 2048 =
                // 0.75, stored as 0xC000.
                _scale = FT_Fixed(std::lround(size.yy * 64 / face->units_per_EM * 0x10000));
            }
            cairo_ft_scaled_font_unlock_face(_font);
        }
    }

    Glyph const& Find(uint32_t glyph, int phase) override
    {
        // Done before the key is made, so that phases drawn alike share one picture: in a large
        // font 1 becomes 0 and 3 becomes 2.
        if (_isColored)
            phase = 0; // A bitmap stands on whole pixels.
        else if (_isLarge)
            phase &= ~1;
        // Each glyph has four keys in a row: glyph 10 at phase 3 is 43. An empty result is stored
        // too, so a glyph without a picture isn't drawn again at each use.
        auto const [place, isNew] = _glyphs.try_emplace(glyph * Phases + uint32_t(phase));
        if (isNew)
            place->second = _outlines ? DrawOutline(glyph, phase) : DrawWithCairo(glyph, phase);
        return place->second;
    }

private:
    // The outline still belongs to the shared table, so a caller has to copy it before changing
    // it. Null if it can't be loaded. The face is locked only when the outline is missing.
    FT_Glyph FindOutline(uint32_t index)
    {
        auto& outline = (*_outlines)[index];
        if (auto* const face = outline ? nullptr : cairo_ft_scaled_font_lock_face(_font)) {
            if (FT_Load_Glyph(face, index, FT_LOAD_NO_SCALE | FT_LOAD_IGNORE_TRANSFORM) == 0)
                FT_Get_Glyph(face->glyph, &outline);
            cairo_ft_scaled_font_unlock_face(_font);
        }
        return outline;
    }

    Glyph DrawOutline(uint32_t index, int phase)
    {
        FT_Glyph glyph = FindOutline(index);
        // From here on it is a copy, which may be scaled and must be freed.
        if (!glyph || FT_Glyph_Copy(glyph, &glyph) != 0)
            return {};
        FT_Matrix scale{_scale, 0, 0, _scale};
        // Added after the scaling, in 64ths of a pixel: phase 3 gives 48, three quarters of a
        // pixel.
        FT_Vector shift{phase * 64 / Phases, 0};
        FT_Glyph_Transform(glyph, &scale, &shift);
        FT_BBox box;
        FT_Glyph_Get_CBox(glyph, FT_GLYPH_BBOX_PIXELS, &box);
        Glyph result;
        // Success replaces the outline copy with the bitmap and frees the outline; failure leaves
        // the copy. Either way one glyph is left for FT_Done_Glyph. A space has an empty box and
        // keeps the empty result.
        if (IsDrawable(double(box.xMax - box.xMin), double(box.yMax - box.yMin))
            && FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, /*destroy=*/true) == 0)
            result = AddToAtlas(*reinterpret_cast<FT_BitmapGlyph>(glyph));
        FT_Done_Glyph(glyph);
        return result;
    }

    // In white, with a clear pixel all around.
    static Glyph AddToAtlas(FT_BitmapGlyphRec const& drawn)
    {
        int const width = int(drawn.bitmap.width) + 2;
        int const height = int(drawn.bitmap.rows) + 2;
        std::vector<uint32_t> pixels(size_t(width) * size_t(height));
        for (int y = 1; y < height - 1; ++y) {
            auto const* const row = drawn.bitmap.buffer + (y - 1) * drawn.bitmap.pitch;
            std::transform(row, row + drawn.bitmap.width, pixels.begin() + y * width + 1,
                [](uint8_t coverage) { return coverage * 0x01010101u; });
        }
        // The border moves the corner out by one: a bitmap of 10 by 12 at left 1, top 11 becomes
        // 12 by 14 at left 0, top 12.
        return {Atlas::Add(width, height, pixels.data()), float(drawn.left - 1), float(drawn.top + 1), float(width),
            float(height), false};
    }

    static bool IsDrawable(double width, double height)
    {
        return width > 0 && height > 0 && width <= 4000 && height <= 4000;
    }

    // An emoji that its font has as a picture, at least as large as it is wanted and at most four times that.
    std::optional<Glyph> DrawPicture(uint32_t index, cairo_text_extents_t const& box)
    {
        auto* const face = cairo_ft_scaled_font_lock_face(_font);
        if (!face)
            return std::nullopt;
        std::optional<Glyph> result;
        auto const width = unsigned(std::lround(box.width));
        auto const height = unsigned(std::lround(box.height));
        // A reference to the slot's field, which the load below fills. The pixels belong to the
        // face, so it stays locked until Shrink has read them.
        auto const& bitmap = face->glyph->bitmap;
        // A picture 136 wide serves widths from 34 to 136. For others the result is empty and
        // DrawWithCairo goes on to draw the glyph itself.
        if (FT_Load_Glyph(face, index, FT_LOAD_COLOR) == 0 && bitmap.pixel_mode == FT_PIXEL_MODE_BGRA
            && width <= bitmap.width && 4 * width >= bitmap.width && height > 0) {
            auto const pixels = Shrink(bitmap, int(width), int(height));
            result = {Atlas::Add(int(width), int(height), pixels.data()), float(std::round(box.x_bearing)),
                float(std::round(-box.y_bearing)), float(width), float(height), true};
        }
        cairo_ft_scaled_font_unlock_face(_font);
        return result;
    }

    Glyph DrawWithCairo(uint32_t index, int phase)
    {
        cairo_glyph_t glyph{index, float(phase) / Phases, 0};
        cairo_text_extents_t box;
        cairo_scaled_font_glyph_extents(_font, &glyph, 1, &box);
        if (!IsDrawable(box.width, box.height))
            return {};
        if (auto const picture = _isColored ? DrawPicture(index, box) : std::nullopt)
            return *picture;
        // The bearing counts from the glyph's own x, so the phase is added. At phase 3 with
        // bearing 0.5 and width 8, the ink runs from 1.25 to 9.25; left is 0 and the width 11,
        // with a clear pixel on each side.
        int const left = int(std::floor(glyph.x + box.x_bearing)) - 1;
        int const top = int(std::floor(box.y_bearing)) - 1;
        int const width = int(std::ceil(glyph.x + box.x_bearing + box.width)) + 1 - left;
        int const height = int(std::ceil(box.y_bearing + box.height)) + 1 - top;

        auto* const surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height);
        auto* const cairo = cairo_create(surface);
        cairo_translate(cairo, -left, -top);
        cairo_set_scaled_font(cairo, _font);
        cairo_set_source_rgb(cairo, 1, 1, 1);
        cairo_show_glyphs(cairo, &glyph, 1);
        cairo_destroy(cairo);
        // Cairo may still hold back drawing; the pixels can be read directly only after this.
        cairo_surface_flush(surface);

        std::vector<uint32_t> pixels(size_t(width) * size_t(height));
        auto const* const data = cairo_image_surface_get_data(surface);
        auto const stride = cairo_image_surface_get_stride(surface);
        for (int y = 0; y < height; ++y) {
            // Rows are a stride apart, counted in bytes, which may be more than the width needs.
            auto const* const row = reinterpret_cast<uint32_t const*>(data + y * stride);
            for (int x = 0; x < width; ++x) {
                auto const argb = row[x];           // The atlas wants red in the lowest byte.
                // Swaps red and blue: 0xFF112233 becomes 0xFF332211.
                pixels[size_t(y) * size_t(width) + size_t(x)] =
                    (argb & 0xFF00FF00) | (argb >> 16 & 0xFF) | (argb & 0xFF) << 16;
            }
        }
        cairo_surface_destroy(surface);
        // Cairo's y grows downwards, while Top counts upwards from the baseline, hence the sign.
        return {Atlas::Add(width, height, pixels.data()), float(left), float(-top), float(width), float(height),
            _isColored};
    }

    cairo_scaled_font_t* _font = nullptr;           // As the atlas's pictures, it stays for the whole run.
    bool _isColored = false;
    bool _isLarge = false;                          // Half a pixel is as little of it as a quarter of small text.
    Outlines* _outlines = nullptr;                  // None for emoji and other fonts that only Cairo can draw.
    FT_Fixed _scale = 0;                            // From the font's units to 64ths of a pixel.
    std::unordered_map<uint32_t, Glyph> _glyphs;
};

}

// Each pair of font and scale gets its own DrawnFont, which is never deleted. Repeated calls with
// the same pair skip the map.
GlyphFont& GlyphFont::Get(PangoFont* font, float pixelsPerUnit)
{
    static auto& fonts = *new std::map<std::pair<PangoFont*, float>, DrawnFont*>;
    static std::pair<PangoFont*, float> lastKey;
    static DrawnFont* last = nullptr;
    std::pair const key(font, pixelsPerUnit);
    if (last && key == lastKey)
        return *last;
    auto& place = fonts[key];
    if (!place) {
        g_object_ref(font);                         // So that no other font gets its address.
        place = new DrawnFont(font, pixelsPerUnit);
    }
    lastKey = key;
    last = place;
    return *last;
}

}
