#pragma once

#include <functional>
#include <memory>

#include "Core/Event.h"

namespace Lark {

// Tells work that its result isn't wanted any more. An empty token never does.
class CancellationToken {
public:
    CancellationToken() = default;

    bool IsCancelled() const { return _state && _state->IsCancelled; }
    bool CanBeCancelled() const { return bool(_state); }
    void ThrowIfCancelled() const;

    // Calls back once at the cancellation, at once if it has come already.
    Subscription Register(std::function<void()> callback) const;

private:
    friend class CancellationSource;
    struct State {
        bool IsCancelled = false;
        Event<> OnCancelled;
    };

    std::shared_ptr<State> _state;
};

// Hands out tokens and cancels them. Dropping it cancels nothing.
class CancellationSource {
public:
    CancellationSource();

    CancellationToken GetToken() const { return _token; }
    bool IsCancelled() const { return _token.IsCancelled(); }
    void Cancel();

private:
    CancellationToken _token;
};

}
