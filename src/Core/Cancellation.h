#pragma once

#include <functional>
#include <memory>

#include "Core/Event.h"

namespace Lark {

// Signals to running work that its result is no longer needed. A default-constructed token is never cancelled.
class CancellationToken {
public:
    CancellationToken() = default;

    bool IsCancelled() const { return _state && _state->IsCancelled; }

    // Calls the callback once on cancellation, or immediately if the token is already cancelled.
    Subscription Register(std::function<void()> callback) const;

private:
    friend class CancellationSource;
    struct State {
        bool IsCancelled = false;
        Event<> OnCancelled;
    };

    std::shared_ptr<State> _state;
};

// Creates tokens and cancels them. Destroying the source doesn't cancel them.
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
