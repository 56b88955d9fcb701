#pragma once

#include <optional>
#include <utility>

#include "Core/MainLoop.h"
#include "Core/Task.h"
#include "Stage/Component.h"
#include "Stage/PoolingSystem.h"

namespace Lark::Controls {

// An overlay that is opened for one answer. Whatever else closes it, the back key for instance, answers T().
template<typename T>
class AnswerOverlay : public Stage::Component {
protected:
    Task<T> Ask()
    {
        _answer.emplace();
        return _answer->GetTask();
    }
    // Closes the overlay.
    void Answer(T value)
    {
        auto const answer = std::exchange(_answer, std::nullopt);
        Stage::PoolingSystem::Release(this);
        if (answer)
            answer->SetValue(std::move(value));
    }

    void OnDisable() override
    {
        // Who asked goes on when the tree is at rest again.
        if (auto const answer = std::exchange(_answer, std::nullopt))
            MainLoop::Post([answer] { answer->SetValue(T()); });
    }

private:
    std::optional<TaskSource<T>> _answer; // While somebody waits for it.
};

}
