/*
 * Keeps a text buffer for each open event stream and passes it to the thread that serves the
 * stream. Send appends the finished text and wakes the stream; Wait hands the buffer over and
 * empties it. One mutex guards the list, the buffers and the flags.
 */
#include "Backend/EventHub.h"

#include <chrono>
#include <utility>

#include <fmt/format.h>

namespace Lark::Backend {

EventHub::StreamPtr EventHub::Open(int64_t userId, std::string sessionKey)
{
    std::lock_guard const lock(_mutex);
    auto stream = std::make_shared<Stream>();
    stream->UserId = userId;
    stream->SessionKey = std::move(sessionKey);
    // A stream opened after CloseAll starts closed, so its first Wait returns empty at once.
    stream->IsClosed = _isClosed;
    stream->Waiting = ": open\n\n";
    _streams.push_back(stream);
    return stream;
}

void EventHub::Close(StreamPtr const& stream)
{
    std::lock_guard const lock(_mutex);
    _streams.remove(stream);
}

void EventHub::Send(GolferEvent const& event)
{
    std::lock_guard const lock(_mutex);
    ++_lastId;
    for (StreamPtr const& stream : _streams) {
        if (stream->UserId == event.UserId && stream->SessionKey != event.ExceptSession) {
            stream->Waiting +=
                fmt::format("id: {}\nevent: {}\ndata: {{\"Data\":{}}}\n\n", _lastId, event.Name, event.Data);
            stream->Changed.notify_one();
        }
    }
}

std::string EventHub::Wait(StreamPtr const& stream)
{
    std::unique_lock lock(_mutex);
    // The condition is tested before sleeping, so text that came earlier is returned immediately.
    stream->Changed.wait_for(
        lock, std::chrono::seconds(10), [&] { return stream->IsClosed || !stream->Waiting.empty(); });
    if (stream->IsClosed)
        return "";
    std::string text = std::exchange(stream->Waiting, "");
    return text.empty() ? ": alive\n\n" : text;
}

void EventHub::CloseAll()
{
    std::lock_guard const lock(_mutex);
    _isClosed = true;
    for (StreamPtr const& stream : _streams) {
        stream->IsClosed = true;
        stream->Changed.notify_one();
    }
}

}
