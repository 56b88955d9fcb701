#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Lark::Device {

enum class HTTPMethod { GET = 0, HEAD = 1, POST = 2, PUT = 3, DELETE = 4, PATCH = 5, OPTIONS = 8 };

std::string_view ToString(HTTPMethod method); // "GET"

// Headers in the order in which they were added. Names are found in any letter case.
class HttpHeaders {
public:
    using Entry = std::pair<std::string, std::string>;

    HttpHeaders() = default;
    HttpHeaders(std::initializer_list<Entry> entries) : _entries(entries) {}

    void Add(std::string name, std::string value) { _entries.emplace_back(std::move(name), std::move(value)); }
    void Set(std::string_view name, std::string value); // Replaces all of that name.
    void Clear() { _entries.clear(); }

    // The first value of that name, or null.
    std::string const* Find(std::string_view name) const;
    std::string Get(std::string_view name) const;

    bool IsEmpty() const { return _entries.empty(); }
    auto begin() const { return _entries.begin(); }
    auto end() const { return _entries.end(); }

private:
    std::vector<Entry> _entries;
};

// One field of a multipart form: a text, or a file that is read while it is sent.
struct HttpFormPart {
    std::string Name;
    std::string Value;
    std::string FilePath; // Sent in place of Value when set.
    std::string FileName; // As the server sees it.
    std::string ContentType; // Left to the client when empty.
};

struct HttpResponse {
    int StatusCode = 0;
    HttpHeaders Headers;
    std::string Body;
};

struct HttpRequest {
    HTTPMethod Method = HTTPMethod::GET;
    std::string Url; // Absolute, http or https, percent-encoded.
    HttpHeaders Headers;

    // What is sent: the first of these that is set.
    std::optional<std::string> Body;
    std::string UploadPath; // A file that is read while it is sent.
    std::vector<HttpFormPart> Form;

    // None takes the client's own, 0 is no limit.
    std::optional<std::chrono::milliseconds> ConnectTimeout;
    std::optional<std::chrono::milliseconds> Timeout; // From sending the request to the last byte of the response.

    // How often to retry after a failed connection or transfer. Timeouts are not retried.
    int MaxRetries = 0;
    int64_t MaxBodyLength = 100 * 1024 * 1024; // A longer response is an error.
    std::string DownloadPath; // A file for the body of a response with a status below 400. Incomplete after a failure.

    // These are called on the UI thread, in order, and never after the request has ended or was cancelled.
    std::function<void(int64_t sent, int64_t total)> OnUploadProgress;
    std::function<void(int64_t received, int64_t total)> OnDownloadProgress; // The total is 0 while it is unknown.
    std::function<void(HttpResponse const&)> OnResponse; // Status and headers have come, no body yet.
    // Streams the body of a response with a status below 400, without a size limit; the response's own body is then
    // empty.
    std::function<void(std::string_view)> OnData;
};

enum class HttpState {
    Finished, // A response was received, with any status.
    Error, // The transfer failed.
    Aborted, // Cancelled by the caller.
    ConnectionTimedOut, // No connection within its time.
    TimedOut, // Connected, but not finished within the overall timeout.
};

std::string_view ToString(HttpState state);

struct HttpResult {
    HttpState State = HttpState::Error;
    std::optional<HttpResponse> Response; // Only when finished.
    std::string ErrorMessage; // Why the transfer failed.
};

}
