/*
 * Runs queued prompts one after another, with the state kept per user. Enqueue sorts a prompt in
 * and starts the service, which waits for a free page and then lets StartNext run the front
 * action. That prompt stays in Current until ActionFinished names it or the state is reset, and
 * until then nothing else starts.
 */
#include "Lark/Shell/Prompts/ActionQueue.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "Core/Log.h"
#include "Core/TaskUtils.h"
#include "Core/UnhandledExceptions.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Shell/AppManager.h"
#include "Lark/Shell/Navigation/Overlays.h"
#include "Lark/Shell/Navigation/Router.h"

namespace Lark::Shell::ActionQueue {

namespace {

constexpr int PauseMilliseconds = 250; // Between two prompts.

struct QueueItem {
    std::string Id;
    std::function<void()> Action;
    int Priority = 0;
};

struct State {
    std::vector<QueueItem> Queue;
    std::string Current; // Empty while nothing shows.
    bool IsPausing = false;
};

PerUser<State> s_state;

void StartNext()
{
    auto const manager = Services::Get<AppManager>();
    if (!manager || !manager->IsAppReady() || !s_state->Current.empty() || s_state->Queue.empty())
        return;
    auto const item = std::move(s_state->Queue.front());
    s_state->Queue.erase(s_state->Queue.begin());
    // Set before the action runs, so that one which reports its end at once finds its own id here.
    s_state->Current = item.Id;
    try {
        item.Action();
    } catch (...) {
        LogException("The prompt " + item.Id);
        // An action that threw may never report its end, which would block the queue.
        ActionFinished(item.Id);
    }
}

// Once the page has been free for that long, as one question may follow another.
Task<> StartAfterPause()
{
    auto const state = s_state.Hold();
    // One wait serves all callers, as the loop reads the queue afresh.
    if (std::exchange(state->IsPausing, true))
        co_return;
    bool wasCovered = false;
    // The page must be free before and after the pause: an overlay that closes 100 ms into it
    // costs another full 250 ms.
    do {
        wasCovered = Overlays::IsPageCovered();
        co_await TaskUtils::SafeDelay(PauseMilliseconds);
    } while (state.IsCurrent() && !state->Queue.empty() && (wasCovered || Overlays::IsPageCovered()));
    state->IsPausing = false;
    if (state.IsCurrent())
        StartNext();
}

}

void Enqueue(std::string id, std::function<void()> action, int priority)
{
    auto& queue = s_state->Queue;
    if (id.empty() || !action || id == s_state->Current || std::ranges::find(queue, id, &QueueItem::Id) != queue.end())
        return;
    // Equal priorities keep their order: with 5, 3, 3 waiting, a new 3 goes last and a new 4 right
    // behind the 5.
    auto const place =
        std::ranges::find_if(queue, [priority](QueueItem const& item) { return item.Priority < priority; });
    queue.insert(place, {std::move(id), std::move(action), priority});
    StartService();
}

void EnqueueForHome(std::string id, std::function<void()> action, int priority)
{
    auto const ask = [id, action = std::move(action)] {
        if (Router::History().GetLatestEntry().Uri == Router::DefaultRoute())
            action();
        else
            ActionFinished(id);
    };
    Enqueue(id, ask, priority);
}

void StartService() { TaskUtils::Forget(StartAfterPause()); }

void ActionFinished(std::string_view id)
{
    if (id.empty() || id != s_state->Current)
        return;
    s_state->Current.clear();
    StartService();
}

void Clear() { s_state.Reset(); }

bool IsRunning() { return !s_state->Current.empty() || !s_state->Queue.empty(); }

}
