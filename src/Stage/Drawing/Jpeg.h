#pragma once

#include "Stage/Drawing/Texture.h"

#include <string>

namespace Lark::Stage::Jpeg {

// Of readable pictures only; empty when it fails. The format knows no transparency: what shines through becomes black.
std::string Encode(Texture const& picture, int quality);

}
