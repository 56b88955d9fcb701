/*
 * Runs the application's session and user services against a backend inside the test program. The
 * server starts at the first use and is shared, so what one test changes there is seen by the
 * next, while each LocalApp has its own session.
 */
#pragma once

#include "Backend/Server.h"
#include "Lark/Api/SessionFixture.h"
#include "Lark/Api/UserAPI.h"

namespace Lark::Testing {

// One for all tests.
inline Backend::Server& LocalServer()
{
    // Declared before the server and so destroyed after it, which keeps the folder there while the
    // server runs.
    static TemporaryFolder const folder;
    static Backend::Server server({.DataFolder = folder.Path, .PortBase = 0});
    return server;
}

// The application against the server of this machine, over real HTTP.
struct LocalApp : SessionFixture {
    LocalApp()
        : SessionFixture([](ScriptedServer::Connection&, ReceivedRequest const&) {}),
          Users(*Session, MakeStore(Storage::AppDB::Users, TimeSpan::FromMinutes(5)))
    {
        auto const& server = LocalServer();
        ServerTypeExtensions::SetLocalAPIServerUrl(server.ApiRoot());
        ServerTypeExtensions::SetLocalEventServerUrl(server.EventRoot());
        ServerTypeExtensions::SetLocalPublicGatewayServerUrl(server.GatewayRoot());
        ServerTypeExtensions::SetLocalStaticServerUrl(server.StaticRoot());
    }

    // Null means that the login succeeded.
    ErrorPtr SignInAsKnown()
    {
        return Run(Session->Login(LocalServer().KnownAccount(), LocalServer().KnownPassword())).Error();
    }

    Api::UserAPI Users;
};

}
