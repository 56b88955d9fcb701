#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Core/Event.h"
#include "Core/Record.h"
#include "Device/Http.h"
#include "Device/Provided.h"

namespace Lark::Device {

// One server-sent event.
struct ServerEvent {
    std::string Id;
    std::string Name; // "message" when the server names none.
    std::string Data;
};

// A stream of server-sent events. Destroying it closes the connection without raising any event. Listeners may destroy
// it.
class EventStream {
public:
    enum class State { Initial = 0, Connecting = 1, Open = 2, Retrying = 3, Closing = 4, Closed = 5 };

    virtual ~EventStream() = default;
    virtual State GetState() const = 0;

    Event<> OnOpen; // Also raised after an automatic reconnection that lost no events.
    Event<std::string const&> OnError; // With the reason.
    Event<ServerEvent const&> OnMessage;
    Event<> OnClosed; // The stream won't reconnect by itself.
};

EnumNames const& NamesOf(EventStream::State);

class EventStreams : public Provided<EventStreams> {
public:
    // Starts connecting immediately. No event is raised before this returns.
    virtual std::unique_ptr<EventStream> Open(std::string url, HttpHeaders headers) = 0;

    static std::unique_ptr<EventStreams> Create();
};

// For tests, which play the server's part.
class SimulatedEventStreams final : public EventStreams {
public:
    struct Stream final : EventStream {
        Stream(SimulatedEventStreams& all, std::string url, HttpHeaders headers)
            : Url(std::move(url)), Headers(std::move(headers)), _all(all)
        {
        }
        ~Stream() override { std::erase(_all.Streams, this); }
        State GetState() const override { return Now; }

        void Open()
        {
            Now = State::Open;
            OnOpen();
        }
        void Close()
        {
            Now = State::Closed;
            OnClosed();
        }

        std::string Url;
        HttpHeaders Headers;
        State Now = State::Connecting;

    private:
        SimulatedEventStreams& _all;
    };

    std::unique_ptr<EventStream> Open(std::string url, HttpHeaders headers) override
    {
        ++OpenedCount;
        auto stream = std::make_unique<Stream>(*this, std::move(url), std::move(headers));
        Streams.push_back(stream.get());
        return stream;
    }

    std::vector<Stream*> Streams; // The streams that the application currently holds.
    int OpenedCount = 0;
};

}
