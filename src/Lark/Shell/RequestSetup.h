#pragma once

#include "Lark/Base/APILogging.h"

namespace Lark {

class AppConfig;

}

namespace Lark::Shell {

// Initialises APIRequest with the server chosen on this device (or else the build's default) and the registered
// session.
void SetUpRequests(AppConfig const& config, APILogging logFlags);

}
