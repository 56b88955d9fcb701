#include "Lark/Shell/Startup.h"

#include "Stage/ComponentExtensions.h"

namespace Lark::Shell {

Startup::~Startup()
{
    _listeners.Clear();
    Services::Dispose();
    for (; !_atEnd.empty(); _atEnd.pop_back())
        _atEnd.back()();
}

void Startup::AfterLoading(std::function<void()> action)
{
    if (_isLoadingComplete)
        action();
    else
        _afterLoading.push_back(std::move(action));
}

void Startup::AfterFrames(int frames, std::function<void()> action)
{
    Stage::ComponentExtensions::RunActionAfterFrames(&_owner, frames, std::move(action));
}

void Startup::AddReset(void (*reset)())
{
    reset();
    AtEnd(reset);
}

void Startup::AtEnd(std::function<void()> action) { _atEnd.push_back(std::move(action)); }

void Startup::SetLoadingComplete()
{
    _isLoadingComplete = true;
    for (auto const& action : std::exchange(_afterLoading, {}))
        action();
}

}
