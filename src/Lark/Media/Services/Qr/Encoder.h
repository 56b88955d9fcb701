#pragma once

#include <string>

#include "Stage/Drawing/Texture.h"

namespace Lark::Media::Qr::Encoder {

// The text as a QR code, black on white, with a quiet zone of `margin` modules. Transparent for an empty text. Where the
// size has no room for the code, the picture is larger.
Stage::TexturePtr EncodeToTexture(std::string const& text, int width, int height, int margin);

}
