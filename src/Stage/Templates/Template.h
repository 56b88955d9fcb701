#pragma once

#include "Core/Event.h"
#include "Stage/Node.h"

#include <string>
#include <string_view>
#include <vector>

namespace Lark::Stage {

// Screens, overlays and rows as data: an XML file each under resources/, whose path is the resource's name
// ("UI/Overlays/OkPopup"). docs/stage.md shows how they are written.
namespace Templates {

// A new copy at the top of the scene or below a parent, named after the template. Its components have been created; an
// active one is enabled. None when there is no such template, which is logged; so are its faults, with file and line.
Node* Instantiate(std::string_view name, Node* parent = nullptr);
template<typename T>
T* Instantiate(std::string_view name, Node* parent = nullptr)
{
    auto const node = Instantiate(name, parent);
    return node ? node->GetComponent<T>() : nullptr;
}

// A copy of a node that was made from a template, as it is written there: with its name and its own active flag, but
// without what has been changed since. Inside it references lead to the copy's own nodes; there are none to the outside.
// Events go to the nearest component above that handles them at that time.
Node* Instantiate(Node const* model, Node* parent = nullptr);
// The template as a model for copies, the same one every time. Its fields can be read; it is never shown, and its steps
// don't run. None when there is no such template.
Node* Model(std::string_view name);

bool Exists(std::string_view name);
std::vector<std::string> Names(); // Of all templates.
// Makes a copy, throws it away and returns what was wrong, including required references that are missing.
std::vector<std::string> Check(std::string_view name);

// Sets what a style of the theme says about this kind of component, as Style="t3" does in a template.
void ApplyStyle(Component& component, std::string_view style);

// Looks for changed files (templates and theme) and brings what is shown up to date. True when there were any.
bool ReloadChanged();
// For templates that don't lie in a file, in tests.
void Define(std::string name, std::string content);
void ForgetDefined(std::string const& name); // Its file, if there is one, counts again.

}

}
