/*
 * Converts colours to bytes and text to colours. Parse looks for a name first and then reads the
 * text as hexadecimal digits; both ways end in Color::FromBytes. Text that is neither gives
 * nullopt.
 */
#include "Stage/Color.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string>
#include <utility>

namespace Lark::Stage {

Color32::Color32(Color const& color)
{
    // Clamping comes first because converting a float outside the range of uint8_t is undefined.
    // 0.5 becomes 127.5 and then 128.
    auto const convert = [](float channel) { return uint8_t(std::nearbyint(std::clamp(channel, 0.f, 1.f) * 255)); };
    R = convert(color.R);
    G = convert(color.G);
    B = convert(color.B);
    A = convert(color.A);
}

std::optional<Color> Color::Parse(std::string_view text)
{
    // Names must be in lower case here, since they are compared with the lowered text. Values hold
    // red in the highest of three bytes: orange, 0xFFA500, gives 255, 165, 0.
    static constexpr std::array<std::pair<std::string_view, uint32_t>, 24> Names{{
        {"black", 0x000000},
        {"white", 0xFFFFFF},
        {"red", 0xFF0000},
        {"lime", 0x00FF00},
        {"blue", 0x0000FF},
        {"yellow", 0xFFFF00},
        {"cyan", 0x00FFFF},
        {"aqua", 0x00FFFF},
        {"magenta", 0xFF00FF},
        {"fuchsia", 0xFF00FF},
        {"gray", 0x808080},
        {"grey", 0x808080},
        {"silver", 0xC0C0C0},
        {"maroon", 0x800000},
        {"olive", 0x808000},
        {"green", 0x008000},
        {"purple", 0x800080},
        {"teal", 0x008080},
        {"navy", 0x000080},
        {"orange", 0xFFA500},
        {"brown", 0xA52A2A},
        {"darkblue", 0x0000A0},
        {"lightblue", 0xADD8E6},
        {"pink", 0xFFC0CB},
    }};
    std::string lower(text);
    std::transform(
        lower.begin(), lower.end(), lower.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; });
    for (auto const& [name, value] : Names) {
        if (lower == name)
            return FromBytes(int(value >> 16), int(value >> 8 & 255), int(value & 255));
    }

    auto digits = std::string_view(lower);
    if (digits.starts_with('#'))
        digits.remove_prefix(1);
    // This also keeps the loop below within the eight values. Four digits are a short form with
    // alpha.
    if (digits.size() != 3 && digits.size() != 4 && digits.size() != 6 && digits.size() != 8)
        return std::nullopt;
    int values[8];
    for (std::size_t i = 0; i < digits.size(); ++i) {
        auto const c = digits[i];
        if (c >= '0' && c <= '9')
            values[i] = c - '0';
        else if (c >= 'a' && c <= 'f')
            values[i] = c - 'a' + 10;
        else
            return std::nullopt;
    }
    // Alpha stays 255 when the text has only three or six digits.
    int bytes[4] = {0, 0, 0, 255};
    bool const isShort = digits.size() < 6;
    // A short digit counts twice, hence 17: "8" means "88", 8 * 17 = 136. In the long form "a5"
    // gives 10 * 16 + 5 = 165.
    for (std::size_t i = 0; i < (isShort ? digits.size() : digits.size() / 2); ++i)
        bytes[i] = isShort ? values[i] * 17 : values[i * 2] * 16 + values[i * 2 + 1];
    return FromBytes(bytes[0], bytes[1], bytes[2], bytes[3]);
}

}
