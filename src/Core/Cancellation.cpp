/*
 * Tokens share one state with their source, so a cancellation reaches every copy.
 */
#include "Core/Cancellation.h"

#include "Core/Task.h"

namespace Lark {

Subscription CancellationToken::Register(std::function<void()> callback) const
{
    if (IsCancelled())
        callback();
    if (!_state || _state->IsCancelled)
        return {};
    return _state->OnCancelled.Add(std::move(callback));
}

CancellationSource::CancellationSource() { _token._state = std::make_shared<CancellationToken::State>(); }

void CancellationSource::Cancel()
{
    auto const state = _token._state; // A listener may drop this source.
    // Marked before the listeners run, so a second Cancel, even from a listener, does nothing.
    if (std::exchange(state->IsCancelled, true))
        return;
    state->OnCancelled();
}

}
