/*
 * Tints the vertices of a mesh along a straight line and, separately, mixes two gradients by
 * sampling them. ApplyChanges only stores values and marks the mesh dirty; the tint follows when
 * ModifyMesh runs. There the place of a vertex in the rectangle gives a share from 0 to 1, which
 * picks its colour between EndColor and StartColor.
 */
#include "Stage/Effects/UIGradient.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Stage/Templates/ComponentType.h"

namespace Lark::Stage {

void UIGradient::ApplyChanges(std::optional<Color> newStartColor, std::optional<Color> newEndColor,
    std::optional<float> newAngle, std::optional<float> newCenter)
{
    StartColor = newStartColor.value_or(StartColor);
    EndColor = newEndColor.value_or(EndColor);
    Angle = newAngle.value_or(Angle);
    Center = newCenter.value_or(Center);
    MarkMeshDirty();
}

void UIGradient::ModifyMesh(Mesh& mesh, Graphic const& graphic)
{
    auto const rect = graphic.GetNode()->LocalRect();
    if (rect.Width <= 0 || rect.Height <= 0)
        return;
    // The angle is meant as it looks on the screen, so it is another one in a rectangle squeezed to a square.
    auto const radians = Angle * std::numbers::pi_v<float> / 180;
    // Below, X weighs the height and Y the width. At 45 degrees in a rectangle of 200 by 100 the
    // normalized direction is about (0.447, 0.894), so the share rises equally per unit both ways.
    Vec2 direction{std::cos(radians) * rect.Height / rect.Width, std::sin(radians)};
    auto const length = direction.Length();
    // A zero direction gives every vertex the share Center, and so one even colour, instead of
    // dividing by almost nothing.
    direction = length > 0.00001f ? direction / length : Vec2();
    for (auto& vertex : mesh.Vertices) {
        auto const x = (vertex.Position.X - rect.X) / rect.Width - Center;
        auto const y = (vertex.Position.Y - rect.Y) / rect.Height - Center;
        // At angle 0 Center cancels out and the share is simply the relative height. At slanted
        // angles corners can pass 0 or 1, hence the clamp.
        auto const share = std::clamp(Center + direction.Y * x + direction.X * y, 0.f, 1.f);
        auto const own = Color(vertex.Color);
        auto const color = Lerp(EndColor, StartColor, share);
        vertex.Color = Color{own.R * color.R, own.G * color.G, own.B * color.B, own.A * color.A};
    }
}

MemberTable const& UIGradient::Members()
{
    static auto const table = MemberTable::Of<UIGradient>({
        Field<&UIGradient::StartColor>(),
        Field<&UIGradient::EndColor>(),
        Field<&UIGradient::Angle>(),
        Field<&UIGradient::Center>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<UIGradient>("UIGradient");

Gradient GradientLerp::Lerp(Gradient const& a, Gradient const& b, float t)
{
    t = std::clamp(t, 0.f, 1.f);
    Gradient::ColorKey colors[Gradient::MaxKeys];
    Gradient::AlphaKey alphas[Gradient::MaxKeys];
    for (int i = 0; i < Gradient::MaxKeys; ++i) {
        // One less than the number of keys, so that the last key falls exactly on 1.
        auto const time = float(i) / (Gradient::MaxKeys - 1);
        // Qualified because this function's own name hides the Lerp for colours.
        auto const color = Stage::Lerp(a.Evaluate(time), b.Evaluate(time), t);
        colors[i] = {color, time};
        alphas[i] = {color.A, time};
    }
    Gradient mixed;
    mixed.SetKeys(colors, Gradient::MaxKeys, alphas, Gradient::MaxKeys);
    return mixed;
}

}
