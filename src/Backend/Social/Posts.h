#pragma once

#include "Backend/Api.h"

namespace Lark::Backend {

// With all that others have written below it.
void RemovePost(Request& request, int64_t postId);

}
