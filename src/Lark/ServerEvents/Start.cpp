#include "Lark/ServerEvents/Start.h"

#include "Lark/Api/Session.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/ServerEvents/EventService.h"
#include "Lark/ServerEvents/RemoteHappenings.h"
#include "Lark/Shell/FocusManager.h"

namespace Lark::ServerEvents {

void Start(Shell::Startup& app)
{
    auto& session = Services::Need<Api::ISession>();
    auto& events = app.Add<EventService>(
        session, Services::Need<Shell::FocusManager>(), Services::Need<AppConfig>().DebugFlags.EventService);
    app.Add<RemoteHappenings>(session, events);
}

}
