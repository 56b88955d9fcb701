#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Core/Event.h"
#include "Core/Record.h"
#include "Device/Http.h"
#include "Device/Provided.h"

namespace Lark::Device {

// What a server tells of its own accord.
struct ServerEvent {
    std::string Id;
    std::string Name; // "message" when the server names none.
    std::string Data;
};

// An answer that doesn't end: the server sends an event whenever something happens. Destroying the stream ends it
// without a word. Whoever listens may destroy it.
class EventStream {
public:
    enum class State { Initial = 0, Connecting = 1, Open = 2, Retrying = 3, Closing = 4, Closed = 5 };

    virtual ~EventStream() = default;
    virtual State GetState() const = 0;

    Event<> OnOpen; // Again when the stream was lost and came back by itself, without a gap in its events.
    Event<std::string const&> OnError; // Why it fails.
    Event<ServerEvent const&> OnMessage;
    Event<> OnClosed; // It won't come back by itself.
};

EnumNames const& NamesOf(EventStream::State);

class EventStreams : public Provided<EventStreams> {
public:
    // Connects at once. Nothing is told before this has returned.
    virtual std::unique_ptr<EventStream> Open(std::string url, HttpHeaders headers) = 0;

    static std::unique_ptr<EventStreams> Create();
};

// Streams whose server is the test.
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

    std::vector<Stream*> Streams; // That the application holds now.
    int OpenedCount = 0;
};

}
