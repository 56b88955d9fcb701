#pragma once

#include <vector>

#include "Stage/Component.h"
#include "Stage/PoolingSystem.h"

namespace Lark::Play {

// Makes `parts` that many copies of the model under the parent. Those that are there stay, so a refill doesn't take a
// button from under a finger.
template<typename Part>
void ResizeParts(std::vector<Handle<Part>>& parts, size_t count, Handle<Part> const& model, Stage::Node* parent)
{
    for (; parts.size() > count; parts.pop_back())
        Stage::PoolingSystem::Release(parts.back());
    while (parts.size() < count)
        parts.emplace_back(
            Stage::PoolingExtensions::AddChildren(parent, model->GetNode())->template GetComponent<Part>());
}

}
