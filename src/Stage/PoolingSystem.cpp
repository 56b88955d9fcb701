/*
 * Hands out copies of templates and takes them back, with one queue of free nodes per key. Both
 * kinds of Get go through TakeOrMake, which prefers a free node and otherwise makes a copy with a
 * PoolAnchor. The anchor shares ownership of the queue, so a released node finds its way back
 * without its key. Queues hold handles, so a free node that was destroyed meanwhile is skipped.
 */
#include "Stage/PoolingSystem.h"

#include "Core/Log.h"
#include "Stage/FindAll.h"
#include "Stage/LatestLoad.h"
#include "Stage/Scene.h"
#include "Stage/Templates/Template.h"

#include <deque>
#include <map>
#include <memory>
#include <string>

namespace Lark::Stage {

namespace {

using Pool = std::deque<Handle<Node>>;

// Knows where its node returns to.
class PoolAnchor : public Component {
public:
    void Setup(std::shared_ptr<Pool> pool) { _anchoredPool = std::move(pool); }
    void Take() { _isFree = false; }
    void Release();

private:
    std::shared_ptr<Pool> _anchoredPool;
    // True while the node waits in the queue, which makes a second release harmless to the queue.
    bool _isFree = false;
};

void PoolAnchor::Release()
{
    auto const node = GetNode();
    // The callbacks below may destroy this component, so members are only touched after asking the
    // handle again.
    Handle<Component> const alive(this);
    LatestLoad::NotifyReleased(node);
    if (alive)
        node->SetActive(false);
    if (!alive)
        return; // By a scope guard or a disable step.
    node->SetParent(nullptr);
    // A node queued twice would be handed to two callers, so only the change from taken to free
    // adds it.
    if (alive && !std::exchange(_isFree, true))
        _anchoredPool->emplace_back(node);
}

// Templates of one name may be different ones, so that the element they were written in counts as well.
using Key = std::pair<std::string, void const*>;

std::map<Key, std::shared_ptr<Pool>>& GetPools()
{
    static std::map<Key, std::shared_ptr<Pool>> pools;
    return pools;
}

template<typename Fn>
Node* TakeOrMake(Key key, Fn const& make)
{
    auto& pool = GetPools()[std::move(key)];
    if (!pool)
        pool = std::make_shared<Pool>();
    while (!pool->empty()) {
        auto const node = pool->front().Get();
        pool->pop_front();
        if (!node)
            continue; // Destroyed by somebody else.
        FindOn<PoolAnchor>(*node)->Take();
        return node;
    }
    // `pool` refers into the map, and a ResetAll during make() would leave it dangling. This copy
    // stays valid.
    auto const keeper = pool; // The copy's own steps may use the pool.
    Building const building(Scene::Current()); // They run once it is inactive.
    auto const node = make();
    if (node) {
        node->SetActive(false);
        node->template AddComponent<PoolAnchor>()->Setup(keeper);
    }
    return node;
}

}

namespace PoolingSystem {

Node* Get(std::string_view path)
{
    if (path.empty())
        return nullptr;
    return TakeOrMake({std::string(path), nullptr},
        [path] { return Templates::Exists(path) ? Templates::Instantiate(path) : nullptr; });
}

Node* Get(Node const* model)
{
    if (!model || model->Name().empty())
        return nullptr;
    // Two templates that are both named "Row" but come from different elements get separate
    // queues.
    return TakeOrMake({model->Name(), model->Origin().Element}, [model] { return Templates::Instantiate(model); });
}

void Release(Node* node)
{
    if (!node)
        return;
    if (auto const anchor = FindOn<PoolAnchor>(*node))
        anchor->Release();
    else
        node->DestroyNow();
}

void ReleaseChildren(Node* parent)
{
    Handle<Node> const alive(parent);
    // A release can remove further children or the parent itself, so both the index and the handle
    // are checked again at each step.
    for (int i = alive ? parent->ChildCount() - 1 : -1; i >= 0 && alive; --i) {
        if (i < parent->ChildCount())
            Release(parent->Child(i));
    }
}

void ResetAll()
{
    Log::Info("PoolingSystem::ResetAll");
    // Nodes in use still hold their old queue through the anchor, while the next Get begins a new
    // one.
    GetPools().clear();
}

}

namespace PoolingExtensions {

Node* AddChildren(Node* parent, Node const* model)
{
    auto const node = PoolingSystem::Get(model);
    if (!node)
        return nullptr;
    node->SetParent(parent);
    node->SetLocalScale(1);
    node->SetActive(true);
    return node;
}

Node* AddChildren(Node* parent, std::string_view path)
{
    auto const node = PoolingSystem::Get(path);
    if (!node)
        return nullptr;
    node->SetParent(parent);
    node->SetLocalScale(1);
    return node;
}

void ReplaceChildren(Node* parent, std::vector<Handle<Node>> const& models)
{
    // The old children go back first, so that the loop can reuse them.
    PoolingSystem::ReleaseChildren(parent);
    for (auto const& model : models)
        AddChildren(parent, model.Get());
}

}

}
