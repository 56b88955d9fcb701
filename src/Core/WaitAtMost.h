#pragma once

#include "Core/MainLoop.h"
#include "Core/Task.h"

namespace Lark {

// Ends when the work has ended, however it did, or when the time is up. The work goes on afterwards.
template<typename T>
Task<> WaitAtMost(int milliseconds, Task<T> const& work)
{
    TaskSource<> const isOver;
    work.OnEnd([isOver] { isOver.SetCompleted(); });
    MainLoop::Delay(milliseconds).OnEnd([isOver] { isOver.SetCompleted(); });
    return isOver.GetTask();
}

}
