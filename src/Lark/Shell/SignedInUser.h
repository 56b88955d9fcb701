#pragma once

#include <cstdint>

#include "Lark/Api/Model/UserObject.h"

// Who uses the application. Services get the session and the current user in their constructor instead.
namespace Lark::Shell {

int64_t SignedInUserId(); // 0 when nobody is signed in.
Api::UserObjectPtr SignedInUser(); // None until the record was fetched, too.

}
