#pragma once

#include <functional>

#include "Core/Handle.h"
#include "Core/Task.h"

namespace Lark {

// Runs only the last of a burst of calls, once it has been quiet for a while: for search fields.
class Debouncer : public Trackable {
public:
    explicit Debouncer(int delayMilliseconds) : _delayMilliseconds(delayMilliseconds) {}

    void Do(std::function<void()> callback);
    void Cancel() { ++_calls; }

private:
    Task<> RunLater(std::function<void()> callback, int call);

    int _delayMilliseconds;
    int _calls = 0;
};

}
