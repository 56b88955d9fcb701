/*
 * Collects the parts of an HTTP request, sends it and turns the answer into data or an error. The
 * setters fill a shared State, from which Send builds the device's request; Fetch then takes the
 * server's time, and Read decodes the body with ReadCore or ReadGateway. An answer is kept in the
 * State and returned by later calls without sending again, so the setters have to come first.
 * Failures of the connection aren't kept, and WrapError adds the request's details to an error.
 */
#include "Lark/Api/RequestWrapper.h"

#include <algorithm>
#include <charconv>
#include <chrono>

#include "Core/ErrorWrapper.h"
#include "Core/JsonValue.h"
#include "Core/Log.h"
#include "Core/QueryUtils.h"
#include "Core/StringExtensions.h"
#include "Core/Text.h"
#include "Core/TolerantJson.h"
#include "Device/HttpClient.h"
#include "Device/HttpRequestExtensions.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Uri.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Base/SessionErrors.h"

namespace Lark::Api {

using Device::HttpRequest;
using Device::HttpResponse;
using Device::HttpState;
namespace HttpText = Device::HttpRequestExtensions;

namespace {

constexpr int64_t MaxBodyLength = 100 * 1024 * 1024;
constexpr char KeyHeader[] = "Idempotency-Key";

using Fields = std::vector<std::pair<std::string, std::string>>;

// In the order in which the keys were first set.
void SetPair(Fields& fields, std::string const& key, RequestValue const& value)
{
    // An empty value is ignored, so it can't be used to clear a value that was set before.
    if (key.empty() || value.Text().empty())
        return;
    auto const found =
        std::find_if(fields.begin(), fields.end(), [&key](auto const& field) { return field.first == key; });
    if (found == fields.end())
        fields.emplace_back(key, value.Text());
    else
        found->second = value.Text();
}

// Compares the exact text: a header set as "authorization" isn't found as "Authorization".
bool Has(Fields const& fields, std::string_view key)
{
    return std::ranges::find(fields, key, &Fields::value_type::first) != fields.end();
}

// The pairs limit=20 and cursor=abc give "limit=20&cursor=abc". Text is empty only before the
// first pair, as each pair adds at least the "=".
std::string Encode(Fields const& fields)
{
    std::string text;
    for (auto const& [key, value] : fields)
        text.append(text.empty() ? "" : "&")
            .append(QueryUtils::UrlEncode(key))
            .append("=")
            .append(QueryUtils::UrlEncode(value));
    return text;
}

// Fractions are cut off, so 1.5 ms becomes 1 ms and anything below 1 ms becomes 0.
std::chrono::milliseconds ToMilliseconds(TimeSpan time)
{
    return std::chrono::milliseconds(int64_t(time.TotalMilliseconds()));
}

// Accepts only text that the number gives back exactly. "12x" is read as 12 but written as "12",
// so it is refused, and so is "007". Null, empty and overflowing text give nothing either.
std::optional<int64_t> ParseInteger(std::string const* text)
{
    int64_t value = 0;
    if (!text || std::from_chars(text->data(), text->data() + text->size(), value).ec != std::errc())
        return {};
    return std::to_string(value) == *text ? std::optional(value) : std::nullopt;
}

// Without the folder that the tree lies in.
std::string ToText(std::source_location const& place)
{
    std::string_view const path = place.file_name();
    auto const start = path.rfind("/src/");
    return std::string(path.substr(start == std::string_view::npos ? 0 : start + 1)) + ":"
        + std::to_string(place.line());
}

// Like an exception's own error: no sub-code, no status.
ErrorPtr Failure(std::string message) { return Error::Make(std::move(message), ErrorCode::NetworkError); }

}

// Held by shared pointers, which the coroutines take by value, so a request can go on after the
// wrapper that began it is gone.
struct RequestWrapper::State {
    void Log(std::string const& text) const
    {
        if (HasFlag(Logging, APILogging::Info))
            Log::Info(text);
    }
    void LogError(std::string const& text) const
    {
        if (HasFlag(Logging, APILogging::Error))
            Log::Error(text);
    }

    // Pairs set with SetQuery take the place of the address's own query and aren't added to it.
    // BaseUri must be there, which Send checks before it calls this.
    std::string GetAddress() const
    {
        return Query.empty() ? BaseUri->ToText() : BaseUri->WithoutQuery() + "?" + Encode(Query);
    }

    HTTPMethod Method;
    std::optional<Uri> BaseUri; // None when the address was no address.
    APILogging Logging;
    std::source_location Sender;
    Fields Query;
    Fields Headers;
    Fields Form;
    // Never set together with Form: SetField and SetBody each refuse when the other was used
    // first.
    std::optional<std::string> Body;
    std::string ContentType;
    std::optional<TimeSpan> Timeout;
    std::optional<TimeSpan> ConnectTimeout;
    int MaxRetries = 0;
    std::string Actor;
    CancellationToken Token;
    bool IsGateway = false;
    // Read when the State is made rather than when the answer comes, so a late error is still
    // marked with the session that the request began in.
    int const SessionNumber = SessionErrors::CurrentNumber(); // Of whoever makes the call.

    std::string RequestId; // Of the last answer.
    // Refuse and a malformed address fill it too. While it is set, Send returns it and leaves the
    // network alone.
    std::optional<Result<HttpResponsePtr>> Res; // Once answered.
};

// A malformed address isn't reported here. It leaves BaseUri empty, and Send turns that into an
// error.
RequestWrapper::RequestWrapper(std::string_view uri, HTTPMethod method, APILogging logging, std::source_location sender)
    : _state(std::make_shared<State>(
          State{.Method = method, .BaseUri = Uri::Parse(uri), .Logging = logging, .Sender = sender}))
{
}

// A blank token changes nothing, so a header that was set before stays.
RequestWrapper& RequestWrapper::SetAuthorization(std::string const& token)
{
    return Text::IsBlank(token) ? *this : SetHeader("Authorization", "Bearer " + token);
}

RequestWrapper& RequestWrapper::SetHeader(std::string const& key, RequestValue const& value)
{
    SetPair(_state->Headers, key, value);
    return *this;
}

RequestWrapper& RequestWrapper::SetQuery(std::string const& key, RequestValue const& value)
{
    if (!Text::IsBlank(key))
        SetPair(_state->Query, key, value);
    return *this;
}

RequestWrapper& RequestWrapper::SetQuery(Pairs const& pairs)
{
    // A later pair overwrites an earlier one of the same key but keeps its place. The pager adds
    // its own parameters after "limit", so a "limit" among them would win over the page size.
    for (auto const& [key, value] : pairs)
        SetPair(_state->Query, key, value);
    return *this;
}

RequestWrapper& RequestWrapper::SetField(std::string const& key, RequestValue const& value)
{
    // Whichever of body and fields comes first wins. The other is logged and dropped, and the
    // request is still sent.
    if (_state->Body)
        _state->LogError("Attempted to set body and fields on same request");
    else
        SetPair(_state->Form, key, value);
    return *this;
}

RequestWrapper& RequestWrapper::SetBody(std::string contentType, std::string body)
{
    if (!_state->Form.empty()) {
        _state->LogError("Attempted to set fields and body on same request");
        return *this;
    }
    _state->ContentType = std::move(contentType);
    _state->Body = std::move(body);
    return *this;
}

RequestWrapper& RequestWrapper::SetBodyString(std::string contentType, std::string body, bool logBody)
{
    // Only the logged text is masked; the body is sent as it is.
    if (logBody)
        _state->Log(HttpText::MaskSecrets(body));
    return SetBody(std::move(contentType), std::move(body));
}

RequestWrapper& RequestWrapper::SetMaxRetries(int count)
{
    _state->MaxRetries = count;
    return *this;
}
RequestWrapper& RequestWrapper::SetTimeout(TimeSpan time)
{
    _state->Timeout = time;
    return *this;
}
RequestWrapper& RequestWrapper::SetConnectTimeout(TimeSpan time)
{
    _state->ConnectTimeout = time;
    return *this;
}
RequestWrapper& RequestWrapper::SetActor(std::string actor)
{
    _state->Actor = std::move(actor);
    return *this;
}
RequestWrapper& RequestWrapper::SetCancellationToken(CancellationToken token)
{
    _state->Token = std::move(token);
    return *this;
}
// With an empty key no header is set, and Send may then make a key of its own.
RequestWrapper& RequestWrapper::SetKey(std::string const& key) { return SetHeader(KeyHeader, key); }
// Puts an answer in place before anything is sent, so every way of sending ends with this error.
RequestWrapper& RequestWrapper::Refuse(ErrorPtr const& error)
{
    _state->Res = Result<HttpResponsePtr>(error);
    return *this;
}
// Makes Read expect the gateway's envelope, and keeps Send from adding a key of its own to a POST.
RequestWrapper& RequestWrapper::UseGateway()
{
    _state->IsGateway = true;
    return *this;
}

std::string RequestWrapper::GetBaseUrl() const { return _state->BaseUri ? _state->BaseUri->WithoutQuery() : ""; }
std::string RequestWrapper::GetRequestId() const { return _state->RequestId; }

// Changes the error that it is given and returns the same object for chaining, so the error
// mustn't be null. The request's id is empty as long as there was no answer. Addresses are masked
// before they go in, since errors may be logged or sent on.
ErrorPtr RequestWrapper::WrapError(ErrorPtr error, std::optional<int64_t> elapsedMilliseconds) const
{
    auto const& state = *_state;
    error->Source = HttpText::MaskUrl(GetBaseUrl());
    error->RequestId = state.RequestId;
    if (!state.Actor.empty())
        error->Actor = state.Actor;
    SessionErrors::Mark(error, state.SessionNumber);
    error->SetMetadata("http_method", std::string(ToString(state.Method)));
    error->SetMetadata("request_uri", state.BaseUri ? HttpText::MaskUrl(state.BaseUri->ToText()) : "");
    if (elapsedMilliseconds)
        error->SetMetadata("elapsed_ms", *elapsedMilliseconds);
    if (state.Timeout)
        error->SetMetadata("timeout_ms", state.Timeout->TotalMilliseconds());
    if (state.ConnectTimeout)
        error->SetMetadata("connect_timeout_ms", state.ConnectTimeout->TotalMilliseconds());
    if (state.MaxRetries > 0)
        error->SetMetadata("max_retries", state.MaxRetries);
    return error;
}

Task<Result<HttpResponsePtr>> RequestWrapper::Send(StatePtr state)
{
    if (state->Res)
        co_return *state->Res;
    RequestWrapper const self(state);
    if (!state->BaseUri) {
        auto const error = Failure("Invalid URI: The URI is not a valid absolute address.");
        state->LogError("[API] Malformed URI: " + error->ToString());
        // Kept like an answer, since the address can't change any more and another try would fail
        // in the same way.
        state->Res = Result<HttpResponsePtr>(self.WrapError(error));
        co_return *state->Res;
    }

    HttpRequest request{.Method = state->Method, .MaxRetries = state->MaxRetries, .MaxBodyLength = MaxBodyLength};
    request.Url = state->GetAddress();
    if (state->Timeout)
        request.Timeout = ToMilliseconds(*state->Timeout);
    if (state->ConnectTimeout)
        request.ConnectTimeout = ToMilliseconds(*state->ConnectTimeout);
    // A body that was set counts even when it is empty, and it goes out without a content type if
    // none was given.
    if (state->Body) {
        request.Body = *state->Body;
        if (!state->ContentType.empty())
            request.Headers.Add("Content-Type", state->ContentType);
    } else if (!state->Form.empty()) {
        request.Body = Encode(state->Form);
        request.Headers.Add("Content-Type", "application/x-www-form-urlencoded");
    }
    // The key is written to the State and not just to this request, so when the connection fails
    // and the request is sent again it carries the same key, by which the server can recognise the
    // repetition. A key from SetKey is left as it is.
    bool const mayCreate = state->Method == HTTPMethod::POST && state->Body && !state->IsGateway;
    if (mayCreate && Has(state->Headers, "Authorization") && !Has(state->Headers, KeyHeader))
        SetPair(state->Headers, KeyHeader, StringExtensions::CreateRandomString()); // The network may repeat it, too.
    // Comes after the content type above, so a Content-Type header that the caller has set
    // replaces it.
    for (auto const& [key, value] : state->Headers)
        request.Headers.Set(key, value);
    if (HasFlag(state->Logging, APILogging::Request)) {
        state->Log("[Request Stack] " + ToText(state->Sender));
        state->Log(HttpText::AsStringForLog(request));
    }

    // These are taken now because the request is moved away by the send below.
    auto const url = HttpText::MaskUrl(request.Url);
    auto const authorization = request.Headers.Get("Authorization");
    // A steady clock, so that a change of the device's time during the request doesn't spoil the
    // duration.
    auto const start = std::chrono::steady_clock::now();
    auto result = co_await Device::HttpClient::Get().Send(std::move(request));
    int64_t const elapsed =
        std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - start).count();

    auto const response = result.Response ? std::make_shared<HttpResponse const>(std::move(*result.Response)) : nullptr;
    // Set before any error is wrapped, since WrapError and CreateResult read it from the State.
    // Without a response it becomes empty, so the id of an earlier try isn't reported again.
    state->RequestId = response ? response->Headers.Get("Request-Id") : "";
    auto const prefix = "[API] " + std::string(HttpText::ToName(state->Method)) + " " + url + " ";
    auto const withId = prefix + state->RequestId + " " + std::to_string(elapsed) + "ms";
    auto const withoutId = prefix + std::to_string(elapsed) + "ms";
    // The token is looked at only once the network is done, so the server may have carried out a
    // cancelled request. It comes before the switch: the answer isn't kept, and Connection hears
    // nothing of it.
    if (state->Token.IsCancelled()) {
        state->Log(withId + ": Request canceled");
        co_return Result<HttpResponsePtr>(self.WrapError(Error::RequestAborted(), elapsed));
    }

    ErrorPtr error;
    switch (result.State) {
    case HttpState::Finished:
        // Statuses of 400 and above are kept as well. After a 500 the same wrapper returns that
        // error again, and a new try needs a new wrapper.
        state->Res = CreateResult(state, response, elapsed);
        // Passes on the header that was really sent, as another token may be in use by the time
        // the answer comes. A 401 to a request without authorization says nothing about the
        // session and isn't reported.
        if (!authorization.empty() && response->StatusCode == 401)
            Connection::OnUnauthorized()(authorization);
        co_return *state->Res;
    case HttpState::Error:
        state->LogError(withId + ": Error");
        error = self.WrapError(result.ErrorMessage.empty() ? Error::ApiError() : Failure(result.ErrorMessage), elapsed);
        break;
    case HttpState::Aborted:
        state->LogError(withId + ": Aborted");
        error = self.WrapError(Error::RequestAborted(), elapsed);
        break;
    case HttpState::ConnectionTimedOut:
        state->LogError(withoutId + ": Connection timed out");
        // Both kinds of timeout give the same error, and only this entry tells them apart.
        error = self.WrapError(Error::RequestTimedOut(), elapsed)->SetMetadata("timeout_type", "connection");
        break;
    case HttpState::TimedOut:
        state->LogError(withoutId + ": TimedOut");
        error = self.WrapError(Error::RequestTimedOut(), elapsed)->SetMetadata("timeout_type", "request");
        break;
    }
    // An aborted request is no sign of a bad connection, so it isn't counted as a failure. Neither
    // are requests without authorization.
    if (!authorization.empty() && result.State != HttpState::Aborted)
        Connection::OnFailed()();
    co_return Result<HttpResponsePtr>(error); // Nothing is kept, so the request can be sent again.
}

Result<HttpResponsePtr> RequestWrapper::CreateResult(
    StatePtr const& state, HttpResponsePtr const& response, int64_t elapsed)
{
    auto const url = HttpText::MaskUrl(state->GetAddress());
    auto const method = std::string(HttpText::ToName(state->Method));
    auto const status = std::to_string(response->StatusCode);
    if (HasFlag(state->Logging, APILogging::Response))
        state->Log("[API] " + url + " => " + state->RequestId + " " + HttpText::MaskSecrets(response->Body));
    // Redirects and other statuses below 400 count as answered here. Whether the call itself
    // succeeded is decided later, from the envelope in the body.
    if (response->StatusCode < 400) {
        // Rounded up: 1 byte and 1024 bytes are both 1 kB, 1025 bytes are 2, and only an empty
        // body is 0.
        auto const kilobytes = std::to_string((response->Body.size() + 1023) / 1024);
        state->Log("[API] " + method + " " + status + " " + url + " " + state->RequestId + std::to_string(elapsed)
            + "ms " + kilobytes + "kB");
        return Result<HttpResponsePtr>(response, response->StatusCode);
    }
    state->LogError("[API] " + method + " " + status + " " + url + " " + state->RequestId + " "
        + std::to_string(elapsed) + "ms -> " + HttpText::MaskSecrets(response->Body));
    auto const error = RequestWrapper(state).WrapError(CreateErrorResult(*response), elapsed);
    error->SetMetadata("response_body_length", int(Text::Length(response->Body)));
    return Result<HttpResponsePtr>(error);
}

ErrorPtr RequestWrapper::CreateErrorResult(HttpResponse const& response)
{
    auto const contentType = response.Headers.Get("Content-Type");
    // Compares just the beginning, so "application/json; charset=utf-8" is JSON too. For anything
    // else, such as a proxy's HTML page, the body is ignored and the status alone decides the
    // error.
    if (!contentType.starts_with("application/json")) {
        auto error = Error::FromHttpStatus(response.StatusCode);
        if (!error)
            error = Error::Make("RequestWrapper::CreateErrorResult: An unexpected response received.",
                ErrorCode::NetworkError, -1, response.StatusCode);
        return error->SetMetadata("content_type", response.Headers.Find("Content-Type") ? contentType : "unknown");
    }

    auto const body = Json::Read<ErrorWrapper>(response.Body);
    // There are three outcomes: a body that can't be read gives the parser's message, a readable
    // one gives the server's error, and a readable one without an error object stays null for the
    // next step. Only the server's own error is marked with ServerErrorKey.
    ErrorPtr error = body.HasError() ? Failure(body.Error()->Message) : body.Value().Error;
    if (!error)
        error = Failure("RequestWrapper::CreateErrorResult: Missing error object");
    else if (!body.HasError())
        error->SetMetadata(Connection::ServerErrorKey, true);
    if (error->Message.empty())
        error->Message = "RequestWrapper::CreateErrorResult: Empty";
    // The status of the HTTP answer replaces whatever the error held before.
    error->StatusCode = response.StatusCode;
    return error->SetMetadata("content_type", contentType);
}

Task<Result<HttpResponsePtr>> RequestWrapper::Fetch(StatePtr state)
{
    auto const response = co_await Send(state);
    // A missing or malformed header is passed on as no time at all. Error answers don't get this
    // far, so their headers aren't used.
    if (!response.HasError())
        ServerTime::DetermineTime(ParseInteger(response.Value()->Headers.Find("X-Server-Timestamp")));
    co_return response;
}

// Makes a new network error that takes over only the message of the given one; its code and
// metadata are left behind.
ErrorPtr RequestWrapper::DecodeError(StatePtr const& state, ErrorPtr error, int statusCode, std::string const& typeName)
{
    auto const failure = Failure(error->Message);
    failure->StatusCode = statusCode;
    failure->SetMetadata("response_type", typeName);
    return RequestWrapper(state).WrapError(failure);
}

// The target is untyped, so data must point to an object of the type that the envelope types
// describe. The coroutine shares its ownership, which keeps it alive until the body has been
// decoded, and the caller then finds the value there.
Task<RequestWrapper::Answer> RequestWrapper::Read(
    StatePtr state, EnvelopeTypes const* types, std::shared_ptr<void> data, Kind kind, std::string typeName)
{
    auto const response = co_await Fetch(state);
    if (response.HasError())
        co_return Answer{.Error = response.Error()};
    if (state->IsGateway)
        co_return ReadGateway(state, *response.Value(), types->Gateway, data.get(), kind, typeName);
    co_return ReadCore(state, *response.Value(), types->Core, data.get(), kind, typeName);
}

RequestWrapper::Answer RequestWrapper::ReadCore(StatePtr const& state, HttpResponse const& response,
    ObjectType const& type, void* data, Kind kind, std::string const& typeName)
{
    int const status = response.StatusCode;
    // The text "null" is valid JSON but holds no envelope, so it counts as empty. The error then
    // has the status -1 instead of the HTTP one.
    if (Text::IsBlank(response.Body) || response.Body == "null")
        return {.Error = DecodeError(state, Failure("The answer is empty"), -1, typeName)};
    ServerResponse envelope;
    // Must be set before reading, because the parser writes the data straight into the caller's
    // object through this pointer.
    envelope.Data.Value = data;
    auto const problem = Json::ReadWhatFits(response.Body, type, &envelope);
    if (problem)
        return {.Error = DecodeError(state, problem, status, "ServerResponse<" + typeName + ">")};

    // Done before the check for success, so that an answer which reports a failure still gives the
    // time.
    ServerTime::DetermineTime(envelope.Timestamp);
    if (envelope.Success)
        return {.StatusCode = status, .Paging = envelope.Paging, .TotalCount = envelope.TotalCount};

    RequestWrapper const self(state);
    switch (kind) {
    case Kind::Data:
        return {self.WrapError(Error::Make("RequestWrapper::Do<T>: " + typeName + " " + envelope.ErrorMessage,
                    envelope.ErrorCode, -1, status)),
            status};
    // This error isn't wrapped, so it carries neither the address nor the request's id.
    case Kind::Page:
        return {Error::Make("RequestWrapper::DoPage<T>: " + typeName + " " + envelope.ErrorMessage, envelope.ErrorCode),
            status};
    // Leaves the switch for the return below, which also gives the function a result for a value
    // outside the enumeration.
    case Kind::Error:
        break;
    }
    return {self.WrapError(
                Error::Make("RequestWrapper::DoError: " + envelope.ErrorMessage, envelope.ErrorCode, -1, status)),
        status};
}

RequestWrapper::Answer RequestWrapper::ReadGateway(StatePtr const& state, HttpResponse const& response,
    ObjectType const& type, void* data, Kind kind, std::string const& typeName)
{
    RequestWrapper const self(state);
    int const status = response.StatusCode;
    auto const message = kind == Kind::Error ? "RequestWrapper::DoError: "
        : kind == Kind::Page                 ? "RequestWrapper::DoPage<T>: " + typeName + " "
                                             : "RequestWrapper::Do<T>: " + typeName + " ";
    if (Text::IsBlank(response.Body) || response.Body == "null")
        return {.Error = self.WrapError(Failure(message + "The answer is empty"))};
    ServerResponsePG envelope;
    envelope.Data.Value = data;
    if (auto const problem = Json::ReadWhatFits(response.Body, type, &envelope))
        return {.Error = DecodeError(state, problem, status, "ServerResponsePG<" + typeName + ">")};

    // This envelope is judged by its error object alone: when there is none, the call has
    // succeeded.
    if (envelope.Error)
        return {self.WrapError(Error::Make(message + envelope.Error->ToString(), ErrorCode::NetworkError, -1, status)),
            status};
    if (kind != Kind::Page)
        return {.StatusCode = status};
    // A page without paging would leave the caller not knowing whether more follows, so it is an
    // error. Other kinds have returned above and don't need it.
    if (!envelope.Paging)
        return {.Error = self.WrapError(Failure(message + "The answer has no paging"))};
    // Brought into the form that ReadCore returns, so that a caller such as the pager needn't know
    // which envelope the page came in.
    return {.StatusCode = status,
        .Paging = {envelope.Paging->Cursor, envelope.Paging->PreviousUrl, ""},
        .TotalCount = envelope.Paging->TotalCount};
}

// Hands over the State rather than the wrapper, which is often a temporary that is gone before the
// answer comes.
Task<ErrorPtr> RequestWrapper::DoError() const { return DoError(_state); }

Task<ErrorPtr> RequestWrapper::DoError(StatePtr state)
{
    // Takes data of any shape, as only the envelope's verdict matters here. The result is null
    // when the call has succeeded.
    auto const data = std::make_shared<JsonValue>(); // Whatever comes along.
    auto const answer = co_await Read(state, &EnvelopesOf<JsonValue>, data, Kind::Error, "ServerResponseBase");
    co_return answer.Error;
}

}
