/*
 * Builds a box from back to front in one mesh: shadow, fill, border. The setters only store values
 * and mark the mesh dirty; those for corners, border and shadow skip equal values, so repeating
 * them costs no rebuild.
 */
#include "Stage/Drawing/Box.h"

#include "Stage/Drawing/Shapes.h"

#include <numbers>

namespace Lark::Stage {

void Box::SetCorners(Corners const& corners)
{
    if (corners == _corners)
        return;
    _corners = corners;
    MarkMeshDirty();
}

void Box::SetBorder(float width, Stage::Color const& color)
{
    if (width == _borderWidth && color == _borderColor)
        return;
    _borderWidth = width;
    _borderColor = color;
    MarkMeshDirty();
}

void Box::SetShadow(Shadow const& shadow)
{
    if (shadow == _shadow)
        return;
    _shadow = shadow;
    MarkMeshDirty();
}

void Box::SetGradient(Stage::Color const& end, float degrees)
{
    // The setters for the end colour or the angle alone come through here, so each of them
    // switches the gradient on.
    _hasGradient = true;
    _gradientEnd = end;
    _gradientDegrees = degrees;
    MarkMeshDirty();
}

void Box::BuildMesh(Mesh& mesh, float pixelsPerUnit)
{
    auto const rect = GetNode()->LocalRect();
    if (rect.Width <= 0 || rect.Height <= 0)
        return;
    Shapes::UsePlainColor(mesh);
    // Also scales the shadow, which fades with the fill and is left out when the fill is clear.
    auto const alpha = Color().A * Tint().A;

    if (_shadow.Color.A > 0 && alpha > 0) {
        // The shadow's y counts downwards but the rectangle's upwards, hence the minus. With Y = 4
        // and Spread = 2 the lower edge moves down by 6 and the height grows by 4.
        Rect const shadow{rect.X + _shadow.X - _shadow.Spread, rect.Y - _shadow.Y - _shadow.Spread,
            rect.Width + 2 * _shadow.Spread, rect.Height + 2 * _shadow.Spread};
        Shapes::AddShadow(mesh, shadow, _corners.Radii, _shadow.Blur, pixelsPerUnit,
            _shadow.Color.WithAlpha(_shadow.Color.A * alpha));
    }

    auto box = rect;
    auto radii = _corners.Radii;
    if (_borderWidth > 0) {
        // The fill ends under the middle of the border, so that its colour doesn't shine through at the edge.
        auto const inset = std::min({_borderWidth / 2, rect.Width / 2, rect.Height / 2});
        // A border of 4 insets the fill by 2 on each side, and a corner radius of 12 becomes 10,
        // which keeps both curves concentric. Half the box's size is the limit, so a very wide
        // border can't make the fill's size negative.
        box = {rect.X + inset, rect.Y + inset, rect.Width - 2 * inset, rect.Height - 2 * inset};
        for (auto& radius : radii)
            radius = std::max(0.f, radius - inset);
    }
    if (alpha > 0) {
        if (_hasGradient) {
            auto const angle = _gradientDegrees * std::numbers::pi_v<float> / 180;
            Vec2 const direction{std::cos(angle), std::sin(angle)};
            // The box's extent along the direction, so that the colours reach their ends exactly
            // at its outermost points. A box of 200 by 100 has 200 at 0 degrees: the left edge
            // gives -100 / 200 + 0.5 = 0 and the right edge 1. It can't be zero, since empty boxes
            // returned above.
            auto const length = std::fabs(direction.X) * rect.Width + std::fabs(direction.Y) * rect.Height;
            auto const start = VertexColor();
            auto const tint = Tint();
            Stage::Color const end{
                _gradientEnd.R * tint.R, _gradientEnd.G * tint.G, _gradientEnd.B * tint.B, _gradientEnd.A * tint.A};
            auto const paint = [&](Vec2 point) -> Color32 {
                auto const offset = point - rect.Center();
                auto const share = (offset.X * direction.X + offset.Y * direction.Y) / length + 0.5f;
                return Lerp(Stage::Color(start), end, std::clamp(share, 0.f, 1.f));
            };
            Shapes::AddRounded(mesh, box, radii, pixelsPerUnit, paint, {});
        } else {
            Shapes::AddRounded(mesh, box, radii, pixelsPerUnit, [color = VertexColor()](Vec2) { return color; }, {});
        }
    }
    // Doesn't depend on the fill's alpha, so a clear box can still show an outline. It uses the
    // full rectangle and the original radii.
    if (_borderWidth > 0) {
        auto const tint = Tint();
        Shapes::AddBorder(mesh, rect, _corners.Radii, _borderWidth, pixelsPerUnit,
            Stage::Color{
                _borderColor.R * tint.R, _borderColor.G * tint.G, _borderColor.B * tint.B, _borderColor.A * tint.A});
    }
}

}
