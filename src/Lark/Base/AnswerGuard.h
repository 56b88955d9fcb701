#pragma once

#include <type_traits>

#include "Core/Handle.h"
#include "Core/Task.h"

namespace Lark {

// Keeps older answers away from newer changes: what was asked for before the server has taken a change may lack it, and is
// asked for again.
//
//     auto const friends = co_await state->Guard.Fetch([=] { return APIRequest::Get(path, 2).Do<Friends>(); });
//     ...
//     state->Guard.OnChanged();
class AnswerGuard : public Trackable {
public:
    void OnChanged() { ++_changeCount; }

    // Of a call that returns a task with a result.
    template<typename Call>
    std::invoke_result_t<Call> Fetch(Call call)
    {
        for (;;) {
            int const changeCount = _changeCount;
            auto answer = co_await call();
            if (answer.HasError() || changeCount == _changeCount)
                co_return answer;
        }
    }

private:
    int _changeCount = 0;
};

}
