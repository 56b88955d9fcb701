#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "Core/Task.h"

namespace Lark {

// Keeps late answers away: of the waits that go through it, only the latest goes on. Components use Stage::LatestLoad.
//
//     auto const clubs = co_await _search.Only(ClubAPI::Search(text));
//
// An overtaken coroutine is destroyed at once, with its locals, and its own task ends as cancelled. The work that it
// waited for runs on. Destroying the Latest overtakes too.
class Latest {
public:
    Latest() = default;
    Latest(Latest const&) = delete;
    Latest& operator=(Latest const&) = delete;
    ~Latest() { Cancel(); }

    // Overtakes all earlier waits.
    template<typename T>
    Task<T> Only(Task<T> task)
    {
        Cancel();
        return Also(std::move(task));
    }

    // Overtakes nothing, and is overtaken together with the others: a further page, say.
    template<typename T>
    Task<T> Also(Task<T> task)
    {
        if (task.IsCompleted())
            return task;
        auto wait = Follow(std::move(task)); // Others may wait for the task itself.
        Add(wait.GetState());
        return wait;
    }

    // Overtakes all waits.
    void Cancel();
    bool IsWaiting() const;

private:
    template<typename T>
    static Task<T> Follow(Task<T> task)
    {
        co_return co_await std::move(task);
    }
    void Add(std::weak_ptr<Detail::TaskState> wait);

    std::vector<std::weak_ptr<Detail::TaskState>> _waits;
};

}
