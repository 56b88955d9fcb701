#pragma once

#include "Lark/Api/APILogging.h"

namespace Lark::Shell {

class AppConfig;

// Lets requests begin: to the server that was chosen on this device, else the build's own, with the token of the
// registered session.
void SetUpRequests(AppConfig const& config, Api::APILogging logFlags);

}
