#pragma once

#include <condition_variable>
#include <list>
#include <memory>
#include <mutex>
#include <string>

#include "Backend/Api.h"

namespace Lark::Backend {

// The open event streams of all golfers.
class EventHub {
public:
    // One connection that reads events.
    struct Stream {
        int64_t UserId = 0;
        std::string SessionKey;
        std::string Waiting; // In the form that goes over the wire.
        bool IsClosed = false;
        std::condition_variable Changed;
    };
    using StreamPtr = std::shared_ptr<Stream>;

    StreamPtr Open(int64_t userId, std::string sessionKey);
    void Close(StreamPtr const& stream);

    // Every open stream of the golfer gets the event, but for the session that it leaves out.
    void Send(GolferEvent const& event);

    // What has come for the stream, or a sign of life after some seconds of silence. Empty: the stream is closed.
    std::string Wait(StreamPtr const& stream);

    void CloseAll();

private:
    std::mutex _mutex;
    std::list<StreamPtr> _streams;
    int64_t _lastId = 0;
    bool _isClosed = false;
};

}
