/*
 * Shapes a single run of simple text into a glyph string that is used again for the next text.
 * Callers check IsSimple first, because Shape relies on it without testing. Shape picks a
 * remembered analysis by whether the text has letters, takes the font from it and lets Pango fill
 * the glyphs.
 */
#include "Stage/Text/SimpleRun.h"

#include "Stage/Text/Fonts.h"

#include <map>
#include <pango/pango.h>

namespace Lark::Stage {

namespace {

bool IsAccentedLetter(gunichar character)
{
    return character >= 0xC0 && character < 0x180 && g_unichar_isalpha(character);
}

// Texts without letters belong to no script, and a font may shape them differently.
PangoAnalysis const& AnalysisOf(PangoFontDescription const* description, bool hasLetters)
{
    static auto& known = *new std::map<std::pair<PangoFontDescription const*, bool>, PangoItem*>;
    auto& item = known[{description, hasLetters}];
    if (!item) {
        auto* const attributes = pango_attr_list_new();
        pango_attr_list_insert(attributes, pango_attr_font_desc_new(description));
        auto* const items = pango_itemize(Fonts::Context(), hasLetters ? "a" : "1", 0, 1, attributes, nullptr);
        // One character gives one item. It is never freed, because callers hold a reference to its
        // analysis and Shape borrows its font without counting a reference.
        item = static_cast<PangoItem*>(items->data);
        g_list_free(items);
        pango_attr_list_unref(attributes);
    }
    return item->analysis;
}

}

void SimpleRun::Free::operator()(PangoGlyphString* glyphs) const { pango_glyph_string_free(glyphs); }

bool SimpleRun::IsSimple(std::string_view text)
{
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] >= ' ' && text[i] <= '~')
            continue;
        // Invalid UTF-8 yields GLib's error values, which are far above the accepted range.
        if (!IsAccentedLetter(g_utf8_get_char_validated(&text[i], gssize(text.size() - i))))
            return false;
        ++i; // Those have two bytes.
    }
    return true;
}

bool SimpleRun::Shape(std::string_view text, PangoFontDescription const* description)
{
    auto const* const end = text.data() + text.size();
    bool hasLetters = false;
    for (auto at = text.data(); at < end && !hasLetters; at = g_utf8_next_char(at))
        hasLetters = g_unichar_isalpha(g_utf8_get_char(at));
    auto const& analysis = AnalysisOf(description, hasLetters);
    _font = analysis.font;
    // Glyphs() stays the same object from text to text, and each call overwrites its contents.
    if (!_glyphs)
        _glyphs.reset(pango_glyph_string_new());
    // Without this, the glyphs of the former text would remain.
    if (text.empty()) {
        pango_glyph_string_set_size(Glyphs(), 0);
        return true;
    }
    auto const length = int(text.size());
    pango_shape_with_flags(text.data(), length, text.data(), length, &analysis, Glyphs(), PANGO_SHAPE_NONE);
    for (int i = 0; i < _glyphs->num_glyphs; ++i) {
        if (_glyphs->glyphs[i].glyph & PANGO_GLYPH_UNKNOWN_FLAG)
            return false;
    }
    return true;
}

}
