#pragma once

#include "Stage/Color.h"
#include "Stage/Geometry.h"

#include <string_view>

namespace Lark::Stage {

class Graphic;
class Label;
class RawImage;

// These do nothing for a null graphic.
namespace GraphicExtensions {

// Leaves the graphic alone unless the colour really differs, so it may be called in every frame.
void SetColor(Graphic* graphic, Color const& color);
void SetAlpha(Graphic* graphic, float alpha);
bool IsSame(Color const& color, Color const& other); // Ignoring rounding errors.
float GetAspectRatio(RawImage const* image);          // Width / height of its texture; 1 without one.

}

namespace ColorExtensions {

float Luminance(Color const& color); // Perceived brightness, 0 to 1.
Color RandomColor();
// Where the value lies between two colours, 0 to 1: the mean of its channels.
float InverseLerpPerChannel(Color const& a, Color const& b, Color const& value, bool excludeAlpha);

}

namespace VectorExtensions {

Vec2 Rotate(Vec2 v, float degrees); // Counter-clockwise.

}

namespace TextExtensions {

void SetTextWithColor(Label* text, std::string_view textToSet, Color const& color);

}

}
