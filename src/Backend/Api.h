#pragma once

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "Backend/Database.h"
#include "Backend/Guesses.h"
#include "Backend/Json.h"

namespace Lark::Backend {

// The call can't be done. Throwing it undoes whatever the call has changed and answers the error to the client.
class Refusal : public std::runtime_error {
public:
    Refusal(int status, int code, int subCode, std::string const& message)
        : std::runtime_error(message), Status(status), Code(code), SubCode(subCode)
    {
    }
    // Of a call that would be taken without this golfer.
    static Refusal ForbiddenFor(int64_t userId, std::string const& why)
    {
        auto refusal = Forbidden(why);
        refusal.Actor = std::to_string(userId);
        return refusal;
    }
    static Refusal NotFound(std::string const& what) { return {404, 404, -1, what + " not found"}; }
    static Refusal Forbidden(std::string const& why) { return {403, 10001, -1, why}; }
    static Refusal BadInput(std::string const& what) { return {400, 10001, 2, what}; }
    static Refusal SignedOut() { return {401, 100, 1, "Invalid session"}; }

    int Status;
    int Code;
    int SubCode;
    std::string Actor;
};

using Fields = std::map<std::string, std::string, std::less<>>;

struct PageInfo {
    std::string Next;
    std::string Previous;
    std::string FocusId;
};

// What the server knows about itself.
struct Surroundings {
    std::string StaticRoot;     // Address of the static files, with a slash at its end.
    std::string DataFolder;
    std::string ResourceFolder; // Holds the packaged world.
    std::shared_ptr<Backend::Guesses> Guesses = std::make_shared<Backend::Guesses>();
};

// The whole text as a number, or nothing.
std::optional<int64_t> ToNumber(std::string_view text);
std::optional<double> ToDecimal(std::string_view text);

// For a golfer's open event streams.
struct GolferEvent {
    int64_t UserId = 0;
    std::string Name;
    std::string Data; // JSON.
    std::string ExceptSession = {}; // Of the device that knows already.
};

// One call of a client.
struct Request {
    Database& Db;
    Surroundings const& Server;
    std::string Method;
    Fields PathValues;
    Fields Query;
    Fields Form;
    std::string Bytes;       // The body as it came.
    int64_t UserId = 0;      // Who calls; 0 without a valid token.
    std::string Token;       // The caller's, as sent.
    std::string SessionKey;  // What the token is stored as.

    // For golfers who listen, sent when the call has succeeded.
    std::vector<GolferEvent> Events;
    // What else happens then, while the server answers others already.
    std::vector<std::function<void()>> WhenDone;

    // The number in the path. Refuses what isn't one.
    int64_t Id(std::string_view name) const;
    // The golfer in the path, where "me" is the caller.
    int64_t Golfer(std::string_view name) const;
    std::string const& PathText(std::string_view name) const;
    std::string FormText(std::string_view name) const;
    std::string QueryText(std::string_view name) const;
    // A missing or empty value gives the fallback. Any other text that isn't a number is refused.
    int64_t QueryNumber(std::string_view name, int64_t fallback) const;
    std::vector<int64_t> QueryNumbers(std::string_view name) const; // "1,2,3"
    // The size of a page: "limit", kept between 1 and `most`.
    int64_t Limit(int64_t fallback, int64_t most) const;
    bool QueryFlag(std::string_view name) const;

    // The JSON body. Refuses a body that is none.
    Json Body() const;

    // Turns a path on the static server into an address. Addresses and empty texts stay.
    std::string Address(std::string const& path) const;
};

struct Answer {
    Answer() = default;
    Answer(Json data) : Data(std::move(data)) {}
    Answer(JsonObject data) : Data(std::move(data)) {}
    Answer(JsonArray data) : Data(std::move(data)) {}
    Answer(JsonArray data, PageInfo paging, int totalCount = 0)
        : Data(std::move(data)), Paging(std::move(paging)), TotalCount(totalCount)
    {
    }
    // A file instead of a record.
    Answer(std::string bytes, std::string contentType) : Bytes(std::move(bytes)), ContentType(std::move(contentType)) {}
    // The same, read from the disk while the server answers others already.
    static Answer OfFile(std::string file, std::string contentType)
    {
        Answer answer("", std::move(contentType));
        answer.File = std::move(file);
        return answer;
    }

    int Status = 200;
    Json Data;
    std::optional<PageInfo> Paging;
    int TotalCount = 0;
    std::string Bytes;
    std::string File;
    std::string ContentType;
};

enum class Access {
    Anyone,
    SignedIn,
};

// What came in and what goes out, free of the HTTP library.
struct HttpRequest {
    std::string Method;
    std::string Target; // Family, path and query.
    std::string ContentType;
    std::string Token;
    std::string Body;
    std::string Key; // Of a call that may come again because its answer got lost.
};

struct HttpAnswer {
    int Status = 200;
    std::string ContentType;
    std::string Body;
    std::string RequestId;
    int64_t Timestamp = 0;
};

using EventSink = std::function<void(GolferEvent const& event)>;

// All calls that the server knows: of the core API ("2/users"), the gateway ("gateway/meta/v1/ping") and the static files
// ("static/avatars/7.png"). Each family has its port and its envelope.
class Api {
public:
    using Handler = std::function<Answer(Request&)>;

    Api(Database& database, Surroundings surroundings, EventSink sendEvent);

    // A segment in braces is a value: "2/user/{user}/extra", "2/user/email:{address}", or the rest of the path:
    // "static/{file...}". The value {me} must be the caller's own id, or "me".
    void Add(std::string_view method, std::string_view pattern, Access access, Handler handler);

    // Runs before the handler of every call, in its transaction.
    void BeforeEveryCall(std::function<void(Request&)> step) { _beforeCall.push_back(std::move(step)); }

    // Runs after the handler of every call but GET, in its transaction.
    void AfterEveryChange(std::function<void(Request&)> step) { _afterChange.push_back(std::move(step)); }

    // Does one call, and all its changes or none. A golfer's call with a known key gets the first answer again.
    HttpAnswer Handle(HttpRequest const& request);

    std::vector<std::string> ListCalls() const; // "GET 2/user/{user}/extra"

    // The golfer who holds the token, or 0.
    int64_t UserOf(std::string const& token);

private:
    struct Route {
        std::string Method;
        std::vector<std::string> Segments;
        Access Rights;
        Handler Do;
    };
    Route const* FindRoute(std::string const& method, std::vector<std::string> const& path, Fields& values) const;
    Answer Do(HttpRequest const& request);

    Database& _database;
    Surroundings _surroundings;
    EventSink _sendEvent;
    std::vector<Route> _routes;
    std::vector<std::function<void(Request&)>> _beforeCall, _afterChange;
    std::mutex _mutex; // One call at a time: the database has one connection.
};

// Replaces passwords, tokens, signatures and the codes of games in a text that goes to the log.
std::string MaskSecrets(std::string text);

bool IsUtf8(std::string_view text);
std::string DecodePercent(std::string_view text);
Fields ParseFields(std::string_view text); // a=1&b=2, percent-encoded.

}
