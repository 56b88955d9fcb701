#pragma once

#include "Stage/Drawing/Mesh.h"

#include <array>
#include <functional>
#include <vector>

namespace Lark::Stage::Shapes {

// Top left, top right, bottom right, bottom left.
using Radii = std::array<float, 4>;

// A point of an outline and the direction that leads away from the shape.
struct EdgePoint {
    Vec2 Position;
    Vec2 Normal;
};

// Clockwise from the top left corner. The returned list is reused, and valid until the next call.
std::vector<EdgePoint> const& RoundedOutline(Rect const& box, Radii radii, float pixelsPerUnit);

// Colour of a point; for plain colours it is the same everywhere.
using Paint = std::function<Color32(Vec2)>;
// Part of a texture for a point.
using Mapping = std::function<Vec2(Vec2)>;

// Soft over one pixel at the edges.
void AddRounded(
    Mesh& mesh, Rect const& box, Radii const& radii, float pixelsPerUnit, Paint const& paint, Mapping const& map);
void AddBorder(Mesh& mesh, Rect const& box, Radii const& radii, float width, float pixelsPerUnit, Color32 color);
void AddShadow(Mesh& mesh, Rect const& box, Radii const& radii, float blur, float pixelsPerUnit, Color const& color);
// A part of a ring: starts at the top for 0 degrees and goes clockwise.
void AddArc(Mesh& mesh, Vec2 center, float radius, float width, float startDegrees, float sweepDegrees,
    bool hasRoundEnds, float pixelsPerUnit, Color32 color);

// Plain colour comes from the atlas too, so that it shares a draw call with text and icons.
void UsePlainColor(Mesh& mesh);
Vec2 PlainUv();

}
