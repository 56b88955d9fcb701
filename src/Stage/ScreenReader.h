#pragma once

#include "Stage/Node.h"

#include <string>
#include <string_view>
#include <vector>

namespace Lark::Stage {

// Finds what is visible on the screen, ignoring what is inactive, transparent, clipped or off screen.
namespace ScreenReader {

struct Seen {
    Node* Node;
    Rect Area; // The visible part, in pixels of the screen. Of a text it is that of its lines.
};

// Labels with this text, or with a text that contains it when none has it alone. "icon:search" finds an icon.
std::vector<Seen> FindText(Scene& scene, std::string_view text);
// Nodes with this name, or below one another: "Window/Save".
std::vector<Seen> FindNodes(Scene& scene, std::string_view path);
// All that takes a tap: buttons, switches, fields.
std::vector<Seen> FindTappable(Scene& scene);

// The node in front that would take a tap on its centre, or null.
Node* FindCover(Scene& scene, Seen const& seen);
// What hides or dims its middle: a popup, its dimmer, a bar. A transparent button doesn't.
Node* FindVisibleCover(Scene& scene, Seen const& seen);

// The text of a label; for any other node the texts that show inside it, joined by spaces and without icons.
std::string Read(Scene& scene, Seen const& seen);

// The texts and controls as a tree with a node a line.
std::string Describe(Scene& scene);

}

}
