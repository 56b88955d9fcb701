#pragma once

#include <type_traits>

#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Api/Connection.h"
#include "Lark/Texts/FailureText.h"

namespace Lark::Api {

// Fetches again each time that the network is back, unless that can't help: then the error is returned. The waits go
// through a component's load, as with `Only`, and end with it:
//
//     auto const summary = co_await Api::UntilLoaded(_load, [id = _courseId] { return LoadSummaryByID(id); });
template<typename Load, typename Fetch>
std::invoke_result_t<Fetch> UntilLoaded(Load& load, Fetch fetch)
{
    load.Cancel();
    for (;;) {
        auto answer = co_await load.Also(fetch());
        if (!answer.HasError() || !Texts::IsServerAtFault(answer.Error()))
            co_return answer;
        co_await load.Also(Connection::UntilBack());
    }
}

}
