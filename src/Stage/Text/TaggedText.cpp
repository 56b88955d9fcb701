/*
 * Turns text with tags into plain text and a list of styled spans. Parse sends text without "<" to
 * Literal; other text is cleaned if necessary and read by a Parser. The Parser alternates between
 * stretches of text and tags: ApplyTag changes the current look, and Append starts a new span when
 * that look differs from the last span's. Escape is the counterpart: it puts a mark behind each
 * "<", which cleaning for the Parser keeps and the Parser drops again.
 */
#include "Stage/Text/TaggedText.h"

#include <algorithm>
#include <charconv>
#include <utility>

namespace Lark::Stage {

namespace {

constexpr char LiteralMark = '\x01';            // Follows a "<" that is meant as such.

char Lower(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }

bool EqualsIgnoringCase(std::string_view left, std::string_view right)
{
    return std::ranges::equal(left, right, {}, Lower, Lower);
}

std::string_view Trim(std::string_view text)
{
    while (!text.empty() && text.front() == ' ')
        text.remove_prefix(1);
    while (!text.empty() && text.back() == ' ')
        text.remove_suffix(1);
    return text;
}

// The whole text must be the number: "46" gives 46, while "46px" stops at the "p" and gives none.
std::optional<float> ParseNumber(std::string_view text)
{
    float value = 0;
    auto const [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size())
        return std::nullopt;
    return value;
}

// The length of the UTF-8 sequence that starts here, 0 when there is none.
std::size_t SequenceLength(std::string_view text, std::size_t at)
{
    // Bytes past the end read as 0, which continues no sequence, so a sequence cut off by the end
    // counts as invalid.
    auto const byte = [&](std::size_t offset) { return at + offset < text.size() ? uint8_t(text[at + offset]) : 0; };
    auto const follows = [&](std::size_t offset) { return (byte(offset) & 0xC0) == 0x80; };
    auto const first = byte(0);
    if (first < 0x80)
        return 1;
    // 0x80 to 0xC1 cannot start a sequence: they are continuation bytes or would begin an overlong
    // form. They fall through to the 0 at the end.
    if (first >= 0xC2 && first < 0xE0)
        return follows(1) ? 2 : 0;
    if (first >= 0xE0 && first < 0xF0) {
        bool const isOverlong = first == 0xE0 && byte(1) < 0xA0;
        bool const isSurrogate = first == 0xED && byte(1) >= 0xA0;
        return follows(1) && follows(2) && !isOverlong && !isSurrogate ? 3 : 0;
    }
    if (first >= 0xF0 && first < 0xF5) {
        bool const isOverlong = first == 0xF0 && byte(1) < 0x90;
        bool const isTooLarge = first == 0xF4 && byte(1) >= 0x90;
        return follows(1) && follows(2) && follows(3) && !isOverlong && !isTooLarge ? 4 : 0;
    }
    return 0;
}

bool IsUnwanted(char c, bool keepsMark)
{
    // Without the cast, bytes from 0x80 on would be negative where char is signed, and would pass
    // for control characters.
    return (uint8_t(c) < 0x20 && c != '\n' && c != '\t' && !(keepsMark && c == LiteralMark)) || c == 0x7F;
}

// True exactly when Clean would return the text unchanged, which lets callers skip that work.
bool IsClean(std::string_view text, bool keepsMark = false)
{
    for (std::size_t at = 0; at < text.size();) {
        if (IsUnwanted(text[at], keepsMark))
            return false;
        auto const length = SequenceLength(text, at);
        if (length == 0)
            return false;
        at += length;
    }
    return true;
}

std::string Clean(std::string_view text, bool keepsMark)
{
    std::string result;
    result.reserve(text.size());
    for (std::size_t at = 0; at < text.size();) {
        auto const length = SequenceLength(text, at);
        if (length == 0)
            result += "\uFFFD";
        else if (!IsUnwanted(text[at], keepsMark))
            result += text.substr(at, length);
        // An invalid byte is replaced alone and reading goes on at the next one, so a three-byte
        // sequence without its last byte becomes two U+FFFD.
        at += std::max<std::size_t>(length, 1);
    }
    return result;
}

// Reads its source once from front to back, and Run moves the result out, so a Parser serves for
// one Run. The source is a view and must outlive it.
class Parser {
public:
    explicit Parser(std::string_view source) : _source(source) {}

    TaggedText Run()
    {
        _result.Text.reserve(_source.size());
        while (_at < _source.size()) {
            // Without a further "<" the rest of the text is one stretch.
            auto const open = std::min(_source.find('<', _at), _source.size());
            Append(_source.substr(_at, open - _at));
            _at = open;
            if (_at == _source.size())
                break;
            if (_at + 1 < _source.size() && _source[_at + 1] == LiteralMark) {
                Append("<");
                _at += 2;
                continue;
            }
            // A "<" before the next ">" means that this one opens no tag. In "a < b <i>c" the
            // first "<" stays in the text and the second begins the tag.
            auto const close = _source.find_first_of("<>", _at + 1);
            bool const isTag = close != std::string_view::npos && _source[close] == '>'
                && ApplyTag(_source.substr(_at + 1, close - _at - 1));
            if (isTag) {
                _at = close + 1;
            } else {
                // Only the "<" itself is passed over, so that what follows is still searched for
                // tags.
                Append("<");
                ++_at;
            }
        }
        // A single span with the default look says no more than having no spans.
        if (_result.Spans.size() == 1 && _result.Spans[0].HasSameLook({}))
            _result.Spans.clear();
        return std::move(_result);
    }

private:
    enum class WeightTag { Bold, FontWeight };

    void Append(std::string_view text)
    {
        if (text.empty())
            return;
        // Spans arise with text, not with tags: "<b></b>" adds none, and "<b>a</b><b>b</b>" gives
        // one. "ab<b>c" gives a plain span at 0 and one of weight 700 at 2.
        if (_result.Spans.empty() || !_result.Spans.back().HasSameLook(_look)) {
            _look.Start = int(_result.Text.size());
            _result.Spans.push_back(_look);
        }
        _result.Text += text;
    }

    // False when this is no tag of ours, so that it stays in the text.
    bool ApplyTag(std::string_view tag)
    {
        bool const isClosing = tag.starts_with('/');
        if (isClosing)
            tag.remove_prefix(1);
        auto const equals = tag.find('=');
        auto name = Trim(tag.substr(0, equals));
        auto value = equals == std::string_view::npos ? std::string_view() : Trim(tag.substr(equals + 1));
        if (value.size() >= 2 && (value.front() == '"' || value.front() == '\'') && value.back() == value.front())
            value = value.substr(1, value.size() - 2);
        // Lets "<br/>" and "<br />" count as "br".
        if (name.ends_with('/'))
            name = Trim(name.substr(0, name.size() - 1));

        auto const is = [&](std::string_view known) { return EqualsIgnoringCase(name, known); };
        // The line break takes the current look, and "</br>" gives one as well.
        if (is("br"))
            Append("\n");
        else if (is("b"))
            isClosing ? CloseWeight(WeightTag::Bold) : OpenWeight(WeightTag::Bold, 700);
        else if (is("font-weight"))
            isClosing ? CloseWeight(WeightTag::FontWeight)
                      : OpenWeight(WeightTag::FontWeight, int(ParseNumber(value).value_or(0)));
        else if (is("i"))
            _look.IsItalic = Count(_italics, isClosing);
        else if (is("u"))
            _look.IsUnderlined = Count(_underlines, isClosing);
        else if (is("color"))
            _look.Ink = Stack(_colors, isClosing, Color::Parse(value));
        else if (is("size"))
            std::tie(_look.Size, _look.SizeFactor) =
                Stack(_sizes, isClosing, ParseSize(value)).value_or(std::pair(0.f, 1.f));
        else if (is("align"))
            _look.Align = Stack(_aligns, isClosing, ParseAlign(value));
        else if (is("font"))
            _look.Font = Stack(_fonts, isClosing, std::optional(std::string(value))).value_or("");
        else if (is("link"))
            _look.Link =
                Stack(_links, isClosing, isClosing ? std::nullopt : std::optional(AddLink(value))).value_or(-1);
        else
            return false;
        return true;
    }

    // A tag whose value says nothing keeps the look, and its end tag must still find something to close.
    template<typename T>
    static std::optional<T> Stack(std::vector<std::optional<T>>& stack, bool isClosing, std::optional<T> value)
    {
        // In "<size=46><size=x>a</size>b</size>" the second tag pushes 46 again. Its end tag
        // removes that copy, so "b" keeps 46, and the last end tag brings back the label's size.
        if (!isClosing)
            stack.push_back(value || stack.empty() ? value : stack.back());
        else if (!stack.empty())
            stack.pop_back();
        return stack.empty() ? std::nullopt : stack.back();
    }

    static bool Count(int& open, bool isClosing)
    {
        // Stopping at 0 keeps a surplus end tag from cancelling a later start tag: in "</i><i>a"
        // the "a" is italic.
        open = std::max(0, open + (isClosing ? -1 : 1));
        return open > 0;
    }

    void OpenWeight(WeightTag tag, int weight)
    {
        // A weight of 0, which is also what an unreadable value becomes, repeats the current one,
        // so that the end tag has an entry to remove.
        _weights.emplace_back(tag, weight > 0 ? weight : _look.Weight);
        _look.Weight = _weights.back().second;
    }

    // Both weight tags share one list, as the latest of either kind decides. An end tag removes
    // the latest entry of its own kind, even from below others: after "<b><font-weight=300>a</b>"
    // the weight is still 300.
    void CloseWeight(WeightTag tag)
    {
        auto const open =
            std::find_if(_weights.rbegin(), _weights.rend(), [&](auto const& entry) { return entry.first == tag; });
        // A reverse iterator's base() points one element further on, hence the step before it.
        if (open != _weights.rend())
            _weights.erase(std::next(open).base());
        else if (tag == WeightTag::Bold)
            _baseWeight = 500;                  // The label itself is the bold that ends here.
        _look.Weight = _weights.empty() ? _baseWeight : _weights.back().second;
    }

    // Called for start tags alone. Two links with the same id get different indices, so their
    // texts stay separate spans.
    int AddLink(std::string_view id)
    {
        _result.Links.emplace_back(id);
        return int(_result.Links.size()) - 1;
    }

    // "46" units, "85%" of the label's size.
    static std::optional<std::pair<float, float>> ParseSize(std::string_view text)
    {
        bool const isPercent = text.ends_with('%');
        if (isPercent)
            text.remove_suffix(1);
        auto const value = ParseNumber(text);
        // Written as a negation so that NaN is refused too.
        if (!value || !(*value > 0))
            return std::nullopt;
        // "46" gives (46, 1) and "85%" gives (0, 0.85), where the size of 0 makes the factor
        // count.
        return isPercent ? std::pair(0.f, *value / 100) : std::pair(*value, 1.f);
    }

    static std::optional<TextAlign> ParseAlign(std::string_view text)
    {
        if (EqualsIgnoringCase(text, "left"))
            return TextAlign::Left;
        if (EqualsIgnoringCase(text, "center"))
            return TextAlign::Center;
        if (EqualsIgnoringCase(text, "right"))
            return TextAlign::Right;
        if (EqualsIgnoringCase(text, "justified"))
            return TextAlign::Justified;
        return std::nullopt;
    }

    std::string_view _source;
    std::size_t _at = 0;
    TaggedText _result;
    TextSpan _look;                             // How the next character looks.
    std::vector<std::pair<WeightTag, int>> _weights;
    // The weight while no weight tag is open. It stays 0, the label's own, until a "</b>" without
    // a start tag makes it 500 for the rest of the text.
    int _baseWeight = 0;
    int _italics = 0;
    int _underlines = 0;
    // In these stacks an entry without a value stands for the label's own setting.
    std::vector<std::optional<Color>> _colors;
    std::vector<std::optional<std::pair<float, float>>> _sizes;
    std::vector<std::optional<TextAlign>> _aligns;
    std::vector<std::optional<std::string>> _fonts;
    std::vector<std::optional<int>> _links;
};

}

// Start is left out, because Append compares looks at different places. A new style field must be
// added here, or a change of it alone would start no span.
bool TextSpan::HasSameLook(TextSpan const& other) const
{
    return Ink == other.Ink && Size == other.Size && SizeFactor == other.SizeFactor && Weight == other.Weight
        && IsItalic == other.IsItalic && IsUnderlined == other.IsUnderlined && Align == other.Align
        && Font == other.Font && Link == other.Link;
}

TaggedText TaggedText::Parse(std::string_view text)
{
    if (text.find('<') == std::string_view::npos)
        return Literal(text);
    if (IsClean(text, /*keepsMark=*/true))
        return Parser(text).Run();
    // The cleaned copy is a temporary that lives until the end of this statement, long enough for
    // Run.
    return Parser(Clean(text, /*keepsMark=*/true)).Run();
}

TaggedText TaggedText::Literal(std::string_view text)
{
    TaggedText result;
    result.Text = IsClean(text) ? std::string(text) : CleanText(text);
    return result;
}

TextSpan const* TaggedText::SpanAt(int byteIndex) const
{
    // Finds the first span that starts after the index; the one before it covers the index. With
    // spans at 0 and 5, index 4 gives the first and 5 the second. Without spans, or for a negative
    // index, the result is null.
    auto const next = std::ranges::upper_bound(Spans, byteIndex, {}, &TextSpan::Start);
    return next == Spans.begin() ? nullptr : &*std::prev(next);
}

std::string CleanText(std::string_view text) { return Clean(text, /*keepsMark=*/false); }

std::string RichText::Plain(std::string_view text) { return TaggedText::Parse(text).Text; }

std::string RichText::Escape(std::string_view text)
{
    std::string result;
    result.reserve(text.size());
    for (char const c : text) {
        result += c;
        // A ">" needs no mark, since it means nothing without a "<" before it.
        if (c == '<')
            result += LiteralMark;
    }
    return result;
}

}
