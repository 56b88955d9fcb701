#pragma once

#include "Backend/Api.h"

namespace Lark::Backend {

// The caller's accounts at identity providers and at federations.
Answer ShowLinkedAccounts(Request& request);

}
