#pragma once

#include <optional>
#include <utility>

#include "Core/MainLoop.h"
#include "Core/Task.h"
#include "Stage/Component.h"
#include "Stage/PoolingSystem.h"

namespace Lark::Controls {

// An overlay that returns one answer to its caller. Closing it any other way, such as with the back key, returns T().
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
        // The caller resumes after the change to the node tree is complete.
        if (auto const answer = std::exchange(_answer, std::nullopt))
            MainLoop::Post([answer] { answer->SetValue(T()); });
    }

private:
    std::optional<TaskSource<T>> _answer; // Set while a caller is waiting.
};

}
