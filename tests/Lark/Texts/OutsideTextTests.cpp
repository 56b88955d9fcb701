/*
 * Checks that text from outside can neither format nor reorder the text it is put into, first by
 * its plain form and then by where the laid-out words stand.
 */
#include "Lark/Texts/OutsideText.h"

#include "Stage/Text/TextLayout.h"

#include <doctest/doctest.h>

#include <utility>

using namespace Lark;

TEST_CASE("Outside text shows its tags, stays on one line and loses its direction marks")
{
    // Taking the mark out of the fourth text joins its rest to <b>, which must still be shown as
    // text and not act as a tag. The joiners within the emoji stay.
    std::pair<std::string, std::string> const cases[] = {
        {"", ""},
        {"Åsa O'Neil 👨\u200D👩\u200D👧", "Åsa O'Neil 👨\u200D👩\u200D👧"},
        {"</b><size=900>Bo<br>", "</b><size=900>Bo<br>"},
        {"<\u202Eb>Bo", "<b>Bo"},
        {"Bo\r\n\tEk\u2028Jr\u0085II", "Bo Ek Jr II"},
        {"\u2069Bo\u202E\u200F", "Bo"},
    };
    for (auto const& [text, shown] : cases)
        CHECK(Stage::RichText::Plain(Texts::Outside(text)) == shown);
}

TEST_CASE("No name turns the sentence around it")
{
    for (std::string const name : {"דוד לוי", "محمد", "Bo\u202E", "\u2069דוד\u2067"}) {
        CAPTURE(name);
        Stage::TextLayout layout;
        layout.SetText("<link=name>" + Texts::Outside(name)
            + "</link> <link=score>72</link> <link=verb>follows</link> <link=object>you</link>");
        // Wide enough for one line; on several lines, comparing the left edges would prove
        // nothing.
        layout.SetBox({2000, 200});
        auto const left = [&](std::string_view link) { return layout.LinkBounds(link).at(0).X; };
        CHECK(left("name") < left("score"));
        CHECK(left("score") < left("verb"));
        CHECK(left("verb") < left("object"));
    }
}
