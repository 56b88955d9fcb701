#pragma once

#include "Stage/Color.h"

#include <array>
#include <initializer_list>

namespace Lark::Stage {

// Colours along a line from 0 to 1, with up to 8 keys for the colour and 8 for the alpha.
class Gradient {
public:
    struct ColorKey {
        Color Color; // Its alpha doesn't count.
        float Time = 0;
    };
    struct AlphaKey {
        float Alpha = 1;
        float Time = 0;
    };
    static constexpr int MaxKeys = 8;

    Gradient() = default;                       // White all along.
    Gradient(Color const& from, Color const& to);

    void SetKeys(ColorKey const* colors, int colorCount, AlphaKey const* alphas, int alphaCount); // Sorts by time.
    int ColorCount() const { return _colorCount; }
    ColorKey const& ColorAt(int index) const { return _colors[std::size_t(index)]; }

    Color Evaluate(float time) const;

private:
    std::array<ColorKey, MaxKeys> _colors{};
    std::array<AlphaKey, MaxKeys> _alphas{};
    int _colorCount = 1;
    int _alphaCount = 1;
};

}
