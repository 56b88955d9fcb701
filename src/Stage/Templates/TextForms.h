#pragma once

#include "Core/ValueType.h"
#include "Stage/Color.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Drawing/Sprite.h"
#include "Stage/Geometry.h"
#include "Stage/Tween.h"

#include <string>
#include <string_view>

namespace Lark::Stage {

// The text formats of these types in templates and the theme. Numbers are separated by spaces.

std::string ToText(Vec2 const& value); // "12 30", or one number for both.
bool FromText(std::string_view text, Vec2& value);
std::string ToText(Vec3 const& value);
bool FromText(std::string_view text, Vec3& value);
std::string ToText(Edges const& value); // "left top right bottom", "horizontal vertical", or one number for all.
bool FromText(std::string_view text, Edges& value);
std::string ToText(Color const& value); // A colour of the theme, "#087A45" or a name; "CVGREEN 50%" sets the alpha.
bool FromText(std::string_view text, Color& value);
std::string ToText(Shadow const& value); // "x y blur colour", or a shadow of the theme.
bool FromText(std::string_view text, Shadow& value);
std::string ToText(Corners const& value); // "top-left top-right bottom-right bottom-left", or one radius for all.
bool FromText(std::string_view text, Corners& value);
std::string ToText(
    AnimationCurve const& value); // "time value time value ...", smooth between them and flat at its turns.
bool FromText(std::string_view text, AnimationCurve& value);

}

namespace Lark {

// Pictures by name.
template<>
struct ValueTypeOf<Stage::SpritePtr> {
    static std::string Write(void const* value);
    static bool Read(std::string_view text, void* value);
    static constexpr TextFormType Type{{ValueKind::TextForm}, Write, Read};
};

}
