#pragma once

#include <cstdint>
#include <initializer_list>
#include <memory>
#include <optional>
#include <source_location>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "Core/Cancellation.h"
#include "Core/DateTime.h"
#include "Core/Json.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Core/TypeName.h"
#include "Device/Http.h"
#include "Lark/Api/RequestValue.h"
#include "Lark/Api/ServerResponse.h"
#include "Lark/Base/APILogging.h"

namespace Lark::Api {

using Device::HTTPMethod;
using HttpResponsePtr = std::shared_ptr<Device::HttpResponse const>;

// One request to a server: configure it, then send it.
//
//     auto const users = co_await APIRequest::Get("users", 2).SetQuery("ids", ids).Do<std::vector<UserObject>>();
//
// Every outcome is a Result, whose error includes the request's details. Copies refer to the same request. Once it has
// a response it isn't sent again: later calls return the same response.
class RequestWrapper {
public:
    using Pairs = std::vector<std::pair<std::string, RequestValue>>;

    // Takes an absolute URL. Use APIRequest for Lark's own servers.
    RequestWrapper(std::string_view uri, HTTPMethod method, APILogging logging,
        std::source_location sender = std::source_location::current());

    // Missing values aren't sent. For a repeated name the last value wins.
    RequestWrapper& SetAuthorization(std::string const& token);
    RequestWrapper& SetHeader(std::string const& key, RequestValue const& value);
    RequestWrapper& SetQuery(std::string const& key, RequestValue const& value);
    RequestWrapper& SetQuery(Pairs const& pairs);
    // Form fields and a body exclude each other: what comes second is dropped.
    RequestWrapper& SetField(std::string const& key, RequestValue const& value);
    RequestWrapper& SetBody(std::string contentType, std::string body);
    RequestWrapper& SetBodyString(std::string contentType, std::string body, bool logBody = false);
    template<typename T>
    RequestWrapper& SetBodyJSON(T const& data, bool logBody = false, JsonOptions const& options = {.ForRequest = true})
    {
        return SetBodyString("application/json", Json::Write(data, options), logBody);
    }
    RequestWrapper& SetMaxRetries(int count);
    RequestWrapper& SetTimeout(TimeSpan time);
    RequestWrapper& SetConnectTimeout(TimeSpan time);
    // On whose behalf the call is made: a handicap provider, say. Errors name it.
    RequestWrapper& SetActor(std::string actor);
    // A cancelled request ends as aborted once its transfer has ended.
    RequestWrapper& SetCancellationToken(CancellationToken token);
    RequestWrapper& UseGateway(); // Reads the gateway's envelope.
    // Of a call that makes something. The server answers a known key with what it made the first time, so the same call
    // may be made again when its answer got lost. Storage::Drafts keeps the keys of what golfers write.
    RequestWrapper& SetKey(std::string const& key);
    RequestWrapper& Refuse(ErrorPtr const& error); // Answers with the error, and is never sent.

    std::string GetBaseUrl() const;
    std::string GetRequestId() const; // As the server named it in its answer.

    // The raw response, for a status below 400.
    Task<Result<HttpResponsePtr>> Send() const { return Send(_state); }

    // The whole body as JSON.
    template<typename T>
    Task<Result<T>> DecodeJSON() const
    {
        return DecodeJSON<T>(*this);
    }
    // The data in the server's envelope.
    template<typename T>
    Task<Result<T>> Do() const
    {
        return Do<T>(*this);
    }
    template<typename T>
    Task<Result<Page<T>>> DoPage() const
    {
        return DoPage<T>(*this);
    }
    // For calls whose response has no data.
    Task<ErrorPtr> DoError() const;

    // Adds to an error what is known of the request, and returns it.
    ErrorPtr WrapError(ErrorPtr error, std::optional<int64_t> elapsedMilliseconds = {}) const;

private:
    struct State;
    using StatePtr = std::shared_ptr<State>;

    struct Answer {
        ErrorPtr Error;
        int StatusCode = 0;
        PageInfo Paging;
        int TotalCount = 0;
    };
    enum class Kind { Data, Page, Error };

    explicit RequestWrapper(StatePtr state) : _state(std::move(state)) {}

    static Task<Result<HttpResponsePtr>> Send(StatePtr state);
    static Result<HttpResponsePtr> CreateResult(
        StatePtr const& state, HttpResponsePtr const& response, int64_t elapsed);
    static ErrorPtr CreateErrorResult(Device::HttpResponse const& response);
    // Sends the request and updates the server clock from the response's time.
    static Task<Result<HttpResponsePtr>> Fetch(StatePtr state);
    // Reads an answer into `data`, which is of the type that the envelopes are made for.
    static Task<Answer> Read(
        StatePtr state, EnvelopeTypes const* types, std::shared_ptr<void> data, Kind kind, std::string typeName);
    static Answer ReadCore(StatePtr const& state, Device::HttpResponse const& response, ObjectType const& type,
        void* data, Kind kind, std::string const& typeName);
    static Answer ReadGateway(StatePtr const& state, Device::HttpResponse const& response, ObjectType const& type,
        void* data, Kind kind, std::string const& typeName);
    static ErrorPtr DecodeError(StatePtr const& state, ErrorPtr error, int statusCode, std::string const& typeName);

    // These coroutines may outlive the wrapper that started them.
    template<typename T>
    static Task<Result<T>> DecodeJSON(RequestWrapper request)
    {
        auto const response = co_await Fetch(request._state);
        if (response.HasError())
            co_return response.Error();
        T value{};
        if (auto const error = Json::ReadInto(value, response.Value()->Body))
            co_return Result<T>(
                DecodeError(request._state, error, response.StatusCode(), TypeName<T>()), response.StatusCode());
        co_return Result<T>(std::move(value), response.StatusCode());
    }
    template<typename T>
    static Task<Result<T>> Do(RequestWrapper request)
    {
        auto const data = std::make_shared<T>();
        auto const answer = co_await Read(request._state, &EnvelopesOf<T>, data, Kind::Data, TypeName<T>());
        if (answer.Error)
            co_return Result<T>(answer.Error, answer.StatusCode);
        co_return Result<T>(std::move(*data), answer.StatusCode);
    }
    template<typename T>
    static Task<Result<Page<T>>> DoPage(RequestWrapper request)
    {
        auto const data = std::make_shared<T>();
        auto const answer = co_await Read(request._state, &EnvelopesOf<T>, data, Kind::Page, TypeName<T>());
        if (answer.Error)
            co_return Result<Page<T>>(answer.Error, answer.StatusCode);
        Page<T> page{std::move(*data), answer.Paging, answer.TotalCount};
        co_return Result<Page<T>>(std::move(page), answer.StatusCode);
    }
    static Task<ErrorPtr> DoError(StatePtr state);

    StatePtr _state;
};

}
