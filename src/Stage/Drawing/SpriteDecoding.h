#pragma once

namespace Lark::Stage {

class Graphic;
struct Sprite;

namespace Sprites {

// If a worker is still decoding the sprite, the graphic is drawn again when the pixels have come.
void RedrawWhenDecoded(Sprite const& sprite, Graphic& graphic);

}

}
