/*
 * Checks which parts of a post's body become links and what each link points to. A helper parses a
 * body, compares its plain text with the original, and boils the links down to one string that the
 * cases compare.
 */
#include "Lark/Social/Model/PostParser.h"

#include <doctest/doctest.h>

#include "Stage/Text/TextLayout.h"

using namespace Lark;
using namespace Lark::Social;

namespace {

// The text with its links in brackets: "see [url:www.lark.golf|www.lark.golf]."
std::string Parse(std::string const& body, std::vector<TaggedUser> const& users = {})
{
    auto text = PostParser::ParseBody(body, users);
    std::string links;
    std::size_t start = 0;
    while ((start = text.find("<link=\"", start)) != std::string::npos) {
        auto const end = text.find("</link>", start);
        auto const quote = text.find("\">", start);
        // The 7 is the length of the opening up to and including its quote. What follows, up to
        // the closing quote, is the target, and the rest without its tags is the text shown.
        links += text.substr(start + 7, quote - start - 7) + "|"
            + Stage::RichText::Plain(text.substr(start, end - start)) + ";";
        start = end;
    }
    // Runs for each body parsed here, so markup typed by a golfer has to survive as plain text.
    CHECK(Stage::RichText::Plain(text) == body);
    return links;
}

}

TEST_CASE("Addresses, hashtags, numbers and golfers in a text become links")
{
    struct Case {
        char const* Body;
        char const* Links;
    };
    // A closing full stop or bracket stays outside the address, and a # inside it starts no
    // hashtag. A digit ends a hashtag: "#länk2" gives "#länk", and "#12" gives none. Of two
    // numbers the first is linked, with the spaces around it, and beside an address none is.
    // Quotes and angle brackets are escaped in the target, since they would otherwise end the tag
    // early.
    for (auto const& [body, links] : {
             Case{"See www.lark.golf/a?b=#c.", "url:www.lark.golf/a?b=#c|www.lark.golf/a?b=#c;"},
             Case{"HTTP://x.golf) #one", "url:HTTP://x.golf|HTTP://x.golf;hashtag:#one|#one;"},
             Case{"#länk2 a=#b #12", "hashtag:#länk|#länk;"},
             Case{"Call 555-1234 555-9876", "call: 555-1234 | 555-1234 ;"},
             Case{"www.x.golf 555-1234", "url:www.x.golf|www.x.golf;"},
             Case{"1 < 2 <b>bold</b> <link=\"route:/x\">tap</link>", ""},
             Case{"www.x.golf/\"><size=9>a", "url:www.x.golf/%22%3E%3Csize=9%3Ea|www.x.golf/\"><size=9>a;"},
         }) {
        CAPTURE(body);
        CHECK(Parse(body) == links);
    }
    CHECK(PostParser::ParseBody(" \n").empty());
    CHECK(Parse("#go" + std::string(100'000, ' ') + "x") == "hashtag:#go|#go;"); // Soon.
}

TEST_CASE("Golfers are linked where they are named")
{
    // The emoji counts as two units.
    CHECK(Parse("🏌 Nora and Bo #go", {{7, "Nora", 3}, {8, "Bo", 12}}) == "user:7|Nora;user:8|Bo;hashtag:#go|#go;");
    // A position that doesn't fit the name gives no link: from 2 only "ra" is left, and -1 lies
    // before the text.
    CHECK(Parse("Nora", {{7, "Nora", 2}, {8, "Nora", -1}}).empty());
}
