/*
 * Keeps the process-wide request settings and turns an endpoint into a request that is ready to be
 * filled and sent. Core and gateway requests both take their base address from GetServer and their
 * token, version header and debug timeouts from Make. The settings, the timeouts and the chosen
 * server are statics shared by all callers, so Init has to supply the callbacks before the first
 * request.
 */
#include "Lark/Api/APIRequest.h"

#include "Core/Log.h"

namespace Lark::Api {

namespace {

APIRequest::Settings& Current()
{
    static APIRequest::Settings settings;
    return settings;
}

std::optional<TimeSpan> s_debugTimeout;
std::optional<TimeSpan> s_debugConnectionTimeout;
std::optional<ServerType> s_overrideServer; // Once it has been determined.

SessionData GetSession() { return Current().GetSession ? Current().GetSession() : SessionData(); }

// The default server counts as supported even if SupportedServers leaves it out.
bool IsAllowed(ServerType server)
{
    return Current().SupportedServers.contains(server) || server == Current().DefaultServer;
}

// The cached value is set before the event is raised, so a handler that calls GetServer gets the
// new server.
void ChangeServer(ServerType server)
{
    if (Current().SetSavedOverride)
        Current().SetSavedOverride(server);
    s_overrideServer = server;
    APIRequest::OnServerChanged()(server);
}

RequestWrapper Make(
    HTTPMethod method, std::string const& uri, std::optional<APILogging> logFlags, std::source_location sender)
{
    auto const& settings = Current();
    RequestWrapper request(uri, method, logFlags.value_or(settings.LogFlags), sender);
    request.SetAuthorization(GetSession().AccessToken);
    request.SetHeader("App-Version", settings.AppVersion);
    if (s_debugTimeout)
        request.SetTimeout(*s_debugTimeout);
    if (s_debugConnectionTimeout)
        request.SetConnectTimeout(*s_debugConnectionTimeout);
    return request;
}

}

// A server that has been determined survives another Init; ResetAll clears it as well.
void APIRequest::Init(Settings settings)
{
    Current() = std::move(settings);
    s_debugTimeout.reset();
    s_debugConnectionTimeout.reset();
}

void APIRequest::ResetAll()
{
    Log::Info("APIRequest::ResetAll");
    Init({});
    s_overrideServer.reset();
}

void APIRequest::SetDebugTimeout(std::optional<TimeSpan> time) { s_debugTimeout = time; }

void APIRequest::SetDebugConnectionTimeout(std::optional<TimeSpan> time) { s_debugConnectionTimeout = time; }

Event<ServerType>& APIRequest::OnServerChanged()
{
    static Event<ServerType> event;
    return event;
}

ServerType APIRequest::GetServer()
{
    if (!s_overrideServer) {
        // The saved override is read on the first call only; later calls use the cached value.
        s_overrideServer = Current().GetSavedOverride ? Current().GetSavedOverride() : Current().DefaultServer;
        // A saved server that this build doesn't support is replaced by the default, also in the
        // saved setting, and the event is raised. The cache is already filled, so a handler
        // calling GetServer doesn't come through here again.
        if (!Current().SupportedServers.contains(*s_overrideServer) && *s_overrideServer != Current().DefaultServer)
            ChangeServer(Current().DefaultServer);
    }
    return *s_overrideServer;
}

void APIRequest::SetOverrideServer(ServerType server)
{
    // Choosing the current server again saves nothing and raises no event.
    if (server == GetServer())
        return;
    if (IsAllowed(server))
        ChangeServer(server);
    else
        Log::Warning("APIRequest::OverrideServer:Set: Server " + EnumText(server) + " is not supported");
}

bool APIRequest::TrySetOverrideServer(ServerType server)
{
    if (!IsAllowed(server)) {
        Log::Warning("APIRequest::TrySetOverrideServer: Server " + EnumText(server) + " is not supported");
        return false;
    }
    SetOverrideServer(server);
    return true;
}

RequestWrapper APIRequest::New(HTTPMethod method, std::string const& endpoint, int apiVersion,
    std::optional<APILogging> logFlags, std::source_location sender)
{
    constexpr std::string_view Own = "user/me/";
    auto const server = ServerTypeExtensions::ToAPIServer(GetServer()) + std::to_string(apiVersion) + "/";
    if (!endpoint.starts_with(Own))
        return Make(method, server + endpoint, logFlags, sender);
    auto const user = GetSession();
    // For user 7 and version 2, "user/me/changepassword" becomes "2/user/7/changepassword" behind
    // the server's address.
    auto const path = "user/" + std::to_string(user.UserId) + "/" + endpoint.substr(Own.size());
    auto request = Make(method, server + path, logFlags, sender);
    // The request is built even without a valid session, because the refusal travels in it and
    // callers go on adding fields to it.
    return user.IsValid() ? request : request.Refuse(Error::InvalidSession());
}

RequestWrapper APIRequest::NewPublicGateway(
    HTTPMethod method, std::string const& endpoint, std::optional<APILogging> logFlags, std::source_location sender)
{
    return Make(method, ServerTypeExtensions::ToPublicGatewayServer(GetServer()) + endpoint, logFlags, sender)
        .UseGateway();
}

}
