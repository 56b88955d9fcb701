/*
 * Turns a source text, a style and a box into placed lines, tells where carets, selections and
 * links lie in them, and draws their glyphs into a mesh. The setters just mark results as out of
 * date; the next question rebuilds them, from the parsed text through the broken lines to the
 * lines cut and placed in the box. A text in a single font may become a simple line, while Pango
 * shapes the others and those whose positions are asked for. Positions are byte offsets in the
 * plain text, and vertical coordinates grow upwards.
 */
#include "Stage/Text/TextLayout.h"

#include "Stage/Text/Fonts.h"
#include "Stage/Text/GlyphCache.h"
#include "Stage/Text/SimpleLine.h"
#include "Stage/Text/TaggedText.h"
#include "Stage/Text/TextBoundaries.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <optional>
#include <pango/pangocairo.h>
#include <tuple>
#include <utility>

namespace Lark::Stage {

namespace {

constexpr float Unlimited = std::numeric_limits<float>::infinity();
constexpr float Tolerance = 0.01f;              // Boxes are often made of the very sizes that were measured here.

float ToUnits(int pango) { return float(pango) / PANGO_SCALE; }

// Owns one reference to a layout. The constructor takes over the reference that pango_layout_new
// returns, while a copy adds its own.
class PangoLayoutRef {
public:
    PangoLayoutRef() = default;
    explicit PangoLayoutRef(PangoLayout* owned) : _layout(owned) {}
    PangoLayoutRef(PangoLayoutRef const& other) : _layout(other._layout ? g_object_ref(other._layout) : nullptr) {}
    PangoLayoutRef& operator=(PangoLayoutRef other) noexcept
    {
        // The parameter is already a copy, and its destructor releases the old layout after the
        // swap.
        std::swap(_layout, other._layout);
        return *this;
    }
    ~PangoLayoutRef() { g_clear_object(&_layout); }
    PangoLayout* Get() const { return _layout; }

private:
    PangoLayout* _layout = nullptr;
};

struct FontKey {
    std::string Family;
    float Size;
    int Weight;
    bool IsItalic;

    friend auto operator<=>(FontKey const&, FontKey const&) = default;
};

// The map keeps the descriptions for the rest of the process and hands them out again, so callers
// must neither free nor change them.
PangoFontDescription* DescriptionOf(FontKey const& key)
{
    static auto& known = *new std::map<FontKey, PangoFontDescription*>;
    auto& description = known[key];
    if (!description) {
        description = pango_font_description_new();
        pango_font_description_set_family(description, key.Family.c_str());
        // An absolute size isn't converted from points by the resolution of the screen.
        pango_font_description_set_absolute_size(description, double(key.Size) * PANGO_SCALE);
        pango_font_description_set_weight(description, PangoWeight(key.Weight));
        pango_font_description_set_style(description, key.IsItalic ? PANGO_STYLE_ITALIC : PANGO_STYLE_NORMAL);
    }
    return description;
}

// The design has two weights.
int NearestWeight(int weight) { return weight >= 600 ? 700 : 500; }

// Has either a Pango layout with its shaped line or a simple line. XAt and AddBounds go through
// the shaped one, so NeedCarets has to come before them.
struct Line {
    PangoLayoutRef Layout;                      // Keeps the shaped line alive.
    PangoLayoutLine* Shaped;                    // None for a simple line.
    int Base;                                   // Where the layout's text begins in the plain text.
    int Start;
    int End;                                    // Without the line break.
    bool EndsParagraph;
    float Width;
    float Height;
    float Baseline;                             // Below the line's upper edge.
    float Left = 0;                             // In the box, once placed.
    float Top = 0;
    std::shared_ptr<SimpleLine const> Simple;   // In place of the layout.

    // Such a line can't be broken any further, so LinesFor accepts it even when it is too wide.
    bool IsOneGlyph() const { return Simple && Simple->Runs.size() == 1 && Simple->Runs[0].Glyphs->num_glyphs == 1; }
    // A layout that was shaped from byte 40 counts from 0 again: with Base 40 and End 52, position
    // 60 is limited to 52 and becomes 12.
    int ToShaped(int position) const { return std::clamp(position, Start, End) - Base; }
    float XAt(int position) const
    {
        int x = 0;
        pango_layout_line_index_to_x(Shaped, ToShaped(position), FALSE, &x);
        return Left + ToUnits(x);
    }
};

// A value that keeps its memory while it is out of date.
template<typename T>
struct Reused {
    T Value;
    bool IsValid = false;
};

// The spacing goes between paragraphs and not behind the last one: two of height 20 with a spacing
// of 5 are 45 high. A limit of 0 counts all lines.
Vec2 SizeOf(std::vector<Line> const& lines, float paragraphSpacing, int maxLines = 0)
{
    Vec2 size;
    int count = 0;
    bool isAfterParagraph = false;
    for (auto const& line : lines) {
        if (maxLines > 0 && count++ == maxLines)
            break;
        size.X = std::max(size.X, line.Width);
        size.Y += line.Height + (isAfterParagraph ? paragraphSpacing : 0);
        isAfterParagraph = line.EndsParagraph;
    }
    return size;
}

}

// Holds the input and two stages of lines. Flow depends on text, style, width and font size;
// Placed depends on the box as well and is made from a copy of Flow.
struct TextLayout::Content {
    // What happens at the given width. None breaks between words and inside a word that is too
    // long, Word just between words, Character anywhere between characters, and Ellipsis keeps a
    // single line.
    enum class Cut { None, Ellipsis, Character, Word };

    std::string Source;
    TextStyle Style;
    Vec2 Box;

    // Everything below is worked out when it is asked for.
    Reused<TaggedText> Parsed;
    std::optional<Vec2> NaturalSize;            // Without a limit to the width.
    std::optional<std::pair<float, Vec2>> BrokenSize;   // Size for the width that was last asked for.
    Reused<std::vector<Line>> Flow;      // All lines, for this width and font size:
    float FlowWidth = 0;
    float FlowFontSize = 0;
    Reused<std::vector<Line>> Placed;    // What is shown in the box.
    float FontSize = 0;
    bool IsTruncated = false;
    bool HasCarets = false; // Places in the text have been asked for, which a simple line doesn't know.

    // The parsed text stays, as it depends on the source and IsRich alone.
    void ForgetLines()
    {
        NaturalSize.reset();
        BrokenSize.reset();
        Flow.IsValid = false;
        Placed.IsValid = false;
    }

    void NeedCarets()
    {
        // The first request discards the simple lines, and HasCarets then keeps AsSimpleLine from
        // making new ones. It is not set back, so later requests cost nothing.
        if (!std::exchange(HasCarets, true))
            ForgetLines();
    }

    TaggedText const& Text()
    {
        auto& text = Parsed.Value;
        if (Parsed.IsValid)
            return text;
        // Such a text has nothing to parse. Its empty list of spans stands for one stretch in the
        // style's own font.
        if (Source.find('<') == std::string::npos && SimpleLine::IsLatin(Source)) {
            text.Text = Source;
            text.Spans.clear();
            text.Links.clear();
        } else {
            text = Style.IsRich ? TaggedText::Parse(Source) : TaggedText::Literal(Source);
        }
        Parsed.IsValid = true;
        return text;
    }

    float LargestFontSize() const { return Style.AutoSize ? Style.MaxSize : Style.Size; }

    float SizeOfSpan(TextSpan const* span, float fontSize) const
    {
        // A span's own size is fixed, whatever AutoSize chooses, while a factor follows: 0.5 at a
        // font size of 24 gives 12.
        return !span ? fontSize : span->Size > 0 ? span->Size : fontSize * span->SizeFactor;
    }

    FontKey FontOf(TextSpan const* span, float fontSize) const
    {
        FontKey key{Style.Font, SizeOfSpan(span, fontSize), NearestWeight(Style.Weight), Style.IsItalic};
        if (!span)
            return key;
        if (span->Weight > 0)
            key.Weight = NearestWeight(span->Weight);
        // The icon font is the one that replaces the family. Any other font name just sets the
        // weight, even over a weight that the span asks for.
        if (span->Font == Fonts::Icons)
            key.Family = span->Font;
        else if (!span->Font.empty())
            key.Weight = 500;                   // Texts name the book weight of an older typeface.
        // A span can add italics to the style but not take them away.
        key.IsItalic |= span->IsItalic;
        return key;
    }

    // Shapes the text from start to end, followed by the tail.
    PangoLayoutRef Shape(
        int start, int end, float fontSize, float width, Cut cut = Cut::None, std::string_view tail = {})
    {
        auto const& text = Text();
        PangoLayoutRef result(pango_layout_new(Fonts::Context(Style.IsRightToLeft)));
        auto* const layout = result.Get();
        // Pango copies the text, so a part of the plain text can be passed by pointer and length.
        // A tail needs a joined string first.
        if (tail.empty())
            pango_layout_set_text(layout, text.Text.data() + start, end - start);
        else
            pango_layout_set_text(
                layout, (text.Text.substr(size_t(start), size_t(end - start)) + std::string(tail)).c_str(), -1);
        pango_layout_set_font_description(layout, DescriptionOf(FontOf(nullptr, fontSize)));
        // Keeps the direction of the context; by default Pango would take it from the first
        // letters of each paragraph.
        if (Style.IsRightToLeft)
            pango_layout_set_auto_dir(layout, FALSE);

        PangoAttrList* attributes = nullptr;
        // The list takes over each attribute, and the layout then holds its own reference to the
        // list, so the one from here is released below.
        auto const add = [&](PangoAttribute* attribute, int from, int to) {
            if (!attributes)
                attributes = pango_attr_list_new();
            attribute->start_index = guint(from);
            attribute->end_index = guint(to);
            pango_attr_list_insert(attributes, attribute);
        };
        auto const base = FontOf(nullptr, fontSize);
        for (size_t i = 0; i < text.Spans.size(); ++i) {
            auto const& span = text.Spans[i];
            // A span reaches to the start of the next one, and attributes count from the start of
            // the shaped part. For bytes 10 to 30, a span from 5 to 15 is cut to 10 to 15 and set
            // for 0 to 5.
            int const from = std::max(span.Start, start);
            int const to = std::min(i + 1 < text.Spans.size() ? text.Spans[i + 1].Start : int(text.Text.size()), end);
            if (from >= to)
                continue;
            // A stretch that reaches the end is extended without limit, so that the tail gets the
            // font of the letters before it.
            auto const key = FontOf(&span, fontSize);
            if (key != base)
                add(pango_attr_font_desc_new(DescriptionOf(key)), from - start, to == end ? G_MAXINT : to - start);
        }
        if (Style.CharacterSpacing != 0)
            add(pango_attr_letter_spacing_new(int(Style.CharacterSpacing * PANGO_SCALE)), 0, G_MAXINT);
        if (attributes) {
            pango_layout_set_attributes(layout, attributes);
            pango_attr_list_unref(attributes);
        }

        // Without a limit the layout keeps Pango's default and breaks just where the text has a
        // line break.
        if (width < Unlimited) {
            // Pango ends the program when a line is too narrow for a blank, so lines are at least a letter wide.
            float largest = fontSize;
            for (auto const& span : text.Spans)
                largest = std::max(largest, SizeOfSpan(&span, fontSize));
            width = std::max(width, largest);
            // Rounded up with one Pango unit on top, so that rounding doesn't break a line in a
            // box of exactly its width: 100 becomes 102401.
            pango_layout_set_width(layout, int(std::ceil(std::max(width, 0.f) * PANGO_SCALE)) + 1);
            pango_layout_set_wrap(layout,
                cut == Cut::Word            ? PANGO_WRAP_WORD
                    : cut == Cut::Character ? PANGO_WRAP_CHAR
                                            : PANGO_WRAP_WORD_CHAR);
            // A line break in the text doesn't start a new line in this mode, so one line comes
            // out, with the ellipsis at its end.
            if (cut == Cut::Ellipsis) {
                pango_layout_set_single_paragraph_mode(layout, TRUE);
                pango_layout_set_ellipsize(layout, PANGO_ELLIPSIZE_END);
            }
            if (Style.Align == TextAlign::Justified)
                pango_layout_set_justify(layout, TRUE);
        }
        return result;
    }

    // The base is where the layout's text begins in the plain text; adding it to Pango's indices
    // gives Start and End.
    Line Measure(PangoLayoutRef const& layout, PangoLayoutLine* shaped, int base, float fontSize)
    {
        auto const& text = Text();
        Line line{layout, shaped, base, base + shaped->start_index, base + shaped->start_index + shaped->length, false,
            0, 0, 0};
        // A tail counts as text of the layout and can put End behind the plain text, hence the
        // comparison with >=. A line that was merely broken at the width ends no paragraph.
        line.EndsParagraph = line.End >= int(text.Text.size()) || text.Text[size_t(line.End)] == '\n';

        int width = 0;
        // The sum of the advances, by which AddTo and AddBounds also move from glyph to glyph and
        // from run to run.
        for (auto* run = shaped->runs; run; run = run->next)
            width += pango_glyph_string_get_width(static_cast<PangoLayoutRun*>(run->data)->glyphs);
        line.Width = ToUnits(width);
        MeasureHeight(line, fontSize);
        return line;
    }

    // The tallest text of the line decides, never a fallback font: lines keep their distance with and without emoji.
    void MeasureHeight(Line& line, float fontSize)
    {
        auto const& text = Text();
        float largest = fontSize;
        if (!text.Spans.empty()) {
            auto const* span = text.SpanAt(line.Start);
            // Replaces the base size instead of competing with it, so a line entirely in small
            // text becomes lower. The loop then adds the spans that start within the line.
            largest = SizeOfSpan(span, fontSize);
            for (++span; span < text.Spans.data() + text.Spans.size() && span->Start < line.End; ++span)
                largest = std::max(largest, SizeOfSpan(span, fontSize));
        }
        // The line height is meant for Style.Size and grows with the text: 30 at size 20 is a
        // factor of 1.5, so a line whose largest text is 40 becomes 60 high.
        auto const& metrics = Fonts::MetricsOf(Style.Font);
        line.Height =
            largest * (Style.LineHeight > 0 && Style.Size > 0 ? Style.LineHeight / Style.Size : metrics.Height());
        // Half of the extra space goes above the letters. With a height of 30, size 20, and
        // metrics of 1.2 for the height and 0.9 for the ascent, the baseline is (30 - 24) / 2 + 18
        // = 21 below the upper edge.
        line.Baseline = (line.Height - metrics.Height() * largest) / 2 + metrics.Ascent * largest;
    }

    // The whole text as a simple line, if it is one.
    std::optional<Line> AsSimpleLine(float fontSize)
    {
        auto const& text = Text();
        auto const font = FontOf(nullptr, fontSize);
        // A simple line has one font and knows no positions. Spans that differ just in ink,
        // alignment or link are no obstacle, since those are looked up by offset later.
        if (HasCarets || Style.IsRightToLeft || Style.CharacterSpacing != 0
            || std::ranges::any_of(text.Spans, [&](TextSpan const& span) { return FontOf(&span, fontSize) != font; }))
            return std::nullopt;
        // Gives nothing for a text it can't shape, which then goes to Pango.
        auto const simple = SimpleLine::Shape(text.Text, DescriptionOf(font));
        if (!simple)
            return std::nullopt;
        Line line{.Layout = {},
            .Shaped = nullptr,
            .Base = 0,
            .Start = 0,
            .End = int(text.Text.size()),
            .EndsParagraph = true,
            .Width = ToUnits(simple->Width),
            .Height = 0,
            .Baseline = 0,
            .Simple = simple};
        MeasureHeight(line, fontSize);
        return line;
    }

    // Calls back with the font, the glyphs and the offset in the line's text of each run, from left to right.
    template<typename Visit>
    void VisitRuns(Line const& line, Visit visit) const
    {
        if (line.Simple) {
            for (auto const& run : line.Simple->Runs)
                visit(run.Font.get(), *run.Glyphs, run.Offset);
            return;
        }
        for (auto* entry = line.Shaped->runs; entry; entry = entry->next) {
            auto const& run = *static_cast<PangoLayoutRun const*>(entry->data);
            visit(run.item->analysis.font, *run.glyphs, run.item->offset);
        }
    }

    std::vector<Line> Break(float fontSize, float width, Cut cut = Cut::None)
    {
        // The layout holds the whole text, so the base is 0, and each line keeps a reference to
        // this same layout.
        auto const layout = Shape(0, int(Text().Text.size()), fontSize, width, cut);
        std::vector<Line> lines;
        for (auto* entry = pango_layout_get_lines_readonly(layout.Get()); entry; entry = entry->next)
            lines.push_back(Measure(layout, static_cast<PangoLayoutLine*>(entry->data), 0, fontSize));
        return lines;
    }

    // Most texts are narrower than their box, so the lines measured without a limit serve again.
    std::vector<Line>& LinesFor(float fontSize, float width)
    {
        // NaturalSize was measured at the largest font size and says nothing about smaller ones.
        bool const isWidest = fontSize == LargestFontSize();
        // A text 80 wide in a box of 120 is looked up as unlimited and finds the lines from
        // measuring, and further boxes that are wide enough find them too.
        if (!Style.Wraps || width < 1 || (isWidest && NaturalSize && NaturalSize->X <= width + Tolerance))
            width = Unlimited;
        if (!Flow.IsValid || FlowWidth != width || FlowFontSize != fontSize) {
            // A simple line can't be broken, so one that is too wide is shaped again by Pango.
            if (auto const line = AsSimpleLine(fontSize); line && (line->Width <= width || line->IsOneGlyph()))
                Flow.Value.assign(1, *line);
            else
                Flow.Value = Break(fontSize, width);
            Flow.IsValid = true;
            FlowWidth = width;
            FlowFontSize = fontSize;
        }
        // Refers to the cache, which the next call with another width or font size overwrites.
        return Flow.Value;
    }

    Vec2 Measured(float width)
    {
        if (width < 1)
            width = Unlimited; // The box has no size yet.
        // With AutoSize the preferred size is that of the largest font, before any shrinking.
        auto const fontSize = LargestFontSize();
        if (!NaturalSize && (width == Unlimited || !Style.Wraps))
            NaturalSize = SizeOf(LinesFor(fontSize, Unlimited), Style.ParagraphSpacing, Style.MaxLines);
        // A text that fits without breaking needs no second measurement. If the natural size isn't
        // known yet, a limited width goes straight to the broken size.
        if (NaturalSize && (!Style.Wraps || NaturalSize->X <= width + Tolerance))
            return *NaturalSize;
        if (!BrokenSize || BrokenSize->first != width)
            BrokenSize = std::pair(width, SizeOf(LinesFor(fontSize, width), Style.ParagraphSpacing, Style.MaxLines));
        return BrokenSize->second;
    }

    bool Fits(float fontSize)
    {
        auto const width = Style.Wraps ? Box.X : Unlimited;
        auto const line = AsSimpleLine(fontSize);
        // Breaks just between words: a word wider than the box then makes a line that is too wide,
        // and the font size is refused instead of the word being split.
        auto const lines = line && line->Width <= width ? std::vector{*line} : Break(fontSize, width, Cut::Word);
        // Counts all lines without a limit, as a font size that loses some of them doesn't fit.
        auto const size = SizeOf(lines, Style.ParagraphSpacing);
        return size.X <= Box.X + Tolerance && size.Y <= Box.Y + Tolerance
            && (Style.MaxLines == 0 || int(lines.size()) <= Style.MaxLines);
    }

    // Whole units, so that the atlas doesn't fill with nearly equal glyphs.
    float FittingFontSize()
    {
        float low = Style.MinSize;
        // Keeps the range valid if MaxSize is below MinSize.
        float high = std::max(Style.MaxSize, low);
        if (Fits(high))
            return high;
        // High is known not to fit, while low fits or is the minimum, which is returned even if it
        // is too large. From 10 to 20, with 16 as the largest that fits: 15 fits, 17 doesn't, 16
        // does, and 16 is returned.
        while (high - low > 1) {
            float const middle = std::floor((low + high) / 2);
            // Between 10 and 11.5 the middle is rounded down to 10 again, and the loop would not
            // end.
            if (middle <= low)
                break;
            (Fits(middle) ? low : high) = middle;
        }
        return low;
    }

    std::vector<Line>& Lines()
    {
        auto& lines = Placed.Value;
        if (Placed.IsValid)
            return lines;
        // Comes first, since the functions that cut lines shape them with FontSize.
        FontSize = Style.AutoSize ? FittingFontSize() : Style.Size;
        // A copy, because the cuts below must not reach Flow, which serves again for another box.
        lines = LinesFor(FontSize, Box.X);
        bool const hasEdges = Style.Overflow != TextOverflow::Overflow;

        size_t shown = lines.size();
        if (Style.MaxLines > 0)
            shown = std::min(shown, size_t(Style.MaxLines));
        if (hasEdges) {
            float bottom = 0;
            for (size_t i = 0; i < shown; ++i) {
                bottom += lines[i].Height + (i > 0 && lines[i - 1].EndsParagraph ? Style.ParagraphSpacing : 0);
                if (bottom > Box.Y + Tolerance && i > 0)
                    shown = i;
            }
        }
        IsTruncated = shown < lines.size();
        // At least one line is left, even for an empty text, and TextBounds, LineOf and LineAt
        // rely on it.
        lines.erase(lines.begin() + std::ptrdiff_t(shown), lines.end());

        for (size_t i = 0; i < lines.size(); ++i) {
            bool const isCutOff = IsTruncated && i + 1 == lines.size();
            bool const isTooWide = lines[i].Width > Box.X + Tolerance;
            // A line that is too wide counts as truncated even if the style lets it overflow.
            IsTruncated |= isTooWide;
            if (Style.Overflow == TextOverflow::Ellipsis && (isCutOff || isTooWide))
                lines[i] = EndInEllipsis(lines[i], isCutOff);
            else if (Style.Overflow == TextOverflow::Truncate && isTooWide)
                lines[i] = EndAtEdge(lines[i]);
        }
        auto const size = SizeOf(lines, Style.ParagraphSpacing);
        IsTruncated |= size.Y > Box.Y + Tolerance;

        // The upper edge of the first line, measured from the bottom of the box. For a text 40
        // high in a box of 100 it is 100, 70 or 40.
        float top = Style.VerticalAlign == TextVerticalAlign::Top ? Box.Y
            : Style.VerticalAlign == TextVerticalAlign::Middle    ? (Box.Y + size.Y) / 2
                                                                  : size.Y;
        for (auto& line : lines) {
            // The span at the start of the line decides for the whole line.
            auto const* const span = Text().SpanAt(line.Start);
            auto const align = span && span->Align ? *span->Align : Style.Align;
            // Negative for a line wider than the box, which then sticks out on both sides when
            // centred and on the left when aligned right.
            float const free = Box.X - line.Width;
            line.Left = align == TextAlign::Center ? free / 2 : align == TextAlign::Right ? free : 0;
            line.Top = top;
            top -= line.Height + (line.EndsParagraph ? Style.ParagraphSpacing : 0);
        }
        Placed.IsValid = true;
        return lines;
    }

    Line EndInEllipsis(Line const& line, bool isCutOff)
    {
        if (HasRightToLeft(line))
            return EndInLeftEllipsis(line);
        auto const& text = Text().Text;
        // Shaped up to the end of the paragraph, not of the line: Pango sets an ellipsis when the
        // text is too long for the width, and it can fill the line with letters of the next word.
        int const end = int(std::min(text.find('\n', size_t(line.Start)), text.size()));
        // If "Yes" is the last line shown and "No" follows as a paragraph, "Yes" alone would fit
        // and get no ellipsis, so the tail makes it "Yes…".
        bool const hasMore = isCutOff && end == line.End; // The next paragraph is what is missing.
        return Only(Shape(line.Start, end, FontSize, Box.X, Cut::Ellipsis, hasMore ? "…" : ""), line);
    }

    static bool HasRightToLeft(Line const& line)
    {
        // Odd embedding levels run from right to left. A simple line has no shaped runs and
        // answers false.
        for (auto* entry = line.Shaped ? line.Shaped->runs : nullptr; entry; entry = entry->next) {
            if (static_cast<PangoLayoutRun*>(entry->data)->item->analysis.level % 2 == 1)
                return true;
        }
        return false;
    }

    // Pango would put the ellipsis on the right, where such a text begins. The mark behind it keeps it with the letters
    // before.
    Line EndInLeftEllipsis(Line const& line)
    {
        auto const upTo = [&](int cut) {
            auto result = Only(Shape(line.Start, cut, FontSize, Unlimited, Cut::None, "…\u200F"), line);
            // Measure has counted the bytes of the tail as text of the line; the real end is the
            // cut.
            result.End = cut;
            return result;
        };
        auto const fits = [&](int cut) { return upTo(cut).Width <= Box.X + Tolerance; };
        // Twice as far each time: little of a long message shows in one line.
        std::vector<int> cuts{line.Start};
        // The cuts are character boundaries, and their number grows from 1 to 2, 4 and 8 until the
        // last one is too wide or reaches the end of the line.
        do {
            for (size_t count = cuts.size(); count > 0 && cuts.back() < line.End; --count)
                cuts.push_back(TextBoundaries::NextCharacter(Text().Text, cuts.back()));
        } while (cuts.back() < line.End && fits(cuts.back()));
        // A binary search, which takes it that a longer text is wider. It leaves out the first
        // cut, so there is one to go back to even if nothing but the ellipsis has room.
        auto const tooFar = std::partition_point(cuts.begin() + 1, cuts.end(), fits);
        return upTo(*std::prev(tooFar));
    }

    Line EndAtEdge(Line const& line)
    {
        // Breaks at the last character that has room and keeps the first of the resulting lines.
        return Only(Shape(line.Start, line.End, FontSize, Box.X, Cut::Character), line);
    }

    Line Only(PangoLayoutRef const& layout, Line const& original)
    {
        auto line = Measure(layout, pango_layout_get_line_readonly(layout.Get(), 0), original.Start, FontSize);
        // The tail may have put the end behind the plain text.
        line.End = std::min(line.End, int(Text().Text.size()));
        // Height, baseline and paragraph end stay as they were, since the number of lines that fit
        // was worked out with them.
        line.Height = original.Height;
        line.Baseline = original.Baseline;
        line.EndsParagraph = original.EndsParagraph;
        return line;
    }

    Line const& LineOf(int position)
    {
        auto const& lines = Lines();
        // Finds the last line that starts at or before the position: with starts at 0, 12 and 30,
        // position 11 is on the first line and 12 on the second. Leaving out the first line in the
        // search gives it any smaller position.
        auto const next = std::upper_bound(
            lines.begin() + 1, lines.end(), position, [](int at, Line const& line) { return at < line.Start; });
        return *std::prev(next);
    }

    Line const& LineAt(float y)
    {
        // From top to bottom, the first line whose lower edge isn't above the point. A point above
        // the text gets the first line, one below it the last, and one in the gap between
        // paragraphs the line under the gap.
        auto const& lines = Lines();
        for (auto const& line : lines) {
            if (y >= line.Top - line.Height)
                return line;
        }
        return lines.back();
    }

    void AddBounds(std::vector<Rect>& result, Line const& line, int from, int to)
    {
        // From here on, positions are indices in the layout's text, as in the items of the runs.
        from = line.ToShaped(from);
        to = line.ToShaped(to);
        auto const* const text = pango_layout_get_text(line.Layout.Get());
        float left = line.Left;
        // Runs come in their order on screen. Where directions mix, their offsets jump, so one
        // range can need several boxes on a line.
        for (auto* entry = line.Shaped->runs; entry; entry = entry->next) {
            auto* const run = static_cast<PangoLayoutRun*>(entry->data);
            auto* const item = run->item;
            int const first = std::max(from, item->offset);
            int const last = std::min(to, item->offset + item->length);
            if (first < last) {
                int x1 = 0, x2 = 0;
                pango_glyph_string_index_to_x(
                    run->glyphs, text + item->offset, item->length, &item->analysis, first - item->offset, FALSE, &x1);
                // The range ends at the trailing edge of its last character, which is asked for by
                // that character's start. In a right-to-left run this edge lies on the left.
                auto const* const lastCharacter = g_utf8_prev_char(text + last);
                pango_glyph_string_index_to_x(run->glyphs, text + item->offset, item->length, &item->analysis,
                    int(lastCharacter - text) - item->offset, TRUE, &x2);
                auto const [low, high] = std::minmax(left + ToUnits(x1), left + ToUnits(x2));
                Rect const box{low, line.Top - line.Height, high - low, line.Height};
                // Joins boxes that touch on the same line, so a range across several fonts becomes
                // one box.
                if (!result.empty() && result.back().Y == box.Y && std::abs(result.back().Right() - box.X) < Tolerance)
                    result.back().Width = box.Right() - result.back().X;
                else
                    result.push_back(box);
            }
            left += ToUnits(pango_glyph_string_get_width(run->glyphs));
        }
    }

    std::vector<Rect> Bounds(int from, int to)
    {
        // Before Lines, which would otherwise return a simple line without runs to measure. An
        // empty range yields no boxes.
        NeedCarets();
        std::vector<Rect> result;
        for (auto const& line : Lines()) {
            if (from < line.End && to > line.Start)
                AddBounds(result, line, from, to);
        }
        return result;
    }

    // Calls back with the bounds of every stretch of every link, until it answers false.
    template<typename Visit>
    void VisitLinks(Visit visit)
    {
        // Bounds may rebuild the lines but leaves the parsed text alone, so this reference stays
        // valid during the loop.
        auto const& text = Text();
        for (size_t i = 0; i < text.Spans.size(); ++i) {
            // A negative number means no link; others are indices into Links.
            if (text.Spans[i].Link < 0)
                continue;
            int const end = i + 1 < text.Spans.size() ? text.Spans[i + 1].Start : int(text.Text.size());
            for (auto const& box : Bounds(text.Spans[i].Start, end)) {
                if (!visit(text.Links[size_t(text.Spans[i].Link)], box))
                    return;
            }
        }
    }
};

TextLayout::TextLayout() : _content(std::make_unique<Content>()) {}
// Defined here, where Content is complete and can be destroyed.
TextLayout::~TextLayout() = default;
// The moved layout is left without content, so it may just be destroyed or assigned to.
TextLayout::TextLayout(TextLayout&&) noexcept = default;
TextLayout& TextLayout::operator=(TextLayout&&) noexcept = default;

void TextLayout::SetText(std::string_view text)
{
    if (_content->Source == text)
        return;
    _content->Source = text;
    _content->Parsed.IsValid = false;
    _content->ForgetLines();
}

void TextLayout::SetStyle(TextStyle const& style)
{
    auto& current = _content->Style;
    // Copied before the comparison, so that a new colour alone keeps the lines; AddTo reads it
    // when it draws.
    current.Color = style.Color; // A colour moves nothing.
    if (current == style)
        return;
    // Has to be compared while the old style is still there.
    if (current.IsRich != style.IsRich)
        _content->Parsed.IsValid = false;
    _content->ForgetLines();
    current = style;
}

std::string const& TextLayout::Text() const { return _content->Source; }
TextStyle const& TextLayout::Style() const { return _content->Style; }
std::string const& TextLayout::PlainText() const { return _content->Text().Text; }
Vec2 TextLayout::PreferredSize() const { return _content->Measured(Unlimited); }
Vec2 TextLayout::PreferredSize(float width) const { return _content->Measured(width); }

void TextLayout::SetBox(Vec2 size)
{
    if (_content->Box == size)
        return;
    _content->Box = size;
    // Flow remembers its own width, so a box that changes just in height, without AutoSize, needs
    // no new breaking.
    _content->Placed.IsValid = false;
}

int TextLayout::LineCount() const { return int(_content->Lines().size()); }

bool TextLayout::IsTruncated() const
{
    // Called for its side effect: IsTruncated and FontSize are set while the lines are placed.
    _content->Lines();
    return _content->IsTruncated;
}

float TextLayout::RenderedSize() const
{
    _content->Lines();
    return _content->FontSize;
}

Rect TextLayout::TextBounds() const
{
    auto const& lines = _content->Lines();
    float left = lines[0].Left, right = left;
    for (auto const& line : lines) {
        left = std::min(left, line.Left);
        right = std::max(right, line.Left + line.Width);
    }
    return Rect::FromCorners({left, lines.back().Top - lines.back().Height}, {right, lines[0].Top});
}

std::string TextLayout::LinkAt(Vec2 point) const
{
    std::string result;
    _content->VisitLinks([&](std::string const& id, Rect const& box) {
        // True goes on to the next box; the first one that contains the point ends the search.
        // Without a hit the result stays empty.
        if (!box.Contains(point))
            return true;
        result = id;
        return false;
    });
    return result;
}

std::vector<Rect> TextLayout::LinkBounds(std::string_view id) const
{
    std::vector<Rect> result;
    // A link gives several boxes if it wraps or its id occurs more than once.
    _content->VisitLinks([&](std::string const& other, Rect const& box) {
        if (other == id)
            result.push_back(box);
        return true;
    });
    return result;
}

int TextLayout::PositionAt(Vec2 point) const
{
    _content->NeedCarets();
    auto const& line = _content->LineAt(point.Y);
    int index = 0, trailing = 0;
    // Pango returns the start of the character under the point, and how many characters to go on
    // if the point is in its second half. For an é at bytes 4 and 5, the right half gives 4 and 1,
    // and so position 6.
    pango_layout_line_x_to_index(line.Shaped, int((point.X - line.Left) * PANGO_SCALE), &index, &trailing);
    auto const* const text = pango_layout_get_text(line.Layout.Get());
    auto const* const place = g_utf8_offset_to_pointer(text + index, trailing);
    // An ellipsis has indices of its own behind the text; the limits bring them back to the line's
    // end.
    int const position = std::clamp(line.Base + int(place - text), line.Start, line.End);
    // The end of a broken line is the start of the next one: stay before the blank on which it broke.
    if (position == line.End && !line.EndsParagraph && position > line.Start)
        return TextBoundaries::PreviousCharacter(PlainText(), position);
    return position;
}

Rect TextLayout::CaretAt(int position) const
{
    _content->NeedCarets();
    auto const& line = _content->LineOf(position);
    auto const& metrics = Fonts::MetricsOf(_content->Style.Font);
    // Read after LineOf, which has the font size worked out.
    float const size = _content->FontSize;
    float const baseline = line.Top - line.Baseline;
    // The height comes from the font, not from the line, so a large line height doesn't stretch
    // the caret.
    return {line.XAt(position), baseline - metrics.Descent * size, 0, metrics.Height() * size};
}

std::vector<Rect> TextLayout::SelectionBounds(int from, int to) const
{
    return from <= to ? _content->Bounds(from, to) : _content->Bounds(to, from);
}

int TextLayout::PreviousPosition(int position) const
{
    return TextBoundaries::PreviousCharacter(PlainText(), position);
}
int TextLayout::NextPosition(int position) const { return TextBoundaries::NextCharacter(PlainText(), position); }
int TextLayout::LineStart(int position) const { return _content->LineOf(position).Start; }

int TextLayout::LineEnd(int position) const
{
    auto const& line = _content->LineOf(position);
    // The end of a broken line is the start of the next, and LineOf would find that one. For "one
    // two" broken after the blank, End is 4 and the result 3. An empty line has no character to
    // step back over.
    return line.EndsParagraph || line.End == line.Start ? line.End : PreviousPosition(line.End);
}

void TextLayout::AddTo(Mesh& mesh, Vec2 offset, float pixelsPerUnit) const
{
    auto& content = *_content;
    auto const& text = content.Text();
    // Glyphs are placed in pixels, and this factor turns the results back into units for the mesh.
    float const unit = 1 / pixelsPerUnit;

    for (auto const& line : content.Lines()) {
        float pen = (offset.X + line.Left) * pixelsPerUnit;
        // Whole pixels vertically, whereas the horizontal place below keeps fractions of a pixel.
        float const baseline = std::round((offset.Y + line.Top - line.Baseline) * pixelsPerUnit);
        content.VisitRuns(line, [&](PangoFont* runFont, PangoGlyphString const& run, int runOffset) {
            auto& font = GlyphFont::Get(runFont, pixelsPerUnit);
            // Remembered from glyph to glyph, so the ink is worked out again just where the span
            // changes.
            TextSpan const* span = nullptr;
            Color32 ink = content.Style.Color;
            for (int i = 0; i < run.num_glyphs; ++i) {
                auto const& shaped = run.glyphs[i];
                float const advance = ToUnits(shaped.geometry.width) * pixelsPerUnit;
                if (!text.Spans.empty()) {
                    // Clusters count from the start of the run, the run from the start of the
                    // layout, and Base from the start of the plain text.
                    auto const* const own = text.SpanAt(line.Base + runOffset + run.log_clusters[i]);
                    if (own != span) {
                        span = own;
                        ink = span->Ink ? span->Ink->WithAlpha(span->Ink->A * content.Style.Color.A)
                                        : content.Style.Color;
                    }
                }
                // A character that no font has shows an empty box, unless there is nothing to see about it.
                bool const isUnknown = shaped.glyph & PANGO_GLYPH_UNKNOWN_FLAG;
                if (shaped.glyph != PANGO_GLYPH_EMPTY
                    && (!isUnknown || g_unichar_isgraph(shaped.glyph & ~PANGO_GLYPH_UNKNOWN_FLAG))) {
                    // For an unknown character Pango stores the code point under the flag instead
                    // of a glyph. Glyph 0 is the font's own picture for missing ones.
                    uint32_t const index = isUnknown ? 0 : shaped.glyph;
                    // Counts in quarters of a pixel, and the shift by two below relies on four
                    // phases. 10.3 becomes 41, which is pixel 10 and phase 1. Rounding down also
                    // works left of zero: -0.3 becomes -1, pixel -1 and phase 3.
                    int const place = int(std::floor(
                        (pen + ToUnits(shaped.geometry.x_offset) * pixelsPerUnit) * GlyphFont::Phases + 0.5f));
                    auto const& glyph = font.Find(index, place & (GlyphFont::Phases - 1));
                    // A blank has no picture, but it is still underlined and moves the pen.
                    if (glyph.Width > 0) {
                        float const left = float(place >> 2) + glyph.Left;
                        // Pango's vertical offsets point down, so they are subtracted.
                        float const top =
                            baseline - std::round(ToUnits(shaped.geometry.y_offset) * pixelsPerUnit) + glyph.Top;
                        // A coloured glyph is drawn with white, which keeps its own colours, and
                        // takes just the transparency of the ink.
                        mesh.UseTexture(glyph.Picture.Page);
                        mesh.AddQuad(
                            {left * unit, (top - glyph.Height) * unit, glyph.Width * unit, glyph.Height * unit},
                            glyph.Picture.Part, glyph.IsColored ? Color32(255, 255, 255, ink.A) : ink);
                    }
                }
                // Drawn for each glyph over its full advance, so the pieces join into one line, go
                // on under blanks and end with the span.
                if (content.Style.IsUnderlined || (span && span->IsUnderlined)) {
                    auto const& metrics = Fonts::MetricsOf(content.Style.Font);
                    float const size = content.SizeOfSpan(span, content.FontSize) * pixelsPerUnit;
                    // At least one pixel, or the line could vanish in small text.
                    float const thickness = std::max(1.f, std::round(metrics.UnderlineThickness * size));
                    float const top = baseline + std::round(metrics.UnderlinePosition * size);
                    auto const& white = Atlas::White();
                    mesh.UseTexture(white.Page);
                    mesh.AddQuad(
                        {pen * unit, (top - thickness) * unit, advance * unit, thickness * unit}, white.Part, ink);
                }
                pen += advance;
            }
        });
    }
}

}
