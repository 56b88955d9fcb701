#include "Lark/Social/Model/PostParser.h"

#include <algorithm>

#include <unicode/regex.h>

#include "Core/MemberTable.h"
#include "Core/Text.h"
#include "Stage/Text/TextLayout.h"

namespace Lark::Social {

MemberTable const& TaggedUser::Members()
{
    static auto const table = MemberTable::Of<TaggedUser>({
        Field<&TaggedUser::UserId>(),
        Field<&TaggedUser::TagText>(),
        Field<&TaggedUser::Location>(),
    });
    return table;
}

namespace PostParser {

namespace {

enum class LinkType { Phone = 0, Url = 1, User = 2, Hashtag = 3 };

struct Link {
    int Index; // In 16-bit units, like all lengths here.
    icu::UnicodeString Text;
    int64_t Id = 0;
    LinkType Type;

    int EndIndex() const { return Index + Text.length(); }
    // Links that only touch count too.
    bool IntersectsWith(Link const& other) const { return other.Index <= EndIndex() && other.EndIndex() >= Index; }
};

std::string ToUtf8(icu::UnicodeString const& text)
{
    std::string result;
    text.toUTF8String(result);
    return result;
}

// What a link leads to, without the characters that would end the tag.
std::string Target(std::string const& text)
{
    std::string target;
    for (char const letter : text)
        target += letter == '"' ? "%22" : letter == '<' ? "%3C" : letter == '>' ? "%3E" : std::string(1, letter);
    return target;
}

std::string ConvertLink(Link const& link)
{
    auto const written = ToUtf8(link.Text);
    auto const text = Stage::RichText::Escape(written);
    switch (link.Type) {
    case LinkType::Phone:
        return "<link=\"call:" + Target(written) + "\"><color=#39a84e><b>" + text + "</b></color></link>";
    case LinkType::Url:
        return "<link=\"url:" + Target(written) + "\"><color=#0077e5>" + text + "</color></link>";
    case LinkType::User:
        return "<link=\"user:" + std::to_string(link.Id) + "\"><color=#39a84e><b>" + text + "</b></color></link>";
    case LinkType::Hashtag:
        return "<link=\"hashtag:" + Target(written) + "\"><b>" + text + "</b></link>";
    }
    return {};
}

struct Pattern {
    Pattern(LinkType type, char const* expression, uint32_t flags)
        : Type(type), Regex(icu::RegexPattern::compile(icu::UnicodeString::fromUTF8(expression), flags, Status))
    {
    }

    LinkType Type;
    UErrorCode Status = U_ZERO_ERROR;
    std::unique_ptr<icu::RegexPattern> Regex;
};

void AddLink(std::vector<Link>& links, Link link)
{
    auto const intersects = [&link](Link const& other) { return other.IntersectsWith(link); };
    if (std::ranges::none_of(links, intersects))
        links.push_back(std::move(link));
}

void ParseLinks(std::vector<Link>& links, icu::UnicodeString const& text, Pattern const& pattern)
{
    auto status = pattern.Status;
    std::unique_ptr<icu::RegexMatcher> const matcher(pattern.Regex ? pattern.Regex->matcher(text, status) : nullptr);
    // Thousands of blanks would keep the search for numbers busy for long.
    if (matcher)
        matcher->setTimeLimit(5, status);
    while (matcher && matcher->find(status))
        AddLink(links, {matcher->start(status), matcher->group(status), 0, pattern.Type});
}

}

std::string ParseBody(std::string_view body, std::vector<TaggedUser> const& users)
{
    static Pattern const findURLs(LinkType::Url, R"(\b(?:https?://|www\.)\S+\b)", UREGEX_CASE_INSENSITIVE);
    static Pattern const findHashtags(LinkType::Hashtag, R"((?<!=)#[\p{L}\p{N}\-_]+\p{L})", 0);
    static Pattern const findPhone(LinkType::Phone,
        R"((^|\s)(?:\+?(\d{1,3}))?([-. (\s]*(\d{2,3})[-. )\s]*)?((\d{3})[-. ]*(\d{2,4})(?:[-.x ]*(\d+))?)(\s|$))",
        UREGEX_CASE_INSENSITIVE | UREGEX_MULTILINE);

    if (Text::IsBlank(body))
        return {};
    auto const text = icu::UnicodeString::fromUTF8(icu::StringPiece(body.data(), int32_t(body.size())));
    std::vector<Link> links;
    ParseLinks(links, text, findURLs);
    ParseLinks(links, text, findHashtags);
    for (auto const& user : users)
        AddLink(links, {user.Location, icu::UnicodeString::fromUTF8(user.TagText), user.UserId, LinkType::User});
    ParseLinks(links, text, findPhone);
    std::ranges::sort(links, {}, &Link::Index);

    std::string parsed;
    int end = 0;
    for (auto const& link : links) {
        if (link.Index < end || link.EndIndex() > text.length())
            continue;
        parsed += Stage::RichText::Escape(ToUtf8(text.tempSubStringBetween(end, link.Index))) + ConvertLink(link);
        end = link.EndIndex();
    }
    return parsed + Stage::RichText::Escape(ToUtf8(text.tempSubString(end)));
}

}

}
