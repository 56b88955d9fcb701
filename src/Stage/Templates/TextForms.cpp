/*
 * Converts values used in templates to text and back: vectors, edges, corners, curves, colors,
 * shadows and sprites. Reading splits the text into words, turns each into a number, either
 * literal or named by the theme, and picks a layout by how many there are. Colors and shadows ask
 * the theme first, so a theme name wins over a literal. Writing gives plain values, never theme
 * names. A FromText or Read that returns false leaves its target as it was.
 */
#include "Stage/Templates/TextForms.h"

#include "Stage/Templates/Theme.h"

#include <fmt/format.h>

#include <charconv>
#include <initializer_list>
#include <vector>

namespace Lark::Stage {

namespace {

// The words are views into the text, so they must not outlive it. The Shadow reader relies on this
// to find its place in the text again.
std::vector<std::string_view> Words(std::string_view text)
{
    std::vector<std::string_view> words;
    for (std::size_t i = 0; i < text.size();) {
        auto const start = text.find_first_not_of(" \t\n", i);
        if (start == text.npos)
            break;
        // The last word has no separator after it; min turns npos into the end of the text, which
        // also ends the loop.
        i = std::min(text.find_first_of(" \t\n", start), text.size());
        words.push_back(text.substr(start, i - start));
    }
    return words;
}

// A literal must fill the whole word: "12px" is not read as 12 but looked up as a theme name. On
// failure the value is 0, not what it was.
bool ReadNumber(std::string_view word, float& value)
{
    auto const end = word.data() + word.size();
    auto const result = std::from_chars(word.data(), end, value);
    if (result.ec == std::errc() && result.ptr == end)
        return true;
    auto const named = Theme::FindNumber(word);
    value = named.value_or(0);
    return named.has_value();
}

// The values of all words, or none when one is no number.
std::vector<float> Numbers(std::string_view text)
{
    std::vector<float> numbers;
    for (auto const& word : Words(text)) {
        // Callers can't tell a bad word from empty text, and needn't: they all refuse a count of
        // zero.
        if (!ReadNumber(word, numbers.emplace_back()))
            return {};
    }
    return numbers;
}

// fmt's "{}" writes the shortest form that reads back as the same float, so 4 and 0.5 give "4
// 0.5".
std::string Join(std::initializer_list<float> values)
{
    std::string result;
    for (auto const value : values)
        result += (result.empty() ? "" : " ") + fmt::format("{}", value);
    return result;
}

}

std::string ToText(Vec2 const& value) { return Join({value.X, value.Y}); }

bool FromText(std::string_view text, Vec2& value)
{
    // Saves splitting into a vector. Text with spaces around the number fails here and is handled
    // below.
    if (float number = 0; ReadNumber(text, number)) { // Most sizes and distances.
        value = {number, number};
        return true;
    }
    auto const numbers = Numbers(text);
    if (numbers.size() != 1 && numbers.size() != 2)
        return false;
    // With one number, front and back are the same element.
    value = {numbers.front(), numbers.back()};
    return true;
}

std::string ToText(Vec3 const& value) { return Join({value.X, value.Y, value.Z}); }

bool FromText(std::string_view text, Vec3& value)
{
    auto const numbers = Numbers(text);
    if (numbers.size() == 1)
        value = {numbers[0], numbers[0], numbers[0]};
    else if (numbers.size() == 3)
        value = {numbers[0], numbers[1], numbers[2]};
    else
        return false;
    return true;
}

std::string ToText(Edges const& value) { return Join({value.Left, value.Top, value.Right, value.Bottom}); }

bool FromText(std::string_view text, Edges& value)
{
    // Two numbers are horizontal, then vertical: "8 4" gives 8 left and right, 4 top and bottom.
    // Four go left, top, right, bottom, as ToText writes them, while the struct declares Right
    // before Top.
    auto const numbers = Numbers(text);
    if (numbers.size() == 1)
        value = {numbers[0], numbers[0], numbers[0], numbers[0]};
    else if (numbers.size() == 2)
        value = {numbers[0], numbers[0], numbers[1], numbers[1]};
    else if (numbers.size() == 4)
        value = {.Left = numbers[0], .Right = numbers[2], .Top = numbers[1], .Bottom = numbers[3]};
    else
        return false;
    return true;
}

std::string ToText(Corners const& value)
{
    auto const& radii = value.Radii;
    return Join({radii[0], radii[1], radii[2], radii[3]});
}

bool FromText(std::string_view text, Corners& value)
{
    auto const numbers = Numbers(text);
    if (numbers.size() == 1)
        value.Radii.fill(numbers[0]);
    else if (numbers.size() == 4)
        std::copy(numbers.begin(), numbers.end(), value.Radii.begin());
    else
        return false;
    return true;
}

// Tangents are not written; FromText derives them from the keys.
std::string ToText(AnimationCurve const& value)
{
    std::string result;
    for (auto const& key : value.Keys())
        result += (result.empty() ? "" : " ") + Join({key.Time, key.Value});
    return result;
}

bool FromText(std::string_view text, AnimationCurve& value)
{
    auto const numbers = Numbers(text);
    // At least two keys, so that slope(0) below has a segment to measure.
    if (numbers.size() < 4 || numbers.size() % 2 != 0)
        return false;
    std::vector<AnimationCurve::Key> keys;
    for (std::size_t i = 0; i < numbers.size(); i += 2) {
        // Times must rise strictly, or slope would divide by zero.
        if (i > 0 && numbers[i] <= numbers[i - 2])
            return false;
        keys.push_back({.Time = numbers[i], .Value = numbers[i + 1]});
    }
    auto const slope = [&](std::size_t i) {
        return (keys[i + 1].Value - keys[i].Value) / (keys[i + 1].Time - keys[i].Time);
    };
    for (std::size_t i = 0; i < keys.size(); ++i) {
        // The first and last key have one neighbor, so its slope counts for both sides and becomes
        // the tangent.
        auto const before = i > 0 ? slope(i - 1) : slope(0);
        auto const after = i + 1 < keys.size() ? slope(i) : before;
        // The harmonic mean of both slopes keeps the curve from overshooting its keys: 1 and 3
        // give 2 * 1 * 3 / 4 = 1.5. At a peak, a valley or beside a flat segment the product isn't
        // positive and the tangent is 0, which also avoids dividing by a zero sum.
        keys[i].InTangent = keys[i].OutTangent = before * after > 0 ? 2 * before * after / (before + after) : 0;
    }
    value = AnimationCurve(std::move(keys));
    return true;
}

std::string ToText(Color const& value)
{
    Color32 const bytes = value;
    return fmt::format("#{:02X}{:02X}{:02X}{:02X}", bytes.R, bytes.G, bytes.B, bytes.A);
}

bool FromText(std::string_view text, Color& value)
{
    auto const words = Words(text);
    if (words.empty() || words.size() > 2)
        return false;
    auto color = Theme::FindColor(words[0]);
    if (!color)
        color = Color::Parse(words[0]);
    if (!color)
        return false;
    if (words.size() == 2) {
        float percent = 0;
        if (!words[1].ends_with('%') || !ReadNumber(words[1].substr(0, words[1].size() - 1), percent))
            return false;
        // Replaces the color's own alpha rather than scaling it: "50%" sets 0.5.
        color->A = percent / 100;
    }
    value = *color;
    return true;
}

std::string ToText(Shadow const& value) { return Join({value.X, value.Y, value.Blur}) + " " + ToText(value.Color); }

bool FromText(std::string_view text, Shadow& value)
{
    if (auto const shadow = Theme::FindShadow(text)) {
        value = *shadow;
        return true;
    }
    auto const words = Words(text);
    Shadow shadow;
    if (words.size() < 4 || !ReadNumber(words[0], shadow.X) || !ReadNumber(words[1], shadow.Y)
        || !ReadNumber(words[2], shadow.Blur))
        return false;
    // The color is all the text from the fourth word on, so it may carry a percentage: "0 2 8
    // accent 50%" passes on "accent 50%". Surplus words are refused there.
    if (!FromText(text.substr(std::size_t(words[3].data() - text.data())), shadow.Color))
        return false;
    value = shadow;
    return true;
}

}

namespace Lark {

std::string ValueTypeOf<Stage::SpritePtr>::Write(void const* value)
{
    auto const& sprite = *static_cast<Stage::SpritePtr const*>(value);
    return sprite ? sprite->Name : std::string();
}

bool ValueTypeOf<Stage::SpritePtr>::Read(std::string_view text, void* value)
{
    auto sprite = Stage::Sprites::Load(text);
    // Empty text is how Write puts a null sprite, so a null result is an error only when a name
    // was given.
    if (!sprite && !text.empty())
        return false;
    *static_cast<Stage::SpritePtr*>(value) = std::move(sprite);
    return true;
}

}
