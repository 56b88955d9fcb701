#pragma once

#include <string>
#include <vector>

#include "Core/Task.h"
#include "Lark/Api/LocalIdentityProvider.h"

namespace Lark::Account {

// Asks which account of an external provider to sign in with, as the provider's own dialog would on a phone. Empty if
// none is chosen.
Task<std::string> ChooseIdentity(std::vector<Api::Identity> identities);

}
