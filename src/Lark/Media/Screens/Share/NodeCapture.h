#pragma once

#include "Stage/Drawing/Texture.h"
#include "Stage/Node.h"

namespace Lark::Media {

// The node alone on white, a pixel to each of its units, however it is scaled or clipped. Null when nothing can be drawn.
Stage::TexturePtr CaptureNode(Stage::Node& node);

}
