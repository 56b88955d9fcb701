/*
 * Send waits out the delay and then hands the request to the real client, with a token that both
 * the caller and a cut connection cancel. Only the caller's own token tells the two apart
 * afterwards: without its cancellation, an abort is reported as a network error.
 */
#include "App/Scripting/Network.h"

#include "Core/MainLoop.h"

namespace Lark::App {

using namespace Device;

Task<HttpResult> Network::Send(HttpRequest request, CancellationToken token)
{
    CancellationSource stop;
    auto const cancel = [stop]() mutable { stop.Cancel(); };
    auto const byCaller = token.Register(cancel);
    auto const byNetwork = _connection.GetToken().Register(cancel);

    auto const timeout = request.Timeout.value_or(_settings.Timeout);
    // With a delay of 3000 and a timeout of 2000 milliseconds, the call waits 2000 and nothing is
    // sent. A timeout of 0 sets no limit here.
    bool const timesOut = timeout.count() > 0 && _delay >= timeout;
    if (_delay.count() > 0 || stop.IsCancelled()) { // A real failure never comes within the call either.
        try {
            co_await MainLoop::Delay(int((timesOut ? timeout : _delay).count()), stop.GetToken());
        } catch (TaskCancelled const&) {
            // The client answers that it was aborted, without sending anything.
        }
    }
    if (timesOut && !stop.IsCancelled())
        co_return HttpResult{.State = HttpState::TimedOut, .ErrorMessage = "The network is too slow"};

    auto result = co_await _client->Send(std::move(request), stop.GetToken());
    if (result.State == HttpState::Aborted && !token.IsCancelled())
        co_return HttpResult{.State = HttpState::Error, .ErrorMessage = "The network is off"};
    co_return result;
}

bool Network::Configure(HttpSettings settings)
{
    _settings = settings;
    return _client->Configure(std::move(settings));
}

void Network::Connect(std::chrono::milliseconds delay)
{
    _delay = delay;
    // A source that is still good stays, so a new delay doesn't fail requests under way.
    if (_connection.IsCancelled())
        _connection = CancellationSource();
}

}
