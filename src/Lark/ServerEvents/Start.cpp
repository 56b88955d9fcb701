#include "Lark/ServerEvents/Start.h"

#include "Lark/Api/Session.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/ServerEvents/EventService.h"
#include "Lark/Shell/FocusManager.h"

namespace Lark::ServerEvents {

void Start(Shell::Startup& app)
{
    app.Add<EventService>(Services::Need<Api::ISession>(), Services::Need<Shell::FocusManager>(),
        Services::Need<AppConfig>().DebugFlags.EventService);
}

}
