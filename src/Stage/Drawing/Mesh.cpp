/*
 * Collects vertices and triangles, and divides the indices into consecutive parts, one for each
 * run of triangles with the same texture.
 */
#include "Stage/Drawing/Mesh.h"

namespace Lark::Stage {

void Mesh::Clear()
{
    Vertices.clear();
    Indices.clear();
    Parts.clear();
}

void Mesh::UseTexture(TexturePtr const& texture)
{
    // A part without triangles just takes the new texture, so changing it twice in a row leaves no
    // empty part behind.
    if (!Parts.empty() && (Parts.back().Texture == texture || Parts.back().IndexCount == 0)) {
        Parts.back().Texture = texture;
        return;
    }
    Parts.push_back({texture, uint32_t(Indices.size()), 0});
}

uint32_t Mesh::AddVertex(Vec2 position, Color32 color, Vec2 uv)
{
    Vertices.push_back({position, color, uv});
    return uint32_t(Vertices.size() - 1);
}

void Mesh::AddTriangle(uint32_t a, uint32_t b, uint32_t c)
{
    // Triangles added before any call of UseTexture get a part without a texture, which is plain
    // colour.
    if (Parts.empty())
        Parts.push_back({});
    Indices.push_back(a);
    Indices.push_back(b);
    Indices.push_back(c);
    Parts.back().IndexCount += 3;
}

void Mesh::AddQuad(Rect const& box, Uv const& uv, Color32 color)
{
    // The four vertices follow each other, so the first index is enough to find the rest.
    auto const a = AddVertex({box.Left(), box.Bottom()}, color, {uv.Left, uv.Bottom});
    AddVertex({box.Left(), box.Top()}, color, {uv.Left, uv.Top});
    AddVertex({box.Right(), box.Top()}, color, {uv.Right, uv.Top});
    AddVertex({box.Right(), box.Bottom()}, color, {uv.Right, uv.Bottom});
    AddTriangle(a, a + 1, a + 2);
    AddTriangle(a, a + 2, a + 3);
}

}
