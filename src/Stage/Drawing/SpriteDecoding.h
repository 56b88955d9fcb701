#pragma once

namespace Lark::Stage {

class Graphic;
struct Sprite;

namespace Sprites {

// If the sprite isn't decoded yet, a worker does it, and the graphic is drawn again when the pixels have come.
void RedrawWhenDecoded(Sprite const& sprite, Graphic& graphic);

}

}
