#include "Device/EventStream.h"

#include <vector>

#include "Core/Cancellation.h"
#include "Core/EnumNames.h"
#include "Core/Handle.h"
#include "Core/TaskUtils.h"
#include "Device/HttpClient.h"

namespace Lark::Device {

EnumNames const& NamesOf(EventStream::State)
{
    using enum EventStream::State;
    static EnumNames const names{{"Initial", Initial}, {"Connecting", Connecting}, {"Open", Open},
        {"Retrying", Retrying}, {"Closing", Closing}, {"Closed", Closed}};
    return names;
}

namespace {

// Cuts the text of a stream into events. Lines end with CR, LF or both; an empty one ends an event.
class EventReader {
public:
    std::vector<ServerEvent> Read(std::string_view text)
    {
        std::vector<ServerEvent> events;
        for (char const letter : text) {
            bool const endsPair = letter == '\n' && _wasReturn;
            _wasReturn = letter == '\r';
            if (endsPair)
                continue;
            if (letter != '\r' && letter != '\n') {
                _line += letter;
                continue;
            }
            if (_line.empty())
                EndEvent(events);
            else
                ReadLine(_line);
            _line.clear();
        }
        return events;
    }

    // Of the event that hasn't ended yet.
    size_t Length() const { return _line.size() + _data.size(); }

private:
    void EndEvent(std::vector<ServerEvent>& events)
    {
        if (_hasData)
            events.push_back({_lastId, _name.empty() ? "message" : _name, _data});
        _name.clear();
        _data.clear();
        _hasData = false;
    }

    void ReadLine(std::string_view line)
    {
        auto const colon = std::min(line.find(':'), line.size());
        auto const field = line.substr(0, colon);
        auto value = line.substr(std::min(colon + 1, line.size()));
        if (value.starts_with(' '))
            value.remove_prefix(1);
        if (field == "event") {
            _name = value;
        } else if (field == "id") {
            _lastId = value;
        } else if (field == "data") {
            _data.append(_hasData ? "\n" : "").append(value);
            _hasData = true;
        }
    }

    std::string _line;
    bool _wasReturn = false;
    std::string _lastId; // Holds until another comes.
    std::string _name;
    std::string _data;
    bool _hasData = false;
};

constexpr int AnswerTimeout = 30; // Seconds.
constexpr size_t LongestEvent = 10 << 20;

// Doesn't come back by itself: what has happened meanwhile would be missing.
class HttpEventStream final : public EventStream, public Trackable {
public:
    HttpEventStream(std::string url, HttpHeaders headers)
    {
        TaskUtils::Forget(Run(std::move(url), std::move(headers)));
        TaskUtils::Forget(GiveUp());
    }
    ~HttpEventStream() override { _cancellation.Cancel(); }

    State GetState() const override { return _state; }

private:
    Task<> Run(std::string url, HttpHeaders headers)
    {
        headers.Set("Accept", "text/event-stream");
        headers.Set("Cache-Control", "no-cache");
        auto const result = co_await HttpClient::Get().Send(
            {
                .Url = std::move(url),
                .Headers = std::move(headers),
                .Timeout = std::chrono::milliseconds(0),
                .OnResponse = [this](HttpResponse const& response) { TakeResponse(response); },
                .OnData = [this](std::string_view data) { TakeData(data); },
            },
            _cancellation.GetToken());
        if (_state == State::Closed)
            co_return;
        Close(result.State == HttpState::Finished ? "" : result.ErrorMessage);
    }

    // The request itself may last for ever.
    Task<> GiveUp()
    {
        co_await TaskUtils::SafeDelay(TimeSpan::FromSeconds(AnswerTimeout), _cancellation.GetToken());
        if (_state == State::Connecting)
            End("The server doesn't answer");
    }

    void TakeResponse(HttpResponse const& response)
    {
        if (response.StatusCode != 200 || !response.Headers.Get("Content-Type").starts_with("text/event-stream")) {
            End("The answer is no event stream: status " + std::to_string(response.StatusCode));
            return;
        }
        _state = State::Open;
        OnOpen();
    }

    void TakeData(std::string_view data)
    {
        Watch const self(*this);
        for (auto const& event : _reader.Read(data)) {
            if (!self.IsAlive())
                return;
            OnMessage(event);
        }
        if (self.IsAlive() && _reader.Length() > LongestEvent)
            End("The stream has an event without end");
    }

    void End(std::string const& problem)
    {
        _cancellation.Cancel();
        Close(problem);
    }

    void Close(std::string const& problem)
    {
        Watch const self(*this);
        _state = State::Closed;
        if (!problem.empty())
            OnError(problem);
        if (self.IsAlive())
            OnClosed();
    }

    CancellationSource _cancellation;
    State _state = State::Connecting;
    EventReader _reader;
};

class HttpEventStreams final : public EventStreams {
public:
    std::unique_ptr<EventStream> Open(std::string url, HttpHeaders headers) override
    {
        return std::make_unique<HttpEventStream>(std::move(url), std::move(headers));
    }
};

}

std::unique_ptr<EventStreams> EventStreams::Create() { return std::make_unique<HttpEventStreams>(); }

}
