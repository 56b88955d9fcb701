#pragma once

#include "Stage/Drawing/Graphic.h"

#include <array>

namespace Lark::Stage {

// The soft shadow of a box, measured as on a drawing board: moved by x and y (y downwards), blurred over this length.
struct Shadow {
    float X = 0;
    float Y = 0;
    float Blur = 0;
    float Spread = 0;
    Color Color = Color::Clear();

    friend constexpr bool operator==(Shadow const&, Shadow const&) = default;
};

// A rectangle with rounded corners, border and shadow: most of Lark is made of it. Color() fills it.
class Box : public Graphic {
public:
    // One radius, or one for each corner: top left, top right, bottom right, bottom left.
    // A radius above half the height or width counts as the half.
    void SetRadius(float radius) { SetRadii({ radius, radius, radius, radius }); }
    void SetRadii(std::array<float, 4> const& radii);
    std::array<float, 4> const& Radii() const { return _radii; }

    float BorderWidth() const { return _borderWidth; } // Inside the edge.
    Stage::Color const& BorderColor() const { return _borderColor; }
    void SetBorder(float width, Stage::Color const& color);

    Shadow const& GetShadow() const { return _shadow; }
    void SetShadow(Shadow const& shadow);

    // A second colour at the other end of a line through the middle: 0 degrees runs from left to right, 90 from the
    // bottom to the top. Without one the box has the plain colour.
    void SetGradient(Stage::Color const& end, float degrees);
    void ClearGradient();

protected:
    void BuildMesh(Mesh& mesh, float pixelsPerUnit) override;

private:
    std::array<float, 4> _radii {};
    float _borderWidth = 0;
    Stage::Color _borderColor;
    Shadow _shadow;
    bool _hasGradient = false;
    Stage::Color _gradientEnd;
    float _gradientDegrees = 0;
};

}
