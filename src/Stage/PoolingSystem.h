#pragma once

#include "Stage/Component.h"

#include <string_view>
#include <utility>
#include <vector>

namespace Lark::Stage {

// A pool of template instances, which are reused instead of destroyed. A released node isn't reset, so the code that
// gets it must set everything that it shows.
//
//     auto const row = PoolingSystem::Get(_rowTemplate);        // or Get<PlayerRow>("UI/Elements/PlayerRow")
//     ...
//     PoolingSystem::Release(row);
//
// Free nodes are inactive roots of the scene.
namespace PoolingSystem {

// Returns an inactive instance of the template at this path, or null if there is none.
Node* Get(std::string_view path);
// Returns an inactive copy. The prototype is a field of a component (_rowTemplate="UI/Elements/PlayerRow", or the name
// of a node in the same template).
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

// A node that doesn't come from the pool is destroyed immediately, with its children.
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
    // The callbacks of a released node may change the list.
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
// The node comes inactive. Null when there is no such template.
Node* AddChildren(Node* parent, std::string_view path);
void ReplaceChildren(Node* parent, std::vector<Handle<Node>> const& models);

}

}
