/*
 * Small helpers for colours, vectors and labels, without state except for the shared random number
 * generator. Setting an alpha or a coloured text goes through SetColor, so an unchanged colour
 * never reaches the graphic.
 */
#include "Stage/GraphicExtensions.h"

#include "Core/CollectionExtensions.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Text/Label.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <random>

namespace Lark::Stage {

namespace GraphicExtensions {

void SetColor(Graphic* graphic, Color const& color)
{
    if (graphic && !IsSame(graphic->Color(), color))
        graphic->SetColor(color);
}

void SetAlpha(Graphic* graphic, float alpha)
{
    if (graphic)
        SetColor(graphic, graphic->Color().WithAlpha(alpha));
}

bool IsSame(Color const& color, Color const& other)
{
    auto const isClose = [](float a, float b) {
        // The tolerance is relative, so 0.5 and 0.5000004 are the same. Near zero it would vanish,
        // and as the comparison is strict even two zeros would differ without this floor.
        constexpr float Smallest = 8 * std::numeric_limits<float>::min();
        return std::fabs(b - a) < std::max(0.000001f * std::max(std::fabs(a), std::fabs(b)), Smallest);
    };
    return isClose(color.A, other.A) && isClose(color.R, other.R) && isClose(color.G, other.G)
        && isClose(color.B, other.B);
}

float GetAspectRatio(RawImage const* image)
{
    auto const texture = image ? image->GetTexture() : nullptr;
    // Converted before dividing, as whole numbers would drop the fraction. A texture without
    // height also counts as 1.
    return texture && texture->Height() > 0 ? float(texture->Width()) / float(texture->Height()) : 1;
}

}

namespace ColorExtensions {

// The weights add up to 1, so white gives 1. Alpha is ignored.
float Luminance(Color const& color) { return 0.2126f * color.R + 0.7152f * color.G + 0.0722f * color.B; }

Color RandomColor()
{
    std::uniform_real_distribution<float> share;
    auto& numbers = CollectionExtensions::RandomNumbers();
    auto const red = share(numbers);
    auto const green = share(numbers);
    return {red, green, share(numbers), 1};
}

float InverseLerpPerChannel(Color const& a, Color const& b, Color const& value, bool excludeAlpha)
{
    auto const share = [](float from, float to, float at) {
        // A channel equal in both colours has no range to divide by. It gives 0 but still counts
        // in the mean: from black to pure red, a half red gives 0.5 / 3, about 0.17.
        return from == to ? 0 : std::clamp((at - from) / (to - from), 0.f, 1.f);
    };
    auto const sum = share(a.R, b.R, value.R) + share(a.G, b.G, value.G) + share(a.B, b.B, value.B);
    return excludeAlpha ? sum / 3 : (sum + share(a.A, b.A, value.A)) / 4;
}

}

namespace VectorExtensions {

Vec2 Rotate(Vec2 v, float degrees)
{
    // The functions below take radians. Turning (1, 0) by 90 degrees gives (0, 1), apart from
    // rounding.
    auto const angle = degrees * std::numbers::pi_v<float> / 180;
    return {v.X * std::cos(angle) - v.Y * std::sin(angle), v.X * std::sin(angle) + v.Y * std::cos(angle)};
}

}

namespace TextExtensions {

void SetTextWithColor(Label* text, std::string_view textToSet, Color const& color)
{
    // This call accepts null, the next line needs a label.
    GraphicExtensions::SetColor(text, color);
    text->SetText(textToSet);
}

}

}
