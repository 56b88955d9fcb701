#pragma once

#include "Stage/Drawing/Texture.h"

#include <string>

namespace Lark::Stage::Png {

// False when the file can't be written.
bool Save(Texture const& picture, std::string const& path);
// The file's content; empty when the picture can't be read.
std::string Encode(Texture const& picture);

}
