#pragma once

#include "Stage/Drawing/Texture.h"

#include <string>

namespace Lark::Stage::Jpeg {

bool IsJpeg(std::string_view fileContent);

// Applies the EXIF orientation. Decodes a large photo at reduced size, which is about ten times as fast: the longer
// side ends up between the given size and twice that. Null if the data is corrupt or implausibly large.
TexturePtr Decode(std::string_view fileContent, int longSide, bool isReadable = true);

// Needs a readable texture; empty on failure. JPEG has no transparency, so transparent areas become black.
std::string Encode(Texture const& picture, int quality);

}
