#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace Lark::Stage {

// Four channels, normally 0 to 1, not premultiplied.
struct Color {
    float R = 1;
    float G = 1;
    float B = 1;
    float A = 1;

    constexpr Color WithAlpha(float alpha) const { return {R, G, B, alpha}; }
    friend constexpr bool operator==(Color const&, Color const&) = default;

    static constexpr Color White() { return {1, 1, 1, 1}; }
    static constexpr Color Black() { return {0, 0, 0, 1}; }
    static constexpr Color Clear() { return {0, 0, 0, 0}; }

    static constexpr Color FromBytes(int r, int g, int b, int a = 255)
    {
        return {float(r) / 255, float(g) / 255, float(b) / 255, float(a) / 255};
    }

    // "#RGB", "#RRGGBB" or "#RRGGBBAA", also without "#", and the colour names of HTML's first sixteen.
    static std::optional<Color> Parse(std::string_view text);
};

constexpr Color Lerp(Color const& a, Color const& b, float t)
{
    return {a.R + (b.R - a.R) * t, a.G + (b.G - a.G) * t, a.B + (b.B - a.B) * t, a.A + (b.A - a.A) * t};
}

// The same in 8 bits a channel, as it goes to the GPU.
struct Color32 {
    uint8_t R = 255;
    uint8_t G = 255;
    uint8_t B = 255;
    uint8_t A = 255;

    Color32() = default;
    constexpr Color32(uint8_t r, uint8_t g, uint8_t b, uint8_t a) : R(r), G(g), B(b), A(a) {}
    Color32(Color const& color); // Clamps and rounds, halves to even.

    constexpr operator Color() const { return Color::FromBytes(R, G, B, A); }
    friend constexpr bool operator==(Color32 const&, Color32 const&) = default;
};

}
