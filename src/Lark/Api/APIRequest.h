#pragma once

#include <functional>
#include <set>
#include <source_location>
#include <string>

#include "Core/Event.h"
#include "Lark/Api/Model/SessionData.h"
#include "Lark/Api/RequestWrapper.h"
#include "Lark/Base/ServerType.h"

namespace Lark::Api {

// Creates requests to Lark's servers in the current environment, with the session's token and the application's
// version.
class APIRequest {
public:
    using Place = std::source_location; // The caller's source location, for the log.

    struct Settings {
        ServerType DefaultServer = ServerType::Production;
        std::set<ServerType> SupportedServers{ServerType::Production};
        std::string AppVersion = "0.0.0";
        std::function<SessionData()> GetSession;
        // The environment override that was saved on the device.
        std::function<ServerType()> GetSavedOverride;
        std::function<void(ServerType)> SetSavedOverride;
        APILogging LogFlags = APILogging::Error;
    };

    // Once at start, before any request.
    static void Init(Settings settings);
    static void ResetAll();

    static ServerType GetServer();
    // False when this build doesn't support the environment.
    static bool TrySetOverrideServer(ServerType server);
    static void SetOverrideServer(ServerType server);
    // Raised when requests start going to another environment. Data from the previous one is no longer valid.
    static Event<ServerType>& OnServerChanged();

    // For developers: the timeouts of requests that set none of their own. Pass no value to restore the default.
    static void SetDebugTimeout(std::optional<TimeSpan> time);
    static void SetDebugConnectionTimeout(std::optional<TimeSpan> time);

    // The core API. An endpoint has no slash in front; ids and names in it are percent-encoded by the caller.
    // "user/me/..." is the signed-in golfer's own data. When nobody is signed in, the answer is InvalidSession, and
    // nothing is sent.
    static RequestWrapper New(HTTPMethod method, std::string const& endpoint, int apiVersion,
        std::optional<APILogging> logFlags = {}, Place sender = Place::current());
    static RequestWrapper Get(std::string const& endpoint, int apiVersion, Place sender = Place::current())
    {
        return New(HTTPMethod::GET, endpoint, apiVersion, {}, sender);
    }
    static RequestWrapper Post(std::string const& endpoint, int apiVersion, Place sender = Place::current())
    {
        return New(HTTPMethod::POST, endpoint, apiVersion, {}, sender);
    }
    static RequestWrapper Put(std::string const& endpoint, int apiVersion, Place sender = Place::current())
    {
        return New(HTTPMethod::PUT, endpoint, apiVersion, {}, sender);
    }
    static RequestWrapper Patch(std::string const& endpoint, int apiVersion, Place sender = Place::current())
    {
        return New(HTTPMethod::PATCH, endpoint, apiVersion, {}, sender);
    }
    static RequestWrapper Delete(std::string const& endpoint, int apiVersion, Place sender = Place::current())
    {
        return New(HTTPMethod::DELETE, endpoint, apiVersion, {}, sender);
    }

    // The public gateway. Its endpoints carry their service and version.
    static RequestWrapper NewPublicGateway(HTTPMethod method, std::string const& endpoint,
        std::optional<APILogging> logFlags = {}, Place sender = Place::current());
    static RequestWrapper GetPG(std::string const& endpoint, Place sender = Place::current())
    {
        return NewPublicGateway(HTTPMethod::GET, endpoint, {}, sender);
    }
    static RequestWrapper PostPG(std::string const& endpoint, Place sender = Place::current())
    {
        return NewPublicGateway(HTTPMethod::POST, endpoint, {}, sender);
    }
    static RequestWrapper PutPG(std::string const& endpoint, Place sender = Place::current())
    {
        return NewPublicGateway(HTTPMethod::PUT, endpoint, {}, sender);
    }
    static RequestWrapper PatchPG(std::string const& endpoint, Place sender = Place::current())
    {
        return NewPublicGateway(HTTPMethod::PATCH, endpoint, {}, sender);
    }
    static RequestWrapper DeletePG(std::string const& endpoint, Place sender = Place::current())
    {
        return NewPublicGateway(HTTPMethod::DELETE, endpoint, {}, sender);
    }
};

}
