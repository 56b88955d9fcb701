#include "Stage/LatestLoad.h"

#include "Stage/Component.h"

#include <vector>

namespace Lark::Stage {

namespace {

// The loads that wait. They are few, so that releasing a row needs no walk through its components.
std::vector<Handle<LatestLoad>>& WaitingLoads()
{
    static std::vector<Handle<LatestLoad>> loads;
    std::erase_if(loads, [](Handle<LatestLoad> const& load) { return !load || !load->IsWaiting(); });
    return loads;
}

}

void LatestLoad::Register()
{
    if (!IsWaiting())
        WaitingLoads().emplace_back(this);
}

void LatestLoad::Overtake(Node const* node, Until reached)
{
    // Found first: what an overtaken coroutine lets go may change the tree and the list.
    std::vector<Handle<LatestLoad>> overtaken;
    for (auto const& load : WaitingLoads()) {
        Handle<Component const> const owner(load->_owner);
        if (owner && load->_until <= reached && owner->GetNode()->IsChildOf(node))
            overtaken.push_back(load);
    }
    for (auto const& load : overtaken) {
        if (load)
            load->Cancel();
    }
}

}
