/*
 * Points the API layer at a scripted server owned by the test and collects the log in LogText. The
 * addresses are set before requests are initialised, and what earlier tests left in the server
 * time and the per-user states is cleared. The destructor takes back what refers to the fixture,
 * and Run drives a task to its end on the main loop.
 */
#pragma once

#include <map>
#include <mutex>
#include <string>

#include "Core/Log.h"
#include "Core/MainLoop.h"
#include "Device/Preferences.h"
#include "Device/ScriptedServer.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/ServerTime.h"

namespace Lark::Testing {

// A server of the test in place of the application's own, and a device without a past.
struct ApiFixture {
    explicit ApiFixture(ScriptedServer::Script script) : Server(std::move(script))
    {
        using namespace ServerTypeExtensions;
        SetLocalAPIServerUrl(Server.Url("/api/"));
        SetLocalPublicGatewayServerUrl(Server.Url("/gateway/"));
        // GetSession reads Token at each call, so a test can change it at any time.
        Api::APIRequest::Init({
            .DefaultServer = ServerType::Local,
            .SupportedServers = {ServerType::Local},
            .AppVersion = "1.2.3",
            .GetSession = [this] { return Api::SessionData{.UserId = 7, .AccessToken = Token}; },
            .LogFlags = APILogging(15),
        });
        Api::APIRequest::SetOverrideServer(ServerType::Local);
        ServerTime::Clear();
        PerUserBase::ResetAll();
        _formerSink = Log::SetSink([this](LogLevel, std::string_view text) {
            std::lock_guard const lock(_mutex);
            LogText.append(text).append("\n");
        });
    }
    ~ApiFixture()
    {
        // The sink and GetSession both hold this, so they have to be replaced before the members
        // go.
        Log::SetSink(_formerSink);
        Api::APIRequest::Init({.DefaultServer = ServerType::Local});
    }

    // Answers by method and path ("GET /api/2/users"), 404 to everything else.
    static ScriptedServer::Script Answers(std::map<std::string, std::string> bodies)
    {
        return [bodies = std::move(bodies)](ScriptedServer::Connection& connection, ReceivedRequest const& request) {
            // The query is cut off: "GET /api/2/users?limit=4" finds the body for "GET
            // /api/2/users".
            auto const found = bodies.find(request.Method + " " + request.Target.substr(0, request.Target.find('?')));
            if (found == bodies.end())
                connection.Answer(404, "{}", "Content-Type: text/plain\r\n");
            else
                connection.Answer(200, found->second);
        };
    }

    template<typename T>
    static T Run(Task<T> task)
    {
        return MainLoop::RunUntilEnd(std::move(task));
    }

    std::string Token;
    std::string LogText;
    Device::StandIn<Device::MemoryPreferences> Preferences;
    ScriptedServer Server;

private:
    std::mutex _mutex;
    Log::Sink _formerSink;
};

}
