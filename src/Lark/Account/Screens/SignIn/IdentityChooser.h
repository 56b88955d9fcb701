#pragma once

#include <string>
#include <vector>

#include "Core/Task.h"
#include "Lark/Api/LocalIdentityProvider.h"

namespace Lark::Account {

// Asks with which account of another service to sign in, as the service itself would on a phone. Empty when none is chosen.
Task<std::string> ChooseIdentity(std::vector<Api::Identity> identities);

}
