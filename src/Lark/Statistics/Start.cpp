#include "Lark/Statistics/Start.h"

#include "Lark/Api/Session.h"
#include "Lark/Statistics/Services/MilestoneAPI.h"

namespace Lark::Statistics {

void Start(Shell::Startup& app) { app.Add<MilestoneAPI>(Services::Need<Api::ISession>()); }

}
