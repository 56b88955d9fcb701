#pragma once

#include "Lark/Base/APILogging.h"

namespace Lark {

class AppConfig;

}

namespace Lark::Shell {

// Lets requests begin: to the server that was chosen on this device, else the build's own, with the token of the
// registered session.
void SetUpRequests(AppConfig const& config, APILogging logFlags);

}
