/*
 * Splits a line of a script into words, which callers then take from left to right. Parse takes
 * the first word as the verb, so _next already stands at the first argument. Take and TakeNumber
 * leave a word that doesn't fit, so that a caller can try another kind.
 */
#include "App/Scripting/Step.h"

#include <cctype>
#include <charconv>
#include <cmath>

namespace Lark::App {

std::optional<Step> Step::Parse(std::string_view line)
{
    auto const isSpace = [line](std::size_t at) { return std::isspace(static_cast<unsigned char>(line[at])) != 0; };
    Step step;
    // A # starts a comment only where a word could begin: in a#b it belongs to the word.
    for (std::size_t at = 0; at < line.size() && line[at] != '#';) {
        if (isSpace(at)) {
            ++at;
            continue;
        }
        Word word{.IsQuoted = line[at] == '"'};
        if (word.IsQuoted) {
            for (++at; at < line.size() && line[at] != '"'; ++at) {
                bool const isEscaped = line[at] == '\\' && at + 1 < line.size();
                at += isEscaped;
                // After a backslash, n becomes a line break and any other character stands for
                // itself, so \" doesn't end the word.
                word.Text += isEscaped && line[at] == 'n' ? '\n' : line[at];
            }
            if (at == line.size())
                return std::nullopt;
            ++at;
        } else {
            while (at < line.size() && !isSpace(at))
                word.Text += line[at++];
        }
        step._words.push_back(std::move(word));
    }
    step._verb = step.TakeText().value_or("");
    return step;
}

bool Step::Take(std::string_view keyword)
{
    bool const isNext = !IsAtEnd() && !_words[_next].IsQuoted && _words[_next].Text == keyword;
    _next += isNext;
    return isNext;
}

std::optional<std::string> Step::TakeText() { return IsAtEnd() ? std::nullopt : std::optional(_words[_next++].Text); }

std::optional<double> Step::TakeNumber()
{
    if (IsAtEnd() || _words[_next].IsQuoted)
        return std::nullopt;
    auto const& text = _words[_next].Text;
    auto const end = text.data() + text.size();
    double value = 0;
    auto const read = std::from_chars(text.data(), end, value);
    if (read.ec != std::errc() || read.ptr != end || !std::isfinite(value))
        return std::nullopt;
    ++_next;
    return value;
}

std::optional<Place> Step::TakePlace()
{
    if (IsAtEnd())
        return std::nullopt;
    auto const& word = _words[_next++];
    auto const number = TakeNumber().value_or(1);
    // Checked before the conversion to an unsigned index. "Play" 2 gives Index 1, and without a
    // number it is 0.
    if (number < 1 || number > 1000)
        return std::nullopt;
    return Place{
        .Text = word.Text, .IsText = word.IsQuoted || word.Text.starts_with("icon:"), .Index = std::size_t(number) - 1};
}

}
