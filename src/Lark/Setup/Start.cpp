/*
 * Adds the competition service to the application, with the session it needs.
 */
#include "Lark/Setup/Start.h"

#include "Lark/Api/Session.h"
#include "Lark/Setup/Services/CompetitionService.h"

namespace Lark::Setup {

void Start(Shell::Startup& app) { app.Add<CompetitionService>(Services::Need<Api::ISession>()); }

}
