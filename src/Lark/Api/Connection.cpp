/*
 * Holds the connection events that the whole process shares, and sorts errors by the status the
 * server gave. Each event is a static made on first use, so listeners and raisers meet at the same
 * object.
 */
#include "Lark/Api/Connection.h"

#include <utility>

#include "Core/Error.h"

namespace Lark::Api::Connection {

Event<>& OnBack()
{
    static Event<> event;
    return event;
}

Task<> UntilBack()
{
    TaskSource<> const back;
    // Held in a variable so that the listener lasts as long as the wait.
    auto const listening = OnBack().Add([back] { back.SetCompleted(); });
    co_await back.GetTask();
}

Event<>& OnRecovered()
{
    static Event<> event;
    static bool hasFailed = false;
    // Failures count only from the first call of OnRecovered on, because that call installs both
    // listeners.
    static auto const failing = OnFailed().Add([] { hasFailed = true; });
    static auto const listening = OnBack().Add([] {
        // Clearing the flag while reading it makes several failures in a row raise the event once.
        if (std::exchange(hasFailed, false))
            event();
    });
    return event;
}

Event<>& OnFailed()
{
    static Event<> event;
    return event;
}

Event<std::string const&>& OnUnauthorized()
{
    static Event<std::string const&> event;
    return event;
}

int StatusOf(Error const& error)
{
    auto const& root = error.GetRootError();
    // With 0 for errors that lack the server's mark, every check below says no to them.
    return root.HasMetadata(ServerErrorKey) ? root.StatusCode : 0;
}

bool IsRefused(Error const& error)
{
    constexpr int Timeout = 408, TooManyRequests = 429;
    int const status = StatusOf(error);
    // So 404 is a refusal, while 401, 408, 429 and 503 aren't: a new session or a later try may
    // help.
    return status / 100 == 4 && !IsUnauthorized(error) && status != Timeout && status != TooManyRequests;
}

bool IsUnauthorized(Error const& error) { return StatusOf(error) == 401; }
bool IsForbidden(Error const& error) { return StatusOf(error) == 403; }
bool IsMissing(Error const& error) { return StatusOf(error) == 404; }

}
