#pragma once

#include <initializer_list>
#include <memory>
#include <string>

#include "Backend/Json.h"

namespace Lark::Backend {

class Server;

struct TestAnswer {
    int Status = 0;
    std::string Body;
    Json Data;        // Of a success.
    Json Paging;
    std::string Code; // Of a refusal: "100/1".
};

// A plain HTTP client. Paths are relative to the core API ("2/users?ids=7") or whole addresses.
class TestClient {
public:
    explicit TestClient(std::string apiRoot);
    TestClient(Server const& server, std::string const& account, std::string const& password);

    // A body that begins like JSON is sent as such, any other as form fields.
    TestAnswer Send(std::string const& method, std::string const& path, std::string const& body = {}) const;
    TestAnswer Get(std::string const& path) const { return Send("GET", path); }

    std::string ApiRoot;
    std::string Token;
    int64_t UserId = 0;
};

// One server with a fresh world for all tests of the program.
Server& SharedServer();
std::string SharedDataFolder();

// Signs up somebody whom no other test knows.
TestClient NewGolfer(Server const& server = SharedServer());
TestClient AnotherPhoneOf(TestClient const& golfer);
TestClient NewFriendOf(std::initializer_list<TestClient> golfers);

}
