#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace Lark::Backend {
class Database;
}

namespace Lark::Testing {

// The real server with a world of its own. It takes the place of the HTTP client, so there are no ports and no threads:
// every answer comes in the next frame.
//
// A `call` is the end of a path without its query, with or without a method. `*` stands for one segment or a part of
// it: "GET notifications", "relationship/*/accept". No call means all of them. The latest rule that fits counts.
// A `golfer` is the beginning of an address in resources/World/golfers.json: "nora.lindqvist".
class AppServer {
public:
    explicit AppServer(std::string const& folder);
    ~AppServer();

    // ---- Trouble, until Restore

    struct Failure {
        int Status = 500;
        int Code = 10001;
        int SubCode = -1;
    };
    void Fail(std::string_view call = {});
    void Fail(std::string_view call, Failure failure);
    void Disconnect(std::string_view call = {}); // No connection. Ends the event streams that fit.
    void Silence(std::string_view call = {}); // The request is lost, and times out.
    void Lose(std::string_view call = {}); // The server does the call, but its answer gets lost.
    void Intercept(std::string_view call, int status); // The login page of a public network answers in its place.
    void Hold(std::string_view call = {}); // The server does the call, but its answer waits for Release.
    void Release(std::string_view call = {}); // Lets held answers go, and restores the call.
    // Answers this JSON as the data. Only for what the real server never says.
    void Replace(std::string_view call, std::string data);
    // The server does the call, but one value in `oneIn` of its answer is missing, null, or of another type.
    void Garble(std::string_view call, int oneIn, unsigned seed);
    void Restore(std::string_view call = {}); // Ends the rules for this very call, or all rules.

    // ---- What the application has sent

    struct Request {
        std::string Method;
        std::string Path; // "2/user/7/notifications", "gateway/...", "static/..."
        std::string Query;
        std::string Body;
    };
    int Count(std::string_view call = {}) const;
    Request Last(std::string_view call) const; // Fails the test when there is none.
    bool IsBusy() const; // An answer or an event is on its way. Held and lost ones don't count.

    // ---- Phones in other processes, which share this server's folder

    std::function<void(int64_t userId, std::string const& event)> OnEvent; // For all golfers, also the own ones.
    void Receive(int64_t userId, std::string const& event); // What OnEvent has told elsewhere.

    // ---- The world

    static std::string Email(std::string_view golfer);
    static std::string Password(); // Of every golfer.
    int64_t UserId(std::string_view golfer) const;
    // What a golfer does on another phone: Send("henrik.sandell", "POST 2/user/me/relationship/7/follow").
    // Returns the data of the answer as JSON. A refusal fails the test.
    std::string Send(std::string_view golfer, std::string_view call, std::string const& body = {});
    // Sets members of the golfer's record, also those that no golfer can set: R"({"TermsExpired":true})".
    void ChangeUser(std::string_view golfer, std::string_view members);
    // The source is "settings", "experiments" or "staging". The application sees it with its next fetch.
    void SetSetting(std::string_view source, std::string_view key, std::string_view value);
    Backend::Database& Db(); // For a state that no call can make.

private:
    class Client;
    std::unique_ptr<Client> _client;
};

}
