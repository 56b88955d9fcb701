#pragma once

#include <utility>

#include "Core/Latest.h"

namespace Lark::Stage {

class Component;
class Node;

// A component's Latest (Core/Latest.h). Its waits are also overtaken when the view that the component is in closes, and
// when its node, or one above it, goes back to the pool.
//
//     Stage::LatestLoad _load{this};
//     ...
//     auto const course = co_await _load.Only(Fetch(id));
class LatestLoad : public Trackable {
public:
    enum class Until {
        Closed,
        Released, // Goes on in a closed view: for what the next opening doesn't ask for again, such as a row's picture.
    };

    explicit LatestLoad(Component const* owner, Until until = Until::Closed) : _owner(*owner), _until(until) {}

    template<typename T>
    Task<T> Only(Task<T> task)
    {
        Cancel();
        return Also(std::move(task));
    }
    template<typename T>
    Task<T> Also(Task<T> task)
    {
        if (!task.IsCompleted())
            Register();
        return _latest.Also(std::move(task));
    }
    void Cancel() { _latest.Cancel(); }
    bool IsWaiting() const { return _latest.IsWaiting(); }

    // For who closes pages or reuses nodes: these overtake the loads of the node and of all below it.
    static void NotifyClosed(Node const* node) { Overtake(node, Until::Closed); }
    static void NotifyReleased(Node const* node) { Overtake(node, Until::Released); }

private:
    void Register();
    static void Overtake(Node const* node, Until reached);

    Component const& _owner;
    Until _until;
    Latest _latest;
};

}
