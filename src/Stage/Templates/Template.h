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

// Creates an instance as a root node or below a parent, named after the template. Its components have been created, and
// enabled if it is active. Null if there is no such template. That and any errors in the template are logged, with file
// and line.
Node* Instantiate(std::string_view name, Node* parent = nullptr);
template<typename T>
T* Instantiate(std::string_view name, Node* parent = nullptr)
{
    auto const node = Instantiate(name, parent);
    return node ? node->GetComponent<T>() : nullptr;
}

// Instantiates again the part of a template that this node was made from, with its name and active flag as written
// there and without later changes. References resolve only to nodes inside the copy. Events go to the nearest ancestor
// component that handles them when they are raised.
Node* Instantiate(Node const* model, Node* parent = nullptr);
// The template's shared prototype. Its fields can be read; it is never shown, and its lifecycle callbacks don't run.
// Null if there is no such template.
Node* Model(std::string_view name);

bool Exists(std::string_view name);
std::vector<std::string> Names(); // Of all templates.
// Makes a copy, throws it away and returns what was wrong, including required references that are missing.
std::vector<std::string> Check(std::string_view name);

// Sets what a style of the theme says about this kind of component, as Style="t3" does in a template.
void ApplyStyle(Component& component, std::string_view style);

// Looks for changed files (templates and theme) and brings what is shown up to date. True when there were any.
bool ReloadChanged();
// Defines a template from a string, for tests.
void Define(std::string name, std::string content);
void ForgetDefined(std::string const& name); // Its file, if there is one, is used again.

}

}
