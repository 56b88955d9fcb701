#pragma once

#include "Stage/Drawing/Mesh.h"

#include <optional>

namespace Lark::Stage {

// Small pictures (glyphs, icons) packed into few textures, so that a screen is drawn in few calls.
// Plain colour is drawn from the first page too.
namespace Atlas {

struct Entry {
    TexturePtr Page;
    Uv Part;
};

// The pixels are premultiplied, row by row from the top. A border of one clear pixel is kept around them.
// Entries stay for the whole run; pictures above 1000 pixels get a page of their own.
Entry Add(int width, int height, uint32_t const* pixels);

// A white area on the first page.
Entry const& White();

// A page takes memory only for the rows in use. So that meshes stay valid while it grows, an entry's texture only stands
// for the page, and the renderer draws with these rows in its place.
struct UsedRows {
    Texture* Picture;
    float ScaleOfV; // From an entry's coordinates to those of the picture.
};
std::optional<UsedRows> FindUsedRows(Texture const* page); // None for other textures.

}

}
