#pragma once

#include "Stage/Component.h"

#include <string_view>
#include <utility>
#include <vector>

namespace Lark::Stage {

// Copies of templates that are used again instead of being destroyed. A node is given back as it is and comes back as
// it was: whoever takes one sets all that it shows.
//
//     auto const row = PoolingSystem::Get(_rowTemplate);        // or Get<PlayerRow>("UI/Elements/PlayerRow")
//     ...
//     PoolingSystem::Release(row);
//
// A free node is inactive and stands at the top of the scene.
namespace PoolingSystem {

// By path a node comes inactive. None when there is no such template.
Node* Get(std::string_view path);
// By template a new copy is active when the template is; a used one comes inactive. The template is a field of a component
// (_rowTemplate="UI/Elements/PlayerRow", or the name of a node in the same template).
Node* Get(Node const* model);
inline Node* Get(Handle<Node> const& model) { return Get(model.Get()); }

template<std::derived_from<Component> T>
T* Get(std::string_view path)
{
    auto const node = Get(path);
    return node ? node->GetComponent<T>() : nullptr;
}
template<std::derived_from<Component> T>
T* Get(Node const* model)
{
    auto const node = Get(model);
    return node ? node->GetComponent<T>() : nullptr;
}
template<std::derived_from<Component> T>
T* Get(Handle<T> const& model)
{
    return model ? Get<T>(model->GetNode()) : nullptr;
}

// What doesn't come from the pool is destroyed at once, with its children.
void Release(Node* node);
inline void Release(Component const* component) { Release(component ? component->GetNode() : nullptr); }
template<typename T>
void Release(Handle<T> const& item)
{
    Release(item.Get());
}
template<typename T>
void Release(std::vector<T>& items, bool clearList)
{
    // The steps of a node that goes may change the list.
    auto const released = clearList ? std::exchange(items, {}) : items;
    for (auto const& item : released)
        Release(item);
}
void ReleaseChildren(Node* parent); // From the last to the first.

// Forgets all free nodes, without destroying them.
void ResetAll();

}

namespace PoolingExtensions {

// The node comes active and with a scale of 1.
Node* AddChildren(Node* parent, Node const* model);
// The node comes inactive. None when there is no such template.
Node* AddChildren(Node* parent, std::string_view path);
void ReplaceChildren(Node* parent, std::vector<Handle<Node>> const& models);

}

}
