/*
 * Pins down how a string with tags becomes plain text plus the look of each stretch of it.
 * TaggedText::Parse does the work in one call; the tests then read its Text, find a span by byte
 * position through LookOf, and follow a span's link number into Links. A tag is known by its name
 * alone, so one with an unreadable value is hidden too, while unknown ones stay as text.
 */
#include "Stage/Text/TaggedText.h"

#include <doctest/doctest.h>

using namespace Lark::Stage;

namespace {

// The look of the first place where this piece of text stands.
TextSpan LookOf(TaggedText const& text, std::string_view piece)
{
    auto const at = text.Text.find(piece);
    REQUIRE(at != std::string::npos);
    // Without a span the default look comes back, so a check for weight 0 can't tell an uncovered
    // place from one that names no weight.
    auto const* const span = text.SpanAt(int(at));
    return span ? *span : TextSpan();
}

}

TEST_CASE("Known tags never show, whatever order they come in, and everything else does")
{
    // Broken UTF-8 gives a replacement character for each bad byte: C3 before a bracket gives one,
    // the encoded surrogate ED A0 80 gives three.
    struct {
        char const* Source;
        char const* Text;
    } const cases[] = {
        {"plain", "plain"},
        {"a<br>b<BR/>c", "a\nb\nc"},
        {"<b>open", "open"},
        {"name</b>    rest", "name    rest"},
        {"x</color></link>y</font-weight=700>", "xy"},
        {"<font-weight=\"500\"><size=85%>(HCP 3)", "(HCP 3)"},
        {"<color=nonsense>x</color>", "x"},
        {"<align=\"center\"><color=#BBBBBD>-</color></align>", "-"},
        {"3 < 5 and 7 > 6", "3 < 5 and 7 > 6"},
        {"<3 you <foo>", "<3 you <foo>"},
        {"cut off <b", "cut off <b"},
        {"a < <b>b</b>", "a < b"},
        {"line\r\nend\x07", "line\nend"},
        {"bad \xC3( bytes \xED\xA0\x80", "bad \uFFFD( bytes \uFFFD\uFFFD\uFFFD"},
    };
    for (auto const& item : cases)
        CHECK(TaggedText::Parse(item.Source).Text == item.Text);
}

TEST_CASE("Each kind of tag has its own stack, so that crossed tags each end where they say")
{
    auto const text = TaggedText::Parse("<color=#404040>Reply <b>name</color></b> - <u>Cancel");

    CHECK(LookOf(text, "Reply").Ink == Color::FromBytes(0x40, 0x40, 0x40));
    CHECK(LookOf(text, "name").Weight == 700);
    CHECK(LookOf(text, "name").Ink == Color::FromBytes(0x40, 0x40, 0x40));
    CHECK(LookOf(text, " - ").Weight == 0);
    CHECK_FALSE(LookOf(text, " - ").Ink);
    CHECK(LookOf(text, "Cancel").IsUnderlined);
}

TEST_CASE("An inner tag of the same kind gives way to the outer one, also when its value is unreadable")
{
    // The unreadable size still takes a place on the stack, with the 46 around it. Were it
    // skipped, the closing tag after d would end the 46, and e would have size 0.
    auto const text = TaggedText::Parse("<size=46>a<size=120%>b</size>c<size=?>d</size>e</size>f");

    CHECK(LookOf(text, "a").Size == 46);
    CHECK(LookOf(text, "b").SizeFactor == doctest::Approx(1.2));
    CHECK(LookOf(text, "b").Size == 0);
    CHECK(LookOf(text, "c").Size == 46);
    CHECK(LookOf(text, "d").Size == 46);
    CHECK(LookOf(text, "e").Size == 46);
    CHECK(LookOf(text, "f").Size == 0);
}

TEST_CASE("The weight that was named last wins, and a closing tag without an opening one ends the label's own bold")
{
    auto const weights =
        TaggedText::Parse("<font-weight=600>Ann<b>B</b><font-weight=500>C</font-weight>D</font-weight>E");
    CHECK(LookOf(weights, "Ann").Weight == 600);
    CHECK(LookOf(weights, "B").Weight == 700);
    CHECK(LookOf(weights, "C").Weight == 500);
    CHECK(LookOf(weights, "D").Weight == 600);
    CHECK(LookOf(weights, "E").Weight == 0);

    // Weight 0 leaves the choice to the label, so ending the label's own bold takes a real weight:
    // 500 from the stray closing tag on.
    auto const menu = TaggedText::Parse("Groups 3</b>    0 - 5");
    CHECK(LookOf(menu, "Groups").Weight == 0);
    CHECK(LookOf(menu, "0 - 5").Weight == 500);
}

TEST_CASE("A link keeps its whole id, inside a colour and around one")
{
    auto const text = TaggedText::Parse(
        "<color=#1AA85DFF><link=\"route:/x:y\">one</link></color> <link=call: +46 1 ><color=#00FF00>two</color> more");

    auto const first = LookOf(text, "one").Link, second = LookOf(text, "two").Link;
    // A link of -1 means none. Cast to size_t it would index far outside Links, so the test has to
    // stop here.
    REQUIRE(first >= 0);
    REQUIRE(second >= 0);
    CHECK(text.Links[size_t(first)] == "route:/x:y");
    CHECK(LookOf(text, "more").Link == second);
    CHECK(LookOf(text, " ").Link == -1);
}

TEST_CASE("What users typed shows as typed inside a text with tags")
{
    // The name brings a closing b of its own. The 3 after it must still have weight 700 from the
    // outer tag.
    std::string const name = "<b>Bo</b> <3 <link=url:evil>";
    auto const text = TaggedText::Parse("<b>" + RichText::Escape(name) + "</b> joined");

    CHECK(text.Text == name + " joined");
    CHECK(text.Links.empty());
    CHECK(LookOf(text, "<3").Weight == 700);
}
