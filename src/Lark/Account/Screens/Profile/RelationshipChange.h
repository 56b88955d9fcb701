#pragma once

#include <string>

#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Social/Model/CommunityList.h"

namespace Lark::Account {

// Changes how the signed-in user relates to the target. The target's record shows the change before this call first
// waits; after an error it is as it was. The source names the screen for analytics.
Task<ErrorPtr> ChangeRelationship(Social::RelationshipAction action, Api::UserObjectPtr target, std::string source);

}
