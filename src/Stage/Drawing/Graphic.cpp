/*
 * Keeps a graphic's mesh until something marks it dirty or another pixel density is asked for.
 * Changes only reset _builtFor and request a draw; GetMesh then does the work, calling BuildMesh,
 * the node's effects and the final pass over the vertices in that order.
 */
#include "Stage/Drawing/Graphic.h"

#include "Core/CachedCast.h"
#include "Stage/Drawing/Redraw.h"
#include "Stage/Scene.h"

namespace Lark::Stage {

void MeshEffect::MarkMeshDirty()
{
    for (auto const graphic : GetNode()->Graphics())
        graphic->MarkMeshDirty();
}

void Graphic::SetColor(Stage::Color const& color)
{
    if (color == _color)
        return;
    _color = color;
    MarkMeshDirty();
}

void Graphic::SetTint(Stage::Color const& tint)
{
    if (tint == _tint)
        return;
    _tint = tint;
    MarkMeshDirty();
}

Color32 Graphic::VertexColor() const
{
    return Stage::Color{_color.R * _tint.R, _color.G * _tint.G, _color.B * _tint.B, _color.A * _tint.A};
}

bool Graphic::IsHit(Vec2 worldPoint) const { return GetNode()->ContainsWorldPoint(worldPoint); }

void Graphic::MarkMeshDirty()
{
    _builtFor = 0;
    RequestDrawFor(*GetNode());
}

void Graphic::OnEnable() { MarkMeshDirty(); }

// The mesh is kept, since DrawList passes over disabled graphics.
void Graphic::OnDisable() { GetScene().RequestDraw(); }

Mesh const& Graphic::GetMesh(float pixelsPerUnit)
{
    if (_builtFor == pixelsPerUnit)
        return _mesh;
    // Set before building, so that a MarkMeshDirty during the build still leads to another one.
    _builtFor = pixelsPerUnit;
    _mesh.Clear();
    BuildMesh(_mesh, pixelsPerUnit);
    for (auto const& component : GetNode()->Components()) {
        auto const effect = CachedCast<MeshEffect>(*component);
        if (effect && effect->IsActiveAndEnabled())
            effect->ModifyMesh(_mesh, *this);
    }

    Vec2 min{1e9f, 1e9f};
    Vec2 max{-1e9f, -1e9f};
    for (auto& vertex : _mesh.Vertices) {
        auto& color = vertex.Color;
        // Comes after the effects, which therefore see colours that aren't multiplied yet. Adding
        // 127 rounds to the nearest: 200 at alpha 128 gives 100.
        auto const multiply = [&color](uint8_t channel) { return uint8_t((channel * color.A + 127) / 255); };
        color = {multiply(color.R), multiply(color.G), multiply(color.B), color.A};
        min = {std::min(min.X, vertex.Position.X), std::min(min.Y, vertex.Position.Y)};
        max = {std::max(max.X, vertex.Position.X), std::max(max.Y, vertex.Position.Y)};
    }
    _bounds = Rect::FromCorners(min, max);
    return _mesh;
}

}
