#pragma once

#include "Stage/Component.h"
#include "Stage/Drawing/Mesh.h"

namespace Lark::Stage {

class Graphic;

// Changes the triangles of the graphics on its node, each time that they are built.
class MeshEffect : public Component {
public:
    virtual void ModifyMesh(Mesh& mesh, Graphic const& graphic) = 0;

protected:
    void MarkMeshDirty(); // Has the mesh built again before the next frame is drawn.
    void OnEnable() override { MarkMeshDirty(); }
    void OnDisable() override { MarkMeshDirty(); }
};

// Something drawn in its node's rectangle. Its mesh is built on first use and rebuilt only after a change.
class Graphic : public Component {
public:
    static MemberTable const& Members();

    Stage::Color const& Color() const { return _color; }
    void SetColor(Stage::Color const& color); // Does nothing when it is the same.
    void SetAlpha(float alpha) { SetColor(_color.WithAlpha(alpha)); }

    // Multiplies the colour, for the states of a control. It leaves Color() alone.
    Stage::Color const& Tint() const { return _tint; }
    void SetTint(Stage::Color const& tint);

    // Whether it is hit by pointers; a click then goes to the nearest handler up the tree.
    bool CatchesPointer = true;
    // Whether it can show where its node is far away, as a text does that is longer than its field.
    bool ReachesFar = false;
    virtual bool IsHit(Vec2 worldPoint) const;

    void MarkMeshDirty();
    Mesh const& GetMesh(float pixelsPerUnit); // Built if needed, colours premultiplied.
    Rect const& MeshBounds() const { return _bounds; } // Of the last built mesh, in the node's space.

    // A graphic that moves by whole pixels, so that it stays sharp.
    virtual bool SnapsToPixels() const { return false; }
    // A graphic whose edges lie on whole pixels, so that lines and neighbours are sharp on every screen.
    virtual bool HasSharpEdges() const { return false; }

protected:
    virtual void BuildMesh(Mesh& mesh, float pixelsPerUnit) = 0;
    Stage::Color32 VertexColor() const;

    void OnEnable() override;
    void OnDisable() override;
    void OnRectChanged() override { MarkMeshDirty(); }

private:
    Stage::Color _color;
    Stage::Color _tint;
    Mesh _mesh;
    Rect _bounds;
    float _builtFor = 0; // Pixels per unit; 0 means it needs a rebuild.
};

}
