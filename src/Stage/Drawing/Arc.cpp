/*
 * Stores the measures of an arc and marks the mesh dirty when they are set, so that BuildMesh
 * reads them all afresh.
 */
#include "Stage/Drawing/Arc.h"

#include "Stage/Drawing/Shapes.h"

namespace Lark::Stage {

void Arc::SetThickness(float thickness)
{
    _thickness = thickness;
    MarkMeshDirty();
}

void Arc::SetStartDegrees(float degrees)
{
    _start = degrees;
    MarkMeshDirty();
}

void Arc::SetSweepDegrees(float degrees)
{
    _sweep = degrees;
    MarkMeshDirty();
}

void Arc::SetFillAmount(float amount)
{
    // Anything that isn't above 0 becomes 0, NaN included.
    auto const clamped = amount > 0 ? std::min(amount, 1.f) : 0;
    if (clamped == _fillAmount)
        return;
    _fillAmount = clamped;
    MarkMeshDirty();
}

void Arc::SetRoundEnds(bool hasRoundEnds)
{
    _hasRoundEnds = hasRoundEnds;
    MarkMeshDirty();
}

void Arc::BuildMesh(Mesh& mesh, float pixelsPerUnit)
{
    auto const rect = GetNode()->LocalRect();
    Shapes::UsePlainColor(mesh);
    // Half the shorter side keeps the ring inside a rectangle that isn't square. The fill shortens
    // the sweep from its far end: 360 degrees at 0.25 draws 90.
    Shapes::AddArc(mesh, rect.Center(), std::min(rect.Width, rect.Height) / 2, _thickness, _start, _sweep * _fillAmount,
        _hasRoundEnds, pixelsPerUnit, VertexColor());
}

}
