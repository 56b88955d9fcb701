#pragma once

#include "Stage/Drawing/Texture.h"

#include <string>

namespace Lark::Stage::Jpeg {

bool IsJpeg(std::string_view fileContent);

// Turned upright as the picture's orientation mark says. Works out no more of a large photo than needed, which is some ten
// times as fast: its longer side gets about so many pixels or up to twice as many. None when it is broken or larger than any camera's.
TexturePtr Decode(std::string_view fileContent, int longSide, bool isReadable = true);

// Of readable pictures only; empty when it fails. The format knows no transparency: what shines through becomes black.
std::string Encode(Texture const& picture, int quality);

}
