#pragma once

#include "Stage/Drawing/Texture.h"
#include "Stage/Node.h"

namespace Lark::Media {

// The node alone on white, however it is scaled or clipped: a pixel to each of its units, or in the size that is given.
// Null when nothing can be drawn.
Stage::TexturePtr CaptureNode(Stage::Node& node);
Stage::TexturePtr CaptureNode(Stage::Node& node, int width, int height);

}
