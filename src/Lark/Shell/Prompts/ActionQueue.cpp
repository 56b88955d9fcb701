#include "Lark/Shell/Prompts/ActionQueue.h"

#include <algorithm>
#include <vector>

#include "Core/Exceptions.h"
#include "Core/Log.h"
#include "Core/TaskUtils.h"
#include "Lark/Shell/AppManager.h"

namespace Lark::Shell::ActionQueue {

namespace {

constexpr int PauseMilliseconds = 250; // Between two prompts.

struct QueueItem {
    std::string Id;
    std::function<void()> Action;
    int Priority = 0;
};

std::vector<QueueItem> Queue;
std::string Current; // Empty while nothing shows.

Task<> StartAfterPause()
{
    co_await TaskUtils::SafeDelay(PauseMilliseconds);
    StartService();
}

}

void Enqueue(std::string id, std::function<void()> action, int priority)
{
    if (id.empty() || !action || id == Current || std::ranges::find(Queue, id, &QueueItem::Id) != Queue.end())
        return;
    auto const place =
        std::ranges::find_if(Queue, [priority](QueueItem const& item) { return item.Priority < priority; });
    Queue.insert(place, {std::move(id), std::move(action), priority});
    TaskUtils::Forget(StartAfterPause());
}

void StartService()
{
    auto const manager = Services::Get<AppManager>();
    if (!manager || !manager->IsAppReady() || !Current.empty() || Queue.empty())
        return;
    auto const item = std::move(Queue.front());
    Queue.erase(Queue.begin());
    Current = item.Id;
    try {
        item.Action();
    } catch (...) {
        Log::Error("The prompt " + item.Id + " failed: " + DescribeException(std::current_exception()));
        ActionFinished(item.Id);
    }
}

void ActionFinished(std::string_view id)
{
    if (id.empty() || id != Current)
        return;
    Current.clear();
    TaskUtils::Forget(StartAfterPause());
}

void Clear()
{
    Queue.clear();
    Current.clear();
}

bool IsRunning() { return !Current.empty() || !Queue.empty(); }

}
