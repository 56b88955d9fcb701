/*
 * Gives the tests of settings a scripted server with documents by path, a simulated clock and a
 * core for online services that tries again quickly. The server's threads and the test share one
 * state: the handler locks it for each request, and a test that changes it while requests may be
 * under way has to do the same.
 */
#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "Core/Deadline.h"
#include "Core/TaskUtils.h"
#include "Device/Clock.h"
#include "Lark/Api/SessionFixture.h"
#include "Lark/Base/ServerType.h"
#include "Lark/Settings/OnlineServices.h"

namespace Lark::Testing {

// What the server hands out and counts. Its threads outlive the members of a fixture.
struct SettingsServerState {
    std::mutex Mutex;
    std::map<std::string, std::string> Documents;
    std::map<std::string, int> Requests;
    bool IsDown = false;
};

// Answers the documents that a start asks for. What isn't there is a failure, and so is everything while it is down.
struct SettingsFixture : SessionFixture {
    // As a default argument the state exists before the base class is built, so the handler can
    // share its ownership and the references below can be bound to it.
    explicit SettingsFixture(
        std::shared_ptr<SettingsServerState> const& state = std::make_shared<SettingsServerState>())
        : SessionFixture([state](ScriptedServer::Connection& connection, ReceivedRequest const& request) {
              std::lock_guard const lock(state->Mutex);
              // Counts the whole target with its query, also while the server is down. The
              // document is looked up without the query: "/a?b=1" finds "/a", and without a "?"
              // the whole target is used.
              ++state->Requests[request.Target];
              auto const found = state->Documents.find(request.Target.substr(0, request.Target.find('?')));
              if (found == state->Documents.end() || state->IsDown)
                  connection.Answer(500, "{}");
              else
                  connection.Answer(200, found->second);
          }),
          Mutex(state->Mutex),
          Documents(state->Documents),
          Requests(state->Requests),
          IsDown(state->IsDown)
    {
        ServerTypeExtensions::SetLocalStaticServerUrl(Server.Url("/static/"));
        Documents["/gateway/meta/v1/ping"] = R"({"Data":{"message":"pong"}})";
        SetSettings(R"([{"Key":"RateApp_Period","Value":"60"},{"Key":"Odd","Value":"many"},{"Key":"On","Value":"1"}])");
        Documents["/static/configuration/staging"] = R"({"RateApp_Period":"30","MaintenanceBreak":"true"})";
    }

    void SetSettings(std::string const& data)
    {
        Documents["/api/2/settings"] = R"({"Success":true,"Data":)" + data + "}";
    }
    int CountOf(std::string const& target)
    {
        // An unknown target gets an entry of 0, so asking for something never requested is fine.
        std::lock_guard const lock(Mutex);
        return Requests[target];
    }
    template<typename Condition>
    void WaitFor(Condition condition)
    {
        // Runs a short delay between two looks at the condition, so that pending tasks can go on
        // meanwhile.
        REQUIRE(Eventually(condition, [] { Run(TaskUtils::SafeDelay(10)); }));
    }

    std::mutex& Mutex;
    std::map<std::string, std::string>& Documents;
    std::map<std::string, int>& Requests;
    bool& IsDown;
    Device::StandIn<Device::SimulatedClock> Clock;
    Settings::OnlineServices::Core Core{
        TimeSpan::FromMilliseconds(5), 3, [this](ErrorPtr const& error) { Errors.push_back(error); }};
    std::vector<ErrorPtr> Errors;
};

}
