/*
 * Puts an HTTP client in the application's way that runs the backend's own calls in this process,
 * against a copy of the test world. A request is recorded, matched with the latest fitting rule
 * and answered at once, but the answer waits in a transfer until a later frame hands it to the
 * request's callbacks. Most methods for trouble only add such a rule, and a few also change the
 * transfers that are still running. Events of the backend are appended to the transfers that
 * listen for that golfer, and are read there once a frame.
 */
#include "Lark/AppServer.h"

#include <algorithm>
#include <fstream>
#include <random>
#include <vector>

#include <doctest/doctest.h>
#include <fmt/format.h>
#include <fnmatch.h>

#include "Backend/Api.h"
#include "Backend/Secrets.h"
#include "Backend/Users/Users.h"
#include "Backend/World.h"
#include "Core/MainLoop.h"
#include "Device/HttpClient.h"
#include "Lark/Base/ServerType.h"
#include "Lark/TestWorld.h"
#include "Stage/Resources.h"

namespace Lark::Testing {

using Device::HttpResult;
using Device::HttpState;

namespace {

// Compared with a target that ToTarget has made: "events/" is the family of the event server, and
// "sse/" is the path on it.
constexpr std::string_view StreamPath = "events/sse/";

bool Fits(std::string_view call, AppServer::Request const& request)
{
    if (auto const space = call.find(' '); space != std::string_view::npos) {
        // A method has to be equal in full. "GET " with nothing behind it leaves an empty pattern,
        // which fits all GET requests.
        if (call.substr(0, space) != request.Method)
            return false;
        call.remove_prefix(space + 1);
    }
    std::string const pattern(call);
    // The added slash makes the whole path the first candidate. It also gives an empty path one
    // round, so that the empty call fits it too.
    auto const path = "/" + request.Path;
    for (auto slash = path.find('/'); slash != std::string::npos; slash = path.find('/', slash + 1)) {
        if (pattern.empty() || fnmatch(pattern.c_str(), path.c_str() + slash + 1, FNM_PATHNAME) == 0)
            return true;
    }
    return false;
}

// The address as the server's calls name it. None for any other server.
std::optional<std::string> ToTarget(std::string const& url)
{
    using namespace ServerTypeExtensions;
    // The first root that the URL starts with decides. The rest of a static address such as
    // "a.png" becomes "static/a.png", while the API's own paths get nothing in front.
    std::pair<std::string, std::string> const families[] = {{LocalAPIServerUrl(), ""},
        {LocalEventServerUrl(), "events/"}, {LocalPublicGatewayServerUrl(), "gateway/"},
        {LocalStaticServerUrl(), "static/"}};
    for (auto const& [root, family] : families) {
        if (url.starts_with(root))
            return family + url.substr(root.size());
    }
    return std::nullopt;
}

HttpResult ToResult(Backend::HttpAnswer answer)
{
    Device::HttpResponse response{.StatusCode = answer.Status, .Body = std::move(answer.Body)};
    response.Headers.Add("Content-Type", answer.ContentType);
    // A timestamp of 0 counts as none, so the header is left out instead of being sent as 0.
    if (answer.Timestamp != 0)
        response.Headers.Add("X-Server-Timestamp", std::to_string(answer.Timestamp));
    // A refusal with status 500 is Finished too. The state tells whether an answer came, not
    // whether it was a good one.
    return {.State = HttpState::Finished, .Response = std::move(response)};
}

HttpResult JsonResult(int status, std::string body)
{
    return ToResult({.Status = status, .ContentType = "application/json", .Body = std::move(body)});
}

// Goes through lists and objects, depth first. The value passed in is never replaced itself, so an
// answer stays an object at the top. `oneIn` must not be 0, as it is a divisor; with 1 each
// element of a list is replaced and each member of an object is removed.
void GarbleInside(Backend::Json& value, int oneIn, std::mt19937& random)
{
    static Backend::Json const wrong[] = {nullptr, true, -1, 0, 2.5, "", "text", Backend::JsonArray{},
        Backend::JsonObject{}, Backend::JsonArray{nullptr}};
    // The standard fixes the numbers that mt19937 draws, but not those of its distributions. With
    // plain draws a seed repeats its damage everywhere.
    auto const isHit = [&] { return random() % unsigned(oneIn) == 0; };
    auto const visit = [&](Backend::Json& inner) {
        if (isHit())
            inner = wrong[random() % std::size(wrong)];
        else
            GarbleInside(inner, oneIn, random);
    };
    if (auto const list = value.if_array()) {
        std::ranges::for_each(*list, visit);
    } else if (auto const object = value.if_object()) {
        // Each member can be hit twice: first its value is replaced, then the member itself goes.
        // erase returns where to go on, so the iterator advances only when the member stays, and
        // end() is asked for again each time.
        for (auto member = object->begin(); member != object->end();) {
            visit(member->value());
            member = isHit() ? object->erase(member) : member + 1;
        }
    }
}

// Has no Response, so Send skips Report and none of the callbacks there run.
HttpResult NoConnection() { return {.State = HttpState::Error, .ErrorMessage = "Could not connect to server"}; }

}

// Takes the place of the current client while it lives and puts the former one back at its end.
// Two servers at once must therefore end in the reverse order of their start.
class AppServer::Client final : public Device::HttpClient {
public:
    // Without any member but Call, a rule swallows the request. ChangeAnswer works on an answer
    // with a Response, so it goes together with ReachesServer or such a Result.
    struct Rule {
        std::string Call;
        bool ReachesServer = false;
        bool IsHeld = false;
        std::optional<HttpResult> Result; // In place of the server's.
        std::function<void(Backend::Json&)> ChangeAnswer;
    };
    // A request that hasn't ended.
    struct Transfer {
        // Stays empty for an address of no known server, because Begin returns before it is
        // filled.
        Request Sent;
        bool IsHeld = false;
        // Empty until there is an answer. Send takes the first one out; on an event stream, a
        // second one set later ends the stream.
        std::optional<HttpResult> Result;
        int64_t Listener = 0; // Of an event stream: the golfer.
        std::string Session; // The same golfer's.
        std::string Events; // For an event stream, not yet read.
    };

    Client(AppServer& server, std::string const& folder)
        : Db(CopyTestWorld(folder)),
          Calls(Db,
              {.StaticRoot = ServerTypeExtensions::LocalStaticServerUrl(),
                  .DataFolder = folder,
                  .ResourceFolder = TestWorldFolder()},
              [this, &server](Backend::GolferEvent const& event) {
                  // The doubled braces print as single ones, and the blank line ends the event.
                  // The id is still missing here: SendEvent adds it, so a server that gets this
                  // text through Receive gives it a number of its own.
                  auto const text = fmt::format("event: {}\ndata: {{\"Data\":{}}}\n\n", event.Name, event.Data);
                  SendEvent(event.UserId, text, event.ExceptSession);
                  if (server.OnEvent)
                      server.OnEvent(event.UserId, text);
              })
    {
        // SQLite then doesn't wait for the disk after a write. A power cut could damage the file,
        // which matters little for a copy of test data.
        Db.ExecuteScript("PRAGMA synchronous = OFF");
        Backend::AddAllCalls(Calls);
        _former = SetStandIn(this);
    }
    ~Client() override { SetStandIn(_former); }

    bool Configure(Device::HttpSettings settings) override
    {
        _settings = std::move(settings);
        return true;
    }

    // The server's work is done in Begin, before the first wait; only the delivery is delayed. The
    // local pointer is what keeps the transfer alive, so the transfer leaves Running when this
    // coroutine ends.
    Task<HttpResult> Send(Device::HttpRequest request, CancellationToken token) override
    {
        if (token.IsCancelled())
            co_return HttpResult{.State = HttpState::Aborted};
        auto const transfer = Begin(request);
        auto const timeout = std::chrono::duration<double>(request.Timeout.value_or(_settings.Timeout)).count();
        auto const start = MainLoop::Now();
        // Waits at least one frame, even when the result is ready. Cancelling goes before the
        // timeout, and the timeout before a ready answer; in both cases the server may already
        // have done the call.
        do {
            co_await MainLoop::NextFrame();
            if (token.IsCancelled())
                co_return HttpResult{.State = HttpState::Aborted};
            // A timeout of 0 or less means none, and a held request then waits for Release. Only
            // the wait for the first answer is limited, not the stream after it.
            if (timeout > 0 && MainLoop::Now() - start >= timeout)
                co_return HttpResult{.State = HttpState::TimedOut, .ErrorMessage = "Operation timed out"};
        } while (transfer->IsHeld || !transfer->Result);

        auto result = *std::exchange(transfer->Result, {});
        if (result.Response)
            Report(request, token, *result.Response, int64_t(transfer->Sent.Body.size()));
        // Ends plain requests, and also a stream whose token was refused, as its Listener is 0.
        if (transfer->Listener == 0)
            co_return result;
        while (!token.IsCancelled() && !transfer->Result) {
            // All events since the last frame come as one piece. A stream's request must have
            // OnData, which is called without a check. Events still unread when a Result ends the
            // stream are dropped.
            if (!transfer->Events.empty())
                request.OnData(std::exchange(transfer->Events, {}));
            co_await MainLoop::NextFrame();
        }
        co_return transfer->Result.value_or(HttpResult{.State = HttpState::Aborted});
    }

    // Expired entries go first, so lock() below always gives a transfer. The returned pointers
    // keep the transfers alive while the caller changes them.
    std::vector<std::shared_ptr<Transfer>> Running(std::string_view call = {})
    {
        std::erase_if(_transfers, [](auto const& transfer) { return transfer.expired(); });
        std::vector<std::shared_ptr<Transfer>> running;
        for (auto const& transfer : _transfers) {
            if (Fits(call, transfer.lock()->Sent))
                running.push_back(transfer.lock());
        }
        return running;
    }

    // Each event uses up a number, even if nobody listens. A held stream collects its events too
    // and reads them after Release.
    void SendEvent(int64_t userId, std::string const& event, std::string const& exceptSession = {})
    {
        auto const text = fmt::format("id: {}\n{}", ++_lastEventId, event);
        for (auto const& transfer : Running()) {
            if (transfer->Listener == userId && transfer->Session != exceptSession)
                transfer->Events += text;
        }
    }

    // Members are built in the order of their declaration: Calls is made from Db, so Db has to
    // stand before it.
    Backend::Database Db;
    Backend::Api Calls;
    std::vector<Rule> Rules;
    std::vector<Request> Requests;

private:
    std::shared_ptr<Transfer> Begin(Device::HttpRequest const& request)
    {
        REQUIRE_MESSAGE(request.Form.empty(), "The server takes no multipart forms");
        auto const transfer = std::make_shared<Transfer>();
        _transfers.push_back(transfer);
        auto const target = ToTarget(request.Url);
        // This comes before the list of requests and the rules, so Count and Last don't see such a
        // request and no rule changes its result.
        if (!target) {
            transfer->Result = NoConnection();
            return transfer;
        }
        // Without a question mark, find gives the largest number and min turns it into the length.
        // "2/user/7?full=1" is cut at 8 into "2/user/7" and "full=1"; "2/user/7" alone gives an
        // empty query.
        auto const question = std::min(target->find('?'), target->size());
        transfer->Sent = {.Method = std::string(ToString(request.Method)),
            .Path = target->substr(0, question),
            .Query = target->substr(std::min(question + 1, target->size())),
            .Body =
                request.UploadPath.empty() ? request.Body.value_or("") : Stage::Resources::Read(request.UploadPath)};
        // Recorded before any rule applies, so requests that fail or get lost are counted as well.
        Requests.push_back(transfer->Sent);

        // Searched from the back, so a newer rule hides an older one. The rule is copied, because
        // the call may reach OnEvent, and a test could change the list there.
        auto const found = std::find_if(
            Rules.rbegin(), Rules.rend(), [&](Rule const& rule) { return Fits(rule.Call, transfer->Sent); });
        auto const rule = found == Rules.rend() ? Rule{.ReachesServer = true} : *found;
        transfer->IsHeld = rule.IsHeld;
        if (rule.ReachesServer)
            transfer->Result = Serve(*transfer, *target, request.Headers);
        if (rule.Result)
            transfer->Result = rule.Result;
        // Only bodies that look like a JSON object are changed. Pictures and other files pass as
        // they are.
        if (rule.ChangeAnswer && transfer->Result->Response->Body.starts_with('{')) {
            auto& body = transfer->Result->Response->Body;
            auto answer = Backend::Parse(body);
            rule.ChangeAnswer(answer);
            body = boost::json::serialize(answer);
        }
        return transfer;
    }

    HttpResult Serve(Transfer& transfer, std::string const& target, Device::HttpHeaders const& headers)
    {
        auto const authorization = headers.Get("Authorization");
        // "Bearer abc" gives "abc". With no space, find gives npos, and npos + 1 is 0, so the
        // whole header is the token.
        auto const token = authorization.substr(authorization.find(' ') + 1);
        if (target.starts_with(StreamPath)) {
            transfer.Listener = Calls.UserOf(token);
            transfer.Session = Backend::Digest(token);
            return ToResult({.Status = transfer.Listener != 0 ? 200 : 401, .ContentType = "text/event-stream"});
        }
        // The backend gets a GET and only the body is dropped, so status and content type are
        // those of the GET. The recorded request keeps HEAD, which is what rules and Count
        // compare.
        bool const isHead = transfer.Sent.Method == "HEAD";
        auto answer = Calls.Handle({isHead ? "GET" : transfer.Sent.Method, target, headers.Get("Content-Type"), token,
            transfer.Sent.Body, headers.Get("Idempotency-Key")});
        if (isHead)
            answer.Body.clear();
        return ToResult(std::move(answer));
    }

    // Calls back in the order of a real transfer: upload, status and headers, download, data.
    // Progress comes once, already complete.
    static void Report(Device::HttpRequest const& request, CancellationToken const& token,
        Device::HttpResponse& response, int64_t sent)
    {
        auto const received = int64_t(response.Body.size());
        if (request.OnUploadProgress && sent > 0)
            request.OnUploadProgress(sent, sent);
        if (request.OnResponse)
            request.OnResponse({.StatusCode = response.StatusCode, .Headers = response.Headers});
        if (token.IsCancelled()) // Whoever asked may be gone since then.
            return;
        if (request.OnDownloadProgress && received > 0)
            request.OnDownloadProgress(received, received);
        // A body that is handed over here is empty in the result of Send. An answer of 400 or
        // above keeps its body, so the caller can read the error there.
        if (request.OnData && response.StatusCode < 400 && received > 0)
            request.OnData(std::exchange(response.Body, {}));
        if (!request.DownloadPath.empty() && response.StatusCode < 400)
            std::ofstream(request.DownloadPath, std::ios::binary) << std::exchange(response.Body, {});
    }

    HttpClient* _former = nullptr;
    Device::HttpSettings _settings;
    // Weak, because the coroutine in Send owns the transfer. A strong pointer would keep finished
    // requests in Running.
    std::vector<std::weak_ptr<Transfer>> _transfers;
    int64_t _lastEventId = 0;
};

AppServer::AppServer(std::string const& folder) : _client(std::make_unique<Client>(*this, folder)) {}

AppServer::~AppServer() = default;

// ---- Trouble

void AppServer::Fail(std::string_view call) { Fail(call, {}); }

// The server isn't reached, so the world stays as it was. The status stands in the answer and in
// its body: {.Status = 404} gives 404 twice, with Code still 10001.
void AppServer::Fail(std::string_view call, Failure failure)
{
    Backend::JsonObject const error{{"Message", "The test fails this call"}, {"Code", failure.Code},
        {"SubCode", failure.SubCode}, {"StatusCode", failure.Status}, {"Severity", 2}};
    _client->Rules.push_back({.Call = std::string(call),
        .Result = JsonResult(failure.Status, boost::json::serialize(Backend::JsonObject{{"Error", error}}))});
}

// The rule catches new requests, and the second Result ends the streams that run. Plain requests
// under way still get their answer.
void AppServer::Disconnect(std::string_view call)
{
    _client->Rules.push_back({.Call = std::string(call), .Result = NoConnection()});
    for (auto const& transfer : _client->Running(call)) {
        if (transfer->Listener != 0)
            transfer->Result = NoConnection();
    }
}

void AppServer::Silence(std::string_view call) { _client->Rules.push_back({.Call = std::string(call)}); }

// Begin lets the server work first and then puts this result over the answer, so the change in the
// world stays.
void AppServer::Lose(std::string_view call)
{
    _client->Rules.push_back({.Call = std::string(call), .ReachesServer = true, .Result = NoConnection()});
}

void AppServer::Intercept(std::string_view call, int status)
{
    _client->Rules.push_back({.Call = std::string(call),
        .Result = ToResult({.Status = status, .ContentType = "text/html", .Body = "<html>Welcome</html>"})});
}

// The answer is made when the request comes, so after Release it still shows the world of that
// moment.
void AppServer::Hold(std::string_view call)
{
    _client->Rules.push_back({.Call = std::string(call), .ReachesServer = true, .IsHeld = true});
}

// Restore compares the text of the call, while Running matches it as a pattern.
// Release("notifications") frees an answer held by "GET notifications" but leaves that rule in
// force. Without a call, all rules end, not just those that hold.
void AppServer::Release(std::string_view call)
{
    Restore(call);
    for (auto const& transfer : _client->Running(call))
        transfer->IsHeld = false;
}

// The data is pasted in unchecked and must be JSON: "[]" gives {"Success":true,"Data":[]}.
void AppServer::Replace(std::string_view call, std::string data)
{
    _client->Rules.push_back(
        {.Call = std::string(call), .Result = JsonResult(200, R"({"Success":true,"Data":)" + data + "}")});
}

// Begin copies the rule for each request. The copies share one generator; with one each, every
// answer would start from the seed again and be damaged by the same draws.
void AppServer::Garble(std::string_view call, int oneIn, unsigned seed)
{
    auto const random = std::make_shared<std::mt19937>(seed);
    _client->Rules.push_back({.Call = std::string(call),
        .ReachesServer = true,
        .ChangeAnswer = [=](Backend::Json& answer) { GarbleInside(answer, oneIn, *random); }});
}

void AppServer::Restore(std::string_view call)
{
    std::erase_if(_client->Rules, [&](Client::Rule const& rule) { return call.empty() || rule.Call == call; });
}

// ---- What the application has sent

int AppServer::Count(std::string_view call) const
{
    // Counts since the server's start. For a single action, compare the numbers before and after
    // it.
    return int(std::ranges::count_if(_client->Requests, [&](Request const& request) { return Fits(call, request); }));
}

AppServer::Request AppServer::Last(std::string_view call) const
{
    auto const& requests = _client->Requests;
    auto const found =
        std::find_if(requests.rbegin(), requests.rend(), [&](Request const& request) { return Fits(call, request); });
    // The inner parentheses make this a plain bool, so doctest doesn't try to print the iterators.
    REQUIRE_MESSAGE((found != requests.rend()), "The application hasn't sent ", call);
    return *found;
}

// Covers answers waiting for their frame and unread events. An open stream with nothing to read
// isn't busy, or AppTest::Settle would never end.
bool AppServer::IsBusy() const
{
    return std::ranges::any_of(_client->Running(),
        [](auto const& transfer) { return !transfer->IsHeld && (transfer->Result || !transfer->Events.empty()); });
}

void AppServer::Receive(int64_t userId, std::string const& event) { _client->SendEvent(userId, event); }

// ---- The world

std::string AppServer::Email(std::string_view golfer) { return std::string(golfer) + "@lark.example"; }

std::string AppServer::Password()
{
    return Backend::Text(Backend::ReadWorldFile(TestWorldFolder(), "world.json"), "Password");
}

int64_t AppServer::UserId(std::string_view golfer) const
{
    auto const userId = _client->Db.SelectInt("SELECT Id FROM Users WHERE Email = ?", Email(golfer));
    REQUIRE_MESSAGE(userId != 0, "There is no golfer ", golfer);
    return userId;
}

// Makes a second session for the golfer and calls the backend directly. Rules don't apply and
// Requests doesn't grow, so this works even while the application is disconnected. The call needs
// its method, as it is split at the first space.
std::string AppServer::Send(std::string_view golfer, std::string_view call, std::string const& body)
{
    auto const token = "other-phone-" + std::string(golfer);
    Db().Execute("INSERT OR REPLACE INTO Sessions (Key, UserId) VALUES (?, ?)", Backend::Digest(token), UserId(golfer));
    auto const space = call.find(' ');
    auto const answer = _client->Calls.Handle({.Method = std::string(call.substr(0, space)),
        .Target = std::string(call.substr(space + 1)),
        .ContentType = body.find_first_of("{[") == 0 ? "application/json" : "application/x-www-form-urlencoded",
        .Token = token,
        .Body = body});
    REQUIRE_MESSAGE(answer.Status < 400, call, " is refused: ", answer.Body);
    return boost::json::serialize(Backend::Member(Backend::Parse(answer.Body), "Data"));
}

// Writes past the backend's calls. The members must form a JSON object, as as_object throws for
// anything else.
void AppServer::ChangeUser(std::string_view golfer, std::string_view members)
{
    auto const userId = UserId(golfer);
    auto record = Backend::ReadUser(Db(), userId);
    Backend::Merge(record, Backend::Parse(members).as_object());
    Backend::WriteUser(Db(), userId, record);
}

void AppServer::SetSetting(std::string_view source, std::string_view key, std::string_view value)
{
    Db().Execute("INSERT OR REPLACE INTO Settings VALUES (?, ?, ?)", source, key, value);
}

Backend::Database& AppServer::Db() { return _client->Db; }

}
