/*
 * Gives a test the application with a golfer signed in against a scripted server, whose one user
 * record the test can rewrite. The constructor signs in and registers the services; LoadUser then
 * swaps the record, if given one, and waits until CurrentUser has a user. The requests come in
 * through Answer on the server's side, so what both sides touch is either guarded by the mutex or
 * atomic.
 */
#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>

#include "Device/Clock.h"
#include "Lark/Api/SessionFixture.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/FocusManager.h"
#include "Lark/Shell/ShellTest.h"

namespace Lark::Account {

// What the server knows. It outlives the server, whose threads read it.
struct SignedInServerState {
    std::mutex Mutex;
    std::string Record = R"({"UserId":7,"FirstName":"Maja","LastName":"Forsell","Hcp":-12.4})";
    std::string Extras = R"({"FriendsCount":38})";
    std::atomic<int> Status = 200; // Of everything that changes something.
    std::atomic<int> ExtrasAsked = 0;
    std::atomic<int> Changes = 0;
};

// The application with a signed-in golfer, whose record the test writes, and a server that counts what is asked of it.
struct SignedInTest : SignedInServerState, Testing::SessionFixture, Shell::ShellTest {
    SignedInTest()
        : SessionFixture([this](Testing::ScriptedServer::Connection& connection,
                             Testing::ReceivedRequest const& request) { Answer(connection, request); })
    {
        auto& services = Services::Initialize();
        SignIn();
        Api::APIRequest::Init({.DefaultServer = ServerType::Local,
            .SupportedServers = {ServerType::Local},
            .GetAccessToken = [this] { return Session->Data().AccessToken; }});
        // The empty deleter leaves ownership with AppData, and the services only borrow it.
        services.Register(std::shared_ptr<Storage::AppData>(AppData.get(), [](auto) {}));
        RegisterSession();
        auto const users = std::make_shared<Api::UserAPI>(*Session, MakeStore(Storage::AppDB::Users));
        services.Register(users);
        services.Register(std::make_shared<Shell::CurrentUser>(*Session, *users));
        services.Register(std::make_shared<Shell::FocusManager>());
        DefineView("UI/Account/Main");
    }
    // Runs before the bases and members go, on which the registered services depend.
    ~SignedInTest() { Services::Dispose(); }

    void LoadUser(std::string const& record = {})
    {
        if (!record.empty()) {
            // Released before the refresh: Answer takes the same mutex, and the wait below would
            // otherwise hold up its own reply.
            std::lock_guard const lock(Mutex);
            Record = record;
        }
        auto const user = Services::Get<Shell::CurrentUser>();
        auto const loading = user->Refresh();
        REQUIRE(WaitUntil([&] { return loading.IsCompleted() && user->User(); }));
    }

    Device::StandIn<Device::SimulatedClock> Clock;

private:
    void Answer(Testing::ScriptedServer::Connection& connection, Testing::ReceivedRequest const& request)
    {
        // A status of 200 with the data 5 gives {"Success":true,"Data":5}; another status turns
        // Success to false but still sends the data.
        auto const answer = [&](int status, std::string const& data) {
            connection.Answer(
                status, R"({"Success":)" + std::string(status == 200 ? "true" : "false") + R"(,"Data":)" + data + "}");
        };
        std::lock_guard const lock(Mutex);
        if (request.Method != "GET") {
            ++Changes;
            // A PATCH doesn't alter Record, so a test that wants the change to show in the reply
            // writes it there itself.
            answer(Status, request.Method == "PATCH" ? Record : "null");
        } else if (request.Target.find("/extra") != std::string::npos) {
            ++ExtrasAsked;
            answer(200, Extras);
        } else {
            answer(200, "[" + Record + "]");
        }
    }
};

}
