/*
 * Hooks the developer tools into the app's start. It adds the frame manager, loads the cheat
 * overrides and then lets CheatMenu force privileges on the user object that each refresh of the
 * current user delivers.
 */
#include "Lark/Developers/Start.h"

#include "Lark/Api/Session.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Developers/Screens/CheatMenu.h"
#include "Lark/Developers/Screens/DeveloperFrameManager.h"
#include "Lark/Settings/RemoteConfigManager.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Navigation/Router.h"

namespace Lark::Developers {

void Start(Shell::Startup& app)
{
    app.Add<DeveloperFrameManager>(Services::Need<AppConfig>(), Services::Need<Api::ISession>(),
        Services::Need<Settings::RemoteConfigManager>(), Shell::Router::History());
    CheatMenu::LoadOverrides();
    app.Listen(Services::Need<Shell::CurrentUser>().OnRefresh,
        [](Api::UserObjectPtr const& user) { CheatMenu::ForcePrivileges(*user); });
}

}
