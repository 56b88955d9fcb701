#pragma once

#include "Core/CachedCast.h"
#include "Stage/Component.h"

#include <vector>

namespace Lark::Stage {

// What GetComponent finds, for code that asks it of every node that it makes or reuses.
template<typename T>
T* FindOn(Node const& node)
{
    for (auto const& component : node.Components()) {
        if (auto const found = CachedCast<T>(*component))
            return found;
    }
    return nullptr;
}

// What GetComponentsInChildren finds with the inactive nodes, quickly enough for the thousands of a whole page.
template<typename T>
std::vector<T*> FindAll(Node const& root)
{
    std::vector<T*> result;
    auto const visit = [&](auto const& self, Node const& node) -> void {
        for (auto const& component : node.Components()) {
            if (auto const found = CachedCast<T>(*component))
                result.push_back(found);
        }
        for (auto const& child : node.Children())
            self(self, *child);
    };
    visit(visit, root);
    return result;
}

}
