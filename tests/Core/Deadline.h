#pragma once

#include <chrono>
#include <thread>

namespace Lark::Testing {

// For a test that waits for another thread or process. Only a failing test ever reaches it, so it is far away.
class Deadline {
public:
    bool HasPassed() const { return std::chrono::steady_clock::now() >= _end; }

private:
    std::chrono::steady_clock::time_point _end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
};

// Sleeps briefly and calls `step` until the condition holds. False when the deadline passes first.
template<typename Condition, typename Step>
bool Eventually(Condition const& condition, Step const& step)
{
    for (Deadline const deadline; !condition(); step()) {
        if (deadline.HasPassed())
            return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    return true;
}

template<typename Condition>
bool Eventually(Condition const& condition)
{
    return Eventually(condition, [] {});
}

}
