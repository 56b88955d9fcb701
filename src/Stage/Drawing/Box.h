#pragma once

#include "Stage/Drawing/Graphic.h"

#include <array>

namespace Lark::Stage {

// A box's drop shadow: offset by x and y (y downwards), and blurred over the given length.
struct Shadow {
    float X = 0;
    float Y = 0;
    float Blur = 0;
    float Spread = 0;
    Color Color = Color::Clear();

    friend constexpr bool operator==(Shadow const&, Shadow const&) = default;
};

// One radius for each corner: top left, top right, bottom right, bottom left.
struct Corners {
    std::array<float, 4> Radii{};
    friend constexpr bool operator==(Corners const&, Corners const&) = default;
};

// A rectangle with rounded corners, border and shadow: most of Lark is made of it. Color() fills it.
class Box : public Graphic {
public:
    static MemberTable const& Members();

    // A radius above half the height or width counts as the half.
    void SetRadius(float radius) { SetCorners({{radius, radius, radius, radius}}); }
    void SetCorners(Corners const& corners);
    Corners const& GetCorners() const { return _corners; }

    float BorderWidth() const { return _borderWidth; } // Inside the edge.
    Stage::Color const& BorderColor() const { return _borderColor; }
    void SetBorder(float width, Stage::Color const& color);
    void SetBorderWidth(float width) { SetBorder(width, _borderColor); }
    void SetBorderColor(Stage::Color const& color) { SetBorder(_borderWidth, color); }

    Shadow const& GetShadow() const { return _shadow; }
    void SetShadow(Shadow const& shadow);

    // A second colour at the other end of a line through the middle: 0 degrees runs from left to right, 90 from the
    // bottom to the top. Without one the box has the plain colour.
    void SetGradient(Stage::Color const& end, float degrees);
    Stage::Color const& GradientEnd() const { return _gradientEnd; }
    float GradientDegrees() const { return _gradientDegrees; }
    void SetGradientEnd(Stage::Color const& end) { SetGradient(end, _gradientDegrees); }
    void SetGradientDegrees(float degrees) { SetGradient(_gradientEnd, degrees); }

    bool HasSharpEdges() const override { return true; }

protected:
    void BuildMesh(Mesh& mesh, float pixelsPerUnit) override;

private:
    Corners _corners;
    float _borderWidth = 0;
    Stage::Color _borderColor;
    Shadow _shadow;
    bool _hasGradient = false;
    Stage::Color _gradientEnd;
    float _gradientDegrees = 0;
};

}
