#pragma once

#include "Core/DateTime.h"
#include "Lark/Shell/Timezone.h"

namespace Lark::Shell::TimezoneUtils {

// What the clocks of the zone are ahead of universal time at that instant, summer time included. A zone whose name
// nobody knows has its fixed offset all year.
TimeSpan GetOffsetForZone(DateTime value, Timezone const& zone);

}
