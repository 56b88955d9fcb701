#include "Lark/Base/ServerType.h"

#include <cstdlib>

#include "Core/EnumNames.h"
#include "Device/Preferences.h"

namespace Lark {

EnumNames const& NamesOf(ServerType)
{
    static EnumNames const names{
        {"Production", ServerType::Production},
        {"RC", ServerType::RC},
        {"Staging", ServerType::Staging},
        {"Sandbox", ServerType::Sandbox},
        {"Local", ServerType::Local},
    };
    return names;
}

namespace ServerTypeExtensions {

namespace {

// The environment's part of the host names.
std::string Suffix(ServerType server)
{
    switch (server) {
    case ServerType::RC:
        return "-rc";
    case ServerType::Staging:
        return "-staging";
    case ServerType::Sandbox:
        return "-sandbox";
    default:
        return "";
    }
}

// A stored empty text is a value: requests then fail as malformed. The server prints the variables when it starts.
std::string LocalUrl(char const* key, char const* defaultUrl)
{
    auto const started = std::getenv(key);
    return Device::Preferences::Get().GetString(key, started ? started : defaultUrl);
}

void SetLocalUrl(char const* key, std::string const& url)
{
    auto& preferences = Device::Preferences::Get();
    auto const started = std::getenv(key);
    if (started && url == started) // The next start may have another one.
        preferences.DeleteKey(key);
    else
        preferences.SetString(key, url);
    preferences.Save();
}

}

std::string ToAPIServer(ServerType server)
{
    return server == ServerType::Local ? LocalAPIServerUrl() : "https://api" + Suffix(server) + ".corvel.example/api/";
}
std::string ToPublicGatewayServer(ServerType server)
{
    return server == ServerType::Local ? LocalPublicGatewayServerUrl()
                                       : "https://gateway" + Suffix(server) + ".corvel.example/";
}
std::string ToEventServer(ServerType server)
{
    return server == ServerType::Local ? LocalEventServerUrl() : "https://events" + Suffix(server) + ".corvel.example/";
}
std::string ToStaticServer(ServerType server)
{
    return server == ServerType::Local ? LocalStaticServerUrl()
                                       : "https://static" + Suffix(server) + ".corvel.example/";
}

std::string LocalAPIServerUrl() { return LocalUrl("LocalAPIServerUrl", "http://127.0.0.1:8080/api/"); }
std::string LocalEventServerUrl() { return LocalUrl("LocalEventServerUrl", "http://127.0.0.1:8081/"); }
std::string LocalPublicGatewayServerUrl() { return LocalUrl("LocalPublicGatewayServerUrl", "http://127.0.0.1:8082/"); }
std::string LocalStaticServerUrl() { return LocalUrl("LocalStaticServerUrl", "http://127.0.0.1:8083/"); }
void SetLocalAPIServerUrl(std::string const& url) { SetLocalUrl("LocalAPIServerUrl", url); }
void SetLocalEventServerUrl(std::string const& url) { SetLocalUrl("LocalEventServerUrl", url); }
void SetLocalPublicGatewayServerUrl(std::string const& url) { SetLocalUrl("LocalPublicGatewayServerUrl", url); }
void SetLocalStaticServerUrl(std::string const& url) { SetLocalUrl("LocalStaticServerUrl", url); }

}

}
