/*
 * Builds delayed actions from small coroutines that StartRoutine runs on the given component. The
 * coroutines take their parameters by value, as they go on after the function that started them
 * has returned.
 */
#include "Stage/ComponentExtensions.h"

#include "Stage/Layout/Layout.h"

namespace Lark::Stage::ComponentExtensions {

namespace {

Routine Act(RoutineWait wait, std::function<void()> action)
{
    co_await wait;
    if (action)
        action();
}

Routine ActAfterFrames(int frames, std::function<void()> action)
{
    // Waits before it tests, so 3 waits three frames, while 0 or a negative number still waits
    // one.
    do {
        co_await NextFrame();
    } while (--frames > 0);
    if (action)
        action();
}

Routine RebuildTwice(Node* node, RoutineWait wait, std::function<void()> whenDone)
{
    Layout::Rebuild(node);
    co_await wait;
    Layout::Rebuild(node);
    if (whenDone)
        whenDone();
}

}

RoutineHandle RunActionAfter(Component* component, TimeSpan time, std::function<void()> action)
{
    // 1500 milliseconds give 1.5 seconds; zero or negative times wait for the next frame instead.
    auto const seconds = float(time.TotalMilliseconds()) / 1000;
    return component->StartRoutine(Act(seconds > 0 ? WaitSeconds(seconds) : NextFrame(), std::move(action)));
}

RoutineHandle RunActionAfterFrames(Component* component, int frames, std::function<void()> action)
{
    return component->StartRoutine(ActAfterFrames(frames, std::move(action)));
}

void RebuildLayoutNextFrame(Component* component, std::function<void()> whenDone)
{
    component->StartRoutine(RebuildTwice(component->GetNode(), NextFrame(), std::move(whenDone)));
}

void RebuildLayoutEndOfFrame(Component* component, std::function<void()> whenDone)
{
    component->StartRoutine(RebuildTwice(component->GetNode(), EndOfFrame(), std::move(whenDone)));
}

}
