#pragma once

#include "Stage/Drawing/Mesh.h"

#include <memory>
#include <string>

namespace Lark::Stage {

// A picture, or a part of one, ready to be shown by an Image.
struct Sprite {
    std::string Name;
    TexturePtr Texture;
    Uv Part;              // Of the texture.
    Vec2 Size;            // In units at its own size.
    Edges Border;         // In units; these parts keep their size when the picture is sliced.
};
using SpritePtr = std::shared_ptr<Sprite const>;

namespace Sprites {

// From resources/pictures by name, "day" for example; kept for the next time. Null when there is no such picture.
SpritePtr Load(std::string_view name);
void FreeUnused(); // Frees the sprites that are no longer in use.

}

}
