#include "Core/Latest.h"

#include <algorithm>

namespace Lark {

namespace {

bool IsOver(std::weak_ptr<Detail::TaskState> const& wait)
{
    auto const state = wait.lock();
    return !state || state->HasEnded();
}

}

void Latest::Add(std::weak_ptr<Detail::TaskState> wait)
{
    std::erase_if(_waits, IsOver);
    _waits.push_back(std::move(wait));
}

void Latest::Cancel()
{
    // What the coroutines let go may begin new waits, or destroy this object.
    for (auto const& wait : std::exchange(_waits, {})) {
        if (auto const state = wait.lock())
            state->Abandon();
    }
}

bool Latest::IsWaiting() const { return !std::ranges::all_of(_waits, IsOver); }

}
