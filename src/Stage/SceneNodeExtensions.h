#pragma once

#include "Stage/Component.h"

#include <string_view>
#include <vector>

namespace Lark::Stage {

// Null-safe versions of the methods of Node and Component: they do nothing for a null or destroyed object.
namespace SceneNodeExtensions {

inline void SetActiveIfNeeded(Node* node, bool isActive)
{
    if (node)
        node->SetActive(isActive);
}
inline void SetActiveIfNeeded(Handle<Node> const& node, bool isActive) { SetActiveIfNeeded(node.Get(), isActive); }
inline void SetActiveIfNeeded(std::vector<Handle<Node>> const& nodes, bool isActive)
{
    for (auto const& node : nodes)
        SetActiveIfNeeded(node, isActive);
}

// Of the component's node.
inline void SetActive(Component* component, bool isActive)
{
    if (component)
        component->GetNode()->SetActive(isActive);
}
template<std::derived_from<Component> T>
void SetActive(Handle<T> const& component, bool isActive)
{
    SetActive(component.Get(), isActive);
}

inline void SetParent(Node* node, Node* parent, bool keepsWorldPosition)
{
    if (node)
        node->SetParent(parent, keepsWorldPosition);
}
inline void SetParent(Component* component, Node* parent, bool keepsWorldPosition)
{
    if (component)
        component->GetNode()->SetParent(parent, keepsWorldPosition);
}

// False when there is no such component.
template<typename T>
bool TrySetComponentState(Node* node, bool isEnabled)
{
    auto const component = node ? node->GetComponent<T>() : nullptr;
    if (component)
        component->SetEnabled(isEnabled);
    return component != nullptr;
}

}

namespace SceneNodeUtils {

// Instantiates a template as a root node. Returns null, without logging, if there is no such template.
Node* InstantiateResource(std::string_view path);
template<typename T>
T* InstantiateResource(std::string_view path)
{
    auto const node = InstantiateResource(path);
    return node ? node->GetComponent<T>() : nullptr;
}

}

}
