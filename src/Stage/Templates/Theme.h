#pragma once

#include "Core/Event.h"
#include "Stage/Color.h"
#include "Stage/Drawing/Box.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace pugi {
class xml_node;
}

namespace Lark::Stage {

// The values that all screens share, from resources/theme.xml: colours, shadows, numbers, icons and styles.
// A style is a named set of attributes for a component: <Label Style="t3"/>.
namespace Theme {

// Reloads the file. Errors have file and line; the valid parts are still applied.
std::vector<std::string> Load();

std::optional<Color> FindColor(std::string_view name);
std::optional<Shadow> FindShadow(std::string_view name);
std::optional<float> FindNumber(std::string_view name);
std::string FindIcon(std::string_view name); // The character of an icon's name in UTF-8; empty when there is none.
std::string FindIconName(std::string_view character); // The other way round.

// The attributes of a style for a kind of component; an empty node when there are none.
pugi::xml_node FindStyle(std::string_view component, std::string_view name);

bool HasChanged(); // On the disk, since it was loaded.

// After it was loaded again.
extern Event<> OnChanged;

}

}
