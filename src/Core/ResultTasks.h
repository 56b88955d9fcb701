#pragma once

#include "Core/MainLoop.h"
#include "Core/Result.h"

namespace Lark::ResultTasks {

// Runs asynchronous work that may throw. Every failure, a cancellation too, becomes a network error with its message.
template<typename Fn, typename T = typename std::invoke_result_t<Fn>::ValueType>
Task<Result<T>> Try(Fn start)
{
    try {
        co_return Result<T>(co_await start());
    } catch (...) {
        co_return Result<T>(Error::Capture(ErrorCode::NetworkError));
    }
}

// The same for work without a value: none when it succeeds, else an error of that code.
template<typename Fn>
Task<ErrorPtr> Try(Fn start, ErrorCode code)
{
    try {
        co_await start();
        co_return nullptr;
    } catch (...) {
        co_return Error::Capture(code);
    }
}

// All values in order, or the first error. Each task is taken from the range only after the previous one has succeeded,
// so a lazy range runs the work sequentially, while tasks started beforehand run concurrently.
template<typename Tasks, typename T = typename std::ranges::range_value_t<Tasks>::ValueType::ValueType>
Task<Result<std::vector<T>>> Sequence(Tasks tasks)
{
    std::vector<T> values;
    for (Task<Result<T>> task : tasks) {
        auto const result = co_await task;
        if (result.HasError())
            co_return result.Error();
        values.push_back(result.Value());
    }
    co_return values;
}

// On an error, returns the result of `recover` instead.
template<typename T, typename Fn>
Task<Result<T>> ResolveError(Result<T> result, Fn recover, bool condition = true)
{
    if (result.HasError() && condition)
        co_return co_await recover(result.Error());
    co_return result;
}

// On success, continues with `next` and returns its result.
template<typename T, typename Fn, typename Next = typename std::invoke_result_t<Fn, T>::ValueType>
Task<Next> Convert(Result<T> result, Fn next)
{
    if (result.HasError())
        co_return Next(result.Error());
    co_return co_await next(result.Value());
}

}
