#pragma once

#include "Stage/Color.h"
#include "Stage/Drawing/Texture.h"
#include "Stage/Geometry.h"

#include <cstdint>
#include <vector>

namespace Lark::Stage {

// A part of a texture in fractions of its size; 0, 0 is the TOP left corner.
struct Uv {
    float Left = 0;
    float Top = 0;
    float Right = 1;
    float Bottom = 1;

    friend constexpr bool operator==(Uv const&, Uv const&) = default;
};

struct Vertex {
    Vec2 Position; // In the space of the graphic's node: the origin is its pivot.
    Color32 Color; // Not premultiplied.
    Vec2 Uv;
};

// Triangles of a graphic. Meshes are kept and cleared, so that a rebuild allocates nothing.
class Mesh {
public:
    // Consecutive triangles with one texture.
    struct Part {
        TexturePtr Texture; // None draws plain colour.
        uint32_t FirstIndex = 0;
        uint32_t IndexCount = 0;
    };

    std::vector<Vertex> Vertices;
    std::vector<uint32_t> Indices;
    std::vector<Part> Parts;

    void Clear();
    bool IsEmpty() const { return Indices.empty(); }

    // What is added from here on is drawn with this texture.
    void UseTexture(TexturePtr const& texture);
    uint32_t AddVertex(Vec2 position, Color32 color, Vec2 uv = {});
    void AddTriangle(uint32_t a, uint32_t b, uint32_t c);
    void AddQuad(Rect const& box, Uv const& uv, Color32 color);
};

}
