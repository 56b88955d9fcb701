#pragma once

#include <cstdint>

#include "Lark/Api/Model/UserObject.h"

// The signed-in user, for screens. Services get the session and the current user in their constructor instead.
namespace Lark::Shell {

int64_t SignedInUserId(); // 0 when nobody is signed in.
Api::UserObjectPtr SignedInUser(); // Null when nobody is signed in, and until the record has been fetched.

}
