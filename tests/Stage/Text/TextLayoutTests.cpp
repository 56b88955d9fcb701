/*
 * Checks how text is measured, broken into lines, cut, aligned, hit by a pointer and turned into a
 * mesh. LayoutOf gives a TextLayout its style, text and box; the getters then answer for that
 * state, with no separate update call after a change. Positions are byte offsets into the plain
 * text, and points are in the box, with y running upwards. The expected numbers depend on the
 * fonts, so another font changes them. The last test compares two ways of drawing the same text,
 * number by number.
 */
#include "Stage/Text/TextLayout.h"

#include <doctest/doctest.h>

using namespace Lark::Stage;

namespace {

TextLayout LayoutOf(std::string_view text, Vec2 box = {1000, 600}, TextStyle style = {})
{
    TextLayout layout;
    // This replaces any line height the caller set. The heights of 66 in the tests are 1.5 times
    // the default size of 44.
    style.LineHeight = style.Size * 1.5f;
    layout.SetStyle(style);
    layout.SetText(text);
    layout.SetBox(box);
    return layout;
}

// It takes four lines in a box 400 wide at the default size; the table of cut texts counts on
// that.
constexpr std::string_view Long = "The quick brown fox jumps over the lazy dog and goes on to the next hole";

}

TEST_CASE("A text measures the same on every machine")
{
    auto const layout = LayoutOf("Hamburgefonts 0123");
    // The tolerance is relative, about 0.44 units here.
    CHECK(layout.PreferredSize().X == doctest::Approx(443.1).epsilon(0.001));
    CHECK(layout.PreferredSize().Y == 66);
}

TEST_CASE("Sizes and lines are right in the statement after a change")
{
    auto layout = LayoutOf("short");
    CHECK(layout.LineCount() == 1);
    auto const width = layout.PreferredSize().X;

    layout.SetText("short\nand longer");
    CHECK(layout.LineCount() == 2);
    CHECK(layout.PreferredSize().X > width);
    CHECK(layout.PreferredSize().Y == 132);

    layout.SetText(Long);
    CHECK(layout.PreferredSize(400).Y == layout.PreferredSize(400).Y);
    CHECK(layout.PreferredSize(400).Y > layout.PreferredSize(900).Y);
    CHECK(layout.PreferredSize(400).X <= 400);
}

TEST_CASE("A box as large as was asked for holds the text in the lines that were measured")
{
    auto layout = LayoutOf(Long);
    // The measured width comes back as the box. If it were rounded down even slightly, the last
    // word of a line would no longer fit and a line would be added.
    for (float const width : {10000.f, 700.3f, 431.7f, 260.1f}) {
        auto const size = layout.PreferredSize(width);
        layout.SetBox(size);
        CHECK(layout.LineCount() * 66 == size.Y);
        CHECK_FALSE(layout.IsTruncated());
    }
}

TEST_CASE("Lines keep their distance with emoji and other scripts, and follow the size tags")
{
    CHECK(LayoutOf("a😀日本ไทย").PreferredSize().Y == 66);
    // Each line follows its own size: 66 for the first and 22 * 1.5 = 33 for the second make 99.
    CHECK(LayoutOf("152<br><size=22>m").PreferredSize().Y == 99);
    CHECK(LayoutOf("<size=200%>1</size> m").PreferredSize().Y == 132);
    CHECK(LayoutOf("").PreferredSize().Y == 66);
}

TEST_CASE("What doesn't fit is cut as the style says")
{
    // Four lines need 264 units. With Overflow they all stay, and IsCut only tells that they
    // didn't fit; with Ellipsis a height of 140 leaves two lines, as a third would need 198.
    // MaxLines 0 sets no limit.
    struct {
        TextOverflow Overflow;
        bool Wraps;
        int MaxLines;
        Vec2 Box;
        int Lines;
        bool IsCut;
        bool IsWithin;
    } const cases[] = {
        {TextOverflow::Overflow, true, 0, {400, 66}, 4, true, false},
        {TextOverflow::Overflow, true, 0, {400, 600}, 4, false, true},
        {TextOverflow::Ellipsis, true, 0, {400, 140}, 2, true, true},
        {TextOverflow::Ellipsis, true, 3, {400, 600}, 3, true, true},
        {TextOverflow::Ellipsis, true, 0, {400, 20}, 1, true, true},        // Never nothing.
        {TextOverflow::Ellipsis, false, 0, {400, 66}, 1, true, true},
        {TextOverflow::Truncate, false, 0, {400, 66}, 1, true, true},
        {TextOverflow::Overflow, false, 0, {400, 66}, 1, true, false},
    };
    for (auto const& item : cases) {
        CAPTURE(int(item.Overflow));
        CAPTURE(item.Wraps);
        TextStyle style;
        style.Overflow = item.Overflow;
        style.Wraps = item.Wraps;
        style.MaxLines = item.MaxLines;
        auto const layout = LayoutOf(Long, item.Box, style);
        CHECK(layout.LineCount() == item.Lines);
        CHECK(layout.IsTruncated() == item.IsCut);
        auto const bounds = layout.TextBounds();
        // One line is kept even in a box 20 high, so the height is compared with at least 66.
        CHECK((bounds.Width <= item.Box.X + 0.1f && bounds.Height <= std::max(item.Box.Y, 66.f)) == item.IsWithin);
    }
}

TEST_CASE("A text that runs to the left ends in its ellipsis on the left")
{
    TextStyle style;
    style.Overflow = TextOverflow::Ellipsis;
    style.Wraps = false;
    std::string const first = "<link=first>\u05D3\u05D5\u05D3</link>";
    std::string const rest = " \u05DC\u05D5\u05D9 \u05D1\u05DF \u05D2\u05D5\u05E8\u05D9\u05D5\u05DF";
    // The same name stands alone, isolated after a left-to-right mark, and behind Latin words.
    // Hebrew runs leftwards, so its first word is at the far right each time and has to survive
    // the cut there.
    for (std::string const& text :
        {first + rest, "\u200E\u2068" + first + rest + "\u2069", "Played by " + first + rest}) {
        auto const whole = LayoutOf(text, {2000, 66}, style);
        auto const cut = LayoutOf(text, {whole.TextBounds().Width - 60, 66}, style);
        REQUIRE(cut.IsTruncated());
        CHECK(cut.TextBounds().Width < whole.TextBounds().Width - 59);
        CHECK(cut.LinkBounds("first").at(0).Right() == doctest::Approx(cut.TextBounds().Right()));
    }
}

TEST_CASE("A missing paragraph shows as an ellipsis too")
{
    TextStyle style;
    style.Overflow = TextOverflow::Ellipsis;
    style.MaxLines = 1;
    // The first line fits by itself, so only the dropped second paragraph can call for the
    // ellipsis.
    auto const cut = LayoutOf("one\ntwo", {400, 66}, style);
    auto const whole = LayoutOf("one", {400, 66}, style);
    CHECK(cut.IsTruncated());
    CHECK(cut.TextBounds().Width > whole.TextBounds().Width + 10);
}

TEST_CASE("Auto-size takes the largest size that fits and keeps to its limits")
{
    TextStyle style;
    style.AutoSize = true;
    style.MinSize = 20;
    style.MaxSize = 60;
    CHECK(LayoutOf("Hi", {400, 100}, style).RenderedSize() == 60);

    style.Wraps = false;
    auto const shrunk = LayoutOf("A name that is rather long", {400, 100}, style);
    CHECK(shrunk.RenderedSize() < 60);
    CHECK(shrunk.RenderedSize() > 20);
    CHECK(shrunk.TextBounds().Width <= 400);
    // Any smaller size would fit as well; this lower bound proves that the largest one was sought.
    CHECK(shrunk.TextBounds().Width > 370);
    CHECK(LayoutOf(Long, {400, 100}, style).RenderedSize() == 20);

    style.Wraps = true;                         // It rather shrinks than break a word.
    CHECK(LayoutOf("Unbreakableword", {200, 600}, style).LineCount() == 1);
}

TEST_CASE("Lines stand where the alignments say, each tag for its own lines")
{
    TextStyle style;
    style.Align = TextAlign::Right;
    style.VerticalAlign = TextVerticalAlign::Middle;
    // Two lines of 66 in a height of 332 leave 100 above and below, so the top is at 332 - 100 =
    // 232. Position 5 ends the first line at the right edge, and 6 starts the second, which its
    // tag puts at 0.
    auto const layout = LayoutOf("right\n<align=left>left</align>", {500, 332}, style);

    CHECK(layout.TextBounds().Top() == doctest::Approx(232));
    CHECK(layout.CaretAt(5).X == doctest::Approx(500));
    CHECK(layout.CaretAt(6).X == 0);
}

TEST_CASE("Every caret place is found again from the point where it is drawn")
{
    for (auto const* const source : {"Two words 👨‍👩‍👧 é and more\n\nlast", "abc אבג def"}) {
        auto const layout = LayoutOf(source, {300, 600});
        auto const& text = layout.PlainText();
        // The loop ends from inside, so that the place after the last character is checked too.
        for (int position = 0;; position = layout.NextPosition(position)) {
            CAPTURE(position);
            auto const caret = layout.CaretAt(position);
            // Drawn places are compared, not positions: where the direction changes, two positions
            // can share one point.
            auto const found = layout.CaretAt(layout.PositionAt({caret.X, caret.Center().Y}));
            CHECK(found.X == doctest::Approx(caret.X).epsilon(0.01));
            CHECK(found.Y == caret.Y);
            if (position == int(text.size()))
                break;
        }
    }
}

TEST_CASE("A click right of a broken line stays on that line")
{
    auto const layout = LayoutOf(Long, {400, 600});
    auto const first = layout.CaretAt(0);
    // The point is right of the first line's last word. If the answer were the start of the next
    // line, the caret would jump down there.
    auto const position = layout.PositionAt({399, first.Center().Y});
    CHECK(layout.CaretAt(position).Y == first.Y);
    CHECK(position == layout.LineEnd(0));
}

TEST_CASE("A selection covers its characters, in text of both directions too")
{
    // The Hebrew letters take two bytes each, from byte 4 on. The range 2 to 6 is thus the c, the
    // space and the first Hebrew letter, which is drawn rightmost of its three, so a gap parts it
    // from the space. The whole line has no gaps and gives one box.
    auto const layout = LayoutOf("abc אבג def");
    auto const whole = layout.SelectionBounds(0, int(layout.PlainText().size()));
    REQUIRE(whole.size() == 1);
    CHECK(whole[0].Width == doctest::Approx(layout.PreferredSize().X));

    // Across the change of direction it comes in two pieces.
    CHECK(layout.SelectionBounds(2, 6).size() == 2);
    auto const lines = LayoutOf(Long, {400, 600});
    CHECK(lines.SelectionBounds(3, lines.LineEnd(0) + 4).size() == 2);
}

TEST_CASE("A tap finds its link, wherever the line broke, and nothing beside it")
{
    auto const layout =
        LayoutOf("Read the <link=\"url:terms\">terms of <b>use</b> of this fine service</link> now", {420, 600});
    auto const boxes = layout.LinkBounds("url:terms");
    REQUIRE(boxes.size() >= 2);
    for (auto const& box : boxes)
        CHECK(layout.LinkAt(box.Center()) == "url:terms");
    // This is the height of the link's first line, but at the left, where the words before the
    // link stand.
    CHECK(layout.LinkAt({5, boxes[0].Center().Y}) == "");
    CHECK(layout.LinkAt({5, 10}) == "");
}

TEST_CASE("Glyphs share one texture, stand on whole pixels and keep their colours apart")
{
    TextStyle style;
    style.Color = Color::FromBytes(10, 20, 30, 128);
    auto const layout = LayoutOf("ab <color=#FF0000>c</color>😀", {600, 100}, style);
    Mesh mesh;
    // The offset comes to 1.32 and 3.08 pixels at this scale, so glyphs reach whole pixels only if
    // AddTo rounds them.
    float const pixelsPerUnit = 0.4f;
    layout.AddTo(mesh, {3.3f, 7.7f}, pixelsPerUnit);

    CHECK(mesh.Parts.size() == 1);
    // Four glyphs have four corners each; the space adds none. The c therefore starts at vertex 8
    // and the emoji at 12.
    REQUIRE(mesh.Vertices.size() == 4 * 4);
    for (auto const& vertex : mesh.Vertices) {
        auto const x = vertex.Position.X * pixelsPerUnit, y = vertex.Position.Y * pixelsPerUnit;
        CHECK(x == doctest::Approx(std::round(x)).epsilon(0.001));
        CHECK(y == doctest::Approx(std::round(y)).epsilon(0.001));
    }
    CHECK(mesh.Vertices[0].Color == Color32(10, 20, 30, 128));
    // The tag replaces the colour but keeps the style's alpha of 128. The emoji gets white, which
    // leaves its own colours as they are, with the same alpha.
    CHECK(mesh.Vertices[8].Color == Color32(255, 0, 0, 128));
    CHECK(mesh.Vertices[12].Color == Color32(255, 255, 255, 128));
}

TEST_CASE("A simple line is drawn exactly as a paragraph is")
{
    auto const draw = [](TextLayout const& layout) {
        Mesh mesh;
        layout.AddTo(mesh, {}, 1);
        std::vector<float> numbers{layout.PreferredSize().X, layout.PreferredSize().Y, float(layout.LineCount())};
        for (auto const& vertex : mesh.Vertices)
            numbers.insert(
                numbers.end(), {vertex.Position.X, vertex.Position.Y, vertex.Uv.X, vertex.Uv.Y, float(vertex.Color.R)});
        return numbers;
    };
    std::vector<std::string> texts{"", " ", "AVATAR Toffee office", " Søren Åkesson ", "+2 (14.2)", "12:30 -> 3x4",
        "#1 * 100%", "(Łódź) 18", "3 × 4", "Nora ⛳", "👍", "👩‍👩‍👧 1️⃣ 🇸🇪",
        "Par 4 · 377\u00A0m – “Lake”", "Ελλάδα, Россия, 日本", "\uE88A", "שלום 18", "18 (سلام)", "a\tb",
        "Golf\u00ADplatz", "a\u2028b", "a\u200Bb\u202Ecd", "A<color=#FF0000>V</color> <u>x</u> 😀", "A<b>V</b>",
        "two\nlines", std::string(Long)};
    for (int code = ' '; code < 0x180; ++code) {
        // Above 0x7F a character takes two bytes: 0xE9 becomes 0xC3 and 0xA9. Two bytes are enough
        // for the whole range.
        auto const one =
            code < 0x80 ? std::string{char(code)} : std::string{char(0xC0 | code >> 6), char(0x80 | code % 64)};
        // Between two neighbours a character also shows its spacing and kerning.
        texts.insert(texts.end(), {one, "T" + one + "1"});
    }
    TextStyle const styles[] = {{}, {.Size = 31, .Weight = 700, .IsUnderlined = true, .Align = TextAlign::Center},
        {.IsItalic = true, .Overflow = TextOverflow::Ellipsis, .Wraps = false}, {.Align = TextAlign::Justified},
        {.Font = "Material Icons"}, {.AutoSize = true, .MinSize = 40, .MaxSize = 44}};
    for (auto const& style : styles) {
        // Both layouts live through all the texts, so anything left over from an earlier one shows
        // as a difference. The test relies on the single CaretAt call keeping the second layout a
        // paragraph through every SetText; otherwise it would compare the simple way with itself.
        auto simple = LayoutOf("Former text", {1000, 600}, style);
        auto paragraph = LayoutOf("", {1000, 600}, style);
        paragraph.CaretAt(0); // Only paragraphs have carets.
        for (auto const& text : texts) {
            simple.SetText(text);
            paragraph.SetText(text);
            // The inner parentheses make one bool of the comparison, so doctest doesn't try to
            // print the vectors; the text is reported instead.
            CHECK_MESSAGE((draw(simple) == draw(paragraph)), text);
        }
    }
}
