/*
 * Hands APIRequest its servers, the version and the callbacks for the session and the saved
 * server. The callbacks look up the session and the preferences anew, so each call sees what holds
 * at that moment.
 */
#include "Lark/Shell/RequestSetup.h"

#include "Device/Preferences.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/AppConfig.h"

namespace Lark::Shell {

namespace {

constexpr char ServerOverrideKey[] = "lark-server-override";

}

void SetUpRequests(AppConfig const& config, APILogging logFlags)
{
    auto const& environment = config.Environment;
    Api::APIRequest::Init({
        .DefaultServer = environment.DefaultEnvironment,
        .SupportedServers = environment.SupportedEnvironments,
        .AppVersion = config.Version,
        .GetSession =
            [] {
                auto const session = Services::Get<Api::ISession>();
                return session ? session->Data() : Api::SessionData();
            },
        .GetSavedOverride =
            [otherwise = int(environment.DefaultEnvironment)] {
                // The default was copied into the callback, which therefore keeps no reference to
                // config.
                return ServerType(Device::Preferences::Get().GetInt(ServerOverrideKey, otherwise));
            },
        .SetSavedOverride =
            [](ServerType server) {
                // Saved as a number, so renumbering ServerType would change what a stored choice
                // means.
                Device::Preferences::Get().SetInt(ServerOverrideKey, int(server));
                Device::Preferences::Get().Save();
            },
        .LogFlags = logFlags,
    });
}

}
