/*
 * Shapes one line of text into glyph runs with Pango and keeps the results for later calls. Shape
 * looks through two generations of kept lines and turns to ShapeAnew on a miss. ShapeAnew first
 * tries Latin text as a single run with a remembered analysis, and otherwise splits the text into
 * Pango's items and shapes each as a run. A null result means that the text needs a paragraph
 * layout, and it is kept like any other result. The kept lines and analyses are static and shared
 * by all calls.
 */
#include "Stage/Text/SimpleLine.h"

#include "Stage/Text/Fonts.h"

#include <algorithm>
#include <map>
#include <pango/pango.h>
#include <span>
#include <string>
#include <unordered_map>
#include <utility>

namespace Lark::Stage {

namespace {

constexpr std::size_t MostKeptLines = 2048; // In each of two generations.

using Items = std::vector<std::shared_ptr<PangoItem>>;

bool IsAccentedLetter(gunichar character)
{
    // U+00D7 and U+00F7 lie in this range but are no letters. GLib's error values for invalid
    // UTF-8 are far above it.
    return character >= 0xC0 && character < 0x180 && g_unichar_isalpha(character);
}

template<typename Predicate>
bool HasCharacter(std::string_view text, Predicate const& isWanted)
{
    for (auto at = text.data(); at < text.data() + text.size(); at = g_utf8_next_char(at)) {
        if (isWanted(g_utf8_get_char(at)))
            return true;
    }
    return false;
}

// Tabs, line breaks and soft hyphens.
bool IsForParagraphs(gunichar character)
{
    auto const type = g_unichar_type(character);
    return type == G_UNICODE_CONTROL || type == G_UNICODE_LINE_SEPARATOR || type == G_UNICODE_PARAGRAPH_SEPARATOR
        || character == 0xAD;
}

// The stretches of one font, script and direction.
Items Itemize(std::string_view text, PangoFontDescription const* description)
{
    auto* const attributes = pango_attr_list_new();
    pango_attr_list_insert(attributes, pango_attr_font_desc_new(description));
    auto* const list = pango_itemize(Fonts::Context(), text.data(), 0, int(text.size()), attributes, nullptr);
    Items items;
    // Each item gets its owner here, since g_list_free frees the list's nodes but not the items.
    for (auto* entry = list; entry; entry = entry->next)
        items.emplace_back(static_cast<PangoItem*>(entry->data), pango_item_free);
    g_list_free(list);
    pango_attr_list_unref(attributes);
    return items;
}

// Texts without letters belong to no script, and a font may shape them differently.
PangoAnalysis const& AnalysisOfLatin(PangoFontDescription const* description, bool hasLetters)
{
    // Entries are never removed, so the returned reference stays valid.
    static auto& known = *new std::map<std::pair<PangoFontDescription const*, bool>, Items>;
    auto& items = known[{description, hasLetters}];
    if (items.empty())
        items = Itemize(hasLetters ? "a" : "1", description);
    return items.front()->analysis;
}

// False if it runs from right to left, or the font lacks one of the characters.
bool AddRun(SimpleLine& line, std::string_view text, int offset, int length, PangoAnalysis const& analysis)
{
    if (analysis.level != 0 || !analysis.font)
        return false;
    auto& run = line.Runs.emplace_back();
    // ShapeAnew frees its items after the loop, so the run needs its own reference to the font.
    run.Font.reset(g_object_ref(analysis.font));
    run.Glyphs.reset(pango_glyph_string_new());
    run.Offset = offset;
    pango_shape_with_flags(
        text.data() + offset, length, text.data(), int(text.size()), &analysis, run.Glyphs.get(), PANGO_SHAPE_NONE);
    line.Width += pango_glyph_string_get_width(run.Glyphs.get());
    return std::ranges::none_of(std::span(run.Glyphs->glyphs, std::size_t(run.Glyphs->num_glyphs)),
        [](PangoGlyphInfo const& info) { return info.glyph & PANGO_GLYPH_UNKNOWN_FLAG; });
}

std::shared_ptr<SimpleLine const> ShapeAnew(std::string_view text, PangoFontDescription const* description)
{
    auto const line = std::make_shared<SimpleLine>();
    if (text.empty())
        return line;
    if (SimpleLine::IsLatin(text)) {
        auto const& analysis = AnalysisOfLatin(description, HasCharacter(text, g_unichar_isalpha));
        // A failed AddRun leaves its run and width behind, so the line is emptied before the
        // second attempt, where Pango may pick other fonts for the missing characters.
        if (AddRun(*line, text, 0, int(text.size()), analysis))
            return line;
        *line = {};
    }
    if (HasCharacter(text, IsForParagraphs))
        return nullptr;
    for (auto const& item : Itemize(text, description)) {
        if (!AddRun(*line, text, item->offset, item->length, item->analysis))
            return nullptr;
    }
    return line;
}

}

void SimpleLine::Free::operator()(PangoFont* font) const { g_object_unref(font); }

void SimpleLine::Free::operator()(PangoGlyphString* glyphs) const { pango_glyph_string_free(glyphs); }

bool SimpleLine::IsLatin(std::string_view text)
{
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] >= ' ' && text[i] <= '~')
            continue;
        if (!IsAccentedLetter(g_utf8_get_char_validated(&text[i], gssize(text.size() - i))))
            return false;
        ++i; // Those have two bytes.
    }
    return true;
}

std::shared_ptr<SimpleLine const> SimpleLine::Shape(std::string_view text, PangoFontDescription const* description)
{
    using Lines = std::unordered_map<std::string, std::shared_ptr<SimpleLine const>>;
    static auto& recent = *new Lines;
    static auto& older = *new Lines;

    // The description's address stands for its contents: equal descriptions at two addresses have
    // separate entries.
    auto key = std::string(reinterpret_cast<char const*>(&description), sizeof description).append(text);
    if (auto const found = recent.find(key); found != recent.end())
        return found->second;
    // Taken out before the exchange below discards the older generation. A line found here moves
    // to the recent one, so lines still in use survive.
    auto const former = older.extract(key);
    if (recent.size() == MostKeptLines)
        older = std::exchange(recent, {});
    // An entry whose line is null counts as found too, so a text that needs a paragraph layout is
    // not shaped again.
    return recent[std::move(key)] = former ? former.mapped() : ShapeAnew(text, description);
}

}
