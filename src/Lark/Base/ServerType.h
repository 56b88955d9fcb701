#pragma once

#include <string>

#include "Core/Record.h"

namespace Lark {

// The servers that the application can talk to.
enum class ServerType { Production = 0, RC = 1, Staging = 2, Sandbox = 3, Local = 4 };

EnumNames const& NamesOf(ServerType);

// The roots of each environment, all ending in a slash. Numbers without an environment mean Production.
namespace ServerTypeExtensions {

std::string ToAPIServer(ServerType server);
std::string ToPublicGatewayServer(ServerType server);
std::string ToEventServer(ServerType server);
std::string ToStaticServer(ServerType server);

// The local server's URLs, kept in the device's preferences. Setting one saves it immediately.
std::string LocalAPIServerUrl();
std::string LocalEventServerUrl();
std::string LocalPublicGatewayServerUrl();
std::string LocalStaticServerUrl();
void SetLocalAPIServerUrl(std::string const& url);
void SetLocalEventServerUrl(std::string const& url);
void SetLocalPublicGatewayServerUrl(std::string const& url);
void SetLocalStaticServerUrl(std::string const& url);

}

}
