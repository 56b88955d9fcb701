/*
 * Turns boxes, borders, shadows and arcs into triangles appended to a mesh. Boxes and borders take
 * their points from RoundedOutline and move them along the normals; AddStrip joins the rings this
 * gives. Soft edges are narrow bands whose alpha falls to zero, about one pixel wide by way of
 * pixelsPerUnit. The functions that add shapes don't choose a texture, so the mesh must already
 * use the page that PlainUv or the given mapping refers to.
 */
#include "Stage/Drawing/Shapes.h"

#include "Stage/Drawing/Atlas.h"

#include <cmath>
#include <numbers>

namespace Lark::Stage::Shapes {

namespace {

constexpr float QuarterTurn = std::numbers::pi_v<float> / 2;

// So many that the chords stay within an eighth of a pixel of the arc.
int SegmentsFor(float radius, float pixelsPerUnit, float angle = QuarterTurn)
{
    auto const pixels = radius * pixelsPerUnit;
    if (pixels < 0.5f)
        return 0;
    // The middle of a chord lies radius * (1 - cos(step / 2)) inside its arc, which is solved here
    // for the step. A radius of 8 pixels gives about 0.354, so a quarter turn of 1.571 takes 5
    // segments.
    auto const step = 2 * std::acos(1 - std::min(0.9f, 0.125f / pixels));
    return std::clamp(int(std::ceil(std::fabs(angle) / step)), 1, 96);
}

// Joins two closed rings; the modulo links the last point to the first. The step between
// neighbours of one ring is 2 or 4 where rings are interleaved in the vertex list, and 1 where
// they are stored one after the other.
void AddStrip(Mesh& mesh, uint32_t inner, uint32_t outer, uint32_t count, uint32_t step)
{
    for (uint32_t i = 0; i < count; ++i) {
        auto const next = (i + 1) % count;
        mesh.AddTriangle(inner + i * step, outer + i * step, outer + next * step);
        mesh.AddTriangle(inner + i * step, outer + next * step, inner + next * step);
    }
}

// Keeps red, green and blue, so that a fade towards it changes only the alpha.
Color32 Clear(Color32 color) { return {color.R, color.G, color.B, 0}; }

Radii Shrink(Radii const& radii, float amount)
{
    Radii result;
    for (std::size_t i = 0; i < radii.size(); ++i)
        result[i] = std::max(0.f, radii[i] - amount);
    return result;
}

// Each axis gives up at most half its size, so a box can't turn inside out: 10 by 4 inset by 3
// becomes 4 by 0.
Rect Inset(Rect const& box, float amount)
{
    auto const x = std::min(amount, box.Width / 2);
    auto const y = std::min(amount, box.Height / 2);
    return {box.X + x, box.Y + y, box.Width - 2 * x, box.Height - 2 * y};
}

}

Vec2 PlainUv()
{
    auto const& white = Atlas::White().Part;
    return {white.Left, white.Top};
}

void UsePlainColor(Mesh& mesh) { mesh.UseTexture(Atlas::White().Page); }

// A rounded corner yields one point more than it has segments, a sharp one a single point. Radii
// end at half the shorter side, where neighbouring arcs meet.
std::vector<EdgePoint> const& RoundedOutline(Rect const& box, Radii radii, float pixelsPerUnit)
{
    static std::vector<EdgePoint> points;
    points.clear();
    auto const limit = std::min(box.Width, box.Height) / 2;
    Vec2 const corners[] = {
        {box.Left(), box.Top()}, {box.Right(), box.Top()}, {box.Right(), box.Bottom()}, {box.Left(), box.Bottom()}};
    Vec2 const inwards[] = {{1, -1}, {-1, -1}, {-1, 1}, {1, 1}};
    for (std::size_t i = 0; i < 4; ++i) {
        auto const radius = std::clamp(radii[i], 0.f, std::max(0.f, limit));
        auto const segments = SegmentsFor(radius, pixelsPerUnit);
        if (segments == 0) {
            // This diagonal normal is longer than one on purpose: moving the point along it by a
            // distance shifts both adjoining edges by exactly that distance.
            points.push_back({corners[i], -inwards[i]});
            continue;
        }
        auto const center = corners[i] + inwards[i] * radius;
        // The first corner's arc runs from the left to the top.
        auto const start = 2 * QuarterTurn - float(i) * QuarterTurn;
        for (int j = 0; j <= segments; ++j) {
            auto const angle = start - QuarterTurn * float(j) / float(segments);
            Vec2 const normal{std::cos(angle), std::sin(angle)};
            points.push_back({center + normal * radius, normal});
        }
    }
    return points;
}

// With rounded corners, a fan from the centre fills the box to just inside the outline, and a
// strip across the outline fades out. The outline is the shared list, so paint and map must not
// call RoundedOutline.
void AddRounded(
    Mesh& mesh, Rect const& box, Radii const& radii, float pixelsPerUnit, Paint const& paint, Mapping const& map)
{
    if (box.Width <= 0 || box.Height <= 0)
        return;
    auto const uvAt = [&](Vec2 point) { return map ? map(point) : PlainUv(); };
    if (radii == Radii{}) {
        Vec2 const corners[] = {box.Min(), {box.Left(), box.Top()}, box.Max(), {box.Right(), box.Bottom()}};
        uint32_t first = 0;
        for (auto const& corner : corners) {
            auto const index = mesh.AddVertex(corner, paint(corner), uvAt(corner));
            if (&corner == corners)
                first = index;
        }
        mesh.AddTriangle(first, first + 1, first + 2);
        mesh.AddTriangle(first, first + 2, first + 3);
        return;
    }

    auto const& outline = RoundedOutline(box, radii, pixelsPerUnit);
    // At 2 pixels per unit this is 0.25, so the fade is half a unit wide. The limit keeps inner
    // points of tiny boxes from crossing the centre.
    auto const half = std::min({0.5f / pixelsPerUnit, box.Width / 2, box.Height / 2});
    auto const center = box.Center();
    auto const middle = mesh.AddVertex(center, paint(center), uvAt(center));
    auto const count = uint32_t(outline.size());
    for (auto const& point : outline) {
        auto const inner = point.Position - point.Normal * half;
        auto const outer = point.Position + point.Normal * half;
        auto const color = paint(inner);
        mesh.AddVertex(inner, color, uvAt(inner));
        // This vertex lies outside the box, so it takes the texture position of the outline and
        // doesn't sample beyond the mapped part.
        mesh.AddVertex(outer, Clear(color), uvAt(point.Position));
    }
    for (uint32_t i = 0; i < count; ++i)
        mesh.AddTriangle(middle, middle + 1 + i * 2, middle + 1 + (i + 1) % count * 2);
    AddStrip(mesh, middle + 1, middle + 2, count, 2);
}

// Each outline point gets four vertices from outside to inside: clear, full, full, clear. In a
// sharp box the first two coincide, and so do the last two, which leaves only the middle strip
// with any area.
void AddBorder(Mesh& mesh, Rect const& box, Radii const& radii, float width, float pixelsPerUnit, Color32 color)
{
    if (width <= 0 || box.Width <= 0 || box.Height <= 0)
        return;
    auto const uv = PlainUv();
    auto const half = 0.5f / pixelsPerUnit;
    auto const& outline = RoundedOutline(box, radii, pixelsPerUnit);
    auto const count = uint32_t(outline.size());
    auto const limit = std::min(box.Width, box.Height) / 2;
    auto const first = uint32_t(mesh.Vertices.size());
    bool const isSharp = radii == Radii{};
    for (auto const& point : outline) {
        // Where the border is wider than the corner's radius, the inner corner is sharp: its points meet there.
        auto const inwards = [&](float distance) {
            // With a radius of 4 and a distance of 6 the point ends up 2 past the arc's centre;
            // the clamp then gathers the whole arc in the corner of the box inset by 6.
            auto result = point.Position - point.Normal * distance;
            auto const inner = Inset(box, std::min(distance, limit));
            return Vec2{
                std::clamp(result.X, inner.Left(), inner.Right()), std::clamp(result.Y, inner.Bottom(), inner.Top())};
        };
        mesh.AddVertex(
            isSharp ? point.Position : point.Position + point.Normal * half, isSharp ? color : Clear(color), uv);
        mesh.AddVertex(isSharp ? point.Position : inwards(half), color, uv);
        mesh.AddVertex(inwards(isSharp ? width : width - half), color, uv);
        mesh.AddVertex(inwards(isSharp ? width : width + half), isSharp ? color : Clear(color), uv);
    }
    for (uint32_t ring = 0; ring < 3; ++ring)
        AddStrip(mesh, first + ring + 1, first + ring, count, 4);
}

void AddShadow(Mesh& mesh, Rect const& box, Radii const& radii, float blur, float pixelsPerUnit, Color const& color)
{
    if (color.A <= 0)
        return;
    if (blur <= 0) {
        AddRounded(mesh, box, radii, pixelsPerUnit, [shade = Color32(color)](Vec2) { return shade; }, {});
        return;
    }
    // Rings around the edge whose strength falls like that of a blurred edge. A blurred corner is rounder than its box.
    constexpr int Rings = 6;
    auto const uv = PlainUv();
    auto const reach = std::min({blur, box.Width / 2, box.Height / 2});
    Radii round;
    for (std::size_t i = 0; i < round.size(); ++i)
        round[i] = std::max(radii[i], blur * 0.8f);
    auto const alphaAt = [&](float distance) {
        // The share of a normal distribution beyond this distance, with half the blur as its
        // deviation. Removing the rest and stretching gives 1 at -blur, 0.5 at the edge and 0 at
        // blur, so the last ring ends without a step.
        auto const strength = 0.5f * std::erfc(distance / (blur / 2) / std::numbers::sqrt2_v<float>);
        constexpr float rest = 0.0228f; // Of a normal distribution beyond two deviations.
        return color.A * std::clamp((strength - rest) / (1 - 2 * rest), 0.f, 1.f);
    };

    auto const inner = Inset(box, reach);
    auto const innerRadii = Shrink(round, reach);
    // All rings are offsets of the inner outline, whose corners turn in few steps: nobody sees the
    // edges of something this soft.
    static std::vector<EdgePoint> points;
    points.clear();
    constexpr int Steps = 4;
    Vec2 const corners[] = {{inner.Left(), inner.Top()}, {inner.Right(), inner.Top()}, {inner.Right(), inner.Bottom()},
        {inner.Left(), inner.Bottom()}};
    Vec2 const inwards[] = {{1, -1}, {-1, -1}, {-1, 1}, {1, 1}};
    for (std::size_t i = 0; i < 4; ++i) {
        auto const radius = std::min(innerRadii[i], std::min(inner.Width, inner.Height) / 2);
        auto const center = corners[i] + inwards[i] * radius;
        // Even at radius 0 a corner gets five points in one place with different normals, which
        // spread into an arc in the outer rings.
        for (int j = 0; j <= Steps; ++j) {
            auto const angle = 2 * QuarterTurn - float(i) * QuarterTurn - QuarterTurn * float(j) / Steps;
            Vec2 const normal{std::cos(angle), std::sin(angle)};
            points.push_back({center + normal * radius, normal});
        }
    }
    auto const count = uint32_t(points.size());
    auto const middle = mesh.AddVertex(inner.Center(), color.WithAlpha(alphaAt(-reach)), uv);
    for (int ring = 0; ring <= Rings; ++ring) {
        // With a blur of 6 and a box of at least 12 by 12, the rings lie at -6, -4, -2, 0, 2, 4
        // and 6 from the edge.
        auto const distance = -reach + (reach + blur) * float(ring) / Rings;
        Color32 const shade = color.WithAlpha(alphaAt(distance));
        for (auto const& point : points)
            mesh.AddVertex(point.Position + point.Normal * (distance + reach), shade, uv);
    }
    for (uint32_t i = 0; i < count; ++i)
        mesh.AddTriangle(middle, middle + 1 + i, middle + 1 + (i + 1) % count);
    for (uint32_t ring = 0; ring < Rings; ++ring)
        AddStrip(mesh, middle + 1 + ring * count, middle + 1 + (ring + 1) * count, count, 1);
}

// Builds rows of four vertices across the ring, one row more than segments. A full ring repeats
// its first row at the end, so no index wraps around. Negative sweeps run anticlockwise.
void AddArc(Mesh& mesh, Vec2 center, float radius, float width, float startDegrees, float sweepDegrees,
    bool hasRoundEnds, float pixelsPerUnit, Color32 color)
{
    if (width <= 0 || radius <= 0 || sweepDegrees == 0)
        return;
    auto const uv = PlainUv();
    auto const half = 0.5f / pixelsPerUnit;
    auto const toAngle = [](float degrees) { return QuarterTurn - degrees * std::numbers::pi_v<float> / 180; };
    bool const isWhole = std::fabs(sweepDegrees) >= 360;
    auto const sweep = std::clamp(sweepDegrees, -360.f, 360.f);
    auto const segments = std::max(2, SegmentsFor(radius, pixelsPerUnit, sweep * std::numbers::pi_v<float> / 180));
    auto const innerRadius = std::max(0.f, radius - width);
    auto const first = uint32_t(mesh.Vertices.size());
    for (int i = 0; i <= segments; ++i) {
        auto const angle = toAngle(startDegrees + sweep * float(i) / float(segments));
        Vec2 const direction{std::cos(angle), std::sin(angle)};
        mesh.AddVertex(center + direction * (radius + half), Clear(color), uv);
        mesh.AddVertex(center + direction * (radius - half), color, uv);
        mesh.AddVertex(center + direction * (innerRadius + half), color, uv);
        // Without a hole this vertex sits at the centre in full colour, so that a filled sector
        // has no clear spot there.
        mesh.AddVertex(
            center + direction * std::max(0.f, innerRadius - half), innerRadius > 0 ? Clear(color) : color, uv);
    }
    for (uint32_t i = 0; i < uint32_t(segments); ++i) {
        for (uint32_t ring = 0; ring < 3; ++ring) {
            auto const a = first + i * 4 + ring;
            mesh.AddTriangle(a, a + 4, a + 5);
            mesh.AddTriangle(a, a + 5, a + 1);
        }
    }
    if (!hasRoundEnds || isWhole)
        return;
    auto const middle = (radius + innerRadius) / 2;
    for (auto const degrees : {startDegrees, startDegrees + sweep}) {
        auto const angle = toAngle(degrees);
        auto const point = center + Vec2{std::cos(angle), std::sin(angle)} * middle;
        auto const size = radius - innerRadius;
        // Radii as large as the square are cut to half of it, which makes a disc: radius 10 and
        // width 4 give one 4 across, 8 from the centre.
        AddRounded(mesh, {point.X - size / 2, point.Y - size / 2, size, size}, {size, size, size, size}, pixelsPerUnit,
            [color](Vec2) { return color; }, {});
    }
}

}
